#include "game/boot/entry_point.h"
#include "engine/app/app.h"
#include "engine/app/session.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/boot/editor_loader.h"
#include "game/boot/gui_initializer.h"
#include "game/core/debug.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/property_store.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/profile/companions/sprite_database.h"
#include "game/settings.h"
#include "game/track/tracks_manager.h"
#include <nlohmann/json.hpp>

namespace Krell {

DESCRIBE(EntryPoint, Component) { MEMBERS(m_entryMode, m_replacementUIShader, m_replacementFontShader) }

static Session<Ref<EntryPoint>> s_entryPoint;
static Session<bool> s_loadingComplete;
Ref<EntryPoint> EntryPoint::Instance() { return *s_entryPoint; }
bool EntryPoint::LoadingComplete() { return *s_loadingComplete; }

void EntryPoint::OnCreate()
{
    if (*s_entryPoint) {
        SetEnabled(false);
        Destroy(*this);
    } else
        s_entryPoint = Ref<EntryPoint>(this);
}

static void ReplaceShader(Ref<Graphic> graphic, const std::string& shader)
{
    if (!graphic || shader.empty()) return;
    graphic->material = graphic->material ? graphic->material->Copy() : Material::Make(shader);
    graphic->material->shader = shader;
}

void EntryPoint::OnStart()
{
    Scenes::KeepAcrossLoads(Owner());
    StartRoutine(LoadGameScenes(m_entryMode));
    ReplaceShader(Owner().GetBelow<Image>(), m_replacementUIShader);
    ReplaceShader(Owner().GetBelow<Text>(), m_replacementFontShader);
}

Routine EntryPoint::LoadGameScenes(Mode mode)
{
    co_await NextFrame();
    if (mode != Mode::Boot) Scenes::LoadNeeded("s_boot");
    co_await Until([] { return QXLanguageStrings::IsLoaded(); });
    if (!QXLanguage::Strings()->GetString(LanguageStringIdentifier::LOADING)) {
        App::Fail("The game can't start: its texts are missing.");
        co_return;
    }

    if (mode != Mode::Common) Scenes::LoadNeeded("s_common");
    if (QXDebug::IsDevelopmentBuild && App::Settings().value("developer", nlohmann::json()) == true)
        Scenes::LoadNeeded("s_developer");
    TracksManager::GeneratingFromEditor = mode == Mode::Editor;
    if (mode != Mode::Editor) Scenes::LoadNeeded("s_tracks");
    Scenes::LoadNeeded("s_sprites");
    Scenes::LoadNeeded("s_vendor");
    if (mode != Mode::UI) Scenes::LoadNeeded("s_gui");
    if (mode != Mode::Game && mode != Mode::Editor) Scenes::LoadNeeded("s_game");
    for (auto* scene : {"s_missions", "s_daily_login_bonuses", "s_prizes"}) Scenes::LoadNeeded(scene);

    if (mode == Mode::Editor) {
        auto loader = Objects::FindFirst<EditorLoader>();
        if (!loader) {
            App::Fail("The game can't start: the editor mode needs an EditorLoader in the first scene.");
            co_return;
        }
        co_await loader->LoadScene();
    }
    s_loadingComplete = true;
    co_await Until([] { return SpriteDatabase::Instance() && SpriteDatabase::Instance()->IsLoaded(); });
    NotifyGame(mode);
}

// All in one frame: whoever listens finds everything before it done.
void EntryPoint::NotifyGame(Mode)
{
    QXPropertyStore::SetKey(Settings::Text("savePassphrase"));
    QXPropertyStore::Load();
    QXEventDispatch::GenerateEvent("InitialGameLoadCompletePreGui");
    GuiInitializer::OpenPages();
    QXEventDispatch::GenerateEvent("InitialGameLoadComplete");
    StartRoutine(PermissionsAndLegalsAsync());
}

Routine EntryPoint::PermissionsAndLegalsAsync()
{
    LungeLegalPlugin::RequestComplianceManagerAccess();
    co_return;
}

} // namespace Krell

#include "game/boot/editor_loader.h"
#include "engine/base/text.h"
#include "engine/objects/scenes.h"
#include "game/run/boss/boss_loader.h"
#include "game/run/presentation/global_bend_shader.h"
#include "game/track/tracks_manager.h"

namespace Krell {

DESCRIBE(EditorLoader, Component)
{
    MEMBERS(m_gameSceneName, m_falseEditor, m_forceBoss, m_fillSection, m_amountToFill)
}

void EditorLoader::OnCreate() { BossLoader::s_isForced = m_forceBoss; }
void EditorLoader::OnDestroy() { BossLoader::s_isForced = false; }

using Sections = std::vector<Ref<TemplateSection>>;

// All of the loaded scenes, by track and in the order of their names. They are plans: nobody has to see them.
static std::array<Sections, 3> TakeSections()
{
    std::array<Sections, 3> sections;
    for (auto& section : Objects::FindAll<TemplateSection>()) sections[size_t(section->m_type)].push_back(section);
    auto isBefore = [](auto& a, auto& b) { return engine::CompareNames(a->Owner().Name(), b->Owner().Name()) < 0; };
    for (auto& list : sections) {
        std::ranges::stable_sort(list, isBefore);
        for (auto& section : list) section->Owner().SetActive(false);
    }
    return sections;
}

Routine EditorLoader::LoadScene()
{
    auto sections = TakeSections();
    if (!m_falseEditor) {
        Scenes::Load(m_gameSceneName);
        co_await NextFrame();
    }
    Scenes::Load("s_tracks");
    co_await NextFrame();

    if (auto fill = Velox::Track::SectionOf(m_fillSection))
        sections[0].insert(sections[0].end(), size_t(std::max(m_amountToFill, 0)), fill);
    for (size_t i = 0; i < sections.size(); ++i)
        if (i == 0 || !sections[i].empty())
            TracksManager::Instance()->SetOrderedGameplayForTrack(Track::Type(i), sections[i], true, true);
    auto bend = Get<GlobalBendShader>();
    if (bend && !m_falseEditor) bend->SetEnabled(false);
}

} // namespace Krell

// The road from the first scene to the first page.
#include "engine/content/resources.h"
#include "engine/log/trace.h"
#include "game/boot/editor_loader.h"
#include "game/boot/entry_point.h"
#include "game/boot/gui_initializer.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/state/player_state_writer.h"
#include "game/track/track_section.h"
#include "game/track/tracks_manager.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

std::vector<std::string> EventsOfBoot(std::function<void(EngineOptions&)> change = nullptr)
{
    Trace::Start();
    GameStart game({}, change);
    game.UntilMenu("landing");
    Trace::Stop();
    std::vector<std::string> events;
    for (auto& entry : Trace::Entries())
        if (entry.kind == "event") events.push_back(entry.text.substr(0, entry.text.find(' ')));
    return events;
}

uint64_t FrameOf(std::string_view kind, std::string_view text)
{
    for (auto& entry : Trace::Entries())
        if (entry.kind == kind && entry.text.starts_with(text)) return entry.frame;
    ADD_FAILURE() << "There was no " << kind << " " << text;
    return 0;
}

TEST(BootTest, HandsOverInOrder)
{
    auto events = EventsOfBoot();
    EXPECT_EQ(FrameOf("scene", "alive s_common"), FrameOf("scene", "alive s_prizes"))
        << "all are asked for in one frame";
    EXPECT_EQ(FrameOf("event", "OnPropertyStoreLoad"), FrameOf("event", "InitialGameLoadComplete"))
        << "nobody may see the game half handed over";
    size_t at = 0;
    for (auto* expected : {"OnPropertyStoreLoad", "PlayerStateCreated", "PlayerStatePreLoadCompleteCheck",
                           "PlayerStateLoadComplete", "InitialGameLoadCompletePreGui", "MenuSystemOpened",
                           "InitialGameLoadComplete", "MenuSystemPageOpening", "MenuSystemPageOpened"}) {
        while (at < events.size() && events[at] != expected) ++at;
        EXPECT_LT(at, events.size()) << expected << " is missing, or comes too early";
    }
    EXPECT_EQ(events, EventsOfBoot()) << "a second game in the same process starts like the first";
}

TEST(BootTest, LoadsEachSceneOnceAndShowsTheFirstPage)
{
    GameStart game;
    game.UntilMenu("landing");
    std::vector<std::string> scenes;
    for (auto& scene : Scenes::All()) scenes.push_back(scene->Name());
    scenes.resize(10);
    EXPECT_EQ(scenes, (std::vector<std::string>{"s_boot", "s_common", "s_tracks", "s_sprites", "s_vendor", "s_gui",
                                                "s_game", "s_missions", "s_daily_login_bonuses", "s_prizes"}));
    EXPECT_FALSE(Objects::FindObject("Boot Screen"));
    EXPECT_EQ(PlayerState::Instance()->Values().MusicVolume, 1);
    EXPECT_EQ(PlayerState::Instance()->Values().PlayersAge, -1);
    size_t landings = 0;
    for (auto& scene : Scenes::All()) landings += scene->Name() == "s_menu_landing";
    EXPECT_EQ(landings, 1u) << "it is the first page and one of those that are always loaded";
}

// Developers start in the scene they work on; it is not loaded again.
TEST(BootTest, StartsFromOtherScenesToo)
{
    for (auto [mode, first, loaded] :
         {std::tuple(EntryPoint::Mode::UI, "s_gui", "s_boot s_common s_tracks s_sprites s_vendor s_game s_missions "),
          {EntryPoint::Mode::Game, "s_game", "s_boot s_common s_tracks s_sprites s_vendor s_gui s_missions "},
          {EntryPoint::Mode::Common, "s_common", "s_boot s_tracks s_sprites s_vendor s_gui s_game s_missions "}}) {
        SCOPED_TRACE(first);
        GameStart game({}, [first = first](EngineOptions& options) { options.firstScene = first; });
        auto& object = SceneObject::Create("start");
        object.SetActive(false);
        auto& entry = object.Add<EntryPoint>();
        ASSERT_TRUE(entry.GetType().FindField("m_entryMode")->Set(entry, mode));
        object.SetActive(true);
        game.UntilMenu("landing");
        std::string scenes;
        for (auto& scene : Scenes::All()) scenes += scene->Name() + " ";
        EXPECT_NE(scenes.find(std::string(loaded) + "s_daily_login_bonuses s_prizes "), std::string::npos) << scenes;
        EXPECT_EQ(scenes.find(first, scenes.find(first) + 1), std::string::npos) << scenes;
    }
}

TEST(BootTest, APauseOrAnEndWhileTheGameStartsCostsThePlayerNothing)
{
    TemporaryFolder folder;
    {
        GameStart game(folder.Path());
        game.UntilMenu("landing");
        WithPlayerStateWriter("test", [](PlayerStateWriter& writer) { writer.PlayerState().AddRings(1000); });
    }
    for (auto kind : {HostEvent::Pause, HostEvent::Quit}) {
        GameStart game(folder.Path());
        game.Until([] { return bool(Objects::FindObject("Plugins")); });
        game.loop.Frames(1);
        ASSERT_FALSE(PlayerState::Instance()) << "the saved state was loaded before the event came";
        game.loop.engine->Post({kind});
        game.loop.Frames(1);
        if (kind == HostEvent::Pause) game.loop.ExpectError("before the saved state has been loaded");
    }
    GameStart game(folder.Path());
    game.UntilMenu("landing");
    EXPECT_EQ(PlayerState::Instance()->Values().Rings, 1000);
}

TEST(BootTest, APageAskedForBeforeTheBootOpensInstead)
{
    GameStart game;
    GuiInitializer::OverrideDefaultPage(MenuPageIdentifier::settings);
    GuiInitializer::OverrideDefaultPage(MenuPageIdentifier::None);
    game.UntilMenu("settings");
}

TEST(BootTest, ASceneOfSectionsIsBuiltInTheOrderOfTheirNames)
{
    GameStart game({}, [](EngineOptions& options) { options.firstScene.clear(); });
    auto set = [](Component& component, const char* field, const Value& value) {
        ASSERT_TRUE(component.GetType().FindField(field)->Set(component, value)) << field;
    };
    for (auto [section, name] :
         {std::pair("rings weave", "s_editor_b"), {"barriers", "s_editor_A"}, {"beam rings", "s_editor_c"}})
        Copy(Resources::Load<Template>(std::string("Track/sections/") + section)).SetName(name);
    auto& object = SceneObject::Create("editor");
    object.SetActive(false);
    auto& loader = object.Add<EditorLoader>();
    set(loader, "m_gameSceneName", std::string("s_game"));
    set(loader, "m_fillSection", Resources::Load<Template>("Track/sections/start"));
    set(loader, "m_amountToFill", 1);
    set(object.Add<EntryPoint>(), "m_entryMode", EntryPoint::Mode::Editor);
    object.SetActive(true);

    auto isReady = [] { return TracksManager::NotNull() && TracksManager::Instance()->IsReadyForRun(); };
    ASSERT_TRUE(game.Until(isReady));
    std::string order;
    for (auto& section : TracksManager::Instance()->GetTrack(Track::Type::Main)->m_sections)
        order += section->Owner().Name() + ", ";
    EXPECT_TRUE(order.starts_with("Section: s_editor_A, Section: s_editor_b, Section: start, Section: s_editor_A, "))
        << order;
}

} // namespace
} // namespace Krell

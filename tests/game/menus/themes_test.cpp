// Which theme an event brings, when, and for how long.
#include "engine/content/resources.h"
#include "engine/files/preferences.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/game_clock.h"
#include "game/menus/themes/event_screen_themes.h"
#include "game/profile/state/player_state_manager.h"
#include "game/profile/themes/theme_controller.h"
#include "game/runscreens/ftue/ftue_manager.h"
#include "game/vaz/server_dispatch_events.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

// Feeds event definitions or stored preferences to ThemeController and checks which background
// theme comes out, then which screen settings EventThemeController picks. The fixture replaces the
// background list with three bare themes once the game is up. In the first test Update puts
// definitions in place and raises EventDefinitionsUpdated, Apply runs TryApplyThemes as a routine,
// and Current reads the outcome. The order counts: new definitions alone leave the current theme
// as it was until Apply has run.
struct ThemesTest : testing::Test {
    ThemesTest()
    {
        auto settings = UIThemeSettings::Instance();
        auto theme = [](std::string id) {
            UITheme theme;
            theme.m_identifier = std::move(id);
            return theme;
        };
        // The order matters to the tests: winter stands before spring, so it wins when events for
        // both are open, and the sprites test reaches winter and default by index 0 and 1.
        settings->m_themeSettings = {
            {ThemeType::Background, "ui", false, {theme("winter"), theme("default"), theme("spring")}}};
    }
    static EventDefinition Event(int id, std::string theme, double days)
    {
        EventDefinition event;
        event.m_eventId = id;
        event.m_state = EventDefinition::State::Open;
        event.m_expiry = QXTime::GetCurrentTime().CurrentTime + TimeSpan::FromDays(days);
        // The key is the same "ui" that stands in the background entry of the settings above.
        event.m_parameters["ui"] = std::move(theme);
        return event;
    }
    std::string Current() { return ThemeController::Instance().GetCurrentTheme(ThemeType::Background)->m_identifier; }
    void Update(std::vector<EventDefinition> events)
    {
        // Asks for the controller before the event goes out, so that there is one to hear it.
        ThemeController::Instance();
        ServerDispatchEvents::Instance()->m_eventDefinitions = std::move(events);
        QXEventDispatch::GenerateEvent("EventDefinitionsUpdated");
    }
    void Apply()
    {
        // A routine needs a component to run on, so each call makes an object for it. The three
        // frames let it finish before the caller reads the theme.
        auto& host = SceneObject::Create("host").Add<UIThemeToggler>();
        host.StartRoutine(ThemeController::Instance().TryApplyThemes());
        game.loop.Frames(3);
    }
    GameStart game;
};

TEST_F(ThemesTest, AnEventsThemeWaitsForItsMomentAndEndsWithIt)
{
    game.UntilMenu("landing");
    EXPECT_EQ(Current(), "default");
    // Winter wins though it comes second here and ends first: neither the order of the events nor
    // the later expiry decides. The third names no theme of the list and is passed over, though it
    // lasts longest.
    Update({Event(1, "spring", 2), Event(2, "winter", 1), Event(3, "unknown", 9)});
    Apply();
    EXPECT_EQ(Current(), "default") << "the first tutorial isn't over";
    WithPlayerStateWriter("test", [](PlayerStateWriter& writer) {
        writer.PlayerState().SetCompletedFTUEPhases(int(FTUEManager::Phase::FTUE_Run_With_Second_Character));
    });
    Apply();
    EXPECT_EQ(Current(), "winter") << "the order of the themes decides";
    // With no event left, winter still stays until the next Apply, so a menu isn't changed by the
    // mere news.
    Update({});
    EXPECT_EQ(Current(), "winter");
    Apply();
    EXPECT_EQ(Current(), "default");
}

TEST_F(ThemesTest, TheMenusWearTheThemeOfTheEvent)
{
    auto& themes = UIThemeSettings::Instance()->m_themeSettings[0].m_themes;
    auto sprites = [](const char* picture) {
        return std::vector<UITheme::UIThemeSprite>{
            {Resources::Load<Picture>(picture), ThemedImageType::BackgroundCloud}};
    };
    themes[0].m_themeSprites = sprites("UI/pictures/flag");
    themes[1].m_themeSprites = sprites("UI/pictures/cloud");
    game.UntilMenu("landing");
    auto cloud = Objects::FindObject("Menu Background/Default/Cloud left")->Get<Image>();
    WithPlayerStateWriter("test", [](PlayerStateWriter& writer) {
        writer.PlayerState().SetCompletedFTUEPhases(int(FTUEManager::Phase::FTUE_Run_With_Second_Character));
    });
    // The second round starts from winter, so it also shows that the picture is changed back.
    for (auto* theme : {"winter", "default"}) {
        ServerDispatchEvents::Instance()->m_eventDefinitions = {Event(1, theme, 2)};
        QXEventDispatch::GenerateEvent("EventDefinitionsUpdated"); // heard though nobody has asked for a theme yet
        Apply();
        EXPECT_EQ(Current(), theme);
        EXPECT_EQ(cloud->picture, themes[theme[0] == 'w' ? 0 : 1].m_themeSprites[0].m_reference);
    }
}

TEST_F(ThemesTest, TheChoiceIsRestoredUntilItExpires)
{
    auto now = QXTime::GetCurrentTime().CurrentTime;
    Preferences::Set("Krell_Background_LastUsedThemeId", "spring");
    Preferences::Set("Krell_Background_LastUsedThemeExpiry", ToText((now + TimeSpan::FromDays(1)).Ticks()));
    // A new controller is made for each check instead of using the shared one, since the saved
    // choice has to be read afresh.
    EXPECT_EQ(ThemeController().GetCurrentTheme(ThemeType::Background)->m_identifier, "spring");
    Preferences::Set("Krell_Background_LastUsedThemeExpiry", ToText((now - TimeSpan::FromDays(1)).Ticks()));
    EXPECT_EQ(ThemeController().GetCurrentTheme(ThemeType::Background)->m_identifier, "default");
    EXPECT_FALSE(Preferences::Get("Krell_Background_LastUsedThemeId"));
    // The expired choice was wiped by the check before, so the id has to be saved again to reach
    // the case of an expiry that is no number.
    Preferences::Set("Krell_Background_LastUsedThemeId", "spring");
    Preferences::Set("Krell_Background_LastUsedThemeExpiry", "soon");
    EXPECT_EQ(ThemeController().GetCurrentTheme(ThemeType::Background)->m_identifier, "default");
    game.loop.ExpectError("it should have an expiry time.");
}

TEST_F(ThemesTest, ScreensFallBackToTheDefaultTheme)
{
    auto& object = SceneObject::Create("themes");
    // Switched off before the component is added, so that it is added to an inactive object and
    // its themes can be set first.
    object.SetActive(false);
    auto& themes = object.Add<EventThemeController>();
    auto container = [](std::string state, float scale) {
        EventThemeContainer container{std::move(state), {}};
        container.m_visualSettings.m_page_specialImageScale = scale;
        return container;
    };
    std::vector<EventTheme> list{{"A", "default", {container("info", 1), container("open", 2)}},
                                 {"B", "ossik", {container("info", 3)}}};
    themes.GetType().FindField("m_eventThemes")->Set(themes, list);
    auto scale = [&](const char* state, const char* theme) {
        auto* setting = themes.GetThemeSettings(state, theme);
        // No container has the scale 0, so 0 can stand for "no settings found".
        return setting ? setting->m_page_specialImageScale : 0;
    };
    // "ossik" has its own "info" (3) but no "open", which comes from "default" (2). An unknown
    // theme gets the "info" of "default" (1), and "closed" is in neither list, so there is nothing
    // to give.
    EXPECT_EQ(scale("info", "ossik"), 3);
    EXPECT_EQ(scale("open", "ossik"), 2);
    EXPECT_EQ(scale("info", "nobody"), 1);
    EXPECT_EQ(scale("closed", "ossik"), 0);
}

} // namespace
} // namespace Krell

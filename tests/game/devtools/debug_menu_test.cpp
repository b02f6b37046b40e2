// The developers' pages as they ship: every button has something to do, and what it does reaches the profile.
#include "engine/device/actions.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "game/core/qx_core.h"
#include "game/devtools/debugmenu/debug_button.h"
#include "game/profile/characters/character_ability_levels.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/run/pause_system.h"
#include "game/runner/character/character_parameters.h"
#include "game/ui/page_identifiers.h"
#include "game/vaz/request/vjvaz.h"
#include "game/views/tutorial_view.h"
#include "tests/game/game_start.h"
#include <ranges>

namespace Krell {
namespace {

struct DebugMenuTest : testing::Test {
    GameStart game;
    // Goes by way of the landing page and gives null if either page fails to appear, so a caller
    // must check the result before using it.
    Ref<SceneObject> Open(MenuPageIdentifier page, std::string_view name)
    {
        if (!game.UntilMenu("landing")) return nullptr;
        MenuSystem::Instance().MoveToPage(page);
        if (!game.UntilMenu(name)) return nullptr;
        return &MenuSystem::Instance().CurrentPage()->Owner();
    }
    // A missing button gives a text that no label has, so the comparison fails with a readable
    // message instead of a crash.
    static std::string Press(SceneObject& page, std::string_view name) // what its label says then
    {
        auto object = page.FindBelow(name);
        if (!object) return "no such button";
        object->Get<Button>()->Press();
        return object->GetBelow<Text>(true)->text;
    }
};

TEST_F(DebugMenuTest, PurchaseTogglesChargeAndGiveBack)
{
    auto page = Open(MenuPageIdentifier::debug, "debug");
    ASSERT_TRUE(page);
    auto rings = [] { return PlayerState::Instance()->GetGarnetRings(); };
    // Spends whatever is there before adding, so the balance is exactly the given count whatever
    // the profile began with.
    auto setRings = [&](int count) {
        WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) {
            writer.PlayerState().SpendGarnetRings(rings());
            writer.PlayerState().AddFreeGarnetRings(count);
        });
    };
    // The outcome mustn't depend on whether the new profile already owns the character.
    CharacterUnLocks::Lock(CharacterDefines::Type::Korvo);
    // One short of the price of 20: the label says so, and nothing is charged.
    setRings(19);
    EXPECT_EQ(Press(*page, "Buy KORVO"), "KORVO UNAFFORDABLE 20 GRN");
    EXPECT_EQ(rings(), 19);
    setRings(20);
    // The same button buys and gives back, so its label names what the next press will do. The
    // balance goes from 20 to 0 and back to 20.
    EXPECT_EQ(Press(*page, "Buy KORVO"), "RETURN KORVO 20 GRN");
    EXPECT_EQ(rings(), 0);
    EXPECT_TRUE(CharacterUnLocks::GetIsUnlocked(CharacterDefines::Type::Korvo));
    EXPECT_EQ(Press(*page, "Buy KORVO"), "BUY KORVO 20 GRN");
    EXPECT_EQ(rings(), 20);

    EXPECT_EQ(Press(*page, "Invincibility"), "Invincibility: ON");
    EXPECT_TRUE(CharacterDefaultParameters::Instance()->m_characterParameters.m_debugInvincible);
    // Each press moves on by one setting, and the fourth is back at the default.
    for (auto* text : {"FPS: 60fps", "FPS: 30fps", "FPS: 20fps", "FPS: Default"}) EXPECT_EQ(Press(*page, "FPS"), text);
}

TEST_F(DebugMenuTest, InvincibilityReachesTheRun)
{
    Trace::Start();
    // The first round proves that the runner survives, the second that switching it off again has
    // an effect. Without the second a runner that can never fall would pass too.
    for (auto* expected : {"Invincibility: ON", "Invincibility: OFF"}) {
        auto page = Open(MenuPageIdentifier::debug, "debug");
        ASSERT_TRUE(page);
        EXPECT_EQ(Press(*page, "Invincibility"), expected);
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing);
        ASSERT_TRUE(game.UntilMenu("landing"));
        game.PressInMenu("Play");
        // Compares the text, not the pointers. The second run goes on after the loop, where its
        // end is awaited.
        if (expected == std::string_view("Invincibility: OFF")) break;
        game.loop.Frames(120 * 60); // nobody steers
        EXPECT_EQ(TimesRaised("EndRunning"), 0);
        // An invincible run doesn't end by itself, so it is left by way of the pause page. The
        // landing page has to be reached again because Open waits for it first.
        PauseSystem::Instance()->RequestPause(true);
        ASSERT_TRUE(game.UntilMenu("pause"));
        game.PressInMenu("Quit");
        ASSERT_TRUE(game.UntilMenu("results"));
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::landing);
    }
    ASSERT_TRUE(game.Until([] { return DialogSystem::Instance().IsPageOpen(DialogPageIdentifier::revive); }, 60));
    ASSERT_TRUE(game.UntilDialog("revive"));
    game.loop.Frames(60);
    // Declining the revival is what ends the run and leads to the results.
    game.PressInDialog("Decline");
    ASSERT_TRUE(game.UntilMenu("results"));
    // Searched from the back, because the run that was quit in the first round may have left such
    // an entry as well.
    auto end = std::ranges::find_if(Trace::Entries() | std::views::reverse,
                                    [](auto& entry) { return entry.text.starts_with("EndRunning"); });
    EXPECT_NE(end->text.find("Completed"), std::string::npos) << end->text;
    Trace::Stop();
}

// What comes after them can be tried out in a new profile: the offerwall, the newsletter, promotions.
TEST_F(DebugMenuTest, LessonsAreSkippedAndRepeated)
{
    auto page = Open(MenuPageIdentifier::debug, "debug");
    ASSERT_TRUE(page);
    // The order matters: the second button can only show its effect on lessons that the first has
    // marked as done.
    for (auto* button : {"Skip the lessons", "Repeat the lessons"}) {
        Press(*page, button);
        bool isSkipped = button == std::string_view("Skip the lessons");
        EXPECT_EQ(TutorialView::Current().IsPhaseComplete(TutorialView::Phase::FTUE_Events), isSkipped);
    }
}

TEST(DebugMailTest, CarriesTheServersLogAndWhatOfTheSavedGameFits)
{
    GameStart game({}, [](EngineOptions& options) { options.settings["developer"] = true; });
    game.UntilMenu("landing");
    std::string link;
    // Keeps the address instead of opening it and reports success, so the test can read the whole
    // mail.
    SetDeviceActions({.openLink = [&](auto& address) { return link = address, true; }, .writeClipboard = {}});
    // The plus sign and the spaces would change their meaning in a link, so they must arrive as
    // %2B and %20.
    VJVaz::LogJSON("Login", "Ada + Kim");
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::debug);
    ASSERT_TRUE(game.UntilMenu("debug"));
    std::string start = "mailto:developers@krell.example?subject=JorrinKrell%20IDs%20and%20Logs&body=Player%20ID%3A%20";
    // A save of 100 characters fits into the mail, one of 200,000 doesn't and is left out. The
    // server's log has to be there in both cases.
    for (size_t size : {100u, 200'000u}) {
        game.loop.persistent.Write("save", std::string(size, 's'));
        game.PressInMenu("Mail the logs");
        EXPECT_TRUE(link.starts_with(start)) << link.substr(0, 200);
        EXPECT_NE(link.find("Login%3A%20Ada%20%2B%20Kim"), link.npos);
        // A run of five s can come only from the saved file, so this checks both that the small
        // one is there and that the large one is missing.
        EXPECT_EQ(link.find("sssss") != link.npos, size == 100);
    }
}

TEST(DebugAdvertTest, WhoeverWatchesGetsTheRings)
{
    GameStart game({}, [](EngineOptions& options) { options.settings["edition"] = "store"; });
    game.UntilMenu("landing");
    game.loop.Frames(300); // one has to be loaded
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::debug);
    ASSERT_TRUE(game.UntilMenu("debug"));
    // Read just before the press, so that rings the profile already has don't count towards the
    // 100.
    int rings = PlayerState::Instance()->GetGarnetRings();
    game.PressInMenu("Advert for 100 rings");
    EXPECT_TRUE(game.Until([&] { return PlayerState::Instance()->GetGarnetRings() == rings + 100; }, 40));
}

TEST_F(DebugMenuTest, TheTestErrorComesOnlyWhileItsComponentIsEnabled)
{
    auto page = Open(MenuPageIdentifier::debug, "debug");
    ASSERT_TRUE(page);
    // Static, so that the handler can count without capturing anything.
    static int s_errors = 0;
    QXCore::Instance()->AddLogErrorHandler([](const std::string&, int) { ++s_errors; });
    auto component = page->FindBelow("Error")->Get<Velox::DebugMenu::DebugButton>();
    // Enabled a second time to show that switching the component off isn't final.
    for (bool enabled : {true, false, true}) {
        component->SetEnabled(enabled);
        s_errors = 0;
        Press(*page, "Error");
        EXPECT_EQ(s_errors, int(enabled));
    }
}

TEST_F(DebugMenuTest, AFourthCompanionTakesTheMiddlePlace)
{
    auto page = Open(MenuPageIdentifier::debug, "debug");
    ASSERT_TRUE(page);
    // All three places have to be open first, or the companions would have nowhere to go.
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
        for (int slot : {0, 1, 2}) writer.PlayerState().SetSpriteSlotUnlocked(slot, true);
    });
    // Each round picks the next companion, gives it to the player and equips it, so the inventory
    // indices run from 0 to 3.
    for (int i = 0; i < 4; ++i)
        for (auto* button : {"Next", "Give", "Equip"}) Press(*page, button);
    // The first three fill the places in order. The fourth finds none free and replaces the one in
    // place 1, which leaves 0, 3, 2.
    for (int slot : {0, 1, 2})
        EXPECT_EQ(PlayerState::Instance()->GetSpriteInventoryIndexInSlot(slot), slot == 1 ? 3 : slot);
}

TEST_F(DebugMenuTest, AbilityLevelsStayWithinTheirBounds)
{
    auto page = Open(MenuPageIdentifier::debug_abilities, "debug_abilities");
    ASSERT_TRUE(page);
    auto abilities = CharacterAbilityLevels::Instance();
    auto jorrin = CharacterDefines::Type::Jorrin;
    int levels = abilities->GetNumUpgradeLevels(jorrin);
    // Two presses more than there are levels, so the limit is really run into. Levels count from
    // 0, so the top one is the number of levels less one.
    for (int i = 0; i < levels + 2; ++i) Press(*page, "Increase");
    EXPECT_EQ(abilities->GetUpgradableLevel(jorrin), levels - 1);
    for (int i = 0; i < levels + 2; ++i) Press(*page, "Decrease");
    EXPECT_EQ(abilities->GetUpgradableLevel(jorrin), 0);
    // The choice goes round: a step back arrives at the last member of the enum, and a step on
    // from there shows None.
    Press(*page, "Previous");
    EXPECT_EQ(page->FindBelow("Who")->Get<Text>()->text, EnumOf<CharacterDefines::Type>().Members().back().name);
    Press(*page, "Next");
    EXPECT_EQ(page->FindBelow("Who")->Get<Text>()->text, "None");
}

} // namespace
} // namespace Krell

// The page where the player puts his team together, buys runners and makes them better.
#include "engine/ui/scroll_view.h"
#include "engine/ui/widget.h"
#include "game/menus/characters/character_content.h"
#include "game/menus/characters/character_select_page.h"
#include "game/menus/characters/character_selected_info.h"
#include "game/menus/ladder/level_up_interstitial_dialog.h"
#include "game/profile/characters/character_ability_levels.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/run/game_flow.h"
#include "game/runner/team/team.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using Velox::UI::Content::CharacterSelectPage;
using Type = CharacterDefines::Type;
using Team = std::array<Type, 3>;
using enum Type;

struct TeamPage : GameStart {
    explicit TeamPage(Team team = {None, Jorrin, None}, const std::filesystem::path& folder = {}) : GameStart(folder)
    {
        UntilMenu("landing");
        if (team != Team{}) Set(team, 0);
    }
    static void Set(Team team, int garnetRings)
    {
        WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) {
            auto& profile = writer.PlayerState();
            profile.SetCharacterSlots(team);
            profile.AddFreeGarnetRings(garnetRings - profile.GetGarnetRingsFree());
        });
    }
    static void Unlock(std::initializer_list<Type> characters)
    {
        for (auto character : characters) CharacterUnLocks::UnLock(character, AnalyticsReason::Debug, nullptr);
    }
    CharacterSelectPage& Open()
    {
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::characterselect);
        UntilMenu("characterselect");
        loop.Frames(2);
        return *CharacterSelectPage::Instance();
    }
    // A button that can be pressed, below an object of that name when one is given.
    void Press(std::string_view name, std::string_view below = "")
    {
        for (auto& button : Objects::FindAll<Button>()) {
            auto parent = button->Owner().Parent();
            if (button->Owner().Name() != name || !button->IsInteractable()) continue;
            if (!below.empty() && (!parent || parent->Name() != below)) continue;
            button->Press();
            loop.Frames(3);
            return;
        }
        ADD_FAILURE() << "There is no button " << below << "/" << name << " to press";
    }
    static Team Shown(const CharacterSelectPage& page)
    {
        return {page.GetCharacterInSlot(0), page.GetCharacterInSlot(1), page.GetCharacterInSlot(2)};
    }
    static Team Saved()
    {
        auto profile = PlayerState::Instance();
        return {profile->GetCharacterSlot(0), profile->GetCharacterSlot(1), profile->GetCharacterSlot(2)};
    }
};

TEST(TeamPageTest, WhoJoinsTakesTheSelectedPlace)
{
    struct Case {
        Team before;
        int slot;
        Type joins;
        Team after;
    } cases[] = {
        {{Jorrin, Korvo, None}, 0, Korvo, {Korvo, Jorrin, None}},
        {{None, Jorrin, None}, 0, Jorrin, {None, Jorrin, None}},
        {{Jorrin, Korvo, Lira}, 1, Brund, {Jorrin, Brund, Lira}},
        {{Jorrin, Korvo, None}, 1, Brund, {Jorrin, Brund, Korvo}},
        {{Jorrin, Korvo, None}, 1, Korvo, {Jorrin, Korvo, None}},
    };
    TeamPage game;
    game.Unlock({Korvo, Brund, Lira});
    for (auto& c : cases) {
        game.Set(c.before, 0);
        auto& page = game.Open();
        page.CurrentCharacterSlotChanged(c.slot);
        page.AddToCurrentSlot(c.joins);
        EXPECT_EQ(game.Shown(page), c.after) << NameOf(c.joins) << " to slot " << c.slot;
        game.Press("Button_close");
        game.UntilMenu("landing");
        EXPECT_EQ(game.Saved(), c.after);
    }
}

// 40 comes with a later version, which the player's other device has.
TEST(TeamPageTest, WhoeverIsKnownLeadsAndAStrangerStaysInTheTeam)
{
    constexpr auto Stranger = Type(40);
    struct {
        Team before, seen, after, afterOssik; // who joins on the left
    } cases[] = {{{Korvo, Stranger, Brund}, {None, Korvo, Brund}, {Korvo, Stranger, Brund}, {Ossik, Korvo, Brund}},
                 {{None, Stranger, Brund}, {None, Brund, None}, {None, Stranger, Brund}, {Ossik, Brund, Stranger}},
                 {{None, Stranger, None}, {None, Jorrin, None}, {Stranger, Jorrin, None}, {Ossik, Jorrin, Stranger}},
                 {{None, Jorrin, Stranger}, {None, Jorrin, None}, {None, Jorrin, Stranger}, {Ossik, Jorrin, Stranger}}};
    for (auto& [before, seen, after, afterOssik] : cases) {
        TeamPage game(before);
        game.Open();
        game.Press("Button_close");
        game.UntilMenu("landing");
        auto& slots = (*PlayerState::Instance())->CharacterSlots;
        auto stored = [&] { return Team{Type(slots[0]), Type(slots[1]), Type(slots[2])}; };
        EXPECT_EQ(game.Saved(), seen);
        EXPECT_EQ(stored(), after);
        WithPlayerStateWriter("Test", [&, team = Team{Ossik, seen[1], seen[2]}](PlayerStateWriter& writer) {
            writer.PlayerState().SetCharacterSlots(team);
        });
        EXPECT_EQ(stored(), afterOssik);
    }
}

TEST(TeamPageTest, EverybodyCanBeChosenAndIsSeenInHisPlace)
{
    TeamPage game;
    auto& page = game.Open();
    auto places = page.Owner().GetAllBelow<CharacterSlotSpecificContent>();
    for (auto& member : EnumOf<Type>().Members()) {
        auto runner = Type(member.value);
        if (runner == None) continue;
        game.Unlock({runner});
        game.Press("Button", member.name);
        EXPECT_EQ(page.GetCharacterInSlot(1), runner);
        EXPECT_TRUE(places[1]->ValidCharacterSelected()) << "no card of " << member.name;
    }
}

TEST(TeamPageTest, TheTeamLastsAndRuns)
{
    TemporaryFolder folder;
    {
        TeamPage game({Jorrin, Korvo, None}, folder.Path());
        game.Unlock({Korvo, Brund});
        game.Open();
        game.Press("Centre");
        game.Press("Button", "Brund");
    } // the game is closed on this page
    TeamPage game({}, folder.Path());
    EXPECT_EQ(game.Saved(), (Team{Jorrin, Brund, Korvo}));
    GameFlow::Instance()->StartFreeRun();
    game.Until([] {
        auto team = Velox::Player::Team::Instance();
        return team && team->CurrentCharacter() && team->CurrentCharacterType() == Brund;
    });
}

TEST(TeamPageTest, SellsRunnersAndLevels)
{
    TeamPage game;
    auto& page = game.Open();
    auto buyKorvo = [&] {
        game.Press("Button", "Korvo");
        game.UntilDialog("character_select_info");
        EXPECT_EQ(CharacterSelectedInfo::Shown().s_purchaseCharacterCost, "30");
        game.Press("Button_buy");
    };
    buyKorvo();
    game.UntilDialog("currency_shortfall");
    game.Press("Button_cancel");
    game.Until([] { return DialogSystem::Instance().Empty(); });
    EXPECT_FALSE(CharacterUnLocks::GetIsUnlocked(Korvo));

    game.Set({None, Jorrin, None}, 31);
    buyKorvo();
    game.UntilDialog("upgrade_confirm");
    EXPECT_TRUE(CharacterUnLocks::GetIsUnlocked(Korvo));
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), 1);
    EXPECT_EQ(game.Shown(page), (Team{Jorrin, Korvo, None}));
    game.Press("Button_okay");
    game.Until([] { return DialogSystem::Instance().Empty(); });
    EXPECT_EQ(CharacterSelectedInfo::Shown().s_character, Korvo); // the selected one again

    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) { writer.PlayerState().AddRings(400); });
    game.Press("Button_upgrade");
    game.UntilDialog("upgrade_confirm");
    EXPECT_EQ(page.SelectedCharacterLevel(), 1);
    EXPECT_EQ(CharacterSelectedInfo::Shown().s_nextLevel, 2);
    game.loop.Frames(2);
    auto said = DialogSystem::Instance().CurrentPage()->Owner().FindChild("Content/Panel/Ability 1/Description");
    EXPECT_NE(said->Get<Text>()->text.find("30%"), std::string::npos) << said->Get<Text>()->text;
}

TEST(TeamPageTest, TheStripShowsWhoStandsInTheSelectedPlace)
{
    TeamPage game({Jorrin, Korvo, Lira});
    game.Unlock({Korvo, Lira});
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::characterselect);
    auto isSeen = [] {
        auto page = CharacterSelectPage::Instance();
        return page && page->Owner().FindChild("Content")->IsActive();
    };
    game.Until(isSeen);
    game.loop.Frames(1);
    auto strip = CharacterSelectPage::Instance()->Owner().GetBelow<Velox::UI::Carousel>();
    EXPECT_NEAR(strip->Owner().FindChild("Korvo")->Position().x, strip->Owner().Position().x, 0.01f) << "at once";
    game.UntilMenu("characterselect");
    for (auto [place, runner] : {std::pair{"Left", "Jorrin"}, {"Right", "Lira"}, {"Centre", "Korvo"}}) {
        game.Press(place);
        game.loop.Frames(60);
        EXPECT_NEAR(strip->Owner().FindChild(runner)->Position().x, strip->Owner().Position().x, 0.01f) << runner;
    }
}

TEST(TeamPageTest, AnEmptyPlaceAsksForSomebodyWhoIsFree)
{
    TeamPage game({None, Jorrin, None});
    game.Unlock({Lira});
    auto strip = game.Open().Owner().GetBelow<Velox::UI::Carousel>();
    game.Press("Left");
    game.loop.Frames(60);
    EXPECT_NEAR(strip->Owner().FindChild("Lira")->Position().x, strip->Owner().Position().x, 0.01f);
}

// After a level-up the dialog may be about somebody who isn't selected.
TEST(TeamPageTest, TheDialogSellsTheNextLevelOfWhomItShows)
{
    TeamPage game;
    game.Unlock({Lira});
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
        writer.PlayerState().AddRings(50000);
        for (int i = 0; i < 10; ++i) CharacterAbilityLevels::UpgradableLevel_Increase(writer, Lira);
    });
    SceneObject::Create("Level-up").Add<LevelUpInterstitialDialogLinker>().OnCharacterShowMe(Lira);
    game.UntilMenu("characterselect");
    game.UntilDialog("character_select_info");
    game.loop.Frames(2);
    auto ladder = DialogSystem::Instance().CurrentPage()->Owner().GetBelow<ScrollView>();
    EXPECT_NEAR(ladder->Position().y, 1 - 10 / 14.f, 0.01f);
    EXPECT_EQ(CharacterSelectedInfo::Shown().s_scoreBonusValues[7], "+320%"); // a multiplier of 4.2 in single precision

    game.Press("Button_upgrade", "Panel");
    auto abilities = CharacterAbilityLevels::Instance();
    EXPECT_EQ(abilities->GetUpgradableLevel(Lira), 11);
    EXPECT_EQ(abilities->GetUpgradableLevel(Jorrin), 0);
}

TEST(TeamPageTest, EvolvingPromisesExperienceUntilTheLastLevel)
{
    for (bool hasAll : {false, true}) {
        TeamPage game;
        int xp = hasAll ? ProgressLadderManager::GetMaxXP() : 0;
        WithPlayerStateWriter("Test", [=](PlayerStateWriter& writer) { writer.PlayerState().SetXP(xp); });
        game.Open();
        game.Press("Button", "Korvo");
        game.UntilDialog("character_select_info");
        auto rows = DialogSystem::Instance().CurrentPage()->Owner().GetAllBelow<CharacterSelectedInfoAbilityLevel>();
        auto promises = [](auto& row) { return row->Owner().FindChild("XP")->IsActive(); };
        EXPECT_EQ(std::ranges::count_if(rows, promises), hasAll ? 0 : 3);
    }
}

} // namespace
} // namespace Krell

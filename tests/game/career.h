// Somebody who plays day after day in one profile, and spends what he wins. Tests and benchmarks of the balance ask him
// what a player has after so many runs.
#pragma once
#include "engine/app/time.h"
#include "game/foundation/language_string_identifier.h"
#include "game/profile/characters/character_ability_levels.h"
#include "game/profile/characters/character_information.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/profile/companions/sprite_drop_manager.h"
#include "game/profile/inventory/daily_login_bonus_manager.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/progression/feature_unlock_manager.h"
#include "game/profile/progression/mission_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/lungeing.h"
#include "game/run/scoring.h"
#include "game/runscreens/hud/character_switch_page.h"
#include "game/runscreens/results/results_page.h"
#include "game/runscreens/revive_dialog.h"
#include "game/store/vendor.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/hunter.h"
#include "tests/game/runner/run_start.h"
#include <random>

namespace Krell {

// The reaction is handed to the FairPlayer unchanged, while Run turns the lapses into a chance for
// each frame.
struct Person {
    const char* name;
    double reaction; // seconds
    double lapses;   // a minute, in which he does nothing for a moment
};
// With 40 lapses a minute the usual player has a chance of 40 / 3600 a frame, so one lapse comes
// about every 90 frames, or one and a half seconds.
inline constexpr Person Beginner{"beginner", 0.6, 70}, UsualPlayer{"usual", 0.5, 40}, GoodPlayer{"good", 0.4, 18};

// A day is one GameStart on the same folder, and within it Run, GoHome and Spend follow each
// other. Run needs the landing page and leaves the results page, GoHome needs the results page and
// leaves the landing page, so the order in PlayDay cannot be changed. The totals and m_tries live
// here and outlast each day's game.
class Career {
public:
    using Type = CharacterDefines::Type;
    // The seed decides every draw made here, and through PlayDay the seed of each day's game as
    // well. The generator takes 0 for 1, so these two seeds play the same career.
    Career(const Person& person, const std::filesystem::path& folder, uint32_t seed)
        : m_person(person), m_folder(folder), m_chance(seed)
    {}

    // The two sums grow only in Run and in Spend, by what a run brings and what the inbox gives
    // out.
    int runs = 0, days = 0, garnetsWon = 0, goldWon = 0;
    double seconds = 0;                  // that he has run
    std::map<std::string, int> missions; // done ones, with the most runs that they took

    // Starts the game, plays so many runs, and closes it. Afterwards he has spent what he could.
    void PlayDay(int count, const std::function<void()>& afterRun = nullptr)
    {
        // The first day is 28 December, since days is raised after its use; the fifth is 1
        // January. The date must move on from day to day, because the login bonus goes by the
        // calendar.
        auto evening = DateTime(2026, 12, 28, 17, 0, 0, DateTime::Kind::Utc).AddDays(days++);
        GameStart game(m_folder, [&](EngineOptions& options) {
            // A fresh draw for each day, so that no two days need be alike, yet the same career
            // seed repeats them all.
            options.seed = m_chance();
            options.clock = std::make_unique<SimulatedClock>(evening);
            options.settings.erase("lessons");
        });
        // The game lives on the stack of this call, so the private steps may use the pointer only
        // while PlayDay runs.
        m_game = &game;
        game.UntilMenu("landing");
        auto& calendar = *DailyLoginBonusManager::Instance();
        if (calendar.TryShowDailyLoginBonusScreen()) calendar.ClaimBonuses();
        CloseDialogs();
        Spend();
        for (int i = 0; i < count; ++i) {
            Run();
            GoHome();
            Spend();
            // Counted before the callback, which therefore sees 1 after the first run. The game is
            // still open then, so the callback can ask for the profile.
            ++runs;
            if (afterRun) afterRun();
        }
    }

    // A dot reaches the methods of PlayerState itself; the arrow goes through its own operator to
    // fields such as Rings, XP and BestScore.
    static PlayerState& Profile() { return *PlayerState::Instance(); }
    // They come in the order of the enumeration, not of purchase. BuyRunner takes the back of this
    // list for the latest one. The member with value zero is passed over.
    static std::vector<Type> Runners()
    {
        std::vector<Type> owned;
        for (auto& member : EnumOf<Type>().Members())
            if (member.value && CharacterUnLocks::GetIsUnlocked(Type(member.value)))
                owned.push_back(Type(member.value));
        return owned;
    }

private:
    // What he has won since the last look, not what he has spent.
    struct Purse {
        // The initialisers read the profile, so merely declaring a Purse takes the snapshot.
        int garnets = Profile().GetGarnetRings(), gold = Profile()->Rings;
    };
    // Adds the difference, so it must come before anything is bought: 12 garnet rings before and
    // 15 now add 3, but a purchase in between would be taken off the winnings.
    void Count(const Purse& before)
    {
        garnetsWon += Profile().GetGarnetRings() - before.garnets;
        goldWon += Profile()->Rings - before.gold;
    }
    // The generator gives 1 up to its max(), so the result is above 0 and at most 1. Somebody with
    // 0 lapses thus has none.
    double Chance() { return double(m_chance()) / double(std::minstd_rand::max()); }

    // --- a run
    void Run()
    {
        GameFlow::Instance()->StartFreeRun();
        // Without this wait the loop below could find no run in progress and end before its first
        // frame.
        m_game->Until([] { return GameFlow::Instance()->RunInProgress(); }, 30);
        Purse before;
        FairPlayer player;
        player.m_reaction = m_person.reaction;
        player.m_greed = 0.2f;
        Hunter hunter;
        hunter.Lead(player);
        bool hasRevived = false;
        double now = 0, awake = 0;
        // Each pass runs one frame and counts a sixtieth of a second, so the time is that of the
        // game and not of the machine. An hour of it is the limit for a run that does not end.
        for (; GameFlow::Instance()->RunInProgress() && now < 3600; now += 1 / 60.0) {
            auto runner = Velox::Player::Team::Instance()->CurrentCharacter();
            AnswerDialog(hasRevived, hunter.Wants(Hunter::Criteria::CriteriaUseRevive));
            Learn();
            ChooseNextRunner(now);
            // A lapse lasts 0.4 to 1.2 seconds. The draw is made in every frame, also during a
            // lapse, and a new hit sets the end anew. Only the playing stops meanwhile; dialogs,
            // hints and the choice of a runner are still answered.
            if (Chance() < m_person.lapses / 3600) awake = now + 0.4 + 0.8 * Chance();
            if (runner && now > awake) player.Play(*runner, now);
            auto lunge = Lungeing::Instance();
            // Once the charge is full he waits 120 frames on average, about two seconds. The draw
            // is made only then, because it stands last in the condition.
            if (lunge && lunge->GetChargeProgress() >= 1 && m_chance() % 120 == 0) lunge->RequestLunge();
            m_game->loop.Frames(1);
        }
        seconds += now;
        m_game->UntilMenu("results");
        Count(before);
        garnetsWon += int(PlayerStats::Instance()->GetStat(PlayerStat::GRNSpentReviving_Run));
        for (bool chainA : {true, false})
            if (auto mission = MissionManager::Instance()->GetCurrentMission(chainA)) {
                auto& name = mission->Owner().Name();
                // One more run for the mission under its name. On the run that completes it the
                // count moves to missions and starts again at 0, so a mission that returns is
                // counted afresh and the larger number stays.
                ++m_tries[name];
                if (mission->IsComplete()) missions[name] = std::max(missions[name], std::exchange(m_tries[name], 0));
            }
    }

    // One revive a run, when it is a good one and he has rings to spare.
    void AnswerDialog(bool& hasRevived, bool wantsTo)
    {
        auto& dialogs = DialogSystem::Instance();
        // Called in every frame, so a dialog that is still moving is simply left for a later one.
        if (!dialogs.IsOpen() || dialogs.IsTransitioning()) return;
        auto revive = dialogs.CurrentPage()->Get<ReviveDialog>();
        if (!revive) return dialogs.CloseCurrentPage();
        // With a best score of 10000 he needs more than 5000 now. This reason holds once a run; a
        // mission that wants a revive counts without it, also after the first.
        bool isGood = !hasRevived && Scoring::Instance()->GetTotalScore() > Profile()->BestScore / 2;
        bool pays = Velox::Player::Team::Instance()->CanRevive(false) && Profile().GetGarnetRings() >= 10 &&
                    (isGood || wantsTo);
        if (!pays) return revive->DontRevive();
        hasRevived = true;
        revive->Revive(false);
    }
    void ChooseNextRunner(double now)
    {
        using Team = Velox::Player::Team;
        auto& team = *Team::Instance();
        // Only while a choice is open and nothing has been chosen yet.
        if (team.TeamSwapState() != Team::SwapState::Selecting || team.SelectedSlot() != Team::UnselectedIndex) return;
        auto page = Objects::FindFirst<CharacterSwitchPage>();
        // One try in about 40 frames, so that the page is not pressed again and again. The lane is
        // 0 or 2, never the middle one.
        if (page && int(now * 60) % 40 == 0) page->SelectCharacterInLane(int(m_chance() % 2) * 2);
    }
    static void Learn() // what the first runs teach
    {
        using enum OverlayPageIdentifier;
        auto& overlays = OverlaySystem::Instance();
        if (overlays.IsOpen(ftue_text_box) && Lungeing::Instance()) Lungeing::Instance()->RequestLunge();
        constexpr std::pair<OverlayPageIdentifier, Key> hints[] = {
            {gesture_left, Key::Left}, {gesture_right, Key::Right}, {gesture_up, Key::Up}, {gesture_down, Key::Down}};
        for (auto& [hint, key] : hints) {
            // A hint is answered only while it holds the time still; otherwise a key would steer
            // the running character.
            if (Time::Scale() > 0 || !overlays.IsOpen(hint)) continue;
            Input::Feed(key, true);
            // Released at once, so that the key does not stay down for the frames that follow.
            Input::Feed(key, false);
        }
    }

    // --- between runs
    void CloseDialogs()
    {
        // One page at a time: a page that is on its way is left alone, and the wait ends only when
        // none remains.
        m_game->Until(
            [] {
                auto& dialogs = DialogSystem::Instance();
                if (dialogs.IsOpen() && !dialogs.IsTransitioning()) dialogs.CloseCurrentPage();
                return dialogs.Empty();
            },
            60);
    }
    // Through the missions' page and the ladder, which give what they have to give.
    void GoHome()
    {
        auto& menus = MenuSystem::Instance();
        menus.CurrentPage()->Get<ResultsPage>()->GotoNextScreen();
        // Asked again and again by Until, and each time it also takes a step: it closes a dialog
        // or moves on from the page in front. It says yes only on the landing page with no dialog
        // left.
        auto isHome = [&] {
            auto& dialogs = DialogSystem::Instance();
            if (dialogs.IsOpen() && !dialogs.IsTransitioning()) dialogs.CloseCurrentPage();
            auto page = menus.CurrentPage();
            if (!menus.IsOpen() || menus.IsTransitioning() || !page) return false;
            if (page->Identifier() == "landing") return dialogs.Empty();
            // The missions' prizes want a finger; they wait in the inbox, too.
            bool isSeen =
                page->Identifier() != "progressLadder" || Profile()->ProgressLadderAnimatedXPAmount == Profile()->XP;
            // The ladder is left only when its animated amount has caught up with the XP; at 300
            // of 500 he stays. Other pages may be left at once.
            if (page->Identifier() == "multiplierup")
                menus.MoveToPreviousPage();
            else if (isSeen)
                menus.MoveToPage(MenuPageIdentifier::landing, true);
            return false;
        };
        m_game->Until(isHome, 200);
    }

    // The order matters: prizes fill the purse first, a new runner has the first claim on the
    // garnet rings, and companions that are sold bring gold which BuyLevels can use.
    void Spend()
    {
        Purse before;
        auto& inbox = *InboxManager::Instance();
        // From the back, so that an item which leaves the inbox when claimed does not shift those
        // still to come.
        for (int i = inbox.NumItems() - 1; i >= 0; --i)
            if (auto item = inbox.GetItem(i); item.ProductId && !item.ProductId->empty()) inbox.ClaimPrize(item);
        Count(before);
        BuyRunner();
        ChooseCompanions();
        BuyLevels();
        CloseDialogs();
    }
    void BuyRunner() // the cheapest that has opened
    {
        // INT_MAX stands for not on sale, which keeps such a runner from being the minimum. When
        // none is on sale the minimum itself is INT_MAX, and the purchase below does not happen.
        auto price = [](Type type) {
            auto info = CharacterDefines::GetCharacterInfo(type);
            bool isOnSale =
                info && !CharacterUnLocks::GetIsUnlocked(type) && info->m_unlocksAtLevel <= Profile().GetXPLevel();
            return isOnSale ? CharacterUnLocks::GetCharacterCost(type) : INT_MAX;
        };
        auto next =
            std::ranges::min({Type::Korvo, Type::Brund, Type::Lira, Type::Wrenna, Type::Ossik, Type::Graff}, {}, price);
        if (price(next) <= Profile().GetGarnetRings()) CharacterUnLocks::Instance()->PurchaseCharacter(next, false);
        m_game->loop.Frames(3);
        auto owned = Runners();
        // Korvo, who gets up again, and the two latest.
        CharacterLoader::LineUp team{Type::None, Type::Jorrin, Type::None};
        // With four or more, such as Jorrin, Korvo, Lira and Wrenna, this gives Wrenna, Korvo,
        // Lira. Two and three have their own lines, because here Korvo could come twice: of Jorrin
        // and Korvo he is already the last.
        if (owned.size() > 1)
            team = {owned.back(), Type::Korvo, owned.size() > 2 ? owned[owned.size() - 2] : Type::None};
        if (owned.size() == 2) team = {Type::Korvo, Type::Jorrin, Type::None};
        if (owned.size() == 3) team = {owned[2], Type::Korvo, Type::Jorrin};
        SaveTeam(team);
    }
    void ChooseCompanions()
    {
        auto& inventory = *SpriteInventory::Instance();
        auto& drops = *SpriteDropManager::Instance();
        bool hasOpened = FeatureUnlockManager::Instance()->CheckFeatureUnlockStatus(
            Profile().GetXPLevel(), LanguageStringIdentifier::FEATURE_UNLOCK_SPRITES);
        WithPlayerStateWriter("Companions", [&](PlayerStateWriter& writer) {
            // Goes on until one place is free, which the drop below may need: with 6 places and 6
            // companions one is sold and 5 stay.
            while (inventory.GetNumSprites() >= inventory.NumUnlockedSlots()) { // sells the one that has grown least
                auto least = std::ranges::min(std::views::iota(0, inventory.GetNumSprites()), {},
                                              [&](int i) { return inventory.GetSprite(i)->GetAbstractLevel(); });
                // Paid before the removal, since the index means another companion afterwards.
                writer.PlayerState().AddRings(inventory.GetSprite(least)->RingBreakdownValue());
                inventory.Remove(least, writer);
            }
            if (hasOpened && drops.IsSpriteDropReady()) {
                RewardContext reward(Vendor::ProductNames::SpriteDropProductName);
                reward.Metadata = drops.AwardedSprite();
                Vendor::Instance()->RewardContent(reward, writer);
                // Only after the reward, which still needs the sprite of the present drop.
                drops.SetupNewSpriteDrop(writer);
            }
            // Those that a mission asks for, then the latest.
            std::vector<int> order{-1};
            // Inserting at the front turns the order round: three companions give 2, 1, 0, -1. If
            // a mission wants number 0, the stable partition makes it 0, 2, 1, -1. The -1 at the
            // end keeps order[0] valid when he has none.
            for (int i = 0; i < inventory.GetNumSprites(); ++i) order.insert(order.begin(), i);
            std::ranges::stable_partition(
                order, [&, hunter = Hunter()](int i) { return i >= 0 && hunter.Wants(*inventory.GetSprite(i)); });
            inventory.SetSpriteSlots(std::array{-1, order[0], -1}, writer); // the places beside him cost garnet rings
        });
    }
    // For half of his gold, the cheapest one first.
    void BuyLevels()
    {
        auto& abilities = *CharacterAbilityLevels::Instance();
        auto& inventory = *SpriteInventory::Instance();
        auto upgrade = Vendor::Instance()->GetProduct(Vendor::ProductNames::SpriteUpgradeProductName);
        // The gold is read anew for each purchase, so the half is that of what is left: from 1000
        // he pays up to 500, and after spending 300 up to 350.
        for (int budget = Profile()->Rings;; budget = Profile()->Rings) {
            int cheapest = budget / 2 + 1;
            std::function<void()> buy;
            for (auto type : Runners())
                if (int cost = abilities.CalcNextAbilityLevelCost(type); abilities.CanUpgrade(type) && cost < cheapest)
                    cheapest = cost, buy = [&abilities, type] { abilities.UpgradeAbility(type, type, nullptr); };
            for (int i = 0; i < inventory.GetNumSprites(); ++i)
                if (auto durable = inventory.GetSpriteAsDurable(i); durable && !durable->IsAtMaxLevel()) {
                    auto [cost, currency] = upgrade->CalculateCost(durable->GetLevel());
                    bool evolves = currency == VendorProduct::ProductCost::Type::GarnetRings;
                    // An evolution costs garnet rings and is taken only when he has four times its
                    // price, 20 for one of 5. It sets cheapest to 0, so that no price in gold can
                    // displace it.
                    if (evolves ? Profile().GetGarnetRings() >= 4 * cost : cost < cheapest)
                        cheapest = evolves ? 0 : cost, buy = [durable] { durable->Upgrade(); };
                }
            if (!buy) return;
            buy();
            m_game->loop.Frames(5);
            // Gold that has not gone down means that the purchase was refused or paid in garnet
            // rings. Stopping here keeps the loop from trying the same one for ever.
            if (Profile()->Rings >= budget) return;
        }
    }

    Person m_person;
    std::filesystem::path m_folder;
    // The one source of chance in this class. An additional draw anywhere shifts all later ones
    // and so changes the whole career of a seed.
    std::minstd_rand m_chance;
    std::map<std::string, int> m_tries;
    GameStart* m_game = nullptr;
};

} // namespace Krell

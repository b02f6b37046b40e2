#include "game/runscreens/results/results_page.h"
#include "engine/base/format.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/platform.h"
#include "game/foundation/text_of.h"
#include "game/menus/ladder/xp_progress_manager.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/friends/leaderboard_controller.h"
#include "game/profile/progression/counting.h"
#include "game/profile/progression/mission_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state.h"
#include "game/run/game_flow.h"
#include "game/run/scoring.h"
#include "game/runner/team/character_loader.h"
#include "game/runscreens/results/distance_bar_handler.h"
#include "game/store/vendor.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/ui/widgets/value_converters.h"
#include "game/vaz/server_dispatch.h"

namespace Krell {

DESCRIBE(ResultsPage, MenuPage)
{
    MEMBERS(m_onFreeRunScores, m_onEventScores, m_onResetCounters, m_onStartCounters, m_onNextClicked, m_onDoubleRings,
            m_onNewBestScore, m_eventMovingObjects, m_eventVerticalMovingAmount, ScoreCounterValue)
    MEMBERS(GotoNextScreen, ShowFriendsLeaderboard, WatchAdvertToDoubleRings, ResetCounters, StartCounters,
            SkipCounters, CelebrateBestScore)
    READONLY(ScoreValue, ScoreValue)
    READONLY(ScoreValueFromDistance, ScoreValueFromDistance)
    READONLY(ScoreValueFromEnemies, ScoreValueFromEnemies)
    READONLY(ScoreValueFromCombo, ScoreValueFromCombo)
    READONLY(ScoreValueFromRest, ScoreValueFromRest)
    READONLY(PreviousBestScore, PreviousBestScore)
    READONLY(BestScoreDisplay, BestScoreDisplay)
    READONLY(GlobalMultiplier, GlobalMultiplier)
    READONLY(GlobalMultiplierAsMultiplier, GlobalMultiplierAsMultiplier)
    READONLY(GlobalMultiplierAsPercentageString, GlobalMultiplierAsPercentageString)
    READONLY(PlayerLevel, PlayerLevel)
    READONLY(PlayerLevelAsString, PlayerLevelAsString)
    READONLY(Distance, Distance)
    READONLY(RingsValue, RingsValue)
    READONLY(RingsBankedValue, RingsBankedValue)
    READONLY(PreviousRingsValue, PreviousRingsValue)
    READONLY(GRNThisRun, GRNThisRun)
    READONLY(DidCollectGarnetRings, DidCollectGarnetRings)
    READONLY(DidCollectRings, DidCollectRings)
    READONLY(CanDoubleRings, CanDoubleRings)
    READONLY(CanWatchAdvertToDoubleRings, CanWatchAdvertToDoubleRings)
    READONLY(IsMultiplierSpriteUsed, IsMultiplierSpriteUsed)
    READONLY(SpriteMultiplierImage, SpriteMultiplierImage)
    READONLY(SpriteMultiplierColor, SpriteMultiplierColor)
    READONLY(SpriteMultiplierValue, SpriteMultiplierValue)
    READONLY(SpriteMultiplierValueAsPercentageString, SpriteMultiplierValueAsPercentageString)
    READONLY(IsRingsSpriteUsed, IsRingsSpriteUsed)
    READONLY(SpriteRingsImage, SpriteRingsImage)
    READONLY(SpriteRingsColor, SpriteRingsColor)
    READONLY(SpriteRingsValue, SpriteRingsValue)
    READONLY(SpriteRingsValueAsPercentageString, SpriteRingsValueAsPercentageString)
    READONLY(IsFreeRun, IsFreeRun)
    READONLY(EventTitle, EventTitle)
    READONLY(EventInfo, EventInfo)
    READONLY(EventGoal, EventGoal)
    READONLY(MultiplierNeeded, MultiplierNeeded)
    PRIVATE_MEMBERS(Event_StartRunning)
}

// --- the page --------------------------------------------------------------------------------------------------------

void ResultsPage::OnCreate()
{
    MenuPage::OnCreate();
    for (auto& object : m_eventMovingObjects) m_places.push_back(object ? object->LocalPosition() : Vector3());
    QXEventDispatch::RegisterInterest("StartRunning", this);
}

// The page outlives the run: what was offered for the last one is over.
void ResultsPage::Event_StartRunning()
{
    ++m_runs;
    m_ringDisplayTotalMultiplier = 1;
    m_watchedAdvertToDoubleRings = false;
}

void ResultsPage::Show(const Value& parameters)
{
    SpriteInventory::GetEquippedBehaviour<GlobalMultiplierBehaviour>(m_multiplierSprite);
    SpriteInventory::GetEquippedBehaviour<RingMultiplierBehaviour>(m_ringsSprite);
    m_theEvent = *EventsController::m_eventRunEnded;
    MenuPage::Show(parameters);
    PlaceForEvent();
    (m_theEvent ? m_onEventScores : m_onFreeRunScores).Fire();
    if (auto friends = LeaderboardController::Instance()) friends->RequestFetchFriendsLeaderboard(0);
}

void ResultsPage::PlaceForEvent()
{
    for (size_t i = 0; i < m_eventMovingObjects.size(); ++i)
        if (auto& object = m_eventMovingObjects[i])
            object->SetLocalPosition(m_places[i] + Vector3(0, m_theEvent ? m_eventVerticalMovingAmount : 0, 0));
}

// Who only looks at the leaderboard comes back to the final values.
void ResultsPage::Hide()
{
    MenuPage::Hide();
    if (MenuSystem::Instance().NextPageID() != int32_t(MenuPageIdentifier::leaderboards)) m_refreshScores = true;
}

void ResultsPage::GotoNextScreen()
{
    if (m_theEvent) {
        CharacterLoader::Instance()->SetRegularCharacterLineUp();
        if (!GameFlow::Instance()->HasQuitFromRun() && ServerDispatch::IsServerOnline()) {
            MenuSystem::Instance().MoveToPage(MenuPageIdentifier::Events_Info, true);
            return m_onNextClicked.Fire();
        }
    }
    auto missions = MissionManager::Instance();
    bool hasPrize = missions && missions->IsActive() && missions->PrepareForResults();
    MenuSystem::Instance().MoveToPage(hasPrize ? MenuPageIdentifier::mission_prize : MenuPageIdentifier::landing, true);
    m_onNextClicked.Fire();
}

void ResultsPage::ShowFriendsLeaderboard() { MenuSystem::Instance().MoveToPage(MenuPageIdentifier::leaderboards); }

// --- counting --------------------------------------------------------------------------------------------------------

static int64_t ScoreOfRun() { return Scoring::NotNull() ? Scoring::Instance()->GetTotalScore() : 0; }

void ResultsPage::ResetCounters()
{
    if (!m_refreshScores) return;
    m_hasCelebrated = false;
    m_onResetCounters.Fire();
}
void ResultsPage::StartCounters()
{
    if (!m_refreshScores) SkipCounters();
    m_onStartCounters.Fire();
    m_refreshScores = false;
}
void ResultsPage::SkipCounters()
{
    for (auto& counter : Owner().GetAllBelow<IntCounter>(true)) counter->SkipCounter();
    for (auto& bar : Owner().GetAllBelow<DistanceBarHandler>()) bar->SkipCounter();
}
void ResultsPage::CelebrateBestScore()
{
    bool isBest = PreviousBestScore() > 0 && Scoring::Instance()->NewBestScore(); // the first run beats nobody
    if (isBest && !std::exchange(m_hasCelebrated, true)) m_onNewBestScore.Fire();
}

// --- twice the rings -------------------------------------------------------------------------------------------------

void ResultsPage::WatchAdvertToDoubleRings()
{
    if (!CanWatchAdvertToDoubleRings()) return;
    m_watchedAdvertToDoubleRings = true;
    DialogSystem::Instance().CloseAllPages();
    PurchaseContext purchase(Vendor::ProductNames::DoubleRings);
    purchase.Quantity = RingsBankedValue();
    purchase.PayWithIncentivisedAd = true;
    purchase.AdFullscreenPlacement = AdFullscreenPlacement::ResultsMenu;
    Vendor::Instance()->AttemptPurchase(
        purchase, [page = Ref<ResultsPage>(this), run = m_runs](bool success, PlayerStateWriter*, auto&) {
            if (!page || page->m_runs != run) return true; // it shows another one by now
            page->m_watchedAdvertToDoubleRings = success;
            if (!success) return true;
            page->m_ringDisplayTotalMultiplier *= 2;
            if (!page->IsHidden()) page->m_onDoubleRings.Fire(); // he may have gone on
            return true;
        });
}
bool ResultsPage::CanWatchAdvertToDoubleRings() const
{
    auto vendor = Vendor::Instance();
    return !m_watchedAdvertToDoubleRings && vendor && vendor->CanPurchaseWithIncentivisedVideoAd();
}
bool ResultsPage::CanDoubleRings() const { return !Platform::IsVuzuzeVadirivi() && DidCollectRings(); }

// --- values ----------------------------------------------------------------------------------------------------------

static int64_t ScoredBy(ScoreCriteria criteria)
{
    auto scoring = Scoring::Instance();
    return scoring ? scoring->GetTotalScoreFromCriteria(criteria) : 0;
}

int64_t ResultsPage::ScoreValue() const { return MultiplierNeeded() ? ScoreOfRun() : m_theEvent->OwnScore(); }
int64_t ResultsPage::ScoreValueFromDistance() const { return ScoredBy(ScoreCriteria::DistanceCovered); }
int64_t ResultsPage::ScoreValueFromEnemies() const { return ScoredBy(ScoreCriteria::EnemiesDestroyed); }
int64_t ResultsPage::ScoreValueFromCombo() const { return ScoredBy(ScoreCriteria::Combo); }
int64_t ResultsPage::ScoreValueFromRest() const
{
    return ScoreOfRun() - ScoreValueFromDistance() - ScoreValueFromEnemies() - ScoreValueFromCombo();
}
int64_t ResultsPage::PreviousBestScore() const
{
    return Scoring::NotNull() ? Scoring::Instance()->PreviousBestScore() : 0;
}
int64_t ResultsPage::BestScoreDisplay() const { return std::max(PreviousBestScore(), ScoreCounterValue); }

float ResultsPage::GlobalMultiplier() const
{
    auto profile = PlayerState::Instance();
    if (!profile) return 0;
    auto scoring = Scoring::Instance();
    return profile->Values().GlobalMultiplier + (scoring ? scoring->TurboBoostScoreForThisRunOnly() : 0);
}
std::string ResultsPage::GlobalMultiplierAsMultiplier() const { return TimesText(GlobalMultiplier()); }
std::string ResultsPage::GlobalMultiplierAsPercentageString() const
{
    return PlayerState::Instance() ? XPProgressManager::GlobalMultiplierAsPercentageString() : "0";
}
int ResultsPage::PlayerLevel() const
{
    auto profile = PlayerState::Instance();
    return profile ? profile->GetXPLevel() + 1 : 0;
}

std::string ResultsPage::PlayerLevelAsString() const
{
    if (!PlayerState::Instance()) return "Level 99 Multiplier";
    return TextOf(LanguageStringIdentifier::LABEL_LEVEL_MULTIPLIER, PlayerLevel());
}
std::string ResultsPage::Distance() const
{
    return TextOf(LanguageStringIdentifier::TEXT_RESULT_DISTANCE, NumberText(Counted(PlayerStat::DistanceRun_Run)));
}

int ResultsPage::RingsValue() const
{
    auto profile = PlayerState::Instance();
    return profile ? profile->Values().Rings : 0;
}
int ResultsPage::RingsBankedValue() const
{
    return int(Counted(PlayerStat::RingsBanked_Run)) * m_ringDisplayTotalMultiplier;
}
int ResultsPage::PreviousRingsValue() const { return RingsValue() - int(Counted(PlayerStat::RingsBanked_Run)); }
int ResultsPage::GRNThisRun() const { return int(Counted(PlayerStat::GRNCollected_Run)); }
bool ResultsPage::DidCollectRings() const { return int32_t(Counted(PlayerStat::RingsBanked_Run)) > 0; }

// --- the event -------------------------------------------------------------------------------------------------------

std::string ResultsPage::EventTitle() const { return m_theEvent ? m_theEvent->Title() : ""; }
std::string ResultsPage::EventInfo() const { return m_theEvent ? m_theEvent->Info() : ""; }
std::string ResultsPage::EventGoal() const { return m_theEvent ? m_theEvent->Goal() : ""; }
bool ResultsPage::MultiplierNeeded() const
{
    auto* criteria = m_theEvent ? m_theEvent->Def().Criteria() : nullptr;
    return !m_theEvent || (criteria && criteria->m_type == MissionCriteria::CriteriaType::CriteriaScore);
}

// --- companions ------------------------------------------------------------------------------------------------------

static Asset<Picture> ImageOf(const Ref<SpriteInstance>& companion)
{
    return companion ? companion->DisplayImage() : nullptr;
}
static Colour ColourOf(const Ref<SpriteInstance>& companion)
{
    return companion ? companion->PrimaryColour() : Colour(0, 0, 0);
}
template<class T> static Ref<T> AbilityOf(const Ref<SpriteInstance>& companion)
{
    return companion ? companion->Behaviour().template As<T>() : nullptr;
}

Asset<Picture> ResultsPage::SpriteMultiplierImage() const { return ImageOf(m_multiplierSprite); }
Colour ResultsPage::SpriteMultiplierColor() const { return ColourOf(m_multiplierSprite); }
float ResultsPage::SpriteMultiplierValue() const
{
    auto ability = AbilityOf<GlobalMultiplierBehaviour>(m_multiplierSprite);
    return ability ? ability->GetExtraMultiplier(*m_multiplierSprite) : 0;
}
std::string ResultsPage::SpriteMultiplierValueAsPercentageString() const
{
    return BonusText(1 + SpriteMultiplierValue());
}
Asset<Picture> ResultsPage::SpriteRingsImage() const { return ImageOf(m_ringsSprite); }
Colour ResultsPage::SpriteRingsColor() const { return ColourOf(m_ringsSprite); }
float ResultsPage::SpriteRingsValue() const
{
    auto ability = AbilityOf<RingMultiplierBehaviour>(m_ringsSprite);
    return ability ? ability->GetMultiplier(*m_ringsSprite) : 0;
}
std::string ResultsPage::SpriteRingsValueAsPercentageString() const { return BonusText(1 + SpriteRingsValue()); }

} // namespace Krell

#include "game/runscreens/hud/gameplay_hud.h"
#include "game/devtools/debugmenu/debug_status_bar.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/progression/counting.h"
#include "game/profile/progression/mission.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state.h"
#include "game/run/lungeing.h"
#include "game/run/scoring.h"
#include "game/runner/team/team.h"
#include "game/runscreens/hud/hud_labels.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"

namespace Krell {

DESCRIBE(GameplayHud, OverlayPage)
{
    MEMBERS(m_onLungeFilled, m_onLungeRestoreFilledState, m_onLungeActivated, m_onLungeEnded, m_onMissionCompleted,
            m_onEventCompleted, m_onHighscoreReached, m_onHideHighScoreBadge, m_onDoubleScoreModeStart,
            m_onDoubleScoreModeEnd, m_distanceLabel, m_garnetRings)
    MEMBERS(LungeFill, MissionText, EventHeaderText, EventText)
    MEMBERS(Section, Speed, RunningTime, DifficultyTime, DifficultyTimeAtGenerationPoint, Difficulty,
            DifficultyAtGenerationPoint)
    MEMBER_AS(PlayerState, m_playerState)
    READONLY(CurrentScore, CurrentScore)
    READONLY(CurrentRings, CurrentRings)
    READONLY(CurrentGarnetRings, CurrentGarnetRings)
    READONLY(BaseGlobalMultiplier, BaseGlobalMultiplier)
    READONLY(UpdatedGlobalMultiplier, UpdatedGlobalMultiplier)
    READONLY(ScoreDoublerModeRemaining, ScoreDoublerModeRemaining)
    READONLY(MagnetRemaining, MagnetRemaining)
    READONLY(ShieldRemaining, ShieldRemaining)
    READONLY(IsScoreDoublerOn, IsScoreDoublerOn)
    READONLY(IsMagnetOn, IsMagnetOn)
    READONLY(IsShieldOn, IsShieldOn)
    READONLY(IsMultiplierSpriteUsed, IsMultiplierSpriteUsed)
    READONLY(SpriteMultiplierImage, SpriteMultiplierImage)
    READONLY(SpriteMultiplierColor, SpriteMultiplierColor)
    READONLY(SpriteMultiplierValue, SpriteMultiplierValue)
    READONLY(SpriteMultiplierValueAsPercentageString, SpriteMultiplierValueAsPercentageString)
    READONLY(ProgressEventIsActive, ProgressEventIsActive)
    READONLY(CurrentEvent, CurrentEvent)
    READONLY(CurrentEventScore, CurrentEventScore)
    READONLY(EventScoreOverThousand, EventScoreOverThousand)
    READONLY(EventUsingSprite, EventUsingSprite)
    PRIVATE_MEMBERS(Event_StartRunning, Event_EndRunning, Event_OnLungeFilled, Event_OnLungeActivated,
                    Event_OnLungeEnded, Event_ShowMissionCompleted, Event_ShowEventCompleted,
                    Event_DoubleScoreModeStarted, Event_DoubleScoreModeEnded)
}

static constexpr const char* EventsWhileShown[] = {
    "OnLungeFilled",      "OnLungeActivated",       "OnLungeEnded",        "ShowMissionCompleted",
    "ShowEventCompleted", "DoubleScoreModeStarted", "DoubleScoreModeEnded"};

// --- the page --------------------------------------------------------------------------------------------------------

void GameplayHud::OnStart()
{
    OverlayPage::OnStart();
    DebugStatusBar::s_gameplayHUD = Ref(this);
    m_baseMultiplierString = m_updatedMultiplierString = CachedStringFormatFloat(TimesText("{0}"), NumberSigns());
    m_distanceMetersFormatted =
        CachedStringFormatInt(TextOf(LanguageStringIdentifier::TEXT_METRES, "{0:n0}"), NumberSigns());
    m_distanceKilometersFormatted =
        CachedStringFormatInt(TextOf(LanguageStringIdentifier::LABEL_DISTANCE_TARGET, "{0}"));
    // For good: a run may begin, and be given up in a tunnel, while the page is hidden.
    for (auto* event : {"StartRunning", "EndRunning"}) QXEventDispatch::RegisterInterest(event, this);
}

void GameplayHud::Show(const Value& parameters)
{
    OverlayPage::Show(parameters);
    for (auto* event : EventsWhileShown) QXEventDispatch::RegisterInterest(event, this);
    FollowLunge();
    if (LungeFill == 1) {
        m_isLungeAglow = true;
        m_onLungeRestoreFilledState.Fire();
    }
    if (m_friendScorePendingToOpen) OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::ingame_friend_score);
    if (!m_spriteInstance)
        m_globalMultiplierBehaviour =
            SpriteInventory::GetEquippedBehaviour<GlobalMultiplierBehaviour>(m_spriteInstance);
}

void GameplayHud::Hide()
{
    OverlayPage::Hide();
    m_spriteInstance = nullptr;
    m_globalMultiplierBehaviour = nullptr;
}

void GameplayHud::HideComplete()
{
    OverlayPage::HideComplete();
    for (auto* event : EventsWhileShown) QXEventDispatch::UnregisterInterest(event, this);
    auto& overlays = OverlaySystem::Instance();
    if (!overlays.IsOpen(OverlayPageIdentifier::ingame_friend_score)) return;
    overlays.HidePage(OverlayPageIdentifier::ingame_friend_score);
    m_friendScorePendingToOpen = m_running;
}

// --- each frame ------------------------------------------------------------------------------------------------------

void GameplayHud::OnFrame()
{
    if (IsHidden()) return;
    auto team = Team::Instance();
    if (auto runner = team ? team->CurrentCharacter() : nullptr) FollowRunner(*runner);
    ShowCollectedGarnetRings();
}

void GameplayHud::FollowRunner(const Character& runner)
{
    int distance = int(Counted(PlayerStat::DistanceRun_Run));
    if (m_distanceLabel)
        m_distanceLabel->Distance = distance > 9999 ? m_distanceKilometersFormatted.GetString(distance / 1000)
                                                    : m_distanceMetersFormatted.GetString(distance);
    FollowLunge();
    m_magnet.Follow(runner.IsInMagnetMode() ? runner.MagnetModeTimeLeft() : 0);
    m_shield.Follow(runner.IsInShieldMode() ? runner.ShieldModeTimeLeft() : 0);
}

// A lunge may end while the page is hidden, and one that is cut short tells nobody.
void GameplayHud::FollowLunge()
{
    auto lungeing = Lungeing::Instance();
    if (!lungeing) return;
    LungeFill = lungeing->GetChargeProgress();
    if (m_isLungeAglow && lungeing->CurrentState() == Lungeing::State::Filling) Event_OnLungeEnded();
}

void GameplayHud::Timer::Follow(float seconds)
{
    left = std::max(seconds, 0.f);
    longest = left > 0 ? std::max(left, longest) : 0;
}

void GameplayHud::ShowCollectedGarnetRings()
{
    int count = CurrentGarnetRings();
    if (count == m_garnetRingsShown || !m_garnetRings) return;
    m_garnetRings->SetActive(false); // its labels and motions begin anew
    m_garnetRings->SetActive(count > 0);
    m_garnetRingsShown = count;
}

// --- the run ---------------------------------------------------------------------------------------------------------

void GameplayHud::Event_StartRunning()
{
    m_highScoreReached = false;
    m_running = true;
    Event_OnLungeEnded();
}

void GameplayHud::Event_EndRunning(const Value&, const Value&)
{
    Event_OnLungeEnded();
    if (m_highScoreReached) m_onHideHighScoreBadge.Fire();
    m_running = false;
    OverlaySystem::Instance().HideInGameOverlays(); // the track is gone at once, the results take a moment
    m_friendScorePendingToOpen = false;
}

void GameplayHud::Event_OnLungeFilled()
{
    m_isLungeAglow = true;
    m_onLungeFilled.Fire();
}
void GameplayHud::Event_OnLungeActivated()
{
    m_isLungeAglow = true;
    m_onLungeActivated.Fire();
}
void GameplayHud::Event_OnLungeEnded()
{
    m_isLungeAglow = false;
    m_onLungeEnded.Fire();
}

void GameplayHud::Event_ShowMissionCompleted(Mission* mission)
{
    MissionText = mission ? mission->Description() : "";
    m_onMissionCompleted.Fire();
}
void GameplayHud::Event_ShowEventCompleted(const std::string& header, const std::string& text)
{
    EventHeaderText = header;
    EventText = text;
    m_onEventCompleted.Fire();
}

// --- values ----------------------------------------------------------------------------------------------------------

int64_t GameplayHud::CurrentScore()
{
    auto scoring = Scoring::Instance();
    if (!scoring) return 0;
    int64_t score = scoring->GetTotalScore(), best = scoring->PreviousBestScore();
    if (m_running && scoring->CanBeBestScore() && !m_highScoreReached && best < score) {
        m_highScoreReached = true;
        if (best > 0) m_onHighscoreReached.Fire(); // the first run beats nobody
    }
    return score;
}

int GameplayHud::CurrentRings() const { return Scoring::NotNull() ? Scoring::Instance()->CurrentHeldRings() : 0; }

// Those since the last revive are not in the profile yet; of the others some may have been spent on it.
int GameplayHud::CurrentGarnetRings() const
{
    int64_t collected = Counted(PlayerStat::GRNCollected_Run),
            pending = Counted(PlayerStat::GRNCollected_BetweenRevives);
    auto profile = PlayerState::Instance();
    return int(pending + std::min<int64_t>(collected - pending, profile ? profile->GetGarnetRings() : 0));
}

static float ProfileMultiplier()
{
    auto profile = PlayerState::Instance();
    return profile ? profile->Values().GlobalMultiplier : 1;
}

float GameplayHud::FullMultiplier() const
{
    float full = ProfileMultiplier() + SpriteMultiplierValue();
    if (auto scoring = Scoring::Instance()) full += scoring->TurboBoostScoreForThisRunOnly();
    auto team = Team::Instance();
    auto runner = team ? team->CurrentCharacter() : nullptr;
    return runner && runner->IsInScoreDoublerMode() ? full * 2 : full;
}

const std::string& GameplayHud::BaseGlobalMultiplier() { return m_baseMultiplierString.GetString(ProfileMultiplier()); }
const std::string& GameplayHud::UpdatedGlobalMultiplier()
{
    return m_updatedMultiplierString.GetString(FullMultiplier());
}

float GameplayHud::ScoreDoublerModeRemaining() const
{
    auto team = Team::Instance();
    auto runner = team ? team->CurrentCharacter() : nullptr;
    return runner && runner->IsInScoreDoublerMode() ? std::max(runner->ScoreDoublerModeRemaining(), 0.f) : 0;
}

Asset<Picture> GameplayHud::SpriteMultiplierImage() const
{
    return m_spriteInstance ? m_spriteInstance->DisplayImage() : nullptr;
}
Colour GameplayHud::SpriteMultiplierColor() const
{
    return m_spriteInstance ? m_spriteInstance->PrimaryColour() : Colour(0, 0, 0);
}
float GameplayHud::SpriteMultiplierValue() const
{
    return m_spriteInstance && m_globalMultiplierBehaviour
               ? m_globalMultiplierBehaviour->GetExtraMultiplier(*m_spriteInstance)
               : 0;
}
std::string GameplayHud::SpriteMultiplierValueAsPercentageString() const
{
    return BonusText(1 + SpriteMultiplierValue());
}

// --- the event -------------------------------------------------------------------------------------------------------

bool GameplayHud::ProgressEventIsActive() const
{
    auto events = EventsController::Instance();
    auto& event = *EventsController::m_lastActiveEvent;
    return events && events->HasEnrolledEvent() && event && event->GetNumProgressRewards() > 0;
}
std::string GameplayHud::CurrentEvent() const
{
    auto events = EventsController::Instance();
    return events ? events->GetEnrolledEventTitle() : "";
}
int GameplayHud::CurrentEventScore() const
{
    auto& event = *EventsController::m_lastActiveEvent;
    return event ? event->Progress() : 0;
}
bool GameplayHud::EventScoreOverThousand() const
{
    auto& event = *EventsController::m_lastActiveEvent;
    return event && event->GetLocalPlayerScore() >= 1000;
}
bool GameplayHud::EventUsingSprite() const
{
    auto& event = *EventsController::m_lastActiveEvent;
    Ref<SpriteInstance> companion;
    return event && event->HasSpecialBoss() && SpriteInventory::GetEquippedBehaviour<BossDamageMultiplier>(companion);
}

} // namespace Krell

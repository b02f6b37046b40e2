// GameplayHud: the page over a run: score, distance, rings, power-ups and the lunge meter. The scene binds its widgets
// to the properties below, and its callback lists play the motions of each moment.
//
// Everything is asked of the run when it is read; whoever is missing counts as nothing.
#pragma once
#include "game/foundation/cached_text.h"
#include "game/profile/companions/sprite_behaviours.h"
#include "game/ui/gui_group.h"

namespace Velox::Player {
class Character;
}

namespace Krell {

class DistanceRunLabel;
class Mission;

class GameplayHud : public OverlayPage {
    TYPE(GameplayHud)
public:
    int64_t CurrentScore();   // each reading also looks whether the best score is beaten
    int CurrentRings() const; // held, not yet banked
    int CurrentGarnetRings() const;
    const std::string& BaseGlobalMultiplier();    // "x2", of the profile
    const std::string& UpdatedGlobalMultiplier(); // with all that adds to it just now

    // 1 to 0 while they last, else 0
    float ScoreDoublerModeRemaining() const;
    float MagnetRemaining() const { return m_magnet.Share(); }
    float ShieldRemaining() const { return m_shield.Share(); }
    bool IsScoreDoublerOn() const { return ScoreDoublerModeRemaining() > 0; }
    bool IsMagnetOn() const { return MagnetRemaining() > 0; }
    bool IsShieldOn() const { return ShieldRemaining() > 0; }

    // The companion that raises the multiplier.
    bool IsMultiplierSpriteUsed() const { return bool(m_spriteInstance); }
    Asset<Picture> SpriteMultiplierImage() const;
    Colour SpriteMultiplierColor() const;
    float SpriteMultiplierValue() const;
    std::string SpriteMultiplierValueAsPercentageString() const;

    // The event that the run belongs to.
    bool ProgressEventIsActive() const; // and pays for progress
    std::string CurrentEvent() const;
    int CurrentEventScore() const;
    bool EventScoreOverThousand() const;
    bool EventUsingSprite() const; // a companion that helps against its boss

    void Show(const Value& parameters = {}) override;
    void Hide() override;
    void HideComplete() override;
    void OnStart() override;
    void OnFrame() override;

private:
    friend class DebugStatusBar; // shows the Section
    // What is left of a mode, as a share of the longest time seen since it began.
    struct Timer {
        float left = 0, longest = 0;
        void Follow(float seconds);
        float Share() const { return longest > 0 ? left / longest : 0; }
    };
    float FullMultiplier() const;
    void FollowRunner(const Velox::Player::Character& runner);
    void FollowLunge();
    void ShowCollectedGarnetRings();
    void Event_StartRunning();
    void Event_EndRunning(const Value& writer, const Value& reason);
    void Event_OnLungeFilled();
    void Event_OnLungeActivated();
    void Event_OnLungeEnded();
    void Event_ShowMissionCompleted(Mission* mission);
    void Event_ShowEventCompleted(const std::string& header, const std::string& text);
    void Event_DoubleScoreModeStarted() { m_onDoubleScoreModeStart.Fire(); }
    void Event_DoubleScoreModeEnded() { m_onDoubleScoreModeEnd.Fire(); }

    CallbackList m_onLungeFilled, m_onLungeRestoreFilledState, m_onLungeActivated, m_onLungeEnded;
    CallbackList m_onMissionCompleted, m_onEventCompleted;
    CallbackList m_onHighscoreReached, m_onHideHighScoreBadge, m_onDoubleScoreModeStart, m_onDoubleScoreModeEnd;
    Ref<DistanceRunLabel> m_distanceLabel;
    Ref<SceneObject> m_garnetRings; // shown from the first premium ring on

    float LungeFill = 0;                    // 0 to 1
    bool m_isLungeAglow = false;            // the meter shows a lunge that waits or is under way
    std::string MissionText;                // of the mission just completed
    std::string EventHeaderText, EventText; // of the event's goal just reached
    bool m_running = false, m_highScoreReached = false, m_friendScorePendingToOpen = false;
    Ref<SpriteInstance> m_spriteInstance;
    Ref<GlobalMultiplierBehaviour> m_globalMultiplierBehaviour;
    Timer m_magnet, m_shield;
    int m_garnetRingsShown = 0;
    CachedStringFormatFloat m_baseMultiplierString, m_updatedMultiplierString;
    // For developers; whoever has something to tell writes them.
    std::string Section, Speed, RunningTime, DifficultyTime, DifficultyTimeAtGenerationPoint, Difficulty,
        DifficultyAtGenerationPoint, m_playerState;
    CachedStringFormatInt m_distanceMetersFormatted, m_distanceKilometersFormatted;
};

} // namespace Krell

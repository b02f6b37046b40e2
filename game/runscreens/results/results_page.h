// ResultsPage: what the last run has brought, and where it leads. The page stays loaded; its scene counts the values up
// once after each run:
//
//     shown → ResetCounters → StartCounters → one counter starts the next; a tap is SkipCounters → GotoNextScreen
#pragma once
#include "game/profile/companions/sprite_behaviours.h"
#include "game/ui/gui_group.h"

namespace Krell {

class Event;

class ResultsPage : public MenuPage {
    TYPE(ResultsPage)
public:
    // --- for the page's buttons and callbacks
    void GotoNextScreen();
    void ShowFriendsLeaderboard();
    void WatchAdvertToDoubleRings();
    void ResetCounters();
    void StartCounters();
    void SkipCounters();       // all of them to their ends
    void CelebrateBestScore(); // when the counting score passes the best one, or has ended; once after each run

    // --- score
    int64_t ScoreValue() const;
    int64_t ScoreValueFromDistance() const;
    int64_t ScoreValueFromEnemies() const;
    int64_t ScoreValueFromCombo() const;
    int64_t ScoreValueFromRest() const; // what the other three leave: rings, orbs, springs, near misses ...
    int64_t PreviousBestScore() const;
    int64_t BestScoreDisplay() const; // rises with the counting score
    float GlobalMultiplier() const;
    std::string GlobalMultiplierAsMultiplier() const;
    std::string GlobalMultiplierAsPercentageString() const;
    int PlayerLevel() const; // from 1
    std::string PlayerLevelAsString() const;
    std::string Distance() const; // as a text

    // --- rings
    int RingsValue() const; // what the player has now
    int RingsBankedValue() const;
    int PreviousRingsValue() const;
    int GRNThisRun() const;
    bool DidCollectGarnetRings() const { return GRNThisRun() > 0; }
    bool DidCollectRings() const;
    bool CanDoubleRings() const;
    bool CanWatchAdvertToDoubleRings() const;

    // --- companions that helped
    bool IsMultiplierSpriteUsed() const { return bool(m_multiplierSprite); }
    Asset<Picture> SpriteMultiplierImage() const;
    Colour SpriteMultiplierColor() const;
    float SpriteMultiplierValue() const;
    std::string SpriteMultiplierValueAsPercentageString() const;
    bool IsRingsSpriteUsed() const { return bool(m_ringsSprite); }
    Asset<Picture> SpriteRingsImage() const;
    Colour SpriteRingsColor() const;
    float SpriteRingsValue() const;
    std::string SpriteRingsValueAsPercentageString() const;

    // --- the event, after a run that belonged to one
    bool IsFreeRun() const { return !m_theEvent; }
    std::string EventTitle() const;
    std::string EventInfo() const;
    std::string EventGoal() const;
    bool MultiplierNeeded() const; // the score counts

    void Show(const Value& parameters = {}) override;
    void Hide() override;
    void OnCreate() override;

private:
    void PlaceForEvent();
    void Event_StartRunning();

    CallbackList m_onFreeRunScores, m_onEventScores, m_onResetCounters, m_onStartCounters, m_onNextClicked,
        m_onDoubleRings, m_onNewBestScore;
    std::vector<Ref<SceneObject>> m_eventMovingObjects;
    std::vector<Vector3> m_places; // theirs, as authored
    float m_eventVerticalMovingAmount = 0;
    int64_t ScoreCounterValue = 0; // where the counter stands; written by a binding
    int m_ringDisplayTotalMultiplier = 1;
    int m_runs = 0; // that have begun
    bool m_watchedAdvertToDoubleRings = false, m_refreshScores = true, m_hasCelebrated = false;
    std::shared_ptr<Event> m_theEvent; // whose run has just ended
    Ref<SpriteInstance> m_multiplierSprite, m_ringsSprite;
};

} // namespace Krell

// Achievements of the platform. The manager loads which there are and how far the player has come; what measures his
// progress is added to them by the game:
//
//     achievements.AddBehaviour("thousand_rings", 1000, onRunEnded, [] { return Rings::Total(); }, 0);
#pragma once
#include "engine/base/signal.h"
#include "game/core/process_manager.h"
#include "game/gameservices/social_platform.h"

namespace Ostrel::GameServices {

class Achievement : public Object {
    TYPE(Achievement)
public:
    using Tracker = std::function<int()>;
    static constexpr double MaxPercent = 100.0;

    explicit Achievement(std::string platformID) : m_platformID(std::move(platformID)) {}
    // Evaluated at each event until it is complete; then the callback is told that it has left the event.
    Achievement(std::string platformID, float target, float prerequisiteTarget, Signal<>& evaluateOn, Tracker tracker,
                std::function<void()> cleanupCallback);
    // This one stays with its event, and is quiet there once the platform has it as complete.
    void AddBehaviour(int target, Signal<>& evaluateOn, Tracker trackerFunction, int prerequisiteTarget);

    void SyncPlatformValues(float percentageProgress, bool reportedComplete);
    bool ReportedComplete() const { return m_reportedComplete; }
    void ReportProgress(); // one report at a time; whoever asks meanwhile causes one more behind it

    virtual void TrackProgress();
    virtual void Evaluate();
    virtual void Cleanup(bool onlyIfComplete);
    virtual void OnLogin();
    virtual void OnTeardown() { Cleanup(false); }

private:
    void ListenTo(Signal<>& evaluateOn);
    void OnReported(bool success, bool complete);

    std::string m_platformID;
    float m_target = 0, m_prerequisiteTarget = 0; // below the latter nothing is reported
    float m_progress = 0;                         // as tracked; after a sync the platform's percentage
    Tracker m_tracker;                            // none: complete as soon as it is evaluated
    std::function<void()> m_cleanupCallback;
    std::vector<Connection> m_events;
    bool m_reportedComplete = false, m_currentlyReporting = false, m_reportIsQueued = false;
};

class AchievementsManager : public Object, public ISystem {
    TYPE(AchievementsManager)
public:
    using Map = std::map<std::string, std::unique_ptr<Achievement>>;

    AchievementsManager();
    Signal<> OnPlatformSyncComplete; // also when nobody is signed in; never when the platform has no achievements

    const Map& Achievements() const { return m_achievements; }
    void AddBehaviour(const std::string& achievementID, int target, Signal<>& evaluateOn,
                      Achievement::Tracker trackerFunction, int prerequisiteTarget);

private:
    void Initialise();
    void Shutdown();
    template<class T> std::function<void(T)> WhileRunning(void (AchievementsManager::*answer)(T));
    void OnDescriptions(std::vector<std::string> ids);
    void OnStates(std::vector<AchievementState> states);

    Map m_achievements;
    int m_session = 0; // answers to an earlier one are dropped
};

} // namespace Ostrel::GameServices

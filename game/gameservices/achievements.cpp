/*
 * Follows the player's progress towards platform achievements and reports it. The manager loads
 * the known ids, then their states, and fires OnPlatformSyncComplete; from then on AddBehaviour
 * can give an achievement its target, tracker and signal. Each firing of such a signal runs
 * Evaluate, which reads the tracker, reports, and drops the listeners once the target is reached.
 * A session number keeps late answers from reaching a manager that has since been shut down or
 * started again.
 */
#include "game/gameservices/achievements.h"
#include "game/core/output.h"

namespace Ostrel::GameServices {

DESCRIBE(Achievement) {}
DESCRIBE(AchievementsManager) {}

// --- an achievement --------------------------------------------------------------------------------------------------

Achievement::Achievement(std::string platformID, float target, float prerequisiteTarget, Signal<>& evaluateOn,
                         Tracker tracker, std::function<void()> cleanupCallback)
    : m_platformID(std::move(platformID)), m_target(std::abs(target)), m_prerequisiteTarget(prerequisiteTarget),
      m_tracker(std::move(tracker)), m_cleanupCallback([this, cleanupCallback] {
          m_events.clear();
          if (cleanupCallback) cleanupCallback();
      })
{
    ListenTo(evaluateOn);
}

// A second call replaces target, tracker and prerequisite but adds its signal to the earlier ones,
// which then evaluate the new tracker as well.
void Achievement::AddBehaviour(int target, Signal<>& evaluateOn, Tracker trackerFunction, int prerequisiteTarget)
{
    m_target = std::abs(float(target));
    m_prerequisiteTarget = float(prerequisiteTarget);
    m_tracker = std::move(trackerFunction);
    ListenTo(evaluateOn);
}
void Achievement::ListenTo(Signal<>& evaluateOn)
{
    m_events.push_back(evaluateOn.Add([this] { Evaluate(); }));
}

void Achievement::SyncPlatformValues(float percentageProgress, bool reportedComplete)
{
    m_progress = percentageProgress;
    m_reportedComplete = reportedComplete;
}

void Achievement::ReportProgress()
{
    // One report is under way at a time. However many are asked for meanwhile, a single one
    // follows, with the progress as it is then.
    if (m_currentlyReporting) {
        m_reportIsQueued = true;
        return;
    }
    // A target of 50 with progress 20 gives 0.4 and sends 0.4 * MaxPercent; a target of 0 counts
    // as complete and avoids the division.
    double completion = m_target == 0 ? 1 : std::clamp(double(m_progress) / m_target, 0.0, 1.0);
    if (m_prerequisiteTarget != 0 && m_progress < m_prerequisiteTarget) return;
    bool complete = completion == 1;
    if (!SocialPlatform::Get().IsAuthenticated()) {
        m_reportedComplete = complete;
        return;
    }
    m_currentlyReporting = true;
    // The value of complete is fixed when sending, as m_progress may move on before the answer.
    // Shutdown may have destroyed the achievement by then, hence the test of self.
    SocialPlatform::Get().ReportProgress(m_platformID, completion * MaxPercent,
                                         [self = Ref<Achievement>(this), complete](bool success) {
                                             if (self) self->OnReported(success, complete);
                                         });
}
void Achievement::OnReported(bool success, bool complete)
{
    if (success)
        m_reportedComplete = complete;
    else
        QXOutput::LogError(Format("Failed to report Achievement {0} with the progress {1}", m_platformID, m_progress));
    m_currentlyReporting = false;
    // The flag must be down before reporting again, or the new report would only queue itself.
    if (std::exchange(m_reportIsQueued, false)) ReportProgress();
}

// Without a tracker the first signal counts as reaching the target.
void Achievement::TrackProgress() { m_progress = m_tracker ? float(m_tracker()) : m_target; }
void Achievement::Evaluate()
{
    if (m_reportedComplete) return;
    TrackProgress();
    ReportProgress();
    Cleanup(true);
}
void Achievement::Cleanup(bool onlyIfComplete)
{
    if (onlyIfComplete && m_progress < m_target) return;
    if (m_cleanupCallback) m_cleanupCallback();
}
void Achievement::OnLogin()
{
    // Without the test, a login would bring an achievement that has no tracker straight to its
    // target.
    if (m_tracker) TrackProgress();
    Cleanup(true);
}

// --- the manager -----------------------------------------------------------------------------------------------------

AchievementsManager::AchievementsManager()
{
    Ref<ISystem> self(this);
    ProcessManager::SubscribeToAction(self, SystemAction::Initialise, [this](Object*) { Initialise(); });
    ProcessManager::SubscribeToAction(self, SystemAction::Shutdown, [this](Object*) { Shutdown(); });
}

// Wraps an answer so that it counts only in the session that asked: one asked for in session 3 is
// dropped once Shutdown has made it 4.
template<class T> std::function<void(T)> AchievementsManager::WhileRunning(void (AchievementsManager::*answer)(T))
{
    return [self = Ref<AchievementsManager>(this), session = m_session, answer](T value) {
        if (self && self->m_session == session) (*self.*answer)(std::move(value));
    };
}

void AchievementsManager::Initialise()
{
    ++m_session;
    if (SocialPlatform::Get().IsAuthenticated())
        SocialPlatform::Get().LoadAchievementDescriptions(WhileRunning(&AchievementsManager::OnDescriptions));
    else
        OnPlatformSyncComplete.Fire();
}
void AchievementsManager::OnDescriptions(std::vector<std::string> ids)
{
    for (auto& id : ids) m_achievements.try_emplace(id, std::make_unique<Achievement>(id));
    if (m_achievements.empty())
        QXOutput::LogError("Failed to load achievements from the platform.");
    else
        SocialPlatform::Get().LoadAchievements(WhileRunning(&AchievementsManager::OnStates));
}
void AchievementsManager::OnStates(std::vector<AchievementState> states)
{
    for (auto& state : states)
        if (auto known = m_achievements.find(state.id); known != m_achievements.end())
            known->second->SyncPlatformValues(float(state.percentCompleted), state.completed);
    // Fired after the states are in, so that a listener calling AddBehaviour finds completed
    // achievements marked and they are passed over.
    OnPlatformSyncComplete.Fire();
}
void AchievementsManager::Shutdown()
{
    ++m_session;
    m_achievements.clear();
}

void AchievementsManager::AddBehaviour(const std::string& achievementID, int target, Signal<>& evaluateOn,
                                       Achievement::Tracker trackerFunction, int prerequisiteTarget)
{
    if (!SocialPlatform::Get().IsAuthenticated()) return;
    auto known = m_achievements.find(achievementID);
    if (known == m_achievements.end())
        QXOutput::LogError("Achievement with ID " + achievementID + " not retrieved from the platform.");
    else if (!known->second->ReportedComplete())
        known->second->AddBehaviour(target, evaluateOn, std::move(trackerFunction), prerequisiteTarget);
}

} // namespace Ostrel::GameServices

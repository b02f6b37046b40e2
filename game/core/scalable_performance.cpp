/*
 * Carries the performance profile in force from the system to whatever depends on it.
 * SetPerformanceProfile stores the profile and fires OnProfileUpdated; a PerformanceListener
 * passes that on to its callback, and PerformanceDependency turns it into an event or a hidden or
 * destroyed object. Listeners follow the system's startup and shutdown through a SystemRef.
 */
#include "game/core/scalable_performance.h"
#include "game/core/output.h"

namespace Ostrel {

DESCRIBE(ScalablePerformance, Component, ISystem) { MEMBERS(m_performanceProfiles, m_defaultSetting) }
DESCRIBE(PerformanceDependency, Component)
{
    MEMBERS(m_requiredPerformanceAttribute, m_comparison, m_onDependencyNotMet, m_triggeredEvent)
}

// --- the profile in force --------------------------------------------------------------------------------------------

void ScalablePerformance::OnCreate()
{
    ProcessManager::RegisterSystem(Ref<ISystem>(this));
    // Without a default no profile is in force until someone sets one, and Attach then calls
    // nobody.
    if (m_defaultSetting) SetPerformanceProfile(m_defaultSetting);
}
void ScalablePerformance::OnDestroy()
{
    m_onPerformanceProfileEdited.Cut();
    ProcessManager::UnregisterSystem(Ref<ISystem>(this));
}

void ScalablePerformance::SetPerformanceProfile(Asset<PerformanceProfile> profile)
{
    if (!profile) {
        QXOutput::LogError("No performance profile was given: the present one stays in force.", this);
        return;
    }
    m_activeProfile = profile;
    // Editing the profile comes back here with the same profile, so listeners also hear of changed
    // values.
    m_onPerformanceProfileEdited = profile->OnProfileUpdated.Add([this] { SetPerformanceProfile(m_activeProfile); });
    // Fired after m_activeProfile is set, so a listener that asks for ActiveProfile gets the new
    // one.
    OnProfileUpdated.Fire(*profile); // a listener may put another one in force
}
void ScalablePerformance::SetPerformanceProfile(std::string_view profileName)
{
    for (auto& profile : m_performanceProfiles)
        if (profile && profile->Name() == profileName) return SetPerformanceProfile(profile);
    QXOutput::LogError("There is no performance profile \"" + std::string(profileName) + "\".", this);
}

// --- listeners -------------------------------------------------------------------------------------------------------

void PerformanceListener::Listen(std::function<void(const PerformanceProfile&)> onProfile)
{
    // Stored first, since Attach below may call it at once.
    m_onProfile = std::move(onProfile);
    m_scalablePerformanceRef = ProcessManager::GetSystemRef<ScalablePerformance>();
    m_startup =
        m_scalablePerformanceRef->OnSystemStartup.Add([this](Ref<ScalablePerformance> system) { Attach(system); });
    m_shutdown = m_scalablePerformanceRef->OnSystemShutdown.Add([this](Ref<ScalablePerformance>) { m_updated.Cut(); });
    // For a system that is up already; one that starts later arrives through the startup signal.
    if (auto system = m_scalablePerformanceRef->GetSafe()) Attach(system);
}
void PerformanceListener::Attach(Ref<ScalablePerformance> system)
{
    m_updated = system->OnProfileUpdated.Add(m_onProfile);
    // The signal only tells of later changes, so the present profile is handed over here.
    if (system->ActiveProfile()) m_onProfile(*system->ActiveProfile());
}
void PerformanceListener::Stop()
{
    m_startup.Cut();
    m_shutdown.Cut();
    m_updated.Cut();
}

void PerformanceDependency::OnCreate()
{
    m_listener.Listen([this](const PerformanceProfile& profile) { OnPerformanceProfileChanged(profile); });
}
void PerformanceDependency::OnPerformanceProfileChanged(const PerformanceProfile& profile)
{
    // A supported attribute meets GreaterThanOrEqual (true == true) and fails LessThan (true ==
    // false); an unsupported one does the opposite.
    bool met = profile.IsSupported(m_requiredPerformanceAttribute) == (m_comparison != Comparison::LessThan);
    switch (m_onDependencyNotMet) {
    case Behaviour::TriggerEvent:
        if (!met) m_triggeredEvent.Fire();
        break;
    // Works both ways: a later profile that meets the condition shows the object again.
    case Behaviour::Hide: Owner().SetActive(met); break;
    case Behaviour::Destroy:
        if (!met) engine::Destroy(Owner());
    }
}

} // namespace Ostrel

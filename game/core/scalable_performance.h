// ScalablePerformance holds the performance profile in force and tells of every change. PerformanceDependency shows,
// hides or destroys its object by it; VisualQualityManager sets quality tier, frame rate and resolution.
//
// They may come up in any order: the listeners wait for the system.
#pragma once
#include "engine/objects/callback_list.h"
#include "game/core/performance_profile.h"
#include "game/core/process_manager.h"

namespace Ostrel {

class ScalablePerformance : public Component, public ISystem {
    TYPE(ScalablePerformance)
public:
    static constexpr std::string_view AssetMenuRoot = "Ostrel/QXCore/ScalablePerformance/";

    const Asset<PerformanceProfile>& ActiveProfile() const { return m_activeProfile; }
    const std::vector<Asset<PerformanceProfile>>& PerformanceProfiles() const { return m_performanceProfiles; }
    // Tells the listeners also when it is in force already. One that doesn't exist is logged and changes nothing.
    void SetPerformanceProfile(Asset<PerformanceProfile> profile);
    void SetPerformanceProfile(std::string_view profileName);
    void AddPerformanceProfile(Asset<PerformanceProfile> profile)
    {
        m_performanceProfiles.push_back(std::move(profile));
    }

    Signal<const PerformanceProfile&> OnProfileUpdated;

    void OnCreate() override;
    void OnDestroy() override;

private:
    std::vector<Asset<PerformanceProfile>> m_performanceProfiles;
    Asset<PerformanceProfile> m_defaultSetting, m_activeProfile;
    Connection m_onPerformanceProfileEdited;
};

// Calls back with the profile in force as soon as there is one, and at every change. Ends with its holder.
class PerformanceListener {
public:
    void Listen(std::function<void(const PerformanceProfile&)> onProfile);
    void Stop();

private:
    void Attach(Ref<ScalablePerformance> system);
    std::function<void(const PerformanceProfile&)> m_onProfile;
    std::shared_ptr<SystemRef<ScalablePerformance>> m_scalablePerformanceRef;
    Connection m_startup, m_shutdown, m_updated;
};

class PerformanceDependency : public Component {
    TYPE(PerformanceDependency)
public:
    enum class Comparison { GreaterThanOrEqual, LessThan };
    enum class Behaviour { TriggerEvent, Hide, Destroy };

    void OnCreate() override;
    void OnDestroy() override { m_listener.Stop(); }

private:
    void OnPerformanceProfileChanged(const PerformanceProfile& profile);
    PerformanceAttribute m_requiredPerformanceAttribute;
    Comparison m_comparison = Comparison::GreaterThanOrEqual;
    Behaviour m_onDependencyNotMet = Behaviour::Hide;
    CallbackList m_triggeredEvent;
    PerformanceListener m_listener;
};
ENUM(PerformanceDependency::Comparison, GreaterThanOrEqual, LessThan)
ENUM(PerformanceDependency::Behaviour, TriggerEvent, Hide, Destroy)

} // namespace Ostrel

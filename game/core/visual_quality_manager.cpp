/*
 * Turns performance levels into engine settings. Once initialised, the component listens for
 * profiles, and each one passes through UpdateVisualFeature three times: for engine quality, frame
 * rate and resolution scale. The configuration found there writes its value straight to the
 * engine.
 */
#include "game/core/visual_quality_manager.h"
#include "engine/app/app.h"
#include "engine/app/time.h"
#include "engine/render/quality.h"
#include "engine/render/render_settings.h"
#include "game/core/output.h"

namespace Ostrel {

DESCRIBE(VisualQualityManager, Component, ISystem)
{
    MEMBERS(m_engineQualityConfig, m_engineQualityConfigurations, m_framerateConfig, m_framerateConfigurations,
            m_resolutionScaleConfig, m_resolutionScaleConfigurations)
}

// Content and settings name them.
static const bool s_levels = [] {
    // The constant exists only for its initialiser, which registers the startup call while statics
    // are set up.
    App::OnStartup([] { Quality::SetLevels({"MobileLo", "MobileMed", "MobileHi"}); });
    return true;
}();

void EngineQualityConfiguration::Apply() const
{
    if (!Quality::Select(m_engineQualitySetting))
        QXOutput::LogError("The quality tier \"" + m_engineQualitySetting + "\" was not found among the engine's.");
}
void FramerateConfiguration::Apply() const { Time::SetTargetFrameRate(m_targetFramerate); }
void ResolutionScaleConfiguration::Apply() const { Rendering().scale = m_resolutionScale; }

void VisualQualityManager::OnCreate()
{
    Ref<ISystem> self(this);
    ProcessManager::RegisterSystem(self);
    ProcessManager::SubscribeToAction(self, SystemAction::Initialise, [this](Object*) {
        m_listener.Listen([this](const PerformanceProfile& profile) { OnPerformanceProfileUpdated(profile); });
    });
    ProcessManager::SubscribeToAction(self, SystemAction::Shutdown, [this](Object*) { m_listener.Stop(); });
}
void VisualQualityManager::OnDestroy()
{
    // The listener's callback holds `this`, so it is stopped here as well, in case Shutdown was
    // never fired.
    m_listener.Stop();
    ProcessManager::UnregisterSystem(Ref<ISystem>(this));
}

template<class C>
static void UpdateVisualFeature(const PerformanceProfile& profile, const Asset<ScalableFeature>& feature,
                                const std::vector<C>& configurations)
{
    // An empty list leaves the engine's setting untouched; front() below needs at least one
    // element.
    if (configurations.empty()) return;
    // If two configurations share a level, the earlier one wins. The order also matters for a
    // level that isn't listed, as the first entry then stands in.
    auto found = std::ranges::find(configurations, profile.LevelOf(feature), &C::m_qualityLevel);
    (found == configurations.end() ? configurations.front() : *found).Apply();
}
void VisualQualityManager::OnPerformanceProfileUpdated(const PerformanceProfile& profile)
{
    UpdateVisualFeature(profile, m_engineQualityConfig, m_engineQualityConfigurations);
    UpdateVisualFeature(profile, m_framerateConfig, m_framerateConfigurations);
    UpdateVisualFeature(profile, m_resolutionScaleConfig, m_resolutionScaleConfigurations);
}

} // namespace Ostrel

// VisualQualityManager: applies what the performance profile says about the whole picture. For each of three features
// it takes the configuration of the profile's level, or the first one. It begins when SystemAction::Initialise is
// fired.
#pragma once
#include "game/core/scalable_performance.h"

namespace Ostrel {

struct VisualQualityConfiguration {
    using Level = PerformanceProfile::QualityLevel;
    virtual ~VisualQualityConfiguration() = default;
    virtual void Apply() const = 0;
    Level QualityLevel() const { return m_qualityLevel; }
    Level m_qualityLevel = Level::Medium;
};
struct EngineQualityConfiguration : VisualQualityConfiguration {
    void Apply() const override;
    std::string m_engineQualitySetting = "Medium"; // the name of a quality tier
};
struct FramerateConfiguration : VisualQualityConfiguration {
    void Apply() const override;
    int m_targetFramerate = 60;
};
struct ResolutionScaleConfiguration : VisualQualityConfiguration {
    void Apply() const override;
    float m_resolutionScale = 1; // of width and height
};
RECORD(EngineQualityConfiguration, m_qualityLevel, m_engineQualitySetting)
RECORD(FramerateConfiguration, m_qualityLevel, m_targetFramerate)
RECORD(ResolutionScaleConfiguration, m_qualityLevel, m_resolutionScale)

class VisualQualityManager : public Component, public ISystem {
    TYPE(VisualQualityManager)
public:
    void OnCreate() override;
    void OnDestroy() override;

protected:
    virtual void OnPerformanceProfileUpdated(const PerformanceProfile& profile);

private:
    Asset<ScalableFeature> m_engineQualityConfig, m_framerateConfig, m_resolutionScaleConfig;
    std::vector<EngineQualityConfiguration> m_engineQualityConfigurations;
    std::vector<FramerateConfiguration> m_framerateConfigurations;
    std::vector<ResolutionScaleConfiguration> m_resolutionScaleConfigurations;
    PerformanceListener m_listener;
};

} // namespace Ostrel

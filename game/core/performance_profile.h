// Performance profiles: how much of each scalable feature a device gets. Authors name the features and give each a
// level in every profile; ScalablePerformance holds the profile in force.
#pragma once
#include "engine/base/signal.h"
#include "game/core/authoring_types.h"

namespace Ostrel {

class ScalableFeature : public AssetObject {
    TYPE(ScalableFeature)
public:
    std::string ID; // two assets with one ID are the same feature
};

struct PerformanceAttribute;

class PerformanceProfile : public DataAssetWithGuid {
    TYPE(PerformanceProfile)
public:
    enum class QualityLevel { VeryLow = -200, Low = -100, Medium = 0, High = 100, VeryHigh = 200 };

    const PerformanceAttribute* GetAttribute(std::string_view featureId) const; // none when the profile doesn't name it
    const PerformanceAttribute* GetAttribute(const Asset<ScalableFeature>& feature) const;
    QualityLevel LevelOf(const Asset<ScalableFeature>& feature) const;     // medium when the profile doesn't name it
    bool IsSupported(const PerformanceAttribute& requiredAttribute) const; // at least at that level

    void OnValidate() override { OnProfileUpdated.Fire(); }
    Signal<> OnProfileUpdated; // the profile was edited

protected:
    std::vector<PerformanceAttribute> m_attributes;
};
ENUM(PerformanceProfile::QualityLevel, VeryLow, Low, Medium, High, VeryHigh)

struct PerformanceAttribute {
    Asset<ScalableFeature> Feature;
    PerformanceProfile::QualityLevel Level = PerformanceProfile::QualityLevel::Medium;
};
RECORD(PerformanceAttribute, Feature, Level)

// One that tools edit and keep in a JSON file.
class PerformanceProfileCustom : public PerformanceProfile {
    TYPE(PerformanceProfileCustom)
public:
    const std::vector<PerformanceAttribute>& Attributes() const { return m_attributes; }
    void SetAttributes(const std::vector<Asset<ScalableFeature>>& features);       // adds each at medium
    static std::string GetAttributeSetting(const PerformanceAttribute& attribute); // "Shadows (High)"
    // To the next level: Medium, High, VeryHigh, VeryLow, Low, and Medium again.
    static void UpdateAttribute(PerformanceAttribute& attribute);
    void UpdateAttribute(size_t index) { UpdateAttribute(m_attributes.at(index)); }
    // Puts the profile of this name in force, then writes this one.
    void UpdateAndSaveProfile(const std::string& path);

    static Asset<PerformanceProfileCustom> LoadOrCreate(const std::string& path, const std::string& name);
    static void DeleteFrom(const std::string& path);

private:
    void Save(const std::string& path) const;
};

} // namespace Ostrel

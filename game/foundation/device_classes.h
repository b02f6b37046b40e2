// What kind of device this is, and which features of the game follow from that.
#pragma once
#include "game/core/scene_singleton.h"

namespace Krell {

class SupportedDevices : public SceneSingleton<SupportedDevices> {
    TYPE(SupportedDevices)
public:
    // Only the four Android classes are ever detected; device sets in content can name the others, too.
    enum class Type {
        iUnsupported, iPhone4, iPad2, iPadMini1, iPhone4S, iPad3, iPhone5, iPod5, iPad4, iPadAir, iPadMini2, iPhone5S,
        iPhone5C, iPhone6, iPhone6Plus, iFuture, AndroidHi, AndroidMid, AndroidLo, AndroidUltraLo
    };
    static Type getCurrentDeviceType(); // detected on the first call

private:
    static Type DetectAndroidType();
    int m_androidUltraLowMemoryCutOff = 300; // megabytes
};
ENUM(SupportedDevices::Type, iUnsupported, iPhone4, iPad2, iPadMini1, iPhone4S, iPad3, iPhone5, iPod5, iPad4, iPadAir,
     iPadMini2, iPhone5S, iPhone5C, iPhone6, iPhone6Plus, iFuture, AndroidHi, AndroidMid, AndroidLo, AndroidUltraLo)

class SupportedFeatures : public SceneSingleton<SupportedFeatures> {
    TYPE(SupportedFeatures)
public:
    enum class FeatureType {
        HiResTextures, Target60FPS, EnvironmentalProjectorShadows, DenseScenics, BounceLighting, LowEndParticles,
        HighEndParticles, TrackBendShader, MediumQualitySetting, HighQualitySetting, Ads, SkyboxEnabled,
        CharacterProjectorShadows, EmptyTrackPoolsAtStart, LowEndScenics, HighEndScenics, HighEndTrackPieces, DetailedUI
    };
    struct Feature {
        FeatureType m_featureType = FeatureType::LowEndParticles;
        std::vector<SupportedDevices::Type> m_supportedDevices = AllDevices(); // the classes that have it
        static std::vector<SupportedDevices::Type> AllDevices();
    };

    static bool IsFeatureSupported(FeatureType type); // false until the table is filled
    static bool IsBatchingAndCombiningSupported();

    void OnCreate() override;

private:
    Routine FillTable();
    std::vector<Feature> m_features;
    std::map<FeatureType, bool> m_supportedFeatures;
    int m_memoryRequiredForBatchingAndCombining = 1024; // megabytes
};
ENUM(SupportedFeatures::FeatureType, HiResTextures, Target60FPS, EnvironmentalProjectorShadows, DenseScenics,
     BounceLighting, LowEndParticles, HighEndParticles, TrackBendShader, MediumQualitySetting, HighQualitySetting, Ads,
     SkyboxEnabled, CharacterProjectorShadows, EmptyTrackPoolsAtStart, LowEndScenics, HighEndScenics,
     HighEndTrackPieces, DetailedUI)
RECORD(SupportedFeatures::Feature, m_featureType, m_supportedDevices)

// Removes its object when the device lacks a feature.
class SceneObjectDestroyer : public Component {
    TYPE(SceneObjectDestroyer)
public:
    void OnCreate() override { Evaluate(); }
    void Evaluate();

private:
    SupportedFeatures::FeatureType m_requiredFeature{};
};

// Hides its object: what only developers see is shown by other means.
class ShowIfDev : public Component {
    TYPE(ShowIfDev)
public:
    void OnCreate() override { Owner().SetActive(false); }
};

} // namespace Krell

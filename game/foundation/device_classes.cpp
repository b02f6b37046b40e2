/*
 * Places an Android device in a performance class by model, memory, graphics and processors, then
 * turns that class into a table of supported features, which in turn selects the quality level.
 * The class is held for the session, while the table is filled by a routine that SupportedFeatures
 * starts on creation. Until that routine has run, feature queries answer false, so whatever acts
 * on them, such as SceneObjectDestroyer, has to come after it.
 */
#include "game/foundation/device_classes.h"
#include "engine/device/device.h"
#include "engine/render/quality.h"

namespace Krell {

DESCRIBE(SupportedDevices, SingletonComponent) { MEMBERS(m_androidUltraLowMemoryCutOff) }
DESCRIBE(SupportedFeatures, SingletonComponent) { MEMBERS(m_features, m_memoryRequiredForBatchingAndCombining) }
DESCRIBE(SceneObjectDestroyer, Component) { MEMBERS(m_requiredFeature, Evaluate) }
DESCRIBE(ShowIfDev, Component) {}

using Type = SupportedDevices::Type;

// --- device classes --------------------------------------------------------------------------------------------------

// Models that their figures would place wrongly.
static constexpr std::string_view kMidModels[] = {
    "GT-I9500",  "GT-I9505",  "GT-I9505X", "GT-I9506",  "GT-I9507",  "GT-I9507V",        "GT-I9508",
    "GT-I9508C", "GT-I9508V", "GT-I9515",  "GT-I9515L", "SAMSUNG-SGH-I337", "SAMSUNG-SGH-I337Z", "SC-04E",
    "SCH-I545",  "SCH-I545L", "SCH-I545PP", "SCH-I959", "SCH-R970",  "SCH-R970C",        "SCH-R970X",
    "SGH-I337M", "SGH-M919",  "SGH-M919V", "SGH-S970G", "SHV-E300K", "SHV-E300L",        "SHV-E300S",
    "SHV-E330K", "SHV-E330L", "SM-S975L",  "SPH-L720",  "SPH-L720T", "GT-N7100",         "GT-N7100T",
    "GT-N7102",  "GT-N7102i", "GT-N7105",  "GT-N7105T", "GT-N7108",  "GT-N7108D",        "SAMSUNG-SGH-I317",
    "SC-02E",    "SCH-I605",  "SCH-N719",  "SCH-R950",  "SGH-I317M", "SGH-T889",         "SGH-T889V",
    "SHV-E250K", "SHV-E250L", "SHV-E250S", "SPH-L900"};

// Matches anywhere in the model text, so a maker's name in front does no harm. A "Nexus 7" is told
// apart by memory: 2048 MB gives AndroidMid, 1024 MB AndroidLo.
static std::optional<Type> DetectOverrideTypeForDevice(const DeviceFacts& device)
{
    auto contains = [&](std::string_view part) { return device.model.find(part) != std::string::npos; };
    if (std::any_of(std::begin(kMidModels), std::end(kMidModels), contains)) return Type::AndroidMid;
    if (contains("Nexus 7")) return device.memoryMegabytes > 1536 ? Type::AndroidMid : Type::AndroidLo;
    return std::nullopt;
}

// The order matters: a listed model wins over its figures, and little memory wins over a fast
// processor. With 2048 MB and shader level 30, four processors give AndroidHi; two give AndroidMid
// unless the graphics version names 3.1 or 3.2.
Type SupportedDevices::DetectAndroidType()
{
    auto& device = Device();
    if (auto type = DetectOverrideTypeForDevice(device)) return *type;
    int cutOff = Instance() ? Instance()->m_androidUltraLowMemoryCutOff : 300;
    // Exactly the cut-off is no longer ultra low: 300 MB against 300 goes on to AndroidLo.
    if (device.memoryMegabytes < cutOff) return Type::AndroidUltraLo;
    if (device.memoryMegabytes <= 1536 || device.shaderLevel <= 20) return Type::AndroidLo;
    auto& graphics = device.graphicsVersion;
    bool modern = graphics.find("3.1") != graphics.npos || graphics.find("3.2") != graphics.npos;
    return device.processors > 3 || modern ? Type::AndroidHi : Type::AndroidMid;
}

Type SupportedDevices::getCurrentDeviceType()
{
    static Session<Type> s_androidType([] { return DetectAndroidType(); });
    return *s_androidType;
}

// --- features --------------------------------------------------------------------------------------------------------

std::vector<Type> SupportedFeatures::Feature::AllDevices()
{
    std::vector<Type> all;
    for (auto& member : EnumOf<Type>().Members()) all.push_back(Type(member.value));
    return all;
}

bool SupportedFeatures::IsFeatureSupported(FeatureType type)
{
    auto instance = Instance();
    if (!instance) return false;
    auto feature = instance->m_supportedFeatures.find(type);
    // A feature without a row counts as unsupported.
    return feature != instance->m_supportedFeatures.end() && feature->second;
}

bool SupportedFeatures::IsBatchingAndCombiningSupported()
{
    return Instance() && Device().memoryMegabytes >= Instance()->m_memoryRequiredForBatchingAndCombining;
}

void SupportedFeatures::OnCreate()
{
    SceneSingleton::OnCreate();
    StartRoutine(FillTable());
}

Routine SupportedFeatures::FillTable()
{
    // Detection reads the memory cut-off from this instance and would fall back to 300 without it.
    co_await SupportedDevices::WaitOnInstance();
    auto device = SupportedDevices::getCurrentDeviceType();
    for (auto& feature : m_features) {
        auto& devices = feature.m_supportedDevices;
        bool supported = std::find(devices.begin(), devices.end(), device) != devices.end();
        // emplace leaves an existing entry alone and reports false, which is how a second row for
        // the same feature is noticed.
        if (!m_supportedFeatures.emplace(feature.m_featureType, supported).second)
            throw std::logic_error("The feature " + std::string(NameOf(feature.m_featureType)) + " has two rows");
    }
    // Has to follow the loop, since it asks the table just filled. High wins if both rows are
    // supported.
    Quality::Select(IsFeatureSupported(FeatureType::HighQualitySetting)     ? "MobileHi"
                    : IsFeatureSupported(FeatureType::MediumQualitySetting) ? "MobileMed"
                                                                            : "MobileLo");
}

void SceneObjectDestroyer::Evaluate()
{
    // False also stands for a missing instance or row, and the owner is destroyed then too.
    if (!SupportedFeatures::IsFeatureSupported(m_requiredFeature)) Destroy(Owner());
}

} // namespace Krell

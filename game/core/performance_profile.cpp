/*
 * Looks up the quality level that a profile gives to a feature, and lets tools cycle, save and
 * load such levels. Lookups go by the feature's ID, and whatever a profile doesn't name counts as
 * medium. Custom profiles are written from their described members and read back through a JSON
 * reader that turns asset names into assets and reports problems to QXOutput.
 */
#include "game/core/performance_profile.h"
#include "engine/base/format.h"
#include "engine/content/resources.h"
#include "engine/files/files.h"
#include "engine/json/json.h"
#include "game/core/output.h"
#include "game/core/scalable_performance.h"
#include <nlohmann/json.hpp>

namespace Ostrel {

DESCRIBE(ScalableFeature, AssetObject) { MEMBERS(ID) }
DESCRIBE(PerformanceProfile, DataAssetWithGuid) { MEMBERS(m_attributes) }
DESCRIBE(PerformanceProfileCustom, PerformanceProfile) {}

using Level = PerformanceProfile::QualityLevel;

// The first match wins, and entries without a feature are skipped. The pointer leads into
// m_attributes, so it holds only until that list changes.
const PerformanceAttribute* PerformanceProfile::GetAttribute(std::string_view featureId) const
{
    for (auto& attribute : m_attributes)
        if (attribute.Feature && attribute.Feature->ID == featureId) return &attribute;
    return nullptr;
}
const PerformanceAttribute* PerformanceProfile::GetAttribute(const Asset<ScalableFeature>& feature) const
{
    return feature ? GetAttribute(feature->ID) : nullptr;
}
Level PerformanceProfile::LevelOf(const Asset<ScalableFeature>& feature) const
{
    auto* attribute = GetAttribute(feature);
    return attribute ? attribute->Level : Level::Medium;
}
// Compares the numbers of the enum. A feature the profile doesn't name stands at Medium, 0: a
// requirement of Low, -100, is met, one of High, 100, is not.
bool PerformanceProfile::IsSupported(const PerformanceAttribute& requiredAttribute) const
{
    return LevelOf(requiredAttribute.Feature) >= requiredAttribute.Level;
}

// --- profiles of tools -----------------------------------------------------------------------------------------------

void PerformanceProfileCustom::SetAttributes(const std::vector<Asset<ScalableFeature>>& features)
{
    // Appends to what is there. A feature added twice gets two entries, and lookups find the
    // earlier.
    for (auto& feature : features) m_attributes.push_back({feature, Level::Medium});
}
std::string PerformanceProfileCustom::GetAttributeSetting(const PerformanceAttribute& attribute)
{
    // The attribute must have its Feature set, as it is read without a test.
    return Format("{0} ({1})", attribute.Feature->ID, EnumOf<Level>().ToText(int64_t(attribute.Level)));
}
void PerformanceProfileCustom::UpdateAttribute(PerformanceAttribute& attribute)
{
    // Read as unsigned, negative values come after the positive ones: 0, 100, 200, then -200 and
    // -100. High is thus followed by VeryHigh, and VeryHigh by VeryLow. Low is last and wraps to
    // Medium, as does a value that isn't in the enum.
    auto levels = EnumOf<Level>().ByUnsignedValue();
    auto at = std::ranges::find(levels, int64_t(attribute.Level), &EnumMember::value);
    attribute.Level = at == levels.end() || at + 1 == levels.end() ? Level::Medium : Level((*(at + 1))->value);
}

void PerformanceProfileCustom::UpdateAndSaveProfile(const std::string& path)
{
    // Comes before the write, so when Save throws, the profile of this name has already been
    // requested.
    ProcessManager::GetSystem<ScalablePerformance>()->SetPerformanceProfile(Name());
    Save(path);
}
void PerformanceProfileCustom::Save(const std::string& path) const
{
    std::string reason;
    if (!Files::WriteAtomic(path, RecordToText(StaticType(), this, true), &reason)) throw std::runtime_error(reason);
}

// A missing file gives a new profile without attributes, and nothing is written. Text that can't
// be parsed gives the same, plus an error in the log.
Asset<PerformanceProfileCustom> PerformanceProfileCustom::LoadOrCreate(const std::string& path, const std::string& name)
{
    struct Reader : JsonReader {
        void Report(const std::string& at, const std::string& what) override
        {
            QXOutput::LogError(file + " " + at + ": " + what);
        }
        // References are stored as text; each is loaded as the type its field expects. One that
        // can't be loaded or doesn't fit is reported with its place.
        bool ReadReference(const ValueType& type, void* at, const std::string& text, const std::string& place) override
        {
            auto asset = Resources::Load(text, *type.target());
            if (asset && type.setObject(at, asset.Get())) return true;
            Report(place, "there is no \"" + text + "\"");
            return false;
        }
        std::string file;
    } reader;
    auto profile = Asset<PerformanceProfileCustom>::Make();
    profile->SetName(name);
    if (auto text = Files::ReadText(path)) {
        std::string reason;
        // Set before reading starts, since Report puts it in front of each message.
        reader.file = path;
        reader.lenient = true;
        if (auto json = ParseJson(*text, &reason))
            reader.ReadFields(StaticType(), profile.Get(), *json, "");
        else
            reader.Report("", reason);
    }
    return profile;
}
// A missing file is logged, not thrown.
void PerformanceProfileCustom::DeleteFrom(const std::string& path)
{
    if (Files::Exists(path))
        Files::Delete(path);
    else
        QXOutput::LogError("No saved profile found at " + path);
}

} // namespace Ostrel

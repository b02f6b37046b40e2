#include "game/core/build_configuration.h"
#include "engine/content/resources.h"
#include "engine/files/files.h"
#include "game/core/key_value_parser.h"

namespace Ostrel {

DESCRIBE(AndroidConfigurationAsset, SystemConfigurationAsset, IGradleFileConfig)
{
    MEMBERS(m_gradleTemplateFileOverride, m_gradleFileOverride, m_pathToPlayerActivitySourceFile,
            m_playerActivityFileOverride, m_gradlePluginDependencyImplementation)
}
DESCRIBE(iOSConfigurationAsset, SystemConfigurationAsset)
{
    MEMBERS(m_requiredNativeFiles, m_requiredFrameworks, m_includedNativeFiles, m_includedFrameworks,
            m_mainTargetOtherLdflags)
}

void IGradleFileConfig::ValidateGradleFiles() const
{
    for (auto& [what, path] : {std::pair("template file", PathToGradleTemplateFile()), {"file", PathToGradleFile()}})
        if (!path.empty() && !SystemConfigurationAsset::FileExists(path, Files::Content().string()))
            QXOutput::LogError(std::string("Path to QXCore Gradle ") + what + " not valid: " + path);
}

static std::vector<std::string> Union(std::vector<std::string> all, const std::vector<std::string>& more)
{
    all.insert(all.end(), more.begin(), more.end());
    std::ranges::sort(all);
    all.erase(std::unique(all.begin(), all.end()), all.end());
    return all;
}
std::vector<std::string> iOSConfigurationAsset::IncludedNativeFiles() const
{
    return Union(m_requiredNativeFiles, m_includedNativeFiles);
}
std::vector<std::string> iOSConfigurationAsset::IncludedFrameworks() const
{
    return Union(m_requiredFrameworks, m_includedFrameworks);
}

BuildMetaData BuildMetaData::Create()
{
    constexpr std::string_view path = "BuildMetaData/BuildMetaData";
    BuildMetaData made;
    if (auto text = Resources::Load<TextAsset>(path)) made.m_data = KeyValueParser().Parse(text->text);
    Resources::Release(path);
    return made;
}
std::optional<std::string> BuildMetaData::GetValue(const std::string& key) const
{
    auto entry = m_data.find(key);
    return entry == m_data.end() ? std::nullopt : entry->second;
}

AndroidGradleDependency::AndroidGradleDependency(std::string_view dependency)
{
    if (dependency.empty()) return;
    auto separator = dependency.rfind(FormatSeparator);
    m_name = dependency.substr(0, separator);
    if (separator == dependency.npos)
        QXOutput::LogError("The dependency \"" + m_name + "\" has no version: write \"group:artifact:1.2.3\".");
    else
        m_version = Krell::Version(dependency.substr(separator + 1));
}

} // namespace Ostrel

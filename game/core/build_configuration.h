// How the native side of the studio's library is wired into the builds for Android and iOS. Build tools read these
// assets and put their texts into build scripts and manifests; the game itself only reads BuildMetaData.
#pragma once
#include "game/core/configuration.h"
#include "game/util/version.h"

namespace Ostrel {

// A configuration that can bring build scripts of its own.
class IGradleFileConfig {
public:
    virtual ~IGradleFileConfig() = default;
    virtual std::string PathToGradleTemplateFile() const = 0; // empty: the library's own
    virtual std::string PathToGradleFile() const = 0;
    virtual std::string DefaultGradlePath() const { return "/NativeAndroid~/build.gradle"; }
    virtual std::string DefaultGradleTemplatePath() const { return "/NativeAndroid~/build.2020gradle"; }

protected:
    void ValidateGradleFiles() const; // that they exist in the content folder
};

class AndroidConfigurationAsset : public SystemConfigurationAsset, public IGradleFileConfig {
    TYPE(AndroidConfigurationAsset)
public:
    void Validate() const override { ValidateGradleFiles(); }
    std::string PathToGradleTemplateFile() const override { return m_gradleTemplateFileOverride; }
    std::string PathToGradleFile() const override { return m_gradleFileOverride; }
    const std::string& PathToPlayerActivitySourceFile() const { return m_pathToPlayerActivitySourceFile; }
    const std::string& PlayerActivityFileOverride() const { return m_playerActivityFileOverride; }
    const std::string& GradlePluginDependencyImplementation() const { return m_gradlePluginDependencyImplementation; }

private:
    std::string m_gradleTemplateFileOverride, m_gradleFileOverride;
    std::string m_pathToPlayerActivitySourceFile = "src/main/java/krell/PlayerActivity.java"; // in the Android project
    std::string m_playerActivityFileOverride;
    std::string m_gradlePluginDependencyImplementation = "implementation project(path: ':Plugin')";
};

class iOSConfigurationAsset : public SystemConfigurationAsset {
    TYPE(iOSConfigurationAsset)
public:
    void Validate() const override {}
    // What the library needs and what the project adds, each once.
    std::vector<std::string> IncludedNativeFiles() const;
    std::vector<std::string> IncludedFrameworks() const;
    const std::vector<std::string>& MainTargetOtherLdflags() const { return m_mainTargetOtherLdflags; }

private:
    std::vector<std::string> m_requiredNativeFiles{"QXCore.h",
                                                   "QXCore.mm",
                                                   "QXOutput.h",
                                                   "QXOutput.m",
                                                   "CoreUtilities.h",
                                                   "CoreUtilities.mm",
                                                   "ApplicationCore.h",
                                                   "ApplicationCore.mm",
                                                   "ApplicationModuleBase.h",
                                                   "ApplicationModuleBase.mm",
                                                   "QXHealthMonitor.h",
                                                   "QXHealthMonitor.mm"};
    std::vector<std::string> m_requiredFrameworks{"GameKit.framework", "StoreKit.framework"};
    std::vector<std::string> m_includedNativeFiles, m_includedFrameworks, m_mainTargetOtherLdflags;
};

// What the build wrote about itself: lines "key=value" in the resource BuildMetaData/BuildMetaData.
class BuildMetaData {
public:
    static BuildMetaData Create();
    std::optional<std::string> GetValue(const std::string& key) const;

private:
    std::map<std::string, std::optional<std::string>> m_data;
};

// A line of a build script: "group:artifact:1.2.3".
class AndroidGradleDependency {
public:
    static constexpr const char* FormatString = "{0}:{1}";
    static constexpr char FormatSeparator = ':';

    AndroidGradleDependency() = default;
    explicit AndroidGradleDependency(std::string_view dependency); // the version stands behind the last separator
    AndroidGradleDependency(std::string name, Krell::Version version)
        : m_name(std::move(name)), m_version(std::move(version))
    {}
    AndroidGradleDependency(std::string name, std::string_view versionNumber)
        : AndroidGradleDependency(std::move(name), Krell::Version(versionNumber))
    {}
    virtual ~AndroidGradleDependency() = default;

    const std::string& Name() const { return m_name; }
    const std::string& Version() const { return m_version.ToString(); }
    virtual std::string ToString() const { return Format(FormatString, Name(), Version()); }
    virtual void Validate() const {}

    std::string m_name;
    Krell::Version m_version;
};
RECORD(AndroidGradleDependency, m_name, m_version)

// A dependency that fixes the versions of others.
class AndroidBillOfMaterials : public AndroidGradleDependency {
public:
    using AndroidGradleDependency::AndroidGradleDependency;
    const std::vector<AndroidGradleDependency>& VersionControlledDependencies() const
    {
        return m_versionControlledDependencies;
    }
    void Validate() const override
    {
        for (auto& dependency : m_versionControlledDependencies) dependency.Validate();
    }
    std::vector<AndroidGradleDependency> m_versionControlledDependencies;
};
RECORD(AndroidBillOfMaterials, m_name, m_version, m_versionControlledDependencies)

enum class MetadataValueType { Value, Resource };
ENUM(MetadataValueType, Value, Resource)

// An entry of the Android manifest. Name and value are put in as they are.
struct AndroidManifestMetadata {
    static constexpr std::string_view DefaultValueTypeString = "value";
    static constexpr const char* FormatString = R"({0}<meta-data android:name="{1}" android:{2}="{3}" />)";

    const std::string& Name() const { return m_name; }
    const std::string& Value() const { return m_value; }
    MetadataValueType ValueType() const { return m_valueType; }
    std::string_view GetValueTypeString() const
    {
        return m_valueType == MetadataValueType::Resource ? "resource" : DefaultValueTypeString;
    }
    std::string FormatMetadataString(std::string_view indent) const
    {
        return Format(FormatString, indent, m_name, GetValueTypeString(), m_value);
    }
    void Validate() const {}

    std::string m_name, m_value;
    MetadataValueType m_valueType = MetadataValueType::Value;
};
RECORD(AndroidManifestMetadata, m_name, m_value, m_valueType)

} // namespace Ostrel

// Configuration assets: authored settings, one class for each concern.
//
//     auto core = SystemConfiguration::GetConfig<QXCoreConfigurationAsset>(); // authored or the defaults
//
// The resource "ActiveRuntimeConfiguration" lists those in force. Of two assets of one class the later one counts; code
// can put another on top and take it away again.
#pragma once
#include "engine/reflect/declare.h"
#include "game/core/crc32.h"
#include "game/core/process_manager.h"
#include "game/core/stackable_data.h"

namespace Ostrel {

class SystemConfigurationAsset : public AssetObject {
    TYPE(SystemConfigurationAsset)
public:
    virtual void Validate() const = 0; // logs what is wrong with the settings

    // Whether the path, seen from the folder `relativeTo`, is there. Slashes at its start count only without a folder.
    static bool ValidateDirectory(std::string_view path, std::string_view relativeTo);
    static bool ValidateFile(std::string_view path, std::string_view relativeTo);
    static bool FileExists(std::string_view path, std::string_view relativeTo)
    {
        return ValidateFile(path, relativeTo);
    }

    // For authoring tools; nothing reads them while the game runs.
    Asset<SystemConfigurationAsset> m_baseAsset;
    std::vector<std::string> m_overriddenFields;
};

class RuntimeConfiguration : public AssetObject {
    TYPE(RuntimeConfiguration)
public:
    const std::vector<Asset<SystemConfigurationAsset>>& Assets() const { return m_configurationAssets; }
    std::vector<Asset<SystemConfigurationAsset>> m_configurationAssets;
};

// A kind of asset of which a project has exactly one.
class SingleDataAsset : public AssetObject {
    TYPE(SingleDataAsset)
protected:
    SingleDataAsset() = default;
};

class ActiveRuntimeConfiguration : public SingleDataAsset {
    TYPE(ActiveRuntimeConfiguration)
public:
    static constexpr std::string_view FileName = "ActiveRuntimeConfiguration"; // the resource
    static constexpr std::string_view DefaultLocation = "Assets/Configuration/Resources/";
    static constexpr std::string_view ActiveConfigFieldName = "ActiveConfig";
    Asset<RuntimeConfiguration> ActiveConfig;
};

class SystemConfiguration : public Object, public ISystem {
    TYPE(SystemConfiguration)
public:
    // None only when something of another class was put under T's number.
    template<class T> static Asset<T> GetConfig()
    {
        auto config = Find(IdOf(TypeOf<T>()));
        if (!config) AddConfig(config = Asset<SystemConfigurationAsset>(Asset<T>::Make()), IdOf(TypeOf<T>()));
        return config.template As<T>();
    }
    // On top of what there is, by default for the asset's own class. RemoveConfig takes it away again.
    static StackableDataHandle AddConfig(Asset<SystemConfigurationAsset> configuration, std::optional<int32_t> id = {});
    static void RemoveConfig(StackableDataHandle handle);

    static int32_t IdOf(const TypeInfo& type) { return QXCRC32::GenerateInt(type.Name()); }
    StackableData& Data() { return m_data; }

private:
    static SystemConfiguration& System(); // made and filled on first use
    static Asset<SystemConfigurationAsset> Find(int32_t id);
    StackableData m_data;
};

} // namespace Ostrel

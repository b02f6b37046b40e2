/*
 * Keeps the configuration assets in one registered system, stacked under a number derived from
 * their class name. The first access of any kind creates that system and fills it from the active
 * resource; additions, removals and lookups then work on the same stack. The path checks at the
 * top are independent of it and only resolve a path before asking the file system.
 */
#include "game/core/configuration.h"
#include "engine/base/text.h"
#include "engine/content/resources.h"
#include "engine/files/files.h"

namespace Ostrel {

DESCRIBE(SystemConfigurationAsset, AssetObject) { MEMBERS(m_baseAsset, m_overriddenFields) }
DESCRIBE(RuntimeConfiguration, AssetObject) { MEMBERS(m_configurationAssets) }
DESCRIBE(SingleDataAsset, AssetObject) {}
DESCRIBE(ActiveRuntimeConfiguration, SingleDataAsset) { MEMBERS(ActiveConfig) }
DESCRIBE(SystemConfiguration, ISystem) {}

// --- paths -----------------------------------------------------------------------------------------------------------

static Files::Path GetFullPath(std::string_view path, std::string_view relativeTo)
{
    // Joining a folder with a path that starts with a slash would discard the folder. Stripped,
    // "/Levels" seen from "Assets" becomes "Assets/Levels" below the working directory.
    if (!IsBlank(relativeTo))
        while (path.starts_with('/')) path.remove_prefix(1);
    return std::filesystem::absolute(Files::Path(relativeTo) / path).lexically_normal();
}
bool SystemConfigurationAsset::ValidateDirectory(std::string_view path, std::string_view relativeTo)
{
    return Files::FolderExists(GetFullPath(path, relativeTo));
}
bool SystemConfigurationAsset::ValidateFile(std::string_view path, std::string_view relativeTo)
{
    return Files::Exists(GetFullPath(path, relativeTo));
}

// --- the configurations in force -------------------------------------------------------------------------------------

SystemConfiguration& SystemConfiguration::System()
{
    if (auto system = ProcessManager::GetSystemSafe<SystemConfiguration>({}, false)) return *system;
    // Registration has to come before the assets are added: AddConfig calls System() again and
    // must find this instance, or it would recurse without end.
    auto system = ProcessManager::RegisterSystem<SystemConfiguration>().Get<SystemConfiguration>();
    auto active = Resources::Load<ActiveRuntimeConfiguration>(ActiveRuntimeConfiguration::FileName);
    // Without an active configuration the stack stays empty, and GetConfig adds default assets as
    // they are asked for.
    if (!active || !active->ActiveConfig) return *system;
    for (auto& asset : active->ActiveConfig->Assets())
        if (asset)
            AddConfig(asset);
        else
            QXOutput::LogError("Null config asset in ActiveRuntimeConfiguration, please update or remove this entry.");
    return *system;
}

StackableDataHandle SystemConfiguration::AddConfig(Asset<SystemConfigurationAsset> configuration,
                                                   std::optional<int32_t> id)
{
    // Without an id the asset must not be null, since its runtime class is asked here, before the
    // pointer is moved away.
    int32_t number = id ? *id : IdOf(configuration->GetType());
    return System().m_data.AddOverride(number, std::move(configuration));
}
void SystemConfiguration::RemoveConfig(StackableDataHandle handle) { System().m_data.RemoveOverrides(handle); }
Asset<SystemConfigurationAsset> SystemConfiguration::Find(int32_t id)
{
    return System().m_data.Get<Asset<SystemConfigurationAsset>>(id);
}

} // namespace Ostrel

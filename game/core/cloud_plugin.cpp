/*
 * Supplies the in-memory variant as the plugin and turns JSON change messages into calls of
 * OnCloudChange on the object it was given.
 */
#include "game/core/cloud_plugin.h"
#include "engine/json/json.h"
#include "game/core/output.h"

namespace QXCloud::Plugin {

std::unique_ptr<Cloud> Cloud::NativePluginInstance(Ref<ICloud> cloudObject)
{
    auto plugin = std::make_unique<Cloud_Editor>();
    plugin->cloudObject = cloudObject;
    return plugin;
}

std::set<std::string> Cloud_Editor::RetrieveAllCloudKeys(std::string_view)
{
    std::set<std::string> keys;
    for (auto& [key, value] : m_cloudProperties) keys.insert(key);
    return keys;
}
std::string Cloud_Editor::StringForKey(const std::string& key)
{
    auto found = m_cloudProperties.find(key);
    // A key stored with an empty text reads the same as a missing one.
    return found == m_cloudProperties.end() ? "" : found->second;
}

void Cloud_Editor::CloudDidChange(const std::string& message)
{
    iOS::UserInfo info;
    std::string reason;
    if (!FromJsonText(message, info, &reason)) {
        Ostrel::QXOutput::LogError("A message of the cloud can't be read: " + reason);
        return;
    }
    // The reason is carried over by number, so both enumerations must keep the same order: 2 is
    // the quota violation in each.
    if (cloudObject)
        cloudObject->OnCloudChange(info.NSUbiquitousKeyValueStoreChangedKeysKey,
                                   ChangeReason(info.NSUbiquitousKeyValueStoreChangeReasonKey));
}

} // namespace QXCloud::Plugin

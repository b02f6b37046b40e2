// The cloud's key-value store as the native side offers it, and the two variants there are: one that keeps its keys in
// memory as long as the process lives, and one that does nothing.
#pragma once
#include "game/namespaces.h"
#include <map>
#include <set>

namespace QXCloud {
using namespace engine;
REFLECTED_NAMESPACE("QXCloud")

namespace Plugin {

enum class ChangeReason { ServerChange, InitialSyncChange, QuotaViolationChange, AccountChange };

namespace iOS {
// The message in which a device tells of changes, under the names that it uses.
struct UserInfo {
    enum class NSUbiquitousKeyValueStoreChangeReason {
        NSUbiquitousKeyValueStoreServerChange,
        NSUbiquitousKeyValueStoreInitialSyncChange,
        NSUbiquitousKeyValueStoreQuotaViolationChange,
        NSUbiquitousKeyValueStoreAccountChange
    };
    std::vector<std::string> NSUbiquitousKeyValueStoreChangedKeysKey;
    NSUbiquitousKeyValueStoreChangeReason NSUbiquitousKeyValueStoreChangeReasonKey{};
};
RECORD(UserInfo, NSUbiquitousKeyValueStoreChangedKeysKey, NSUbiquitousKeyValueStoreChangeReasonKey)
} // namespace iOS

} // namespace Plugin

class ICloud {
public:
    virtual ~ICloud() = default;
    virtual void Native_CloudDidChange(const std::string& message) = 0;
    virtual void OnCloudChange(std::vector<std::string> changedKeys, Plugin::ChangeReason reason) = 0;
};

namespace Plugin {

class Cloud {
public:
    static std::unique_ptr<Cloud> NativePluginInstance(Ref<ICloud> cloudObject);
    virtual ~Cloud() = default;

    virtual void InitializeWithSceneObjectName(const std::string& sceneObjectName, bool useGamePlayerID) = 0;
    virtual void Synchronize() = 0;
    virtual std::set<std::string> RetrieveAllCloudKeys(std::string_view separator) = 0;
    virtual std::string StringForKey(const std::string& key) = 0; // empty when there is none
    virtual void SetStringForKey(const std::string& value, const std::string& key) = 0;
    virtual float FloatForKey(const std::string& key) = 0;
    virtual void SetFloatForKey(float value, const std::string& key) = 0;
    virtual int IntForKey(const std::string& key) = 0;
    virtual void SetIntForKey(int value, const std::string& key) = 0;
    virtual bool BoolForKey(const std::string& key) = 0;
    virtual void SetBoolForKey(bool value, const std::string& key) = 0;
    virtual void RemoveForKey(const std::string& key) = 0;
    virtual void CloudDidChange(const std::string& message) = 0;

    Ref<ICloud> cloudObject; // told of changes
};

class Cloud_Android : public Cloud {
public:
    void InitializeWithSceneObjectName(const std::string&, bool) override {}
    void Synchronize() override {}
    std::set<std::string> RetrieveAllCloudKeys(std::string_view) override { return {}; }
    std::string StringForKey(const std::string&) override { return {}; }
    void SetStringForKey(const std::string&, const std::string&) override {}
    float FloatForKey(const std::string&) override { return 0; }
    void SetFloatForKey(float, const std::string&) override {}
    int IntForKey(const std::string&) override { return 0; }
    void SetIntForKey(int, const std::string&) override {}
    bool BoolForKey(const std::string&) override { return true; }
    void SetBoolForKey(bool, const std::string&) override {}
    void RemoveForKey(const std::string&) override {}
    void CloudDidChange(const std::string&) override {}
};

// Texts only: the other kinds are not kept.
class Cloud_Editor : public Cloud_Android {
public:
    std::set<std::string> RetrieveAllCloudKeys(std::string_view separator) override;
    std::string StringForKey(const std::string& key) override;
    void SetStringForKey(const std::string& value, const std::string& key) override { m_cloudProperties[key] = value; }
    void RemoveForKey(const std::string& key) override { m_cloudProperties.erase(key); }
    void CloudDidChange(const std::string& message) override;

private:
    std::map<std::string, std::string> m_cloudProperties;
};

} // namespace Plugin

} // namespace QXCloud

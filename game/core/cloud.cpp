#include "game/core/cloud.h"
#include "engine/app/time.h"
#include "game/util/collections.h"

namespace QXCloud {

using namespace Ostrel;

DESCRIBE(Cloud, Component, ISystem, ICloud)
{
    MEMBERS(m_useGamePlayerID, m_registerSelfOnCreation, Native_CloudDidChange)
}

namespace {
std::string TimeStamp() { return ToText(Time::DeviceLocal().Ticks()); }
} // namespace

Ref<Cloud::Store> Cloud::FindStore() { return ProcessManager::GetSystemSafe<Store>(); }
std::string Cloud::ActiveSlot()
{
    auto store = FindStore();
    return store ? store->GetSaveIdentifier() : Store::DefaultSaveIdentifier;
}
std::string Cloud::KeyOf(const std::string& saveIdentifier, uint32_t nameCRC)
{
    return saveIdentifier + ToText(nameCRC);
}
void Cloud::TakeFromCloud(const std::string& key) { m_changedCloudKeys[key] = (*m_plugin)->StringForKey(key); }

// --- life -----------------------------------------------------------------------------------------------------------

void Cloud::OnCreate()
{
    if (*s_served) return;
    s_served = Ref<Cloud>(this);
    if (*m_plugin)
        (*m_plugin)->cloudObject = this;
    else
        m_plugin = Plugin::Cloud::NativePluginInstance(this);
    (*m_plugin)->InitializeWithSceneObjectName(Owner().Name(), m_useGamePlayerID);
    Ref<ISystem> self = this;
    if (m_registerSelfOnCreation) ProcessManager::RegisterSystem(self);
    ProcessManager::SubscribeToAction(self, SystemAction::Initialise, [this](Object*) { OnInitialise(); });
    ProcessManager::SubscribeToAction(self, SystemAction::Shutdown, [this](Object*) { OnShutdown(); });
}

void Cloud::OnInitialise()
{
    if (std::exchange(m_isInitialised, true)) return;
    Store::AddLoadHandler({this, &Cloud::OnPropertyStoreLoad}, true);
    Store::AddSaveHandler({this, &Cloud::OnPropertyStoreSave});
    Store::AddModifySaveHandler({this, &Cloud::ModifySaveHandler});
    Store::AddSaveSuccessHandler({this, &Cloud::SaveSuccessHandler});
}
void Cloud::OnShutdown()
{
    if (!std::exchange(m_isInitialised, false)) return;
    Store::RemoveLoadHandler({this, &Cloud::OnPropertyStoreLoad});
    Store::RemoveSaveHandler({this, &Cloud::OnPropertyStoreSave});
    Store::RemoveModifySaveHandler({this, &Cloud::ModifySaveHandler});
    Store::RemoveSaveSuccessHandler({this, &Cloud::SaveSuccessHandler});
    Routines::Stop(std::exchange(m_cloudChangeCoroutine, {}));
}

// --- the store loads and saves --------------------------------------------------------------------------------------

void Cloud::OnPropertyStoreLoad(List& list, bool)
{
    if (!FindStore()) return;
    std::string slot = ActiveSlot();
    (*m_plugin)->SetStringForKey(list.AsString(slot, TimeStamp()), KeyOf(slot, Store::GetCRC(slot)));
    m_keysToSync.insert(slot);
    for (auto& property : list.Properties)
        if (property.m_name && m_keysToSync.contains(*property.m_name)) TakeFromCloud(KeyOf(slot, property.m_nameCRC));
}

void Cloud::OnPropertyStoreSave(List& list)
{
    if (FindStore()) list.AddProperty(ActiveSlot(), TimeStamp());
}

void Cloud::ModifySaveHandler(List& list, bool& conflictsResolved, bool& modified)
{
    conflictsResolved = modified = false;
    if (!FindStore() || m_changedCloudKeys.empty()) return;
    std::string slot = ActiveSlot();
    for (auto& property : list.Properties) {
        auto changed = m_changedCloudKeys.find(KeyOf(slot, property.m_nameCRC));
        if (changed == m_changedCloudKeys.end() || changed->second.empty() || changed->second == property.m_value)
            continue;
        property.m_value = changed->second;
        modified = true;
    }
    conflictsResolved = std::exchange(m_cacheChangedVersion, false);
    m_changedCloudKeys.clear();
}

void Cloud::SaveSuccessHandler(List& list)
{
    if (!FindStore() || IsDirty()) return;
    for (auto& property : list.Properties)
        if (property.m_name && m_keysToSync.contains(*property.m_name))
            (*m_plugin)->SetStringForKey(property.m_value, KeyOf(ActiveSlot(), property.m_nameCRC));
    (*m_plugin)->Synchronize();
}

// --- the cloud changes ----------------------------------------------------------------------------------------------

void Cloud::Native_CloudDidChange(const std::string& message) { (*m_plugin)->CloudDidChange(message); }

void Cloud::OnCloudChange(std::vector<std::string> changedKeys, Plugin::ChangeReason)
{
    m_cloudChangeCoroutine = StartRoutine(HandleCloudChange(std::move(changedKeys)));
}

Routine Cloud::HandleCloudChange(std::vector<std::string> changedKeys)
{
    co_await WaitUntilReady();
    for (auto& key : changedKeys) TakeFromCloud(key);
    std::string slot = ActiveSlot();
    m_keysToSync.insert(slot);
    int64_t localVersion = 0;
    FindStore()->TryGetSaveVersion(slot, localVersion);
    auto cloudVersion = Parse<int64_t>((*m_plugin)->StringForKey(KeyOf(slot, Store::GetCRC(slot))));
    m_cacheChangedVersion = localVersion < cloudVersion.value_or(0);
    m_cloudChangeCoroutine = {};
}

Routine Cloud::WaitUntilReady()
{
    while (!FindStore() || !m_isInitialised) co_await NextFrame();
}

// --- on request -----------------------------------------------------------------------------------------------------

void Cloud::MarkPropertyStoreToSynchronize()
{
    for (auto& name : m_keysToSync) TakeFromCloud(KeyOf(ActiveSlot(), Store::GetCRC(name)));
}

void Cloud::SyncPropertyValueFromSave(const std::string& saveIdentifier, const std::string& propertyName)
{
    auto store = FindStore();
    if (!store) return;
    (*m_plugin)->SetStringForKey(store->GetPropertyValueFromSave(saveIdentifier, propertyName),
                                 KeyOf(saveIdentifier, Store::GetCRC(propertyName)));
    (*m_plugin)->Synchronize();
}

void Cloud::ResetData(const std::string& saveIdentifier)
{
    if (saveIdentifier == Store::DefaultSaveIdentifier) {
        for (auto& key : (*m_plugin)->RetrieveAllCloudKeys(AllCloudKeysSeparator)) (*m_plugin)->RemoveForKey(key);
        return;
    }
    for (auto& name : m_keysToSync) (*m_plugin)->RemoveForKey(KeyOf(saveIdentifier, Store::GetCRC(name)));
    (*m_plugin)->RemoveForKey(KeyOf(saveIdentifier, Store::GetCRC(saveIdentifier)));
}

std::vector<std::string> Cloud::GetAllSaveIdentifiers(const std::string& propertyName) const
{
    std::vector<std::string> identifiers;
    std::string ending = ToText(Store::GetCRC(propertyName));
    for (auto& key : (*m_plugin)->RetrieveAllCloudKeys(AllCloudKeysSeparator))
        if (key.ends_with(ending))
            Krell::ListExtensions::AddUnique(identifiers, key.substr(0, key.size() - ending.size()));
    return identifiers;
}

Routine Cloud::SyncAllSaveIdentifiers(std::string propertyName)
{
    co_await WaitUntilReady();
    auto identifiers = FindStore()->GetAllSaveIdentifiers();
    Krell::ListExtensions::AddUniqueFromRange(identifiers, GetAllSaveIdentifiers(propertyName));
    for (auto& identifier : identifiers) {
        FindStore()->LoadFromIdentifier(identifier);
        MarkPropertyStoreToSynchronize();
        Store::Save(true);
    }
}

} // namespace QXCloud

// Cloud: mirrors chosen properties of the library's store into the cloud's key-value store, and brings values that
// changed there into the next save. A key is the slot's identifier and the hash of the property's name.
//
// Which side is newer is told by a stamp, the time of the last save, kept under the slot's own identifier.
#pragma once
#include "engine/app/session.h"
#include "game/core/cloud_plugin.h"
#include "game/core/library_property_store.h"

namespace QXCloud {

class Cloud : public Component, public Ostrel::ISystem, public ICloud {
    TYPE(Cloud)
public:
    static constexpr std::string_view AllCloudKeysSeparator = "|";

    bool IsDirty() const { return !m_changedCloudKeys.empty(); } // values of the cloud wait for the next save
    void AddPropertyKeyToSync(const std::string& propertyName) { m_keysToSync.insert(propertyName); }
    // Takes the cloud's values of all these properties at the next save.
    void MarkPropertyStoreToSynchronize();
    void SyncPropertyValueFromSave(const std::string& saveIdentifier, const std::string& propertyName);
    // To be started by the caller: loads every slot known here or in the cloud, takes the cloud's values and saves it.
    // The property is one that all slots have.
    Routine SyncAllSaveIdentifiers(std::string propertyName);
    // Removes what the cloud holds for a slot; for the default slot everything.
    void ResetData() { ResetData(ActiveSlot()); }
    void ResetData(const std::string& saveIdentifier);
    bool ApplySaveChange() { return false; } // nothing is ever kept back here

    void Native_CloudDidChange(const std::string& message) override; // called by name
    void OnCloudChange(std::vector<std::string> changedKeys, Plugin::ChangeReason reason) override;

    void OnCreate() override;

private:
    using Store = Ostrel::QXPropertyStore;
    using List = Ostrel::QXPropertyList;

    static Ref<Store> FindStore();
    static std::string ActiveSlot();
    static std::string KeyOf(const std::string& saveIdentifier, uint32_t nameCRC);
    void TakeFromCloud(const std::string& key);
    std::vector<std::string> GetAllSaveIdentifiers(const std::string& propertyName) const;

    void OnInitialise();
    void OnShutdown();
    void OnPropertyStoreLoad(List& list, bool isNewFile);
    void OnPropertyStoreSave(List& list);
    void ModifySaveHandler(List& list, bool& conflictsResolved, bool& modified);
    void SaveSuccessHandler(List& list);

    Routine WaitUntilReady();
    Routine HandleCloudChange(std::vector<std::string> changedKeys);

    bool m_useGamePlayerID = false;
    bool m_registerSelfOnCreation = false; // as a system

    static inline Session<std::unique_ptr<Plugin::Cloud>> m_plugin; // one for all
    static inline Session<Ref<Cloud>> s_served;                     // by it; others stay passive while this one lives
    std::set<std::string> m_keysToSync;                             // names of properties
    std::map<std::string, std::string> m_changedCloudKeys;          // by cloud key
    bool m_cacheChangedVersion = false;                             // the cloud's copy of the active slot is newer
    RoutineHandle m_cloudChangeCoroutine;
    bool m_isInitialised = false;
};

} // namespace QXCloud

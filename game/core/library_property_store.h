// The library's own saved state: several slots, listeners that may change the data before it is written, and a cloud
// that may know better. The game keeps its state in another class of this name, see game/foundation/property_store.h.
//
// The static functions work on the store that was created last. Without one they do nothing.
#pragma once
#include "engine/app/session.h"
#include "game/core/fast_action.h"
#include "game/core/library_property_list.h"
#include "game/core/process_manager.h"
#include "game/core/save_method.h"

namespace Ostrel {

class QXPropertyStore : public Object, public ISystem {
    TYPE(QXPropertyStore)
public:
    enum class State { None, Loading, Saving, Reset };
    using FileType = IQXSaveMethod::FileType;

    static constexpr const char* DefaultSaveIdentifier = "";
    static constexpr const char* DefaultPropertyValue = "";
    static constexpr int UnencryptedSaveVersion = 2;

    // --- listeners, called in the order in which they were added. Of several that answer, the last one counts.
    using SaveHandler = Callback<QXPropertyList&>; // writes its properties
    using ModifySaveHandler = Callback<QXPropertyList&, bool& /*conflictsResolved*/, bool& /*modified*/>;
    using ResolveConflictHandler = Callback<QXPropertyList&, bool /*overrideData*/, bool& /*changesApplied*/>;
    using SaveSuccessHandler = Callback<QXPropertyList&>;
    using LoadHandler = Callback<QXPropertyList&, bool /*isNewFile*/>;

    static void AddSaveHandler(const SaveHandler& handler) { s_handlers->save += handler; }
    static void AddModifySaveHandler(const ModifySaveHandler& handler) { s_handlers->modifySave += handler; }
    static void AddResolveConflictHandler(const ResolveConflictHandler& handler)
    {
        s_handlers->resolveConflict += handler;
    }
    static void AddSaveSuccessHandler(const SaveSuccessHandler& handler) { s_handlers->saveSuccess += handler; }
    static void AddLoadHandler(const LoadHandler& handler, bool callIfLoaded);
    static void RemoveSaveHandler(const SaveHandler& handler) { s_handlers->save -= handler; }
    static void RemoveModifySaveHandler(const ModifySaveHandler& handler) { s_handlers->modifySave -= handler; }
    static void RemoveResolveConflictHandler(const ResolveConflictHandler& handler)
    {
        s_handlers->resolveConflict -= handler;
    }
    static void RemoveSaveSuccessHandler(const SaveSuccessHandler& handler) { s_handlers->saveSuccess -= handler; }
    static void RemoveLoadHandler(const LoadHandler& handler) { s_handlers->load -= handler; }
    static bool IsThereAnySaveHandler() { return s_handlers->save.GetInvocationListCount(); }
    static bool IsThereAnyModifySaveHandler() { return s_handlers->modifySave.GetInvocationListCount(); }
    static bool IsThereAnyResolveConflictHandler() { return s_handlers->resolveConflict.GetInvocationListCount(); }
    static bool IsThereAnySaveSuccessHandler() { return s_handlers->saveSuccess.GetInvocationListCount(); }
    static bool IsThereAnyLoadHandler() { return s_handlers->load.GetInvocationListCount(); }

    // --- the active slot
    // False when it was refused, failed, or a conflict was left unresolved. Refused until the store has been loaded.
    static bool Save(bool canResolveConflicts);
    static void Load();
    static uint32_t GetCRC(std::string_view text);

    // Takes the place of an earlier store. Files of another client version are not read.
    QXPropertyStore(const std::string& key, int32_t clientVersion, const std::string& outputFileName);

    bool CanSave() const { return m_currentState == State::None; }
    bool IsLoaded() const { return m_isLoaded; }
    void TriggerImmediateLoad(const LoadHandler& handler);
    void Reset(); // everybody takes their defaults; the files stay
    void Shutdown();

    std::string GetPropertyValue(std::string_view key) const
    {
        return m_activeProperties.AsString(key, DefaultPropertyValue);
    }
    template<class T> void AddProperty(std::string_view key, const T& value)
    {
        m_activeProperties.AddProperty(key, value);
    }
    void RemoveProperty(std::string_view key) { m_activeProperties.RemoveProperty(key); }
    QXPropertyList& ActiveProperties() { return m_activeProperties; }

    // --- slots
    void LoadFromIdentifier(const std::string& identifier); // makes it the active one
    void ClearSaveIdentifier() { LoadFromIdentifier(DefaultSaveIdentifier); }
    const std::string& GetSaveIdentifier() const { return m_activeSaveIdentifier; }
    const std::vector<std::string>& GetAllSaveIdentifiers() { return m_propertyFileStorage->GetAllSaveIdentifiers(); }
    void WipeSaveFile() { WipeSaveFile(m_activeSaveIdentifier); }
    void WipeSaveFile(const std::string& identifier) { m_propertyFileStorage->WipeSaveFile(identifier); }
    void WipeAllSaveFiles() { m_propertyFileStorage->WipeAllSaveFiles(); }

    // These look into any slot without making it active; no listener hears of it.
    QXPropertyList GetPropertyListFromSave(const std::string& identifier);
    std::string GetPropertyValueFromSave(const std::string& identifier, std::string_view key);
    template<class T>
    bool TrySetPropertyValueOnSave(const std::string& identifier, std::string_view key, const T& value)
    {
        auto properties = GetPropertyListFromSave(identifier);
        properties.AddProperty(key, value);
        if (IsActive(identifier)) m_activeProperties = properties;
        return SavePropertyData(properties, identifier);
    }
    // A number that grows with every save: the one that the cloud keeps under the slot's name, else the file's time.
    bool TryGetSaveVersion(const std::string& identifier, int64_t& version);
    std::string GetLastSaveIdentifier() { return GetLastSaveIdentifier(GetAllSaveIdentifiers()); }
    std::string GetLastSaveIdentifier(const std::vector<std::string>& identifiers); // the newest of these

private:
    struct Handlers {
        FastAction<QXPropertyList&> save, saveSuccess;
        FastAction<QXPropertyList&, bool&, bool&> modifySave;
        FastAction<QXPropertyList&, bool, bool&> resolveConflict;
        FastAction<QXPropertyList&, bool> load;
    };
    // Tells those who listen now: one that leaves in its call doesn't keep the next from being called.
    template<class... A> static void Tell(const FastAction<A...>& list, std::type_identity_t<A>... arguments)
    {
        if (list == nullptr) return;
        auto listeners = list.GetInvocationList();
        for (auto& listener : listeners) listener(arguments...);
    }
    static inline Session<Handlers> s_handlers;
    static inline Session<Ref<QXPropertyStore>> s_internalInstance;

    struct Operation { // one at a time; others are refused until it has ended
        Operation(QXPropertyStore& store, State state) : store(store) { store.m_currentState = state; }
        ~Operation() { store.m_currentState = State::None; }
        QXPropertyStore& store;
    };

    bool IsActive(const std::string& identifier) const { return identifier == m_activeSaveIdentifier; }
    bool SaveActive(bool canResolveConflicts);
    bool SavePropertyData(const QXPropertyList& properties, const std::string& identifier);
    void LoadActive();
    bool LoadPropertyData(QXPropertyList& properties,
                          const std::string& identifier); // false: there is none, the list is empty

    bool m_isLoaded = false;
    State m_currentState = State::None;
    std::unique_ptr<IQXSaveMethod> m_propertyFileStorage;
    int32_t m_clientVersion;
    QXPropertyList m_activeProperties;
    std::string m_activeSaveIdentifier = DefaultSaveIdentifier;
};

} // namespace Ostrel

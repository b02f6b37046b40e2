/*
 * Keeps one active list of properties in memory and moves it to and from save slots, each with
 * primary and backup data. Static calls reach the current instance through s_internalInstance,
 * while the handlers are shared by all instances. A load fills the list and then tells the load
 * handlers; a save tells its handlers first, then turns the list into text and stores it. Saving,
 * loading and resetting ask CanSave() first and hold an Operation with their state while they run.
 */
#include "game/core/library_property_store.h"
#include "game/core/crc32.h"
#include "game/core/output.h"

namespace Ostrel {

DESCRIBE(QXPropertyStore, ISystem) {}

QXPropertyStore::QXPropertyStore(const std::string& key, int32_t clientVersion, const std::string& outputFileName)
    : m_propertyFileStorage(std::make_unique<QXSaveMethodEncrypted>(key, outputFileName)),
      m_clientVersion(clientVersion)
{
    // The instance made last is the one that the static calls use.
    s_internalInstance = this;
}

uint32_t QXPropertyStore::GetCRC(std::string_view text) { return QXCRC32::Generate(text, QXCRC32::Case::Lower); }

void QXPropertyStore::AddLoadHandler(const LoadHandler& handler, bool callIfLoaded)
{
    s_handlers->load += handler;
    // The handler stays registered for later loads, too. This immediate call passes false for a
    // new file, even if the load before had found no data.
    if (callIfLoaded && *s_internalInstance) (*s_internalInstance)->TriggerImmediateLoad(handler);
}
void QXPropertyStore::TriggerImmediateLoad(const LoadHandler& handler)
{
    if (m_isLoaded && handler) handler(m_activeProperties, false);
}

void QXPropertyStore::Shutdown()
{
    s_handlers = Handlers();
    s_internalInstance = Ref<QXPropertyStore>();
}

// --- saving ---------------------------------------------------------------------------------------------------------

bool QXPropertyStore::Save(bool canResolveConflicts)
{
    auto store = *s_internalInstance;
    // Without a finished load nothing is written, so an empty list can't replace a save that was
    // not read yet.
    return store && store->m_isLoaded && store->SaveActive(canResolveConflicts);
}

bool QXPropertyStore::SaveActive(bool canResolveConflicts)
{
    if (!CanSave()) return false;
    std::optional<Operation> operation(std::in_place, *this, State::Saving);
    Tell(s_handlers->save, m_activeProperties);

    bool conflictsResolved = false, modified = false, changesApplied = false;
    if (canResolveConflicts) Tell(s_handlers->modifySave, m_activeProperties, conflictsResolved, modified);
    bool hasResolved = modified && IsThereAnyResolveConflictHandler();
    // The resolving handlers are asked only if a handler reported a modification and one of them
    // exists. They get the same conflictsResolved flag that the modifying handlers may have set.
    if (hasResolved) Tell(s_handlers->resolveConflict, m_activeProperties, conflictsResolved, changesApplied);

    bool isWritten = SavePropertyData(m_activeProperties, m_activeSaveIdentifier);
    // The operation ends here, so the success handlers run outside the Saving state.
    operation.reset();
    // A conflict left open makes the result false and skips the success handlers, although the
    // properties have been written by now.
    if (!isWritten || (hasResolved && !conflictsResolved && !changesApplied)) return false;
    Tell(s_handlers->saveSuccess, m_activeProperties);
    return true;
}

bool QXPropertyStore::SavePropertyData(const QXPropertyList& properties, const std::string& identifier)
{
    std::string text = PropertyText::Write(m_clientVersion, properties.Properties);
    if (!m_propertyFileStorage->SaveData(FileType::Primary, text, identifier)) {
        QXOutput::LogError("Unable to save QXPropertyStore data of save identifier '" + identifier + "'.");
        return false;
    }
    // The backup is made only after the primary data was stored. If it fails, the save counts as
    // failed, but the new primary data stays.
    if (!m_propertyFileStorage->BackupData(identifier)) {
        QXOutput::LogError("Unable to backup QXPropertyStore data of save identifier '" + identifier + "'.");
        return false;
    }
    return true;
}

// --- loading --------------------------------------------------------------------------------------------------------

void QXPropertyStore::Load()
{
    if (auto store = *s_internalInstance) store->LoadActive();
}
void QXPropertyStore::LoadFromIdentifier(const std::string& identifier)
{
    if (!CanSave()) return; // what is being saved or loaded belongs to the slot that is active now
    m_activeSaveIdentifier = identifier;
    LoadActive();
}

void QXPropertyStore::LoadActive()
{
    if (!CanSave()) return;
    Operation operation(*this, State::Loading);
    bool isNewFile = !LoadPropertyData(m_activeProperties, m_activeSaveIdentifier);
    Tell(s_handlers->load, m_activeProperties, isNewFile);
    // Set only after the handlers ran: during a first load, Save() called from a handler is still
    // refused.
    m_isLoaded = true;
}

bool QXPropertyStore::LoadPropertyData(QXPropertyList& properties, const std::string& identifier)
{
    // Cleared first, so that a slot without readable data leaves an empty list and not the
    // properties of the slot before.
    properties.Properties.clear();
    // The backup is tried when the primary data is missing or can't be read.
    for (auto type : {FileType::Primary, FileType::Backup}) {
        auto text = m_propertyFileStorage->LoadData(type, identifier);
        auto read = text ? PropertyText::Read(*text, m_clientVersion) : std::nullopt;
        if (!read) continue;
        for (auto& property : *read)
            properties.AddProperty(std::nullopt, property.m_nameCRC, std::move(property.m_value));
        return true;
    }
    return false;
}

void QXPropertyStore::Reset()
{
    if (!CanSave()) return;
    Operation operation(*this, State::Reset);
    // The stored data stays untouched, and Save() does nothing until the next load sets this
    // again.
    m_isLoaded = false;
    m_activeProperties.Properties.clear();
    Tell(s_handlers->load, m_activeProperties, true);
}

// --- any slot -------------------------------------------------------------------------------------------------------

QXPropertyList QXPropertyStore::GetPropertyListFromSave(const std::string& identifier)
{
    // The active slot is answered from memory, with changes that are not saved yet.
    if (IsActive(identifier)) return m_activeProperties;
    QXPropertyList properties;
    LoadPropertyData(properties, identifier);
    return properties;
}
std::string QXPropertyStore::GetPropertyValueFromSave(const std::string& identifier, std::string_view key)
{
    return GetPropertyListFromSave(identifier).AsString(key, DefaultPropertyValue);
}

bool QXPropertyStore::TryGetSaveVersion(const std::string& identifier, int64_t& version)
{
    // A save may carry its version in a property named like its own slot. Without such a stamp the
    // storage is asked; a stamp that is no number gives version 0 and false.
    std::string stamp = GetPropertyValueFromSave(identifier, identifier);
    if (stamp.empty()) return m_propertyFileStorage->TryGetSaveVersion(identifier, version);
    auto number = Parse<int64_t>(stamp);
    version = number.value_or(0);
    return number.has_value();
}

std::string QXPropertyStore::GetLastSaveIdentifier(const std::vector<std::string>& identifiers)
{
    std::string newest = identifiers.empty() ? DefaultSaveIdentifier : identifiers[0];
    // Starting at 0 means that only versions above 0 count, and of equal ones the earlier slot
    // wins: versions 5, 9, 9 give the second. If none counts, the first identifier stays.
    int64_t newestVersion = 0, version;
    for (auto& identifier : identifiers)
        if (TryGetSaveVersion(identifier, version) && version > newestVersion) {
            newestVersion = version;
            newest = identifier;
        }
    return newest;
}

} // namespace Ostrel

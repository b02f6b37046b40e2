/*
 * Finds the fields of an owner that hold payloads, maps each payload's key to its field, and
 * delivers received values through that map. A single field keeps one payload that is updated in
 * place, while a list gains a new payload for each value. Delivery is wrapped in a routine that
 * waits for the owner's permission, with one pending routine per payload type.
 */
#include "game/core/payload.h"
#include "engine/base/text.h"
#include "game/core/output.h"

namespace Ostrel {

DESCRIBE(PayloadJSON, AssetObject, IPayloadBase) {}
DESCRIBE(PayloadPopulator) {}

// False means that there is no such array; texts is emptied even then. Items that fail don't
// change the result: of three items with a bad second one, two texts remain, the third item now at
// index 1, and the answer is still true.
bool PayloadJSON::TryGetStringArray(const JSONHashtable& table, std::string_view identifier,
                                    std::vector<std::string>& texts)
{
    texts.clear();
    auto* array = table.GetArray(identifier);
    if (!array) return false;
    for (auto& item : *array) {
        std::string text;
        if (JSONHelper::TryConvertToType(item.get(), text))
            texts.push_back(text);
        else
            QXOutput::LogError("Failed to convert " + std::string(item ? item->ClassName() : "") +
                               " to a string entry from a received JSONArray.");
    }
    return true;
}

// --- who answers to which key ---------------------------------------------------------------------------------------

namespace {
// The cast is unchecked, so the target type must derive from AssetObject.
std::shared_ptr<AssetObject> MakePayload(const ValueType& type) // type: of an Asset
{
    return std::shared_ptr<AssetObject>(static_cast<AssetObject*>(type.target()->create()));
}
} // namespace

// GetIdentifier is virtual, so a key can be learned only from an instance. An empty single field
// is filled with a new payload that stays; for a list a temporary one is made, asked and dropped.
// Abstract types are passed over because they can't be created.
void PayloadPropertyBuilder::GeneratePropertyReferences()
{
    for (auto* field : m_parent.GetType().Fields()) {
        if (!field->IsStored()) continue;
        PropertyData property{field};
        auto& type = property.IsCollectionType() ? *field->type->element() : *field->type;
        if (type.kind != Kind::Asset || type.target()->IsAbstract() || !DoesTypeInheritFromIPayload(*type.target()))
            continue;

        void* place = field->At(&m_parent);
        Object* payload = property.IsCollectionType() ? nullptr : type.getObject(place);
        std::shared_ptr<AssetObject> made;
        if (!payload) {
            made = MakePayload(type);
            payload = made.get();
            if (!property.IsCollectionType()) type.setObject(place, payload);
        }
        // The first field that answers to a key gets its data.
        m_propertyReferences.try_emplace(dynamic_cast<IPayloadBase&>(*payload).GetIdentifier(), property);
    }
}

IPayloadBase* PayloadPropertyBuilder::FindReceiver(const std::string& identifier, bool clearCollection)
{
    if (m_propertyReferences.empty()) GeneratePropertyReferences();
    auto found = m_propertyReferences.find(identifier);
    if (found == m_propertyReferences.end()) return nullptr;
    auto& type = *found->second.property->type;
    void* place = found->second.property->At(&m_parent);
    // The field is read anew each time, so a payload put there since the map was made gets the
    // data. A field emptied since then gives null, and the value is ignored.
    if (!found->second.IsCollectionType()) return dynamic_cast<IPayloadBase*>(type.getObject(place));

    if (clearCollection) type.resize(place, 0);
    // The new payload goes to the old count: a list of three grows to four and index 3 is filled;
    // after clearing, the count is 0 and index 0 is filled.
    size_t count = type.count(place);
    type.resize(place, count + 1);
    auto payload = MakePayload(*type.element());
    type.element()->setObject(type.at(place, count), payload.get());
    return dynamic_cast<IPayloadBase*>(payload.get());
}

// Goes through the map, so a list whose key was already claimed by an earlier field is left alone.
// Single payloads keep their data.
void PayloadPropertyBuilder::ClearCollectionsOfType(const TypeInfo& payloadType)
{
    if (m_propertyReferences.empty()) GeneratePropertyReferences();
    for (auto& [identifier, property] : m_propertyReferences)
        if (property.IsCollectionType() && property.property->type->element()->target()->Is(payloadType))
            property.property->type->resize(property.property->At(&m_parent), 0);
}

// --- waiting for a good moment --------------------------------------------------------------------------------------

namespace {
// Both functions are taken by value so that they live in the coroutine's frame while it waits.
// There is no time limit.
Routine RunWhenAllowed([[maybe_unused]] Object& host, std::function<bool()> isAllowed, std::function<void()> run)
{
    while (!isAllowed()) co_await NextFrame();
    run();
}
} // namespace

void PayloadPropertyBuilder::Start(const TypeInfo& payloadType, std::function<void()> onCompleted,
                                   std::function<void()> update)
{
    // The update replaced here is dropped whole: its onCompleted isn't called.
    CleanupPendingUpdate(payloadType);
    auto run = [this, type = &payloadType, update = std::move(update), onCompleted = std::move(onCompleted)] {
        update();
        // Erased before onCompleted, which may start another update of this type. Done afterwards,
        // that new start would stop this very routine, and the erase would then forget the new
        // one's handle.
        m_pendingUpdates.erase(type);
        if (onCompleted) onCompleted();
    };
    auto handle = m_parent.StartRoutine(RunWhenAllowed(m_parent, m_isAllowedToUpdateDelegate, std::move(run)));
    if (handle) m_pendingUpdates[&payloadType] = handle;
}

void PayloadPropertyBuilder::CleanupPendingUpdate(const TypeInfo& payloadType)
{
    auto pending = m_pendingUpdates.extract(&payloadType);
    if (pending) Routines::Stop(pending.mapped());
}
void PayloadPropertyBuilder::CleanupPendingUpdates()
{
    // The map is emptied first, so nothing that happens while a routine stops can disturb the
    // loop. The destructor needs this call because waiting routines hold a pointer to the builder.
    for (auto& [type, handle] : std::exchange(m_pendingUpdates, {})) Routines::Stop(handle);
}

} // namespace Ostrel

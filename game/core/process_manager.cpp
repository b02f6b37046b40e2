/*
 * Keeps systems under names and hands out shared handles to them, which are told when the system
 * behind a name is replaced or revoked. An entry outlives its system: it stays, empty, until
 * ForceReset, so a handle fetched early or kept after the system left is served again by the next
 * registration. Beside this runs a table of lifecycle callbacks, one per system and action, fired
 * from a copy so that callbacks may change the table.
 */
#include "game/core/process_manager.h"
#include "engine/app/session.h"
#include <map>

namespace Ostrel::ProcessManager {

namespace {
struct SystemInfo {
    std::string name;
    std::shared_ptr<AnyRef> ref;
    std::vector<std::pair<std::string, std::shared_ptr<ISystemRef>>> typed; // by the full name of the type
};
// The callback is shared, so copying a list for a firing copies pointers, and a callback replaced
// meanwhile stays alive until that firing ends.
struct Subscription {
    Ref<ISystem> system;
    std::shared_ptr<Action> callback;
};
struct Registry {
    std::vector<std::shared_ptr<SystemInfo>> systems; // in the order in which names were first entered
    std::map<SystemAction, std::vector<Subscription>> actions;
    std::vector<Subscription> room; // for the next firing, so that the one of each frame asks for no memory
};
Session<Registry> s_registry;
// On its own and made after the registry, so that it ends before it: what is destroyed here may still say farewell.
Session<std::vector<std::unique_ptr<Object>>> s_owned;

std::shared_ptr<SystemInfo> Find(std::string_view name)
{
    for (auto& info : s_registry->systems)
        if (info->name == name) return info;
    return nullptr;
}

// Doesn't look for duplicates; callers try Find first. The reference survives growth of the list,
// since the entry itself lives behind a pointer.
SystemInfo& Enter(std::string name, Ref<ISystem> system)
{
    auto info = std::make_shared<SystemInfo>();
    info->name = name;
    info->ref = std::make_shared<AnyRef>(name, system);
    return *s_registry->systems.emplace_back(std::move(info));
}

// Listeners may look for further handles: by index, as the list can grow. They may also reset everything: the entry is
// held until they have all heard.
void Replace(std::shared_ptr<SystemInfo> info, Ref<ISystem> system)
{
    info->ref->InternalReplaceSystem(system);
    for (size_t i = 0; i < info->typed.size(); ++i) info->typed[i].second->InternalReplaceSystem(system);
}

void Unregister(std::shared_ptr<SystemInfo> info)
{
    // Must come before the revoking, after which the handle no longer knows whose subscriptions to
    // remove. Those of a system already destroyed are dropped at the next firing of their action.
    if (info->ref->IsValid()) UnsubscribeFromAllActions(info->ref->System());
    info->ref->InternalRevokeSystem();
    for (size_t i = 0; i < info->typed.size(); ++i) info->typed[i].second->InternalRevokeSystem();
}
} // namespace

std::string GetDefaultName(Ref<ISystem> system) { return system.As<Object>()->GetType().FullName(); }

// With A registered as "Shop", registering B under that name replaces A if canReplace is set and
// throws if not. With noException the call returns quietly, and the handle still leads to A. An
// entry without a system is filled in any case.
AnyRef& RegisterSystem(Ref<ISystem> system, std::string systemName, bool canReplace, bool noException)
{
    if (systemName.empty()) systemName = GetDefaultName(system);
    auto info = Find(systemName);
    if (!info) return *Enter(systemName, system).ref;
    if (info->ref->System() == system) return *info->ref;
    if (canReplace || info->ref->IsNull())
        Replace(info, system);
    else if (!noException)
        throw std::logic_error("Trying to register over a system with the same name");
    return *info->ref;
}

void UnregisterSystem(Ref<ISystem> system)
{
    // Without this test a null system would match each entry that is empty.
    if (!system) return;
    // Doesn't stop at the first match, as one system may be registered under several names.
    for (size_t i = 0; i < s_registry->systems.size(); ++i)
        if (s_registry->systems[i]->ref->System() == system) Unregister(s_registry->systems[i]);
}
void UnregisterSystem(std::string_view systemName)
{
    if (auto info = Find(systemName)) Unregister(info);
}
void UnregisterAllSystems()
{
    // The count is taken beforehand, so a system that a listener enters meanwhile stays: with
    // three entries, a fourth isn't visited. The second test ends the loop if a listener resets
    // the list.
    for (size_t i = 0, count = s_registry->systems.size(); i < count && i < s_registry->systems.size(); ++i)
        Unregister(s_registry->systems[i]);
}
void ForceReset()
{
    // Handles hear of the end before the entries go. Those still held elsewhere live on, but a
    // later registration of the name no longer reaches them. Objects in s_owned are not destroyed
    // here.
    UnregisterAllSystems();
    s_registry->systems.clear();
    s_registry->actions.clear();
}

bool IsSystemValid(std::string_view systemName)
{
    auto info = Find(systemName);
    return info && info->ref->IsValid();
}

// With autoRegister an unknown name gets an empty entry, which a later registration fills. Without
// it the handle is a loose one that no registration will reach.
std::shared_ptr<AnyRef> GetSystemRef(std::string_view systemName, bool autoRegister)
{
    if (auto info = Find(systemName)) return info->ref;
    if (autoRegister) return Enter(std::string(systemName), nullptr).ref;
    return std::make_shared<AnyRef>(std::string(systemName), nullptr);
}

// Returns the slot for a handle of this type, or null for an unknown name without autoRegister. A
// new slot is empty: the caller must fill it before the system is replaced or revoked, as both
// call through it. Use the pointer at once, since another type added to the entry may move the
// slots.
std::shared_ptr<ISystemRef>* detail::TypedHandle(std::string_view systemName, const std::string& typeName,
                                                 bool autoRegister)
{
    SystemInfo* info = Find(systemName).get();
    if (!info && !autoRegister) return nullptr;
    if (!info) info = &Enter(std::string(systemName), nullptr);
    for (auto& [name, handle] : info->typed)
        if (name == typeName) return &handle;
    return &info->typed.emplace_back(typeName, nullptr).second;
}
Ref<ISystem> detail::SystemOf(std::string_view systemName)
{
    auto info = Find(systemName);
    return info ? info->ref->System() : nullptr;
}
// The bare use of the registry makes it exist before s_owned does, which secures the order of
// their ends.
void detail::Own(std::unique_ptr<Object> system)
{
    *s_registry;
    s_owned->push_back(std::move(system));
}

AnyRef* FindSystemRef(const std::function<bool(Ref<ISystem>, AnyRef&)>& predicate)
{
    // By index and with a fresh size at each step, as the predicate may enter systems; those are
    // visited too. Entries without a system are passed on as null.
    for (size_t i = 0; i < s_registry->systems.size(); ++i) {
        auto& ref = *s_registry->systems[i]->ref;
        if (predicate(ref.System(), ref)) return &ref;
    }
    return nullptr;
}
AnyRef* FindSystemRefSafe(const std::function<bool(Ref<ISystem>, AnyRef&)>& predicate)
{
    return FindSystemRef([&](Ref<ISystem> system, AnyRef& ref) { return system && predicate(system, ref); });
}
void ForEachSystem(const std::function<void(Ref<ISystem>, AnyRef&)>& callback)
{
    // A predicate that keeps answering false turns the search into a visit to all entries.
    FindSystemRef([&](Ref<ISystem> system, AnyRef& ref) {
        callback(system, ref);
        return false;
    });
}
void ForEachSystemSafe(const std::function<void(Ref<ISystem>, AnyRef&)>& callback)
{
    FindSystemRefSafe([&](Ref<ISystem> system, AnyRef& ref) {
        callback(system, ref);
        return false;
    });
}

// --- lifecycle actions -----------------------------------------------------------------------------------------------

void SubscribeToAction(Ref<ISystem> system, SystemAction action, Action callback)
{
    auto& list = s_registry->actions[action];
    for (auto& subscription : list)
        if (subscription.system == system) {
            // A new Action instead of an assignment to the old one, which may be running at this
            // moment. The system keeps its place in the order.
            subscription.callback = std::make_shared<Action>(std::move(callback));
            return;
        }
    list.push_back({system, std::make_shared<Action>(std::move(callback))});
}
bool UnsubscribeFromAction(Ref<ISystem> system, SystemAction action)
{
    return std::erase_if(s_registry->actions[action], [&](auto& s) { return s.system.Id() == system.Id(); }) > 0;
}
void UnsubscribeFromAllActions(Ref<ISystem> system)
{
    for (auto& [action, list] : s_registry->actions)
        std::erase_if(list, [&](auto& s) { return s.system.Id() == system.Id(); });
}

void ProcessSystemAction(SystemAction action, Object* context)
{
    auto& list = s_registry->actions[action];
    std::erase_if(list, [](auto& s) { return !s.system; }); // destroyed without leaving
    auto snapshot = std::exchange(s_registry->room, {});    // none within another firing
    // Copied so that callbacks may subscribe, leave or reset. One who joins now is first called at
    // the next firing; one who leaves is still called in this one, unless destroyed.
    snapshot = list;
    for (auto& subscription : snapshot)
        if (subscription.system) (*subscription.callback)(context);
    // Releases the callbacks but keeps the memory, which goes back to room for the next firing.
    snapshot.clear();
    s_registry->room = std::move(snapshot);
}
void ProcessSystemAction(Ref<ISystem> system, SystemAction action, Object* context)
{
    // A copy here too, for the same reason.
    auto list = s_registry->actions[action];
    for (auto& subscription : list)
        if (subscription.system == system) (*subscription.callback)(context);
}

} // namespace Ostrel::ProcessManager

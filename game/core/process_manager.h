// ProcessManager: the registry of long-lived services. A system is registered under a text, by default the full name of
// its type, and found again by that text or by its type. Lifecycle actions reach every subscriber at once.
//
// The registry owns only what it makes itself. A system that is destroyed without leaving counts as absent.
#pragma once
#include "engine/base/signal.h"
#include "game/namespaces.h"
#include <functional>

namespace Ostrel {

enum class SystemAction { Configure, Initialise, Shutdown, AppInitialise, AppShutdown, Update };
ENUM(SystemAction, Configure, Initialise, Shutdown, AppInitialise, AppShutdown, Update)

// Marks an object as a system. Implement it beside a class derived from engine::Object.
class ISystem {
public:
    virtual ~ISystem() = default;
};

class ISystemRef {
public:
    virtual ~ISystemRef() = default;
    virtual void InternalReplaceSystem(Ref<ISystem> system) = 0;
    virtual void InternalRevokeSystem() = 0;
};

// A handle that stays with the name: it is told when a system arrives under it and when that leaves.
template<class T> class SystemRef : public ISystemRef {
public:
    SystemRef(std::string systemName, Ref<ISystem> system) : m_systemName(std::move(systemName))
    {
        m_isystem = system;
        m_system = system.As<T>();
    }
    Signal<Ref<T>> OnSystemStartup, OnSystemShutdown;

    bool IsNull() const { return !m_isystem; }
    bool IsValid() const { return bool(m_isystem); }
    const std::string& SystemName() const { return m_systemName; }
    Ref<ISystem> System() const { return m_isystem; }

    Ref<T> Get() const // fails when there is no system; none when it is no T
    {
        Require();
        return m_system;
    }
    Ref<T> GetSafe() const { return m_system; }
    bool TryGet(Ref<T>& system) const
    {
        system = m_system;
        return IsValid();
    }
    template<class T2> Ref<T2> Get() const
    {
        Require();
        return m_system.template As<T2>();
    }
    template<class T2> Ref<T2> GetSafe() const { return m_system.template As<T2>(); }

    // Now when the system is there, otherwise once, when it has come.
    void InvokeOnValid(std::function<void(Ref<T>)> action)
    {
        if (IsValid())
            action(m_system);
        else if (action)
            m_actionOnSystemValid.push_back(std::move(action));
    }
    // For a routine: co_await handle.WaitOnSystem().
    Wait WaitOnSystem() const
    {
        return Until([this] { return IsValid(); });
    }

    void InternalReplaceSystem(Ref<ISystem> system) override
    {
        m_system = system.As<T>();
        m_isystem = system;
        OnSystemStartup.Fire(m_system);
        auto actions = std::exchange(m_actionOnSystemValid, {});
        for (auto& action : actions) action(m_system);
    }
    void InternalRevokeSystem() override
    {
        if (IsValid()) OnSystemShutdown.Fire(m_system);
        m_system = nullptr;
        m_isystem = nullptr;
    }

private:
    void Require() const
    {
        if (!m_isystem) throw std::runtime_error("System '" + m_systemName + "' is null");
    }
    std::vector<std::function<void(Ref<T>)>> m_actionOnSystemValid;
    std::string m_systemName;
    Ref<T> m_system;
    Ref<ISystem> m_isystem;
};

namespace ProcessManager {
using AnyRef = SystemRef<ISystem>;
using Action = std::function<void(Object* context)>;

// --- registration ----------------------------------------------------------------------------------------------------
// Another object under the same name is refused with an exception, unless told otherwise.
AnyRef& RegisterSystem(Ref<ISystem> system, std::string systemName = {}, bool canReplace = false,
                       bool noException = false);
std::string GetDefaultName(Ref<ISystem> system);
template<class T> std::string GetDefaultName() { return FullNameOf<T>(); }
void UnregisterSystem(Ref<ISystem> system); // from every name it has
void UnregisterSystem(std::string_view systemName);
template<class T> void UnregisterSystem() { UnregisterSystem(GetDefaultName<T>()); }
void UnregisterAllSystems();
void ForceReset(); // forgets everything: handles taken before are never filled again

// --- lookup ----------------------------------------------------------------------------------------------------------
bool IsSystemValid(std::string_view systemName);
inline bool IsSystemNull(std::string_view systemName) { return !IsSystemValid(systemName); }
template<class T> bool IsSystemValid(std::string_view systemName = {})
{
    return IsSystemValid(systemName.empty() ? std::string_view(FullNameOf<T>()) : systemName);
}
template<class T> bool IsSystemNull(std::string_view systemName = {}) { return !IsSystemValid<T>(systemName); }

// With autoRegister an unknown name gets an empty entry, which a later registration fills; without it the handle of an
// unknown name never becomes valid.
std::shared_ptr<AnyRef> GetSystemRef(std::string_view systemName, bool autoRegister = true);
template<class T>
std::shared_ptr<SystemRef<T>> GetSystemRef(std::string_view systemName = {}, bool autoRegister = true);
template<class T> Ref<T> GetSystem(std::string_view systemName = {}, bool autoRegister = true)
{
    std::string name(systemName.empty() ? std::string_view(FullNameOf<T>()) : systemName);
    auto entry = GetSystemRef(name, autoRegister);
    if (entry->IsNull()) throw std::runtime_error("System '" + name + "' is null");
    return entry->template Get<T>();
}
template<class T> Ref<T> GetSystemSafe(std::string_view systemName = {}, bool autoRegister = true)
{
    return GetSystemRef<T>(systemName, autoRegister)->GetSafe();
}
// Made by the registry when there is none, and owned by it to the end.
template<class T>
AnyRef& RegisterSystem(std::string systemName = {}, bool canReplace = false, bool noException = false);
template<class T> Ref<T> GetSystemAutoCreate(std::string_view systemName = {})
{
    std::string name(systemName.empty() ? std::string_view(FullNameOf<T>()) : systemName);
    return IsSystemNull(name) ? RegisterSystem<T>(name).template Get<T>() : GetSystem<T>(name);
}

// In the order in which names were first entered. The callback gets none for an entry without a system.
void ForEachSystem(const std::function<void(Ref<ISystem>, AnyRef&)>& callback);
void ForEachSystemSafe(const std::function<void(Ref<ISystem>, AnyRef&)>& callback);
AnyRef* FindSystemRef(const std::function<bool(Ref<ISystem>, AnyRef&)>& predicate);
AnyRef* FindSystemRefSafe(const std::function<bool(Ref<ISystem>, AnyRef&)>& predicate);
template<class T> std::vector<AnyRef*> GetSystemRefsOfType()
{
    std::vector<AnyRef*> found;
    ForEachSystemSafe([&](Ref<ISystem> system, AnyRef& ref) {
        if (system.As<T>()) found.push_back(&ref);
    });
    return found;
}
template<class T> std::vector<Ref<T>> GetSystemsOfType()
{
    std::vector<Ref<T>> found;
    for (auto* ref : GetSystemRefsOfType<T>()) found.push_back(ref->System().template As<T>());
    return found;
}
template<class T> std::shared_ptr<SystemRef<T>> GetSystemRefOfType()
{
    auto refs = GetSystemRefsOfType<T>();
    return refs.empty() ? nullptr : GetSystemRef<T>(refs[0]->SystemName());
}
template<class T> Ref<T> GetSystemOfType()
{
    auto refs = GetSystemRefsOfType<T>();
    return refs.empty() ? nullptr : refs[0]->System().template As<T>();
}

// --- lifecycle actions -----------------------------------------------------------------------------------------------
// One callback for each subscriber and action; a later one takes the place of the earlier.
void SubscribeToAction(Ref<ISystem> system, SystemAction action, Action callback);
bool UnsubscribeFromAction(Ref<ISystem> system, SystemAction action);
void UnsubscribeFromAllActions(Ref<ISystem> system);
// Changes made by a callback count from the next firing. An exception ends the pass and reaches the caller.
void ProcessSystemAction(SystemAction action, Object* context = nullptr);
void ProcessSystemAction(Ref<ISystem> system, SystemAction action, Object* context = nullptr);

namespace detail {
std::shared_ptr<ISystemRef>* TypedHandle(std::string_view systemName, const std::string& typeName, bool autoRegister);
Ref<ISystem> SystemOf(std::string_view systemName);
void Own(std::unique_ptr<Object> system);
} // namespace detail

template<class T> std::shared_ptr<SystemRef<T>> GetSystemRef(std::string_view systemName, bool autoRegister)
{
    std::string name(systemName.empty() ? std::string_view(FullNameOf<T>()) : systemName);
    auto* handle = detail::TypedHandle(name, FullNameOf<T>(), autoRegister);
    if (!handle) return std::make_shared<SystemRef<T>>(name, nullptr);
    if (!*handle) *handle = std::make_shared<SystemRef<T>>(name, detail::SystemOf(name));
    return std::dynamic_pointer_cast<SystemRef<T>>(*handle);
}

template<class T> AnyRef& RegisterSystem(std::string systemName, bool canReplace, bool noException)
{
    auto system = std::make_unique<T>();
    Ref<ISystem> ref = static_cast<ISystem*>(system.get());
    auto& entry = RegisterSystem(ref, systemName.empty() ? FullNameOf<T>() : systemName, canReplace, noException);
    if (entry.System() == ref) detail::Own(std::move(system)); // else the name was taken: this one goes
    return entry;
}
} // namespace ProcessManager

} // namespace Ostrel

#include "engine/bridge/bridge.h"
#include "engine/app/main_thread.h"
#include "engine/app/session.h"
#include "engine/bridge/stand_in.h"
#include "engine/log/guard.h"
#include "engine/log/trace.h"
#include "engine/objects/objects.h"
#include <map>
#include <nlohmann/json.hpp>

namespace engine {

namespace {
constexpr size_t kRecords = 10'000;

struct BridgeState {
    std::vector<Bridge::Record> calls;
    std::map<std::pair<std::string, std::string>, Bridge::Answer> scripted;
};
Session<BridgeState> s_state;
} // namespace

// --- values ----------------------------------------------------------------------------------------------------------

std::string NativeValue::ToText() const
{
    struct Writer {
        std::string operator()(std::monostate) const { return "null"; }
        std::string operator()(const List& list) const
        {
            std::string text = "[";
            for (auto& element : list) text += (text.size() > 1 ? ", " : "") + element.ToText();
            return text + "]";
        }
        std::string operator()(const std::string& value) const
        {
            return nlohmann::json(value).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
        }
        std::string operator()(bool value) const { return value ? "true" : "false"; }
        std::string operator()(int32_t value) const { return std::to_string(value); }
        std::string operator()(float value) const { return nlohmann::json(value).dump(); }
    };
    return std::visit(Writer(), m_value);
}

std::string Bridge::Record::ToText() const
{
    std::string text = className + "." + method + "(";
    for (auto& argument : arguments) text += (text.back() == '(' ? "" : ", ") + argument.ToText();
    return text + ")";
}

// --- stand-ins -------------------------------------------------------------------------------------------------------

NativeStandIn::NativeStandIn(std::string_view className, std::initializer_list<NativeMethod> methods)
    : m_className(className), m_methods(methods), m_next(s_first)
{
    s_first = this;
}

NativeStandIn* NativeStandIn::Find(std::string_view className)
{
    for (auto* standIn = s_first; standIn; standIn = standIn->m_next)
        if (standIn->m_className == className) return standIn;
    return nullptr;
}

// --- calls -----------------------------------------------------------------------------------------------------------

NativeValue NativeClass::CallWith(std::string_view method, NativeValue::List arguments) const
{
    auto& state = *s_state;
    if (state.calls.size() >= kRecords) state.calls.erase(state.calls.begin(), state.calls.begin() + kRecords / 2);
    Bridge::Record record{m_name, std::string(method), arguments};
    // A call that is repeated, once a frame for example, is traced once.
    if (state.calls.empty() || !(state.calls.back() == record)) Trace::Add("native", [&] { return record.ToText(); });
    state.calls.push_back(std::move(record));

    Bridge::Answer answer; // a copy: what it calls may script anew
    if (auto scripted = state.scripted.find({m_name, std::string(method)}); scripted != state.scripted.end())
        answer = scripted->second;
    else if (auto* standIn = NativeStandIn::Find(m_name))
        for (auto& known : standIn->m_methods)
            if (known.name == method) answer = known.call;

    std::string call = m_name + "." + std::string(method);
    if (!answer) throw BridgeError("There is no native method " + call);
    try {
        return answer(arguments);
    } catch (const std::exception& failure) {
        throw BridgeError("The native method " + call + " failed: " + failure.what());
    }
}

namespace Bridge {
bool HasClass(std::string_view name)
{
    if (NativeStandIn::Find(name)) return true;
    for (auto& [method, answer] : s_state->scripted)
        if (method.first == name) return true;
    return false;
}

NativeClass Class(std::string_view name)
{
    if (!HasClass(name)) throw BridgeError("There is no native class " + std::string(name));
    return NativeClass(std::string(name));
}

const std::vector<Record>& Calls() { return s_state->calls; }
void ForgetCalls() { s_state->calls.clear(); }

void Script(std::string className, std::string method, Answer answer)
{
    auto key = std::pair(std::move(className), std::move(method));
    if (answer)
        s_state->scripted[key] = std::move(answer);
    else
        s_state->scripted.erase(key);
}

// --- messages --------------------------------------------------------------------------------------------------------

static Ref<SceneObject> FindReceiver(SceneObject& object, std::string_view name)
{
    if (!object.IsActive()) return nullptr;
    if (object.Name() == name) return &object;
    for (auto& child : object.Children())
        if (auto found = FindReceiver(*child, name)) return found;
    return nullptr;
}

static void Deliver(const std::string& name, const std::string& method, const std::string& text)
{
    Ref<SceneObject> receiver;
    for (auto& scene : Scenes::All())
        for (auto& root : scene->Roots())
            if (!receiver) receiver = FindReceiver(*root, name);

    std::vector<Ref<Component>> components;
    if (receiver) components = receiver->GetAll<Component>();
    bool answered = false;
    const Value argument(text);
    for (auto& component : components) {
        if (!component || !component->WasCreated()) continue;
        auto& type = component->GetType();
        auto* withText = type.FindMethod(method, 1);
        auto* plain = withText ? nullptr : type.FindMethod(method, 0);
        if (!withText && !plain) continue;
        answered = true;
        Guard("the native message " + method, [&] {
            if (plain)
                plain->Call(*component, {});
            else if (withText->Call(*component, {&argument, 1}) != CallResult::Ok)
                throw std::invalid_argument(type.FullName() + "." + method + " takes no text.");
        });
    }
    if (!answered)
        Log::Warning("A native message found nobody: " + name + "." + method + (receiver ? "" : " (no such object)"));
}

void Post(std::string object, std::string method, std::string text)
{
    MainThread::Post([object = std::move(object), method = std::move(method), text = std::move(text)] {
        Deliver(object, method, text);
    });
}
} // namespace Bridge

} // namespace engine

// The bridge to the native classes of a phone's plug-ins: their static methods are called by name, their messages come
// back by the name of a scene object.
//
//     auto core = Bridge::Class("com.example.Core");
//     auto language = core.Call<std::string>("GetLanguage");       // BridgeError when the native side can't
//
// On a machine without these plug-ins a stand-in answers, see stand_in.h; without one every call raises BridgeError, as
// on a phone that lacks the class. Main thread only, except Post.
#pragma once
#include "engine/bridge/native_value.h"
#include <functional>

namespace engine {

class NativeClass {
public:
    NativeClass() = default; // of no class: every call fails
    explicit NativeClass(std::string name) : m_name(std::move(name)) {}
    const std::string& Name() const { return m_name; }
    explicit operator bool() const { return !m_name.empty(); }

    template<class R = void, class... A> R Call(std::string_view method, const A&... arguments) const
    {
        NativeValue result = CallWith(method, {NativeValue(arguments)...});
        if constexpr (!std::is_void_v<R>) return result.As<R>();
    }
    NativeValue CallWith(std::string_view method, NativeValue::List arguments) const;

private:
    std::string m_name;
};

namespace Bridge {
NativeClass Class(std::string_view name); // BridgeError when there is none
bool HasClass(std::string_view name);

// A message of the native side, from any thread. In the next queue phase, so never inside the call that caused it,
// every component on the first active object of that name gets it: by its method with one text parameter, else by the
// one without. Nobody there is a warning.
void Post(std::string object, std::string method, std::string text = {});

// --- for tests and the driver ----------------------------------------------------------------------------------------
struct Record {
    std::string className, method;
    NativeValue::List arguments;
    bool operator==(const Record&) const = default;
    std::string ToText() const; // com.example.Core.GetLanguage("en", 2)
};
const std::vector<Record>& Calls(); // in order, those that failed included; of the last thousands
void ForgetCalls();

using Answer = std::function<NativeValue(const NativeValue::List& arguments)>;
// In place of the stand-in's method, or of one that no stand-in has, until the engine ends. An empty answer takes the
// scripted one back.
void Script(std::string className, std::string method, Answer answer);
inline void Reply(std::string className, std::string method, NativeValue answer) // always the same
{
    Script(std::move(className), std::move(method), Answer([answer](const NativeValue::List&) { return answer; }));
}
} // namespace Bridge

} // namespace engine

// A stand-in answers for a native class where there is none: on the desktop and in tests. A static object beside the
// code that calls the class:
//
//     static const NativeStandIn s_core("com.example.Core", {
//         {"GetLanguage", [] { return Device().language; }},
//         {"SetVolume", [](float volume) { ... }},
//     });
#pragma once
#include "engine/bridge/bridge.h"
#include <initializer_list>

namespace engine {

class NativeMethod {
public:
    template<class F> NativeMethod(std::string_view name, F function) : name(name), call(Wrap(std::function(function)))
    {}
    std::string_view name;
    Bridge::Answer call;

private:
    template<class R, class... A> static Bridge::Answer Wrap(std::function<R(A...)> function)
    {
        return [function](const NativeValue::List& arguments) {
            if (arguments.size() != sizeof...(A))
                throw BridgeError("it takes " + std::to_string(sizeof...(A)) + " arguments, not " +
                                  std::to_string(arguments.size()));
            return Do(function, arguments, std::index_sequence_for<A...>());
        };
    }
    template<class R, class... A, size_t... I>
    static NativeValue Do(const std::function<R(A...)>& function, [[maybe_unused]] const NativeValue::List& arguments,
                          std::index_sequence<I...>)
    {
        if constexpr (std::is_void_v<R>) {
            function(arguments[I].template As<std::decay_t<A>>()...);
            return {};
        } else
            return NativeValue(function(arguments[I].template As<std::decay_t<A>>()...));
    }
};

class NativeStandIn {
public:
    NativeStandIn(std::string_view className, std::initializer_list<NativeMethod> methods);

private:
    friend class NativeClass;
    friend bool Bridge::HasClass(std::string_view name);
    static NativeStandIn* Find(std::string_view className);
    std::string_view m_className;
    std::vector<NativeMethod> m_methods;
    NativeStandIn* m_next;
    static inline constinit NativeStandIn* s_first = nullptr;
};

} // namespace engine

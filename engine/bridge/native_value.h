// NativeValue: what can cross the border to a native class. None, bool, a 32-bit integer, a float, a text, or a list.
#pragma once
#include <concepts>
#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

// The native side has no such class or method, or failed inside. Callers that have an answer of their own catch this
// type and no other.
class BridgeError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

class NativeValue {
public:
    using List = std::vector<NativeValue>;

    NativeValue() = default; // none
    NativeValue(std::nullptr_t) {}
    template<std::same_as<bool> T> NativeValue(T value) : m_value(value) {}
    NativeValue(int32_t value) : m_value(value) {}
    NativeValue(float value) : m_value(value) {}
    NativeValue(std::string text) : m_value(std::move(text)) {}
    NativeValue(std::string_view text) : m_value(std::string(text)) {}
    NativeValue(const char* text) : m_value(std::string(text)) {}
    NativeValue(List list) : m_value(std::move(list)) {}
    template<class T> NativeValue(const std::optional<T>& value)
    {
        if (value) *this = NativeValue(*value);
    }
    template<class T>
    requires(!std::same_as<T, NativeValue>) NativeValue(const std::vector<T>& list)
        : m_value(List(list.begin(), list.end()))
    {}

    bool IsNone() const { return m_value.index() == 0; }
    bool operator==(const NativeValue&) const = default;

    // As exactly this type; BridgeError otherwise. None reads as the empty text and as no value of an optional.
    template<class T> T As() const
    {
        if constexpr (requires {
                          typename T::value_type;
                          requires std::same_as<T, std::optional<typename T::value_type>>;
                      })
            return IsNone() ? T() : T(As<typename T::value_type>());
        else if constexpr (std::same_as<T, NativeValue>)
            return *this;
        else if constexpr (requires { requires std::same_as<T, std::vector<typename T::value_type>>; } &&
                           !std::same_as<T, List>) {
            T list;
            for (auto& element : As<List>()) list.push_back(element.As<typename T::value_type>());
            return list;
        } else {
            if (auto* value = std::get_if<T>(&m_value)) return *value;
            if constexpr (std::same_as<T, std::string>)
                if (IsNone()) return {};
            throw BridgeError("The native side gave " + ToText() + ", which is of another type than expected");
        }
    }

    std::string ToText() const; // as JSON, for traces and messages

private:
    std::variant<std::monostate, bool, int32_t, float, std::string, List> m_value;
};

} // namespace engine

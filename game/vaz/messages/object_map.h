// The protocol's JSON: a tree of values, an object map with typed reads and writes, and the text codec.
//
// Messages never see text. A message lists its fields once:
//
//     struct HiScoreReport {
//         int64_t Score = 0;
//         std::optional<PlayerSnapshot> Snapshot;
//         VAZ_FIELDS(FIELD(score, Score) && OPTIONAL(snapshot, Snapshot))
//     };
//
// and is written with ToObject and read with FromObject. Fields pass in that order and the first that fails ends it. A
// std::optional may be absent; only an OPTIONAL field may be absent from the message, too.
#pragma once
#include "engine/base/bytes.h"
#include "engine/base/number.h"
#include "game/namespaces.h"
#include <map>
#include <variant>

namespace Krell {

class QXVazObjectMap;
struct VazValue;
using VazList = std::vector<VazValue>;

struct VazValue {
    std::variant<std::monostate, std::string, int32_t, int64_t, float, double, bool, std::shared_ptr<VazList>,
                 std::shared_ptr<QXVazObjectMap>>
        value; // monostate: null

    template<class T> const T* As() const { return std::get_if<T>(&value); }
    const VazList* AsList() const
    {
        auto* list = As<std::shared_ptr<VazList>>();
        return list ? list->get() : nullptr;
    }
    const QXVazObjectMap* AsMap() const
    {
        auto* map = As<std::shared_ptr<QXVazObjectMap>>();
        return map ? map->get() : nullptr;
    }
    bool IsNull() const { return value.index() == 0; }
    std::optional<double> AsNumber() const; // of any of the four kinds
    // To a whole number, halves to the even one; none when it does not fit.
    template<class T> std::optional<T> AsWhole() const;
};

// How strictly a field is taken.
enum class Presence { Required, Optional };
inline constexpr Presence Required = Presence::Required, Optional = Presence::Optional;

class QXVazObjectMap {
public:
    std::map<std::string, VazValue, std::less<>> members;

    const VazValue* Find(std::string_view name) const
    {
        auto member = members.find(name);
        return member == members.end() ? nullptr : &member->second;
    }
    static bool isNumeric(const VazValue& value) { return value.AsNumber().has_value(); }

    // False when the message can't be written: a required value is absent.
    template<class T> bool serialize(std::string_view name, const T& value, Presence presence);
    // Always writes `value`. False when the member is missing or of another kind, though an optional one may be
    // missing.
    template<class T> bool deserialize(std::string_view name, T& value, Presence presence) const;
};

#define VAZ_FIELDS(...)                                                                                                \
    template<class S_, class F_> static bool Fields(S_& self_, F_&& field_) { return __VA_ARGS__; }
#define FIELD(key, Name) field_(#key, self_.Name)
#define OPTIONAL(key, Name) field_(#key, self_.Name, Krell::Optional)

template<class T>
concept VazMessage = requires(T& t)
{
    T::Fields(t, [](std::string_view, auto&, Presence = Required) { return true; });
};

template<VazMessage T> std::shared_ptr<QXVazObjectMap> ToObject(const T& message)
{
    auto map = std::make_shared<QXVazObjectMap>();
    auto write = [&](std::string_view name, const auto& value, Presence presence = Required) {
        return map->serialize(name, value, presence);
    };
    return T::Fields(message, write) ? map : nullptr;
}
template<VazMessage T> bool ReadObject(const QXVazObjectMap& map, T& message)
{
    auto read = [&](std::string_view name, auto& value, Presence presence = Required) {
        return map.deserialize(name, value, presence);
    };
    return T::Fields(message, read);
}
template<VazMessage T> std::optional<T> FromObject(const QXVazObjectMap& map)
{
    T message;
    return ReadObject(map, message) ? std::optional<T>(std::move(message)) : std::nullopt;
}

namespace QXVazJSONSerializer {
std::string Encode(const VazValue& value); // 7-bit ASCII
inline std::string Encode(std::shared_ptr<QXVazObjectMap> map) { return Encode(VazValue{std::move(map)}); }
// Lenient with commas, and with whatever follows the first value. `success` tells whether it could be read.
VazValue Decode(std::string_view text, bool& success);
// The map of a text that holds an object; an empty one for a list or text; none for everything else.
std::shared_ptr<QXVazObjectMap> DecodeMap(std::string_view text);
std::shared_ptr<QXVazObjectMap> DecodeMap(ByteView bytes); // read as ASCII
// Fills a declared record from a tree: members by name, lists element by element. What is missing stays as it was.
bool PopulateObject(const ValueType& type, void* at, const VazValue& value);
// The tree of a declared record.
VazValue FromRecord(const TypeInfo& type, const void* record);
} // namespace QXVazJSONSerializer

// --- typed fields ----------------------------------------------------------------------------------------------------

namespace detail {
template<class T> struct IsOptional : std::false_type {};
template<class T> struct IsOptional<std::optional<T>> : std::true_type {};
template<class T> struct IsVector : std::false_type {};
template<class T> struct IsVector<std::vector<T>> : std::true_type {};

template<class T> bool ToValue(const T& from, VazValue& to)
{
    if constexpr (IsOptional<T>::value)
        return from ? ToValue(*from, to) : (to = {}, true); // an absent element of a list of texts
    else if constexpr (VazMessage<T>) {
        auto map = ToObject(from);
        to.value = map;
        return map != nullptr;
    } else if constexpr (IsVector<T>::value) {
        auto list = std::make_shared<VazList>(from.size());
        for (size_t i = 0; i < from.size(); ++i)
            if (!ToValue(from[i], (*list)[i])) return false;
        to.value = list;
        return true;
    } else {
        to.value = from;
        return true;
    }
}

template<class T> bool FromValue(const VazValue& from, T& to)
{
    if constexpr (VazMessage<T>) {
        auto* map = from.AsMap();
        return map && ReadObject(*map, to);
    } else if constexpr (IsVector<T>::value) {
        auto* list = from.AsList();
        if (!list) return false;
        to.resize(list->size());
        for (size_t i = 0; i < list->size(); ++i) {
            typename T::value_type element{};
            if (!FromValue((*list)[i], element)) return false;
            to[i] = std::move(element);
        }
        return true;
    } else if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, std::string>) {
        if (auto* value = from.As<T>()) return to = *value, true;
        return false;
    } else if constexpr (std::is_integral_v<T>) {
        auto number = from.AsWhole<T>();
        if (number) to = *number;
        return number.has_value();
    } else {
        auto number = from.AsNumber();
        if (number) to = T(*number);
        return number.has_value();
    }
}
} // namespace detail

template<class T> bool QXVazObjectMap::serialize(std::string_view name, const T& value, Presence presence)
{
    if constexpr (detail::IsOptional<T>::value)
        return value ? serialize(name, *value, presence) : presence == Optional;
    else {
        VazValue written;
        if (!detail::ToValue(value, written)) return false;
        members.insert_or_assign(std::string(name), std::move(written));
        return true;
    }
}

template<class T> bool QXVazObjectMap::deserialize(std::string_view name, T& value, Presence presence) const
{
    value = T();
    auto* member = Find(name);
    if (!member) return presence == Optional;
    if constexpr (detail::IsOptional<T>::value) {
        using Inner = typename T::value_type;
        if (member->IsNull()) return presence == Optional;
        if constexpr (VazMessage<Inner>) {
            if (!member->AsMap()) return presence == Optional;
            value.emplace();
            return detail::FromValue(*member, *value);
        } else {
            Inner inner{};
            if (!detail::FromValue(*member, inner)) return false;
            value = std::move(inner);
            return true;
        }
    } else {
        T read{};
        if (!detail::FromValue(*member, read)) return false;
        value = std::move(read);
        return true;
    }
}

} // namespace Krell

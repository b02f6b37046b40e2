// Values of the profile as flat text pairs, and back. Paths and texts are stored on devices and on the server: they
// must never change.
//
//     a scalar                XP                                  = 300
//     a record's member       LastClaimDate.IsTrustedTime         = True
//     an element of an array  CharacterSlots[1]                   = 1
//     of a list or map        Stats.Item[NumberOfRuns_TotalProfile] = 7
//
// A record takes part by FLAT_RECORD(members in order).
#pragma once
#include "engine/base/date_time.h"
#include "engine/base/number.h"
#include "game/foundation/game_clock.h"
#include "game/namespaces.h"
#include <map>

namespace Krell {

class FlatWriter {
public:
    explicit FlatWriter(std::map<std::string, std::string>& pairs) : m_pairs(pairs) {}
    template<class T> void Write(const std::string& path, const T& value);

private:
    std::map<std::string, std::string>& m_pairs;
};

namespace Flat {
// A list that was written has a pair for each element. More gaps than this can only come from damaged or hostile data.
inline constexpr int kMostGaps = 64;

struct Source {
    std::string_view text;
    int mostElements; // of a list
};

// A local date stores the same instant in UTC; see the two top bits.
std::string DateToText(DateTime date);
std::optional<DateTime> DateFromText(std::string_view text);

// The step of a path up to its first dot: "Item[Jorrin]" is the name Item with the index "Jorrin".
struct Step {
    std::string_view name, rest;
    std::optional<std::string_view> index;
    static Step Take(std::string_view path);
};

// Writes the text to what the path names below the value. False when path or text don't fit; the value may then have
// grown, but holds nothing wrong.
template<class T> bool Read(T& value, std::string_view path, std::optional<std::string_view> index, const Source& from);

std::optional<int> ParseIndex(std::string_view text, int mostElements);
} // namespace Flat

#define FLAT_NAME_(m) field_(#m, self_.m);
#define FLAT_RECORD(...)                                                                                               \
    template<class S_, class F_> static void FlatMembers(S_& self_, F_&& field_) { FOR_EACH(FLAT_NAME_, __VA_ARGS__) }

// --- how it is done --------------------------------------------------------------------------------------------------

namespace Flat {
template<class T>
concept Record = requires(T& t)
{
    T::FlatMembers(t, [](std::string_view, auto&) {});
};
template<class T> struct IsList : std::false_type {};
template<class T> struct IsList<std::vector<T>> : std::true_type {};
template<class T> struct IsMap : std::false_type {};
template<class T> struct IsMap<std::map<std::string, T, std::less<>>> : std::true_type {};

// The game clock's record of a date, flattened like any other record.
template<class S, class F> void DateMembers(S& self, F&& field)
{
    field("CurrentTime", self.CurrentTime);
    field("IsTrustedTime", self.IsTrustedTime);
}

template<class T> bool ReadScalar(T& value, std::string_view text)
{
    if constexpr (std::is_same_v<T, std::optional<std::string>> || std::is_same_v<T, std::string>)
        return value = std::string(text), true;
    else if constexpr (std::is_same_v<T, DateTime>) {
        auto date = DateFromText(text);
        if (date) value = *date;
        return date.has_value();
    } else if constexpr (std::is_enum_v<T>) {
        auto number = Parse<int32_t>(text);
        if (number) value = T(*number);
        return number.has_value();
    } else {
        auto parsed = Parse<T>(text);
        if constexpr (std::is_floating_point_v<T>)
            if (parsed && !std::isfinite(*parsed)) return false; // it would spoil every sum
        if (parsed) value = *parsed;
        return parsed.has_value();
    }
}

template<class T, class Visit> bool ReadMember(T& record, std::string_view path, const Source& from, Visit&& members)
{
    Step step = Step::Take(path);
    bool read = !step.name.empty(); // a later version may know more members
    members(record, [&](std::string_view name, auto& member) {
        if (name == step.name) read = Read(member, step.rest, step.index, from);
    });
    return read;
}

template<class T> bool Read(T& value, std::string_view path, std::optional<std::string_view> index, const Source& from)
{
    if constexpr (requires { typename T::ArrayElement; }) {
        auto at = index ? ParseIndex(*index, from.mostElements) : std::nullopt;
        return at && path.empty() && ReadScalar(value.Grown(size_t(*at)), from.text);
    } else if constexpr (IsList<T>::value || IsMap<T>::value) {
        Step step = Step::Take(path);
        if (step.name != "Item" || !step.index) return false;
        if constexpr (IsMap<T>::value)
            return Read(value[std::string(*step.index)], step.rest, std::nullopt, from);
        else {
            auto at = ParseIndex(*step.index, from.mostElements);
            if (!at) return false;
            if (value.size() <= size_t(*at)) value.resize(size_t(*at) + 1);
            return Read(value[size_t(*at)], step.rest, std::nullopt, from);
        }
    } else if constexpr (std::is_same_v<T, QXTime::QXDateTime>)
        return ReadMember(value, path, from, [](auto& self, auto&& field) { DateMembers(self, field); });
    else if constexpr (Record<T>)
        return ReadMember(value, path, from, [](auto& self, auto&& field) { T::FlatMembers(self, field); });
    else
        return path.empty() && ReadScalar(value, from.text);
}
} // namespace Flat

template<class T> void FlatWriter::Write(const std::string& path, const T& value)
{
    if constexpr (requires { typename T::ArrayElement; }) {
        for (size_t i = 0; i < value.size(); ++i) Write(path + "[" + ToText(i) + "]", value[i]);
    } else if constexpr (Flat::IsList<T>::value) {
        for (size_t i = 0; i < value.size(); ++i) Write(path + ".Item[" + ToText(i) + "]", value[i]);
    } else if constexpr (Flat::IsMap<T>::value) {
        for (auto& [key, element] : value) Write(path + ".Item[" + key + "]", element);
    } else if constexpr (std::is_same_v<T, QXTime::QXDateTime>)
        Flat::DateMembers(value,
                          [&](std::string_view name, auto& member) { Write(path + "." + std::string(name), member); });
    else if constexpr (Flat::Record<T>)
        T::FlatMembers(value,
                       [&](std::string_view name, auto& member) { Write(path + "." + std::string(name), member); });
    else if constexpr (std::is_same_v<T, std::optional<std::string>>) {
        if (value) m_pairs[path] = *value; // an absent text writes no pair
    } else if constexpr (std::is_same_v<T, std::string>)
        m_pairs[path] = value;
    else if constexpr (std::is_same_v<T, DateTime>)
        m_pairs[path] = Flat::DateToText(value);
    else if constexpr (std::is_enum_v<T>)
        m_pairs[path] = ToText(int32_t(value));
    else
        m_pairs[path] = ToText(value);
}

} // namespace Krell

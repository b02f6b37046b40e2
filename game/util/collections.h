// What the standard library does not say in one call about lists, maps and ranges. Grouped by what is worked on:
//
//     ArrayExtensions, ArrayUtils          a vector as an array: validity, conversion of all elements, append
//     CollectionExtensions, CollectionUtils  any range: append, shuffle, best match, duplicates
//     ListExtensions                       add unless present, first, last, element or nothing
//     ReadOnlyListExtensions               find, convert, binary search, nearest element
//     DictionaryExtensions                 value or default, value or new
//     LinkedListExtensions, QueueExtensions
//     IEnumerableExtensions                comparison and hash that go into nested lists; join
//     GenericExtensions                    obsolete enumeration members
//
// Everything works in place on the main thread and keeps nothing between calls.
#pragma once
#include "engine/app/random.h"
#include "game/core/output.h"
#include "game/util/convert_value.h"
#include <algorithm>
#include <climits>
#include <list>
#include <queue>
#include <ranges>
#include <unordered_set>

namespace Krell {

namespace detail {
// Whether an element is none. Only handles, pointers and optional values can be.
template<class T> bool IsNone(const T& element)
{
    if constexpr (std::is_convertible_v<const T&, std::string_view> && !std::is_pointer_v<T>)
        return false; // a string_view would compare with nullptr, and crash
    else if constexpr (requires { element == nullptr; })
        return element == nullptr;
    else if constexpr (requires { element.has_value(); })
        return !element.has_value();
    else
        return false;
}
} // namespace detail

namespace ArrayExtensions {
template<class L> bool IsIndexValid(const L& list, int index) { return index >= 0 && size_t(index) < std::size(list); }
// No element is none.
template<class L> bool IsArrayValid(const L& array)
{
    return std::ranges::none_of(array, [](auto& element) { return detail::IsNone(element); });
}
template<class L, class T> bool Contains(const L& array, const T& item)
{
    return std::ranges::find(array, item) != std::ranges::end(array);
}

// Each element as a TTo: by the function, or by ConvertValue, which throws for what has no such form.
template<class TTo, class L, class F> std::vector<TTo> Convert(const L& array, F convert)
{
    std::vector<TTo> result;
    result.reserve(std::size(array));
    for (auto& element : array) result.push_back(convert(element));
    return result;
}
template<class TTo, class L> std::vector<TTo> Convert(const L& array)
{
    return Convert<TTo>(array, [](auto& element) { return ConvertValue<TTo>(element); });
}
// Nothing when an element can't be converted.
template<class TTo, class L, class... F> std::optional<std::vector<TTo>> TryConvert(const L& array, F... convert)
{
    try {
        return Convert<TTo>(array, convert...);
    } catch (const std::exception&) {
        return std::nullopt;
    }
}
} // namespace ArrayExtensions

namespace ArrayUtils {
template<class T, class L> void AddRange(std::vector<T>& array, const L& items)
{
    array.insert(array.end(), std::begin(items), std::end(items)); // grows once
}
} // namespace ArrayUtils

namespace CollectionExtensions {
// For ranges that may be missing. Use ArrayUtils::AddRange otherwise.
template<class C, class R> void AddRange(C& collection, const R* range)
{
    if (!range) {
        QXOutput::LogError("Provided range to add is null.");
        return;
    }
    for (auto& element : *range) collection.insert(collection.end(), element);
}
} // namespace CollectionExtensions

namespace CollectionUtils {
template<class L> void Shuffle(L& list) { Random::Shuffle(list); }

// The element whose score is nearest to 0, of equal ones the first. A score of INT_MAX or -INT_MAX never wins.
template<class R, class F> auto BestMatch(const R& range, F score) -> std::decay_t<decltype(*std::begin(range))>
{
    std::decay_t<decltype(*std::begin(range))> best{};
    int bestScore = INT_MAX;
    for (auto& element : range) {
        int current = score(element);
        if (current < 0 && current != INT_MIN) current = -current; // INT_MIN stays and beats all
        if (current >= bestScore) continue;
        bestScore = current;
        best = element;
    }
    return best;
}

// The set is the caller's, so that repeated questions need no memory. It keeps what was seen.
template<class R, class T> bool ContainsDuplicates(const R& range, std::unordered_set<T>& seen)
{
    seen.clear();
    return std::ranges::any_of(range, [&](auto& element) { return !seen.insert(element).second; });
}
} // namespace CollectionUtils

namespace ListExtensions {
template<class T> bool AddUnique(std::vector<T>& list, const std::type_identity_t<T>& entry) // true when added
{
    if (ArrayExtensions::Contains(list, entry)) return false;
    list.push_back(entry);
    return true;
}
template<class T, class R> bool AddUniqueFromRange(std::vector<T>& list, const R& range)
{
    bool added = false;
    for (auto& entry : range) added |= AddUnique(list, entry);
    return added;
}

template<class L> void Shuffle(L& list) { Random::Shuffle(list); }
template<class L> void Shuffle(L& list, RandomGenerator& random)
{
    int count = int(std::size(list));
    for (int i = 0; i < count - 1; ++i) std::swap(list[i], list[random.Int(i, count)]);
}

template<class L> auto TryGetIndex(const L& list, int index) -> std::optional<std::decay_t<decltype(list[0])>>
{
    if (!ArrayExtensions::IsIndexValid(list, index)) return std::nullopt;
    return list[index];
}
template<class L> auto TryGetFirst(const L& list) { return TryGetIndex(list, 0); }
template<class L> auto TryGetLast(const L& list) { return TryGetIndex(list, int(std::size(list)) - 1); }

// Throw std::out_of_range for an empty list.
template<class L> auto& First(L& list) { return list.at(0); }
template<class L> auto& Last(L& list) { return list.at(std::size(list) - 1); }
template<class L> auto FirstOrDefault(const L& list)
{
    return TryGetFirst(list).value_or(std::decay_t<decltype(list[0])>());
}
template<class L> auto LastOrDefault(const L& list)
{
    return TryGetLast(list).value_or(std::decay_t<decltype(list[0])>());
}
} // namespace ListExtensions

namespace ReadOnlyCollectionExtensions {
template<class C> bool IsNullOrEmpty(const C* collection) { return !collection || std::empty(*collection); }
template<class C> bool IsNullOrEmpty(const C& collection) { return std::empty(collection); }
} // namespace ReadOnlyCollectionExtensions

namespace ReadOnlyListExtensions {
template<class L, class F> int FindIndex(const L& list, F predicate) // -1 when none satisfies it, or without predicate
{
    if (detail::IsNone(predicate)) return -1;
    auto found = std::ranges::find_if(list, predicate);
    return found == std::ranges::end(list) ? -1 : int(found - std::ranges::begin(list));
}
template<class L, class F> auto Find(const L& list, F predicate) -> std::decay_t<decltype(list[0])>
{
    int index = FindIndex(list, predicate);
    return index < 0 ? std::decay_t<decltype(list[0])>() : list[index];
}
template<class L, class F> bool Exists(const L& list, F predicate) { return FindIndex(list, predicate) >= 0; }
template<class L, class F> auto ConvertAll(const L& list, F convert)
{
    return ArrayExtensions::Convert<std::decay_t<decltype(convert(list[0]))>>(list, convert);
}
template<class L, class T> bool Contains(const L& list, const T& element)
{
    return ArrayExtensions::Contains(list, element);
}

// In an ascending list: the index of an equal element, or ~i when the value belongs before element i.
template<class L, class T> int BinarySearch(const L& list, const T& value)
{
    auto place = std::ranges::lower_bound(list, value);
    int index = int(place - std::ranges::begin(list));
    return place != std::ranges::end(list) && !(value < *place) ? index : ~index;
}

// The element nearest to the value; `distance` is called with the greater one first. Half way between two, the lower
// one is taken unless `midpointRoundUp`. Throws std::out_of_range for an empty list.
template<class L, class T, class F>
auto BinarySearchClosest(const L& list, const T& value, F distance, bool midpointRoundUp = false)
    -> std::decay_t<decltype(list[0])>
{
    int index = BinarySearch(list, value);
    if (index >= 0) return list[index];
    index = ~index;
    if (index == 0) return list.at(0);
    auto& low = list[index - 1];
    if (size_t(index) == std::size(list)) return low;
    auto& high = list[index];
    auto toLow = distance(value, low), toHigh = distance(high, value);
    return toLow < toHigh || (!(toHigh < toLow) && !midpointRoundUp) ? low : high;
}
// Counts both neighbours as equally near.
template<class L, class T> auto BinarySearchClosest(const L& list, const T& value, bool midpointRoundUp = false)
{
    return BinarySearchClosest(
        list, value, [](auto&, auto&) { return 1; }, midpointRoundUp);
}
} // namespace ReadOnlyListExtensions

namespace DictionaryExtensions {
template<class M>
auto TryGetWithDefault(const M& map, const typename M::key_type& key, typename M::mapped_type fallback)
{
    auto found = map.find(key);
    return found == map.end() ? fallback : found->second;
}
template<class M> typename M::mapped_type& TryGetOrNew(M& map, const typename M::key_type& key) { return map[key]; }
template<class M, class F> typename M::mapped_type& TryGetOrNew(M& map, const typename M::key_type& key, F make)
{
    auto found = map.find(key);
    return found == map.end() ? map.emplace(key, make()).first->second : found->second;
}
template<class M> auto GetValues(const M& map)
{
    std::vector<typename M::mapped_type> values;
    values.reserve(map.size());
    for (auto& entry : map) values.push_back(entry.second);
    return values;
}
template<class M> void AddOrReplace(M& map, const typename M::key_type& key, typename M::mapped_type value)
{
    map.insert_or_assign(key, std::move(value));
}
template<class M> void ResizeAndCopyValues(const M& map, std::vector<typename M::mapped_type>& array)
{
    array.resize(map.size());
    std::ranges::copy(std::views::values(map), array.begin());
}
} // namespace DictionaryExtensions

// Lazy walks. Erase a node only once the walk has gone on to the next.
namespace LinkedListExtensions {
template<class T> auto Reverse(std::list<T>& list) { return std::views::reverse(list); }
template<class T> auto Nodes(std::list<T>& list) { return std::views::iota(list.begin(), list.end()); }
template<class T> auto NodesReverse(std::list<T>& list) { return std::views::reverse(Nodes(list)); }
} // namespace LinkedListExtensions

namespace QueueExtensions {
template<class T> std::optional<T> TryDequeue(std::queue<T>& queue)
{
    if (queue.empty()) return std::nullopt;
    std::optional<T> front = std::move(queue.front());
    queue.pop();
    return front;
}
template<class T> void Enqueue(std::queue<T>& queue, bool condition, std::type_identity_t<T> item)
{
    if (condition) queue.push(std::move(item));
}
} // namespace QueueExtensions

namespace IEnumerableExtensions {
template<class A, class B> bool EqualsDeep(const A& left, const B& right)
{
    if constexpr (std::ranges::range<A> != std::ranges::range<B>)
        return false;
    else if constexpr (std::ranges::range<A>)
        return std::ranges::equal(left, right, [](auto& a, auto& b) { return EqualsDeep(a, b); });
    else
        return left == right;
}

template<class R> int32_t GetHashCodeDeep(const R& range)
{
    uint32_t hash = 541, count = 0;
    for (auto& element : range) {
        uint32_t own = uint32_t(-1);
        if constexpr (std::ranges::range<decltype(element)>)
            own = uint32_t(GetHashCodeDeep(element));
        else if (!detail::IsNone(element))
            own = uint32_t(std::hash<std::decay_t<decltype(element)>>()(element));
        ++count;
        hash = hash * 397 ^ (own * count + count);
    }
    return int32_t(hash);
}

// The elements' texts with the separator between; `none` stands for elements that are none. With a buffer the text is
// made there, and an empty range leaves it alone.
template<class R>
std::string Join(const R& range, std::string_view separator, std::string_view none = "", std::string* buffer = nullptr)
{
    if (std::ranges::empty(range)) return "";
    std::string own;
    std::string& text = buffer ? *buffer : own;
    text.clear();
    bool first = true;
    for (auto& element : range) {
        if (!std::exchange(first, false)) text += separator;
        if (detail::IsNone(element))
            text += none;
        else if constexpr (requires { element.has_value(); })
            text += ConvertValue<std::string>(*element);
        else
            text += ConvertValue<std::string>(element);
    }
    return text;
}
} // namespace IEnumerableExtensions

namespace GenericExtensions {
// Whether only members marked obsolete have this value. Throws std::invalid_argument when no member has it.
template<DescribedEnum E> bool IsObsolete(E value)
{
    auto& info = EnumOf<E>();
    if (!info.Find(int64_t(value)))
        throw std::invalid_argument("No member of " + std::string(info.Name()) + " has this value");
    return std::ranges::none_of(info.Members(),
                                [&](auto& member) { return E(member.value) == value && !member.obsolete; });
}
} // namespace GenericExtensions

} // namespace Krell

// ValueType: what the engine knows about the type of a field, an argument or a result. One constant for each C++ type,
// made on first use; no declaration is needed for numbers, texts, lists, maps, handles and plain values.
#pragma once
#include "engine/reflect/asset.h"
#include "engine/reflect/enumeration.h"
#include "engine/reflect/object.h"
#include <array>
#include <map>
#include <memory>
#include <functional>
#include <new>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace engine {

class TypeInfo;

enum class Kind : uint8_t {
    Bool,
    Integer,
    Float,       // float and double
    Text,        // std::string
    Enumeration,
    Reference,   // Ref<T>
    Asset,       // Asset<T>
    List,        // std::vector
    Array,       // std::array: a list of fixed length
    Optional,    // std::optional: a list of at most one
    Map,         // std::map, std::unordered_map
    Record,      // a plain struct declared with RECORD
    Pointer,     // to something that is no Object; valid as long as the call that carries it
    Other,       // vectors, colours, curves, dates and whatever else is copied as a whole
};

// Where the copies of objects are found while a tree is copied.
class ObjectMap {
public:
    virtual Object* Find(Object* original) const = 0; // none: the original is not part of the tree

protected:
    ~ObjectMap() = default;
};

struct ValueType {
    std::string_view name; // for messages to people, never stored
    Kind kind;
    uint32_t size;
    bool trivial; // bytes may be copied
    bool isSigned;

    void (*construct)(void* at);
    void (*copy)(void* at, const void* from); // constructs
    void (*assign)(void* to, const void* from);
    void (*destroy)(void*);
    bool (*equal)(const void*, const void*); // none when the type has no ==

    // Points handles inside the value to the copies of their targets; none when the type holds no handles. A class of
    // one's own takes part by a member RemapObjects(const ObjectMap&).
    void (*remap)(void*, const ObjectMap&) = nullptr;

    // Enumeration
    const EnumInfo* (*enumInfo)() = nullptr; // none when the enumeration was not described
    // Reference and Asset. A wrong class is refused and changes nothing; none fits always.
    const TypeInfo* (*target)() = nullptr; // also the record's own type for Kind::Record
    Object* (*getObject)(const void*) = nullptr;
    bool (*setObject)(void*, Object*) = nullptr;
    // List, Array, Optional; `element` is the value's type for Map
    const ValueType* (*element)() = nullptr;
    size_t (*count)(const void*) = nullptr;
    bool (*resize)(void*, size_t) = nullptr; // false when the length can't be that
    void* (*at)(void*, size_t) = nullptr;
    // Map
    const ValueType* (*key)() = nullptr;
    void (*forEach)(const void* map, void* context, void (*visit)(void* context, const void* key, void* value)) = nullptr;
    void* (*insert)(void* map, const void* key) = nullptr; // the value under the key, made when missing
};

template<class T> struct RecordTag {};
template<class T>
concept DescribedRecord = requires { DescribeRecord(RecordTag<T>()); };

template<class T> const ValueType& ValueTypeOf();
template<class T> const TypeInfo& TypeOf();

namespace detail {
template<class T> struct Shape {
    static constexpr Kind kind = std::is_same_v<T, bool>                ? Kind::Bool
                                 : std::is_integral_v<T>                ? Kind::Integer
                                 : std::is_floating_point_v<T>          ? Kind::Float
                                 : std::is_same_v<T, std::string>       ? Kind::Text
                                 : std::is_enum_v<T>                    ? Kind::Enumeration
                                 : std::is_pointer_v<T>                 ? Kind::Pointer
                                 : DescribedRecord<T>                   ? Kind::Record
                                                                        : Kind::Other;
};
template<class T> struct Shape<Ref<T>> {
    static constexpr Kind kind = Kind::Reference;
    using Target = T;
};
template<class T> struct Shape<Asset<T>> {
    static constexpr Kind kind = Kind::Asset;
    using Target = T;
};
template<class T, class A> struct Shape<std::vector<T, A>> {
    static_assert(!std::is_same_v<T, bool>, "std::vector<bool> has no addressable elements: use std::vector<uint8_t>");
    static constexpr Kind kind = Kind::List;
    using Element = T;
};
template<class T> // a class of one's own that is a list
    requires requires { typename T::value_type; } && std::is_base_of_v<std::vector<typename T::value_type>, T> &&
             (!std::is_same_v<std::vector<typename T::value_type>, T>)
struct Shape<T> {
    static constexpr Kind kind = Kind::List;
    using Element = typename T::value_type;
};
template<class T, size_t N> struct Shape<std::array<T, N>> {
    static constexpr Kind kind = Kind::Array;
    using Element = T;
};
template<class T> struct Shape<std::optional<T>> {
    static constexpr Kind kind = Kind::Optional;
    using Element = T;
};
template<class M> struct MapShape {
    static constexpr Kind kind = Kind::Map;
    using Key = typename M::key_type;
    using Element = typename M::mapped_type;
};
template<class K, class V, class C, class A> struct Shape<std::map<K, V, C, A>> : MapShape<std::map<K, V, C, A>> {};
template<class K, class V, class H, class E, class A>
struct Shape<std::unordered_map<K, V, H, E, A>> : MapShape<std::unordered_map<K, V, H, E, A>> {};

template<class T> constexpr bool IsComparable()
{
    if constexpr (requires { typename Shape<T>::Element; })
        return IsComparable<typename Shape<T>::Element>();
    else
        return requires(const T& a, const T& b) { { a == b } -> std::convertible_to<bool>; };
}

template<class T> constexpr bool HoldsHandles()
{
    using S = Shape<T>;
    if constexpr (S::kind == Kind::Reference || S::kind == Kind::Record)
        return true;
    else if constexpr (requires { typename S::Element; })
        return HoldsHandles<typename S::Element>();
    else
        return requires(T& t, const ObjectMap& map) { t.RemapObjects(map); };
}
template<class T> void Remap(void* at, const ObjectMap& map);

template<class T> constexpr ValueType MakeValueType()
{
    using S = Shape<T>;
    ValueType t{};
    t.name = CompilerName<T>();
    t.kind = S::kind;
    t.size = sizeof(T);
    t.trivial = std::is_trivially_copyable_v<T>;
    if constexpr (std::is_enum_v<T>)
        t.isSigned = std::is_signed_v<std::underlying_type_t<T>>;
    else
        t.isSigned = std::is_signed_v<T>;
    t.construct = [](void* at) {
        if constexpr (std::is_default_constructible_v<T>) new (at) T();
    };
    t.copy = [](void* at, const void* from) { new (at) T(*static_cast<const T*>(from)); };
    t.assign = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    t.destroy = [](void* at) { static_cast<T*>(at)->~T(); };
    if constexpr (IsComparable<T>())
        t.equal = [](const void* a, const void* b) -> bool {
            return *static_cast<const T*>(a) == *static_cast<const T*>(b);
        };
    if constexpr (HoldsHandles<T>()) t.remap = &Remap<T>;
    if constexpr (S::kind == Kind::Enumeration)
        t.enumInfo = []() -> const EnumInfo* {
            if constexpr (DescribedEnum<T>)
                return &EnumOf<T>();
            else
                return nullptr;
        };
    if constexpr (S::kind == Kind::Record) t.target = [] { return &DescribeRecord(RecordTag<T>()); };
    if constexpr (S::kind == Kind::Reference || S::kind == Kind::Asset) {
        using Target = typename S::Target;
        t.target = [] { return &TypeOf<Target>(); };
        t.getObject = [](const void* at) -> Object* {
            if constexpr (std::is_base_of_v<Object, Target>)
                return const_cast<std::remove_const_t<Target>*>(static_cast<const T*>(at)->Get());
            else
                return dynamic_cast<Object*>(static_cast<const T*>(at)->Get());
        };
        t.setObject = [](void* at, Object* object) {
            auto* target = dynamic_cast<Target*>(object);
            if (object && !target) return false;
            if constexpr (S::kind == Kind::Asset)
                *static_cast<T*>(at) = T::Share(target);
            else
                *static_cast<T*>(at) = T(target);
            return true;
        };
    }
    if constexpr (S::kind == Kind::List || S::kind == Kind::Array || S::kind == Kind::Optional) {
        t.element = [] { return &ValueTypeOf<typename S::Element>(); };
        t.count = [](const void* at) -> size_t {
            if constexpr (S::kind == Kind::Optional)
                return static_cast<const T*>(at)->has_value();
            else
                return static_cast<const T*>(at)->size();
        };
        t.resize = [](void* at, size_t count) {
            T& list = *static_cast<T*>(at);
            if constexpr (S::kind == Kind::Array) return count == list.size();
            else if constexpr (S::kind == Kind::Optional) {
                if (count == 0) list.reset();
                else if (!list) list.emplace();
                return count <= 1;
            } else if constexpr (std::is_default_constructible_v<typename S::Element>) {
                list.resize(count);
                return true;
            } else
                return false;
        };
        t.at = [](void* at, size_t index) -> void* {
            if constexpr (S::kind == Kind::Optional)
                return &**static_cast<T*>(at);
            else
                return &(*static_cast<T*>(at))[index];
        };
    }
    if constexpr (S::kind == Kind::Map) {
        t.key = [] { return &ValueTypeOf<typename S::Key>(); };
        t.element = [] { return &ValueTypeOf<typename S::Element>(); };
        t.count = [](const void* at) { return static_cast<const T*>(at)->size(); };
        t.forEach = [](const void* at, void* context, void (*visit)(void*, const void*, void*)) {
            for (auto& [key, value] : *const_cast<T*>(static_cast<const T*>(at))) visit(context, &key, &value);
        };
        t.insert = [](void* at, const void* key) -> void* {
            return &(*static_cast<T*>(at))[*static_cast<const typename S::Key*>(key)];
        };
    }
    return t;
}
template<class T> inline constexpr ValueType valueType = MakeValueType<T>();
} // namespace detail

template<class T> const ValueType& ValueTypeOf() { return detail::valueType<T>; }

void RemapRecord(const TypeInfo& type, void* at, const ObjectMap& map);

template<class T> void detail::Remap(void* at, const ObjectMap& map)
{
    using S = Shape<T>;
    T& value = *static_cast<T*>(at);
    if constexpr (S::kind == Kind::Reference) {
        using Target = typename S::Target;
        Object* original;
        if constexpr (std::is_base_of_v<Object, Target>)
            original = const_cast<std::remove_const_t<Target>*>(value.Get());
        else
            original = dynamic_cast<Object*>(value.Get());
        if (!original) return;
        if (Object* copy = map.Find(original)) {
            if constexpr (std::is_base_of_v<Object, Target>)
                value = static_cast<Target*>(copy); // of the same class as the original
            else
                value = dynamic_cast<Target*>(copy);
        }
    } else if constexpr (S::kind == Kind::Record)
        RemapRecord(DescribeRecord(RecordTag<T>()), at, map);
    else if constexpr (S::kind == Kind::Map) {
        for (auto& [key, element] : value) Remap<typename S::Element>(&element, map);
    } else if constexpr (S::kind == Kind::Optional) {
        if (value) Remap<typename S::Element>(&*value, map);
    } else if constexpr (requires { typename S::Element; }) {
        for (auto& element : value) Remap<typename S::Element>(&element, map);
    } else
        value.RemapObjects(map);
}

} // namespace engine

// JSON values that come from pools: made for the events and replies that are built, written and dropped all the time.
//
//     auto event = JSONHashtable::Create();
//     event->Add("level", 3);
//     event->Add("lanes", std::vector{1, 2, 3});
//     event->Add("detail", std::move(detail));      // takes the value over
//     std::string text;
//     event->Encode(text);                          // {"level":3, "lanes":[1, 2, 3], "detail":{...}}
//
// A JsonPtr owns its value with all that is in it and gives it back to the pools; nothing may look at it afterwards.
// Main thread only. The reader, and values of declared types: see json_serializer.h.
#pragma once
#include "game/core/ordered_map.h"
#include "game/namespaces.h"
#include "game/util/object_pool.h"
#include <ranges>
#include <stdexcept>

namespace Ostrel {

class IJsonObject;
struct JsonRelease {
    void operator()(IJsonObject* value) const;
};
template<class T = IJsonObject> using JsonPtr = std::unique_ptr<T, JsonRelease>;

class IJsonObject {
public:
    virtual bool Encode(std::string& builder) const = 0; // appends; false when a part could not be written
    virtual JsonPtr<> Clone() const = 0;
    virtual void Release() = 0; // for JsonPtr alone
    virtual std::string_view ClassName() const = 0;

protected:
    ~IJsonObject() = default;
};
inline void JsonRelease::operator()(IJsonObject* value) const { value->Release(); }

template<class T> class JSONObjectPooled : public IJsonObject {
public:
    static JsonPtr<T> Spawn();
    void Release() override { ObjectPool<T>::Despawn(static_cast<T*>(this)); }
    virtual void Reset() {} // run at every spawn
    std::string_view ClassName() const override { return engine::detail::CompilerName<T>(); }
};

// --- single values --------------------------------------------------------------------------------------------------

class JSONString final : public JSONObjectPooled<JSONString> {
public:
    static JsonPtr<JSONString> Create(std::optional<std::string> text);
    bool Encode(std::string& builder) const override; // no text is written as the word "null" in quotes
    JsonPtr<> Clone() const override { return Create(Value); }
    void Reset() override { Value.reset(); }
    std::optional<std::string> Value;
};
class JSONLong final : public JSONObjectPooled<JSONLong> {
public:
    static JsonPtr<JSONLong> Create(int64_t number);
    bool Encode(std::string& builder) const override;
    JsonPtr<> Clone() const override { return Create(Value); }
    void Reset() override { Value = 0; }
    int64_t Value = 0;
};
class JSONDouble final : public JSONObjectPooled<JSONDouble> {
public:
    static JsonPtr<JSONDouble> Create(double number);
    bool Encode(std::string& builder) const override; // rounded to four decimals
    JsonPtr<> Clone() const override { return Create(Value); }
    void Reset() override { Value = 0; }
    double Value = 0;
};
class JSONBool final : public JSONObjectPooled<JSONBool> {
public:
    static JsonPtr<JSONBool> Create(bool value);
    bool Encode(std::string& builder) const override;
    JsonPtr<> Clone() const override { return Create(Value); }
    void Reset() override { Value = false; }
    bool Value = false;
};

namespace detail {
template<class T>
concept JsonText = (std::convertible_to<const T&, std::string_view> && !std::same_as<T, std::nullptr_t>) ||
                   std::same_as<T, std::optional<std::string>>;
template<class T>
concept JsonWhole = std::integral<T> && !std::same_as<T, bool> && (std::signed_integral<T> || sizeof(T) < 8);
template<class T>
concept JsonScalar = JsonText<T> || JsonWhole<T> || std::floating_point<T> || std::same_as<T, bool>;
template<class T>
concept JsonSequence = std::ranges::input_range<const T> && !JsonText<T> && JsonScalar<std::ranges::range_value_t<T>>;

// The class that holds a plain value.
template<JsonScalar T>
using JsonClassOf =
    std::conditional_t<JsonText<T>, JSONString,
                       std::conditional_t<std::same_as<T, bool>, JSONBool,
                                          std::conditional_t<std::floating_point<T>, JSONDouble, JSONLong>>>;
template<JsonScalar T> auto ToJsonValue(const T& value)
{
    if constexpr (std::convertible_to<const T&, std::string_view>)
        return std::string(std::string_view(value));
    else
        return value;
}
} // namespace detail

// --- conversions ----------------------------------------------------------------------------------------------------

namespace JSONHelper {
// How many objects a class's pool begins with.
template<class T> constexpr int GetPoolSizeForType();

// False and the zero value when the value is none or of another kind. Numbers are never read from texts nor texts from
// numbers; a JSONLong also reads as a fraction, and as an int by its low 32 bits; a JSONString "true" or "false" as
// bool.
bool TryConvertToType(const IJsonObject* value, std::string& result);
bool TryConvertToType(const IJsonObject* value, int32_t& result);
bool TryConvertToType(const IJsonObject* value, int64_t& result);
bool TryConvertToType(const IJsonObject* value, float& result);
bool TryConvertToType(const IJsonObject* value, double& result);
bool TryConvertToType(const IJsonObject* value, bool& result);
template<class T> T ConvertToType(const IJsonObject* value, T defaultIfIncompatible)
{
    T result;
    return TryConvertToType(value, result) ? result : defaultIfIncompatible;
}
// As a value of exactly this type: a number, a text, a bool, or an enumeration by the names of its members. None when
// it can't be that.
Value GetBasicTypeFromJsonObject(const IJsonObject* value, const ValueType& requiredType);
} // namespace JSONHelper

// --- containers -----------------------------------------------------------------------------------------------------

class JSONArray final : public JSONObjectPooled<JSONArray> {
public:
    JSONArray() { m_value.reserve(10); }
    static JsonPtr<JSONArray> Create() { return Spawn(); }
    template<detail::JsonSequence R> static JsonPtr<JSONArray> Create(const R& values)
    {
        auto array = Spawn();
        for (const auto& value : values)
            array->Add(detail::JsonClassOf<std::ranges::range_value_t<R>>::Create(detail::ToJsonValue(value)));
        return array;
    }

    bool Encode(std::string& builder) const override;
    JsonPtr<> Clone() const override;
    void Release() override;

    int Count() const { return int(m_value.size()); }
    void Add(JsonPtr<> item) { m_value.push_back(std::move(item)); }       // none is written as null
    JsonPtr<>& operator[](int index) { return m_value.at(size_t(index)); } // std::out_of_range
    IJsonObject* operator[](int index) const { return m_value.at(size_t(index)).get(); }
    auto begin() const { return m_value.begin(); }
    auto end() const { return m_value.end(); }

    bool TryGetStringFromIndex(int index, std::string& value) const { return TryGet(index, value); }
    bool TryGetIntFromIndex(int index, int32_t& value) const { return TryGet(index, value); }
    bool TryGetLongFromIndex(int index, int64_t& value) const { return TryGet(index, value); }
    bool TryGetFloatFromIndex(int index, float& value) const { return TryGet(index, value); }
    bool TryGetDoubleFromIndex(int index, double& value) const { return TryGet(index, value); }
    bool TryGetBoolFromIndex(int index, bool& value) const { return TryGet(index, value); }

private:
    template<class T> bool TryGet(int index, T& value) const
    {
        auto* item = index >= 0 && index < Count() ? m_value[size_t(index)].get() : nullptr;
        return JSONHelper::TryConvertToType(item, value);
    }
    std::vector<JsonPtr<>> m_value;
};

class JSONHashtable;

// What the two tables have in common. Members stay in the order in which their keys were first added.
template<class Self, class Key, class Lookup> class JsonTable : public JSONObjectPooled<Self> {
public:
    using Member = typename OrderedMap<Key, JsonPtr<>, Lookup>::Entry; // key, value

    // Room from the start for those that the pool begins with. What a large reply adds to it stays for ever.
    JsonTable() : m_container(s_made++ < JSONHelper::GetPoolSizeForType<Self>() ? 30 : 0) {}
    void Release() override
    {
        m_container.Clear();
        JSONObjectPooled<Self>::Release();
    }

    // Throws std::invalid_argument when the key is taken.
    void Add(Key key, JsonPtr<> value)
    {
        if (!TryAdd(std::move(key), std::move(value)))
            throw std::invalid_argument("A JSON member with this key exists");
    }
    bool TryAdd(Key key, JsonPtr<> value)
    {
        if (m_container.Find(key)) return false;
        m_container.Add(std::move(key), std::move(value));
        return true;
    }
    // Overwrites a value of the same kind. Throws std::logic_error when the key holds another kind.
    template<detail::JsonScalar T> void Add(Key key, const T& value)
    {
        using Class = detail::JsonClassOf<T>;
        if (auto* member = m_container.Find(key)) {
            auto* known = dynamic_cast<Class*>(member->get());
            if (!known) throw std::logic_error("The JSON member with this key holds another kind of value");
            known->Value = detail::ToJsonValue(value);
        } else
            m_container.Add(std::move(key), Class::Create(detail::ToJsonValue(value)));
    }
    // Takes the place of whatever the key held.
    template<detail::JsonSequence R> void Add(Key key, const R& values)
    {
        auto array = JSONArray::Create(values);
        if (auto* member = m_container.Find(key))
            *member = std::move(array);
        else
            m_container.Add(std::move(key), std::move(array));
    }

    IJsonObject* Get(Lookup key) const
    {
        auto* member = m_container.Find(key);
        return member ? member->get() : nullptr;
    }
    std::string GetString(Lookup key, std::string defaultIfFail = {}) const
    {
        return Read(key, std::move(defaultIfFail));
    }
    int32_t GetInt(Lookup key, int32_t defaultIfFail = 0) const { return Read(key, defaultIfFail); }
    int64_t GetLong(Lookup key, int64_t defaultIfFail = 0) const { return Read(key, defaultIfFail); }
    float GetFloat(Lookup key, float defaultIfFail = 0) const { return Read(key, defaultIfFail); }
    double GetDouble(Lookup key, double defaultIfFail = 0) const { return Read(key, defaultIfFail); }
    bool GetBool(Lookup key, bool defaultIfFail = false) const { return Read(key, defaultIfFail); }
    JSONArray* GetArray(Lookup key) const { return dynamic_cast<JSONArray*>(Get(key)); }
    JSONHashtable* GetObject(Lookup key) const { return dynamic_cast<JSONHashtable*>(Get(key)); }

    bool TryGetString(Lookup key, std::string& value) const { return JSONHelper::TryConvertToType(Get(key), value); }
    bool TryGetInt(Lookup key, int32_t& value) const { return JSONHelper::TryConvertToType(Get(key), value); }
    bool TryGetLong(Lookup key, int64_t& value) const { return JSONHelper::TryConvertToType(Get(key), value); }
    bool TryGetFloat(Lookup key, float& value) const { return JSONHelper::TryConvertToType(Get(key), value); }
    bool TryGetDouble(Lookup key, double& value) const { return JSONHelper::TryConvertToType(Get(key), value); }
    bool TryGetBool(Lookup key, bool& value) const { return JSONHelper::TryConvertToType(Get(key), value); }
    bool TryGetArray(Lookup key, JSONArray*& value) const { return (value = GetArray(key)); }
    bool TryGetObject(Lookup key, JSONHashtable*& value) const { return (value = GetObject(key)); }

    bool ContainsKey(Lookup key) const { return m_container.Find(key); }
    int Count() const { return int(m_container.Count()); }
    auto Keys() const
    {
        return std::views::transform(m_container, [](auto& member) -> const Key& { return member.key; });
    }
    auto begin() const { return m_container.begin(); } // for (auto& [key, value] : *table)
    auto end() const { return m_container.end(); }

protected:
    static inline int s_made = 0;
    template<class T> T Read(Lookup key, T defaultIfFail) const
    {
        return JSONHelper::ConvertToType(Get(key), std::move(defaultIfFail));
    }
    OrderedMap<Key, JsonPtr<>, Lookup> m_container;
};

// {"key":value, ...}
class JSONHashtable final : public JsonTable<JSONHashtable, std::string, std::string_view> {
public:
    static JsonPtr<JSONHashtable> Create() { return Spawn(); }
    bool Encode(std::string& builder) const override;
    JsonPtr<> Clone() const override;
};

// Any value can be a key; it is found by the very object that was added. Clones share their keys. The text is that of a
// table that begins with a marker, {"TokenDictionaryKey":"TokenDictionaryValue", ...}.
class JSONDictionary final : public JsonTable<JSONDictionary, std::shared_ptr<IJsonObject>, const IJsonObject*> {
public:
    static constexpr std::string_view TokenDictionaryKey = "TokenDictionaryKey";
    static constexpr std::string_view TokenDictionaryValue = "TokenDictionaryValue";

    static JsonPtr<JSONDictionary> Create() { return Spawn(); }
    bool Encode(std::string& builder) const override;
    JsonPtr<> Clone() const override;
};

// --- pools ----------------------------------------------------------------------------------------------------------

template<class T> constexpr int JSONHelper::GetPoolSizeForType()
{
    if constexpr (std::is_same_v<T, JSONString>) return 1000;
    if constexpr (std::is_same_v<T, JSONLong>) return 500;
    if constexpr (std::is_same_v<T, JSONHashtable> || std::is_same_v<T, JSONArray>) return 200;
    if constexpr (std::is_same_v<T, JSONBool>) return 150;
    return 100;
}

template<class T> JsonPtr<T> JSONObjectPooled<T>::Spawn()
{
    static const bool s_poolInitialised = (ObjectPool<T>::InitialisePool(JSONHelper::GetPoolSizeForType<T>()), true);
    (void)s_poolInitialised;
    JsonPtr<T> value(ObjectPool<T>::Spawn());
    value->Reset();
    return value;
}

// --- text -----------------------------------------------------------------------------------------------------------

// Appended to the builder as they stand in JSON.
namespace JsonText {
void AppendString(std::string& builder, std::string_view text);      // in quotes; what would break the text is escaped
void AppendAsciiString(std::string& builder, std::string_view text); // everything but plain ASCII is escaped
void AppendNumber(std::string& builder, int64_t number);
void AppendNumber(std::string& builder, float number); // all the digits that it takes to read it back
void AppendNumber(std::string& builder, double number);
void AppendRounded(std::string& builder, double number); // at most four decimals
} // namespace JsonText

} // namespace Ostrel

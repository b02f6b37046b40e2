// JSONSerializer: texts to pooled JSON values and back, and values of declared types from and to JSON.
//
//     auto reply = JSONSerializer::Decode(text);                          // none when it can't be read
//     auto table = JSONSerializer::Decode<JSONHashtable>(text);           // none, and an error in the log
//     std::optional<Score> score = JSONSerializer::Decode<Score>(text);   // a record, number, text, list or map
//     std::unique_ptr<Shape> shape = JSONSerializer::Decode<Shape>(text); // a member "typeOf" may name a derived class
//     std::optional<std::string> json = JSONSerializer::Encode(score);
//
// Reading is lenient: commas may be missing or doubled, what follows the first value is ignored, members that no field
// has are, too, and a number that can't be read becomes a text. A text that ends too early, repeats a key or nests more
// than 512 levels gives none.
#pragma once
#include "engine/base/bytes.h"
#include "game/core/json_object.h"

namespace Ostrel {

class JSONSerializer {
    template<class T> struct Result {
        using Type = std::optional<T>;
    };
    template<std::derived_from<IJsonObject> T> struct Result<T> {
        using Type = JsonPtr<T>;
    };
    template<std::derived_from<Object> T> struct Result<T> {
        using Type = std::unique_ptr<T>;
    };

public:
    // The text "null" gives none, too, but is a success.
    static JsonPtr<> Decode(std::string_view text, bool& success);
    static JsonPtr<> Decode(std::string_view text)
    {
        bool success;
        return Decode(text, success);
    }
    static JsonPtr<> Decode(ByteView utf8) { return Decode(AsText(utf8)); }

    // Fills an object that exists, see PopulateObject.
    static void Decode(Object& instance, std::string_view text) { PopulateObject(instance, Decode(text).get()); }
    template<class T> static typename Result<T>::Type Decode(std::string_view text);
    template<class T> static typename Result<T>::Type Decode(ByteView utf8) { return Decode<T>(AsText(utf8)); }

    // Fields that the JSON has are written, by name; all others stay. What does not fit becomes the default value, and
    // false with an error in the log when it is the whole value. A field of type std::shared_ptr<IJsonObject> takes any
    // value as it is.
    static bool PopulateObject(const ValueType& type, void* instance, const IJsonObject* json);
    static void PopulateObject(Object& instance, const IJsonObject* json);
    // Makes the object first. None unless the JSON is a table and the class can be made.
    static std::unique_ptr<Object> PopulateObject(const TypeInfo& type, const IJsonObject* json);

    // None when a part can't be written. Objects are written with their stored fields and then their properties.
    template<class T> static std::optional<std::string> Encode(const T& value)
    {
        std::string text;
        bool success;
        if constexpr (std::derived_from<T, IJsonObject>)
            success = value.Encode(text);
        else if constexpr (std::derived_from<T, Object>)
            success = SerializeObject(value, text);
        else if constexpr (detail::JsonText<T>)
            success = SerializeText(value, text);
        else
            success = SerializeValue(ValueTypeOf<T>(), &value, text);
        return success ? std::optional(std::move(text)) : std::nullopt;
    }

    static std::vector<const TypeInfo*> GetDerivedTypes(const TypeInfo& baseType)
    {
        return Types::DerivedFrom(baseType);
    }
    // The first class derived from the base that has this short name; none when there is none.
    static const TypeInfo* GetTypeFromName(std::string_view name, const TypeInfo& baseType);

private:
    static bool SerializeValue(const ValueType& type, const void* value, std::string& builder);
    static bool SerializeObject(const Object& object, std::string& builder);
    static bool SerializeText(std::string_view text, std::string& builder);
    static void ReportFailure(std::string_view text);
};

namespace JSONHelper {
// Each member filled into a value of its own.
template<class T> std::map<std::string, T> JsonToDictionary(const JSONHashtable* table)
{
    std::map<std::string, T> values;
    if (!table) return values;
    for (auto& [key, json] : *table) JSONSerializer::PopulateObject(ValueTypeOf<T>(), &values[key], json.get());
    return values;
}
} // namespace JSONHelper

template<class T> typename JSONSerializer::Result<T>::Type JSONSerializer::Decode(std::string_view text)
{
    bool success;
    JsonPtr<> json = Decode(text, success);
    typename Result<T>::Type result{};
    if (success && json) {
        if constexpr (std::derived_from<T, IJsonObject>) {
            if (auto* value = dynamic_cast<T*>(json.get())) {
                json.release();
                result.reset(value);
            }
        } else if constexpr (std::derived_from<T, Object>)
            result.reset(static_cast<T*>(PopulateObject(TypeOf<T>(), json.get()).release()));
        else if (result.emplace(); !PopulateObject(ValueTypeOf<T>(), &*result, json.get()))
            result.reset();
    }
    if (!result) ReportFailure(text);
    return result;
}

} // namespace Ostrel

// Strict JSON, and values of declared types from and to it.
//
// Reading accepts exactly one complete value: no key given twice, no number that has to be bent to fit, no unknown
// names. Whoever wants to be lenient asks for it: see the options.
//
// Who looks into a Json includes <nlohmann/json.hpp>, too: that takes each file more than a second to compile.
#pragma once
#include "engine/reflect/type.h"
#include <nlohmann/json_fwd.hpp>

namespace engine {

using Json = nlohmann::ordered_json;

// None and a reason when the text is not one complete value, repeats a key or nests more than 512 levels.
std::optional<Json> ParseJson(std::string_view text, std::string* reason = nullptr);

// Where readers report mistakes, and how they follow references. The default follows none.
class JsonReader {
public:
    virtual ~JsonReader() = default;

    // Reads into `at`; false and at least one report when anything did not fit. What could be read stays.
    bool Read(const ValueType& type, void* at, const Json& json, const std::string& path);
    // Fields by name. Keys that no field has are reported unless `lenient`; absent ones leave the field as it was.
    bool ReadFields(const TypeInfo& type, void* self, const Json& json, const std::string& path);

    virtual void Report(const std::string& path, const std::string& what) = 0;
    // A text that names an object or asset of the given class.
    virtual bool ReadReference(const ValueType& type, void* at, const std::string& text, const std::string& path);

    bool lenient = false;          // unknown keys are ignored, enumerations may be numbers
    void* self = nullptr;          // the object whose fields are being read, for references from it
};

Json WriteJson(const ValueType& type, const void* at);
Json WriteFields(const TypeInfo& type, const void* self);
int64_t LoadInteger(const ValueType& type, const void* at); // a whole number or enumeration of any width

// How a type that is copied as a whole looks in JSON:
//     static const JsonForm s_vector(&ValueTypeOf<Vector2>(), &ReadVector2, &WriteVector2);
struct JsonForm {
    using ReadFunction = bool (*)(JsonReader&, void* at, const Json&, const std::string& path); // reports by itself
    using WriteFunction = Json (*)(const void* at);
    JsonForm(const ValueType* type, ReadFunction read, WriteFunction write);
    const ValueType* type;
    ReadFunction read;
    WriteFunction write;
    const JsonForm* next;
    static inline constinit const JsonForm* first = nullptr;
    static const JsonForm* Find(const ValueType& type);
};

// --- records -----------------------------------------------------------------------------------------------------------
// A record declared with RECORD, or a registered object, to a text and back. Keys are the field names in their order;
// enumerations are numbers, floats the shortest text that reads back equal. A text that does not fit leaves the record
// unchanged and gives the reason; unknown keys are ignored.
std::string RecordToText(const TypeInfo& type, const void* record, bool indented = false);
bool TextToRecord(std::string_view text, const ValueType& type, void* record, std::string* reason = nullptr);
template<DescribedRecord T> std::string ToJsonText(const T& record, bool indented = false)
{
    return RecordToText(TypeOf<T>(), &record, indented);
}
template<DescribedRecord T> bool FromJsonText(std::string_view text, T& record, std::string* reason = nullptr)
{
    return TextToRecord(text, ValueTypeOf<T>(), &record, reason);
}

} // namespace engine

#include "game/core/json_serializer.h"
#include "engine/app/time.h"
#include "engine/base/number.h"
#include "engine/json/json.h"
#include "game/core/output.h"
#include <nlohmann/json.hpp>

namespace Ostrel {

const TypeInfo* JSONSerializer::GetTypeFromName(std::string_view name, const TypeInfo& baseType)
{
    static std::map<const TypeInfo*, std::vector<const TypeInfo*>> s_derivedTypes;
    auto [entry, isNew] = s_derivedTypes.try_emplace(&baseType);
    if (isNew) entry->second = GetDerivedTypes(baseType);
    for (auto* type : entry->second)
        if (type->Name() == name) return type;
    return nullptr;
}

void JSONSerializer::ReportFailure(std::string_view text)
{
    QXOutput::LogError("Failed to decode json: " + std::string(text));
}

// --- from JSON ------------------------------------------------------------------------------------------------------

namespace {

using AnyJson = std::shared_ptr<IJsonObject>;

void Reset(const ValueType& type, void* at)
{
    type.destroy(at);
    type.construct(at);
}

void PopulateFields(const TypeInfo& type, void* self, const JSONHashtable& table)
{
    for (auto* field : type.Fields()) {
        if (field->use != Field::Authored || !table.ContainsKey(field->name)) continue;
        Reset(*field->type, field->At(self));
        JSONSerializer::PopulateObject(*field->type, field->At(self), table.Get(field->name));
    }
}

void PopulateList(const ValueType& type, void* list, const JSONArray& array)
{
    size_t known = type.kind == Kind::List ? type.count(list) : 0; // a list grows, an array begins at its start
    size_t count = type.kind == Kind::List ? known + size_t(array.Count()) : type.count(list);
    type.resize(list, count);
    for (size_t i = known; i < count && i - known < size_t(array.Count()); ++i)
        JSONSerializer::PopulateObject(*type.element(), type.at(list, i), array[int(i - known)]);
}

void PopulateEntry(const ValueType& type, void* map, const IJsonObject* key, const IJsonObject* value)
{
    JsonPtr<> number; // as a member's name it is a text
    auto* text = dynamic_cast<const JSONString*>(key);
    if (text && text->Value && (type.key()->kind == Kind::Integer || type.key()->kind == Kind::Float)) {
        number = JSONSerializer::Decode(*text->Value);
        key = number.get();
    }
    Value keyValue = JSONHelper::GetBasicTypeFromJsonObject(key, *type.key());
    if (keyValue.IsNone()) return;
    void* place = type.insert(map, keyValue.Data());
    Reset(*type.element(), place);
    JSONSerializer::PopulateObject(*type.element(), place, value);
}
void PopulateMap(const ValueType& type, void* map, const IJsonObject& json)
{
    if (auto* dictionary = dynamic_cast<const JSONDictionary*>(&json)) {
        for (auto& [key, value] : *dictionary) {
            // The marker is an entry like any other, but only a map of texts can hold it.
            auto* text = dynamic_cast<const JSONString*>(key.get());
            bool isMarker = text && text->Value == JSONDictionary::TokenDictionaryKey;
            if (isMarker && type.element()->kind != Kind::Text) continue;
            PopulateEntry(type, map, key.get(), value.get());
        }
    } else if (auto* table = dynamic_cast<const JSONHashtable*>(&json)) {
        for (auto& [key, value] : *table) PopulateEntry(type, map, JSONString::Create(key).get(), value.get());
    }
}

// For types that are copied as a whole and have a form of their own: vectors, colours, dates.
Json ToPlainJson(const IJsonObject* json)
{
    if (auto* text = dynamic_cast<const JSONString*>(json)) {
        if (!text->Value) return Json();
        auto number = Parse<double>(*text->Value); // the parser takes 1e-05 for a text
        return number ? Json(*number) : Json(*text->Value);
    }
    if (auto* whole = dynamic_cast<const JSONLong*>(json)) return whole->Value;
    if (auto* number = dynamic_cast<const JSONDouble*>(json)) return number->Value;
    if (auto* flag = dynamic_cast<const JSONBool*>(json)) return flag->Value;
    Json plain;
    if (auto* array = dynamic_cast<const JSONArray*>(json))
        for (int i = 0; i < array->Count(); ++i) plain.push_back(ToPlainJson((*array)[i]));
    if (auto* table = dynamic_cast<const JSONHashtable*>(json))
        for (auto& [key, value] : *table) plain[key] = ToPlainJson(value.get());
    return plain;
}

struct FormReader : JsonReader {
    void Report(const std::string&, const std::string& what) override { QXOutput::LogError("JSON " + what); }
};

} // namespace

void JSONSerializer::PopulateObject(Object& instance, const IJsonObject* json)
{
    if (auto* table = dynamic_cast<const JSONHashtable*>(json)) PopulateFields(instance.GetType(), &instance, *table);
}

std::unique_ptr<Object> JSONSerializer::PopulateObject(const TypeInfo& baseType, const IJsonObject* json)
{
    auto* table = dynamic_cast<const JSONHashtable*>(json);
    if (!table) return nullptr;
    auto* type = GetTypeFromName(table->GetString("typeOf"), baseType);
    if (!type) type = &baseType;
    if (type->IsAbstract()) return nullptr;
    std::unique_ptr<Object> instance(type->create());
    PopulateFields(*type, instance.get(), *table);
    return instance;
}

bool JSONSerializer::PopulateObject(const ValueType& type, void* at, const IJsonObject* json)
{
    if (!json) return false;
    if (&type == &ValueTypeOf<AnyJson>()) {
        *static_cast<AnyJson*>(at) = json->Clone();
        return true;
    }
    if (auto* form = JsonForm::Find(type)) {
        FormReader reader;
        return form->read(reader, at, ToPlainJson(json), "");
    }
    switch (type.kind) {
    case Kind::Record:
        if (auto* table = dynamic_cast<const JSONHashtable*>(json)) PopulateFields(*type.target(), at, *table);
        return true;
    case Kind::Asset: {
        std::shared_ptr<AssetObject> asset(dynamic_cast<AssetObject*>(PopulateObject(*type.target(), json).release()));
        return asset && type.setObject(at, asset.get());
    }
    case Kind::List:
    case Kind::Array:
        if (auto* array = dynamic_cast<const JSONArray*>(json)) PopulateList(type, at, *array);
        return true;
    case Kind::Optional: type.resize(at, 1); return PopulateObject(*type.element(), type.at(at, 0), json);
    case Kind::Map: PopulateMap(type, at, *json); return true;
    default: break;
    }
    Value value = JSONHelper::GetBasicTypeFromJsonObject(json, type);
    if (value.IsNone()) {
        QXOutput::LogError("Couldn't read JSON");
        return false;
    }
    return AssignValue(type, at, value);
}

// --- to JSON --------------------------------------------------------------------------------------------------------

namespace {

std::string IsoText(const DateTime& date)
{
    std::string text = date.ToText("yyyy-MM-ddTHH:mm:ss.fffffff");
    if (date.GetKind() == DateTime::Kind::Utc) return text + "Z";
    if (date.GetKind() == DateTime::Kind::Unspecified) return text;
    auto minutes = int((date - Time::ToUtc(date)).TotalMinutes());
    auto twoDigits = [](int number) { return *ToText(int64_t(number), "D2"); };
    return text + (minutes < 0 ? "-" : "+") + twoDigits(std::abs(minutes) / 60) + ":" +
           twoDigits(std::abs(minutes) % 60);
}

// Writes values with all that is in them. Values that lead back to themselves would have no end: they fail.
class Writer {
public:
    explicit Writer(std::string& builder) : m_builder(builder) {}

    bool WriteValue(const ValueType& type, const void* at)
    {
        if (&type == &ValueTypeOf<Value>()) {
            auto& value = *static_cast<const Value*>(at);
            return value.IsNone() ? WriteWord("null") : WriteValue(*value.Type(), value.Data());
        }
        if (&type == &ValueTypeOf<AnyJson>()) {
            auto& json = *static_cast<const AnyJson*>(at);
            return json ? json->Encode(m_builder) : WriteWord("null");
        }
        if (&type == &ValueTypeOf<DateTime>()) return WriteWord('"' + IsoText(*static_cast<const DateTime*>(at)) + '"');
        switch (type.kind) {
        case Kind::Bool: return WriteWord(*static_cast<const bool*>(at) ? "true" : "false");
        case Kind::Integer:
            return WriteWord(type.isSigned ? ToText(LoadInteger(type, at)) : ToText(uint64_t(LoadInteger(type, at))));
        case Kind::Float:
            if (type.size == sizeof(float))
                JsonText::AppendNumber(m_builder, *static_cast<const float*>(at));
            else
                JsonText::AppendNumber(m_builder, *static_cast<const double*>(at));
            return true;
        case Kind::Text: return WriteText(*static_cast<const std::string*>(at));
        case Kind::Enumeration: {
            int64_t number = LoadInteger(type, at);
            return WriteWord('"' + (type.enumInfo() ? type.enumInfo()->ToText(number) : ToText(number)) + '"');
        }
        case Kind::Reference:
        case Kind::Asset: {
            auto* object = type.getObject(at);
            return object ? WriteObject(*object) : WriteWord("null");
        }
        case Kind::Optional:
            return type.count(at) ? WriteValue(*type.element(), type.at(const_cast<void*>(at), 0)) : WriteWord("null");
        case Kind::List:
        case Kind::Array: return WriteList(type, const_cast<void*>(at));
        case Kind::Map: return WriteMap(type, at);
        case Kind::Record: {
            Level level(*this);
            Separator separator(*this, '{');
            for (auto* field : type.target()->Fields())
                if (!WriteMember(separator, field->name, *field->type, field->At(at))) return false;
            return WriteWord("}");
        }
        case Kind::Other:
            if (auto* form = JsonForm::Find(type)) return WriteWord(form->write(at).dump());
            break;
        case Kind::Pointer: break;
        }
        return false;
    }

    bool WriteObject(const Object& constObject)
    {
        auto& object = const_cast<Object&>(constObject); // getters are not declared const
        Level level(*this);
        Separator separator(*this, '{');
        for (bool properties : {false, true})
            for (auto* field : object.GetType().Fields()) {
                if (field->use != (properties ? Field::Property : Field::Authored)) continue;
                Value value = field->Get(object);
                if (!WriteMember(separator, field->name, ValueTypeOf<Value>(), &value)) return false;
            }
        return WriteWord("}");
    }

    bool WriteText(std::string_view text)
    {
        JsonText::AppendAsciiString(m_builder, text);
        return true;
    }

private:
    struct Level {
        explicit Level(Writer& writer) : writer(writer) { ++writer.m_level; }
        ~Level() { --writer.m_level; }
        Writer& writer;
    };
    // ", " before all but the first.
    struct Separator {
        Separator(Writer& writer, char bracket) : writer(writer) { writer.m_builder += bracket; }
        void Next()
        {
            if (!std::exchange(first, false)) writer.m_builder += ", ";
        }
        Writer& writer;
        bool first = true;
    };

    bool WriteWord(std::string_view word)
    {
        m_builder += word;
        return m_level <= kMaxLevels;
    }
    bool WriteMember(Separator& separator, std::string_view name, const ValueType& type, const void* at)
    {
        separator.Next();
        WriteText(name);
        return WriteWord(":") && WriteValue(type, at);
    }
    bool WriteList(const ValueType& type, void* list)
    {
        Level level(*this);
        Separator separator(*this, '[');
        for (size_t i = 0, count = type.count(list); i < count; ++i) {
            separator.Next();
            if (!WriteValue(*type.element(), type.at(list, i))) return false;
        }
        return WriteWord("]");
    }
    // A map of Values is a plain table with texts as keys; every other one is marked as a dictionary.
    bool WriteMap(const ValueType& type, const void* map)
    {
        Level level(*this);
        struct Walk {
            Writer& writer;
            const ValueType& type;
            Separator separator;
            bool isTable, success = true;
        } walk{*this, type, {*this, '{'}, type.element() == &ValueTypeOf<Value>()};
        if (!walk.isTable) {
            walk.separator.Next();
            WriteWord("\"TokenDictionaryKey\":\"TokenDictionaryValue\"");
        }
        type.forEach(map, &walk, [](void* context, const void* key, void* value) {
            auto& walk = *static_cast<Walk*>(context);
            if (!walk.success) return;
            walk.separator.Next();
            walk.success = walk.writer.WriteKey(*walk.type.key(), key) && walk.writer.WriteWord(":") &&
                           walk.writer.WriteValue(*walk.type.element(), value);
        });
        return walk.success && WriteWord("}");
    }
    // Always a text: a JSON member has no other names.
    bool WriteKey(const ValueType& type, const void* key)
    {
        std::string text;
        if (type.kind == Kind::Text) return WriteText(*static_cast<const std::string*>(key));
        if (!Writer(text).WriteValue(type, key)) return false;
        return text.starts_with('"') ? WriteWord(text) : WriteText(text);
    }

    static constexpr int kMaxLevels = 512;
    std::string& m_builder;
    int m_level = 0;
};

} // namespace

bool JSONSerializer::SerializeValue(const ValueType& type, const void* value, std::string& builder)
{
    return Writer(builder).WriteValue(type, value);
}
bool JSONSerializer::SerializeObject(const Object& object, std::string& builder)
{
    return Writer(builder).WriteObject(object);
}
bool JSONSerializer::SerializeText(std::string_view text, std::string& builder)
{
    return Writer(builder).WriteText(text);
}

} // namespace Ostrel

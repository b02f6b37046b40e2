#include "engine/json/json.h"
#include "engine/base/date_time.h"
#include "engine/maths/colour.h"
#include "engine/maths/curve.h"
#include "engine/maths/matrix.h"
#include <charconv>
#include <nlohmann/json.hpp>
#include <set>

namespace engine {

static constexpr int kDeepestJson = 512;

// Counted before anything is parsed: each level costs memory, and texts may come from anywhere.
static bool IsTooDeep(std::string_view text, size_t& keys)
{
    int depth = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        char c = text[i];
        if (c == '"')
            for (++i; i < text.size() && text[i] != '"'; ++i) i += text[i] == '\\';
        else if (c == '[' || c == '{') {
            if (++depth > kDeepestJson) return true;
        } else if (c == ']' || c == '}')
            --depth;
        else if (c == ':')
            ++keys;
    }
    return false;
}

static size_t CountKeys(const Json& json)
{
    if (!json.is_structured()) return 0;
    size_t count = json.is_object() ? json.size() : 0;
    for (auto& value : json) count += CountKeys(value);
    return count;
}

// Of equal keys the parser takes the last without a word: fewer are left than were written. This finds out which.
class RepeatedKey final : public nlohmann::json_sax<Json> {
public:
    std::optional<std::string> found;

    bool start_object(size_t) override
    {
        m_keys.emplace_back();
        return true;
    }
    bool key(string_t& name) override
    {
        if (!m_keys.back().insert(name).second) found = name;
        return !found;
    }
    bool end_object() override
    {
        m_keys.pop_back();
        return true;
    }
    bool start_array(size_t) override { return true; }
    bool end_array() override { return true; }
    bool null() override { return true; }
    bool boolean(bool) override { return true; }
    bool number_integer(number_integer_t) override { return true; }
    bool number_unsigned(number_unsigned_t) override { return true; }
    bool number_float(number_float_t, const string_t&) override { return true; }
    bool string(string_t&) override { return true; }
    bool binary(binary_t&) override { return true; }
    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception&) override { return false; }

private:
    std::vector<std::set<std::string>> m_keys; // of the objects that are open
};

std::optional<Json> ParseJson(std::string_view text, std::string* reason)
{
    std::string problem;
    size_t keys = 0;
    if (IsTooDeep(text, keys))
        problem = "more than " + std::to_string(kDeepestJson) + " levels";
    else
        try {
            Json json = Json::parse(text);
            if (CountKeys(json) == keys) return json;
            RepeatedKey repeated;
            Json::sax_parse(text, &repeated);
            problem = "the key \"" + repeated.found.value_or("") + "\" is given twice";
        } catch (const nlohmann::json::exception& e) {
            problem = e.what();
            if (auto at = problem.find("] "); at != problem.npos) problem.erase(0, at + 2);
        }
    if (reason) *reason = problem;
    return std::nullopt;
}

// --- forms of whole values -------------------------------------------------------------------------------------------

JsonForm::JsonForm(const ValueType* type, ReadFunction read, WriteFunction write)
    : type(type), read(read), write(write), next(first)
{
    first = this;
}
const JsonForm* JsonForm::Find(const ValueType& type)
{
    for (auto* form = first; form; form = form->next)
        if (form->type == &type) return form;
    return nullptr;
}

namespace {
Json Number(float number) { return WriteJson(ValueTypeOf<float>(), &number); }

template<class T, int N> bool ReadNumbers(JsonReader& reader, void* at, const Json& json, const std::string& path)
{
    static constexpr const char* names[] = {"x", "y", "z", "w"};
    float numbers[N] = {};
    bool fits = (json.is_array() || json.is_object()) && json.size() == N;
    for (int i = 0; fits && i < N; ++i) {
        const Json* number = json.is_array() ? &json[i] : json.contains(names[i]) ? &json[names[i]] : nullptr;
        fits = number && number->is_number();
        if (fits) numbers[i] = number->get<float>();
    }
    if (!fits) {
        reader.Report(path, "expects " + std::to_string(N) + " numbers in a list");
        return false;
    }
    std::memcpy(at, numbers, sizeof numbers);
    return true;
}
template<class T, int N> Json WriteNumbers(const void* at)
{
    static constexpr const char* names[] = {"x", "y", "z", "w"};
    Json json = Json::object();
    for (int i = 0; i < N; ++i) json[names[i]] = Number(static_cast<const float*>(at)[i]);
    return json;
}
bool ReadRotation(JsonReader& reader, void* at, const Json& json, const std::string& path)
{
    if (json.size() == 4) return ReadNumbers<Quaternion, 4>(reader, at, json, path);
    Vector3 degrees; // as people write it
    if (!ReadNumbers<Vector3, 3>(reader, &degrees, json, path)) return false;
    *static_cast<Quaternion*>(at) = Quaternion::Euler(degrees);
    return true;
}
bool ReadColour(JsonReader& reader, void* at, const Json& json, const std::string& path)
{
    auto& colour = *static_cast<Colour*>(at);
    if (json.is_string()) {
        if (auto parsed = Colour::Parse(json.get<std::string>())) {
            colour = *parsed;
            return true;
        }
    } else if (json.is_object() && json.size() == 4) {
        bool fits = true;
        float* parts[] = {&colour.r, &colour.g, &colour.b, &colour.a};
        const char* names[] = {"r", "g", "b", "a"};
        for (int i = 0; i < 4; ++i) {
            if (json.contains(names[i]) && json[names[i]].is_number())
                *parts[i] = json[names[i]].get<float>();
            else
                fits = false;
        }
        if (fits) return true;
    }
    reader.Report(path, "expects a colour such as \"#ffcc00\" or \"#ffcc0080\"");
    return false;
}
Json WriteColour(const void* at)
{
    auto& c = *static_cast<const Colour*>(at);
    return {{"r", Number(c.r)}, {"g", Number(c.g)}, {"b", Number(c.b)}, {"a", Number(c.a)}};
}
bool ReadRect(JsonReader& reader, void* at, const Json& json, const std::string& path)
{
    if (json.is_array()) return ReadNumbers<Rect, 4>(reader, at, json, path);
    auto& rect = *static_cast<Rect*>(at);
    float* parts[] = {&rect.x, &rect.y, &rect.width, &rect.height};
    const char* names[] = {"x", "y", "width", "height"};
    for (int i = 0; i < 4; ++i) {
        if (!json.is_object() || !json.contains(names[i]) || !json[names[i]].is_number()) {
            reader.Report(path, "expects x, y, width and height");
            return false;
        }
        *parts[i] = json[names[i]].get<float>();
    }
    return true;
}
Json WriteRect(const void* at)
{
    auto& r = *static_cast<const Rect*>(at);
    return {{"x", Number(r.x)}, {"y", Number(r.y)}, {"width", Number(r.width)}, {"height", Number(r.height)}};
}

// A placement as people write it, { "position": [0, 0, 12], "rotation": [0, 90, 0], "scale": [1, 1, 1] } with what is
// needed of these; or the 16 numbers row by row.
bool ReadMatrix(JsonReader& reader, void* at, const Json& json, const std::string& path)
{
    if (json.is_array() && json.size() == 16 && std::ranges::all_of(json, &Json::is_number)) {
        for (int i = 0; i < 16; ++i) static_cast<Matrix4*>(at)->m[i / 4][i % 4] = json[i].get<float>();
        return true;
    }
    Vector3 position, scale(1, 1, 1);
    Quaternion rotation;
    if (!json.is_object()) {
        reader.Report(path, "expects position, rotation and scale, or 16 numbers in a list");
        return false;
    }
    bool fine = true;
    for (auto& [name, value] : json.items()) {
        std::string where = path + "/" + name;
        if (name == "position")
            fine &= reader.Read(ValueTypeOf<Vector3>(), &position, value, where);
        else if (name == "rotation")
            fine &= reader.Read(ValueTypeOf<Quaternion>(), &rotation, value, where);
        else if (name == "scale")
            fine &= reader.Read(ValueTypeOf<Vector3>(), &scale, value, where);
        else if (!reader.lenient) {
            reader.Report(where, "a placement has only position, rotation and scale");
            fine = false;
        }
    }
    if (fine) *static_cast<Matrix4*>(at) = Matrix4::TRS(position, rotation, scale);
    return fine;
}
Json WriteMatrix(const void* at)
{
    Json json = Json::array();
    for (int i = 0; i < 16; ++i) json.push_back(Number(static_cast<const Matrix4*>(at)->m[i / 4][i % 4]));
    return json;
}

// { "keys": [[time, value], [time, value, slope in, slope out]], "after": "repeat" }; a slope of null is a straight
// line.
constexpr const char* kCurveEnds[] = {"clamp", "repeat", "extend"};
bool ReadCurve(JsonReader& reader, void* at, const Json& json, const std::string& path)
{
    if (json.is_string()) return reader.ReadReference(ValueTypeOf<Curve>(), at, json.get<std::string>(), path);
    std::vector<Curve::Key> keys;
    Curve::End ends[2] = {};
    if (!json.is_object() || !json.contains("keys") || !json["keys"].is_array()) {
        reader.Report(path, "expects a curve: { \"keys\": [[time, value], ...] }");
        return false;
    }
    bool fine = true;
    for (auto& [name, value] : json.items()) {
        std::string where = path + "/" + name;
        if (name == "keys") continue;
        auto end = std::ranges::find(kCurveEnds, value.is_string() ? value.get<std::string>() : "");
        if (name != "before" && name != "after") {
            if (reader.lenient) continue;
            reader.Report(where, "a curve has only keys, before and after");
            fine = false;
        } else if (end == std::end(kCurveEnds)) {
            reader.Report(where, "expects clamp, repeat or extend");
            fine = false;
        } else
            ends[name == "after"] = Curve::End(end - kCurveEnds);
    }
    for (size_t i = 0; i < json["keys"].size(); ++i) {
        const Json& from = json["keys"][i];
        float numbers[4] = {0, 0, Curve::kStraight, Curve::kStraight};
        bool fits = from.is_array() && (from.size() == 2 || from.size() == 4);
        for (size_t n = 0; fits && n < from.size(); ++n) {
            fits = from[n].is_number() || (n >= 2 && from[n].is_null());
            if (fits && from[n].is_number()) numbers[n] = from[n].get<float>();
        }
        std::string where = path + "/keys/" + std::to_string(i);
        if (!fits)
            reader.Report(where, "expects [time, value] or [time, value, slope in, slope out]");
        else if (!keys.empty() && numbers[0] < keys.back().time)
            reader.Report(where, "stands before the key in front of it");
        else {
            keys.push_back({numbers[0], numbers[1], numbers[2], numbers[3]});
            continue;
        }
        fine = false;
    }
    *static_cast<Curve*>(at) = keys.empty() ? Curve() : Curve(std::move(keys), ends[0], ends[1]);
    return fine;
}
Json WriteCurve(const void* at)
{
    auto& curve = *static_cast<const Curve*>(at);
    auto slope = [](float f) { return std::isnan(f) ? Json() : Number(f); };
    Json keys = Json::array();
    for (auto& key : curve.Keys()) {
        Json& list = keys.emplace_back(Json::array({Number(key.time), Number(key.value)}));
        if (std::isnan(key.inSlope) && std::isnan(key.outSlope)) continue;
        list.push_back(slope(key.inSlope));
        list.push_back(slope(key.outSlope));
    }
    Json json = {{"keys", keys}};
    if (curve.Before() != Curve::End::Clamp) json["before"] = kCurveEnds[int(curve.Before())];
    if (curve.After() != Curve::End::Clamp) json["after"] = kCurveEnds[int(curve.After())];
    return json;
}

bool ReadDate(JsonReader& reader, void* at, const Json& json, const std::string& path)
{
    auto date = json.is_string() ? DateTime::Parse(json.get<std::string>()) : std::nullopt;
    if (date)
        *static_cast<DateTime*>(at) = *date;
    else
        reader.Report(path, "expects a time like 2026-01-31T12:00:00Z");
    return date.has_value();
}

const JsonForm s_forms[] = {
    {&ValueTypeOf<DateTime>(), &ReadDate,
     [](const void* at) { return Json(static_cast<const DateTime*>(at)->ToText("o")); }},
    {&ValueTypeOf<Vector2>(), &ReadNumbers<Vector2, 2>, &WriteNumbers<Vector2, 2>},
    {&ValueTypeOf<Vector3>(), &ReadNumbers<Vector3, 3>, &WriteNumbers<Vector3, 3>},
    {&ValueTypeOf<Vector4>(), &ReadNumbers<Vector4, 4>, &WriteNumbers<Vector4, 4>},
    {&ValueTypeOf<Quaternion>(), &ReadRotation, &WriteNumbers<Quaternion, 4>},
    {&ValueTypeOf<Colour>(), &ReadColour, &WriteColour},
    {&ValueTypeOf<Rect>(), &ReadRect, &WriteRect},
    {&ValueTypeOf<Matrix4>(), &ReadMatrix, &WriteMatrix},
    {&ValueTypeOf<Curve>(), &ReadCurve, &WriteCurve},
};

// --- numbers ---------------------------------------------------------------------------------------------------------

// Whole numbers only, and only those that the type can hold.
bool ReadInteger(const ValueType& type, void* at, const Json& json)
{
    int bits = int(type.size) * 8;
    if (json.is_number_unsigned() && !type.isSigned) {
        uint64_t value = json.get<uint64_t>();
        if (bits < 64 && value >> bits) return false;
        std::memcpy(at, &value, type.size);
        return true;
    }
    if (!json.is_number_integer()) return false;
    if (json.is_number_unsigned() && json.get<uint64_t>() > uint64_t(INT64_MAX)) return false;
    int64_t value = json.get<int64_t>();
    if (!type.isSigned && value < 0) return false;
    if (type.isSigned && bits < 64 && (value < -(int64_t(1) << (bits - 1)) || value >= int64_t(1) << (bits - 1)))
        return false;
    std::memcpy(at, &value, type.size);
    return true;
}

// All members, or of many those that are nearest to what was written.
std::string ListNames(std::span<const EnumMember> members, std::string_view written)
{
    auto common = [written](const EnumMember& member) { // characters at the start and at the end that agree
        auto start = std::ranges::mismatch(member.name, written).in1 - member.name.begin();
        auto end = std::mismatch(member.name.rbegin(), member.name.rend(), written.rbegin(), written.rend()).first;
        return start + (end - member.name.rbegin());
    };
    std::vector<EnumMember> nearest(members.begin(), members.end());
    if (members.size() > 12) std::ranges::stable_sort(nearest, std::greater(), common);
    std::string names;
    for (size_t i = 0; i < nearest.size() && i < 12; ++i) names += (i ? ", " : "") + std::string(nearest[i].name);
    return names + (members.size() > 12 ? ", ..." : "");
}
} // namespace

int64_t LoadInteger(const ValueType& type, const void* at)
{
    uint64_t value = 0;
    std::memcpy(&value, at, type.size);
    int shift = 64 - int(type.size) * 8;
    return type.isSigned ? int64_t(value << shift) >> shift : int64_t(value);
}

// --- reading ---------------------------------------------------------------------------------------------------------

bool JsonReader::ReadReference(const ValueType&, void*, const std::string&, const std::string& path)
{
    Report(path, "a reference can't be read here");
    return false;
}

bool JsonReader::Read(const ValueType& type, void* at, const Json& json, const std::string& path)
{
    auto expects = [&](const std::string& what) {
        Report(path, "expects " + what + ", not " + json.dump().substr(0, 60));
        return false;
    };
    if (auto* form = JsonForm::Find(type)) return form->read(*this, at, json, path);
    switch (type.kind) {
    case Kind::Bool:
        if (!json.is_boolean()) return expects("true or false");
        *static_cast<bool*>(at) = json.get<bool>();
        return true;
    case Kind::Integer:
        return ReadInteger(type, at, json) ||
               expects("a whole number " + std::string(type.isSigned ? "of " : "from 0 of ") +
                       std::to_string(type.size * 8) + " bits");
    case Kind::Float:
        if (!json.is_number()) return expects("a number");
        if (type.size == 8)
            *static_cast<double*>(at) = json.get<double>();
        else if (std::abs(json.get<double>()) <= std::numeric_limits<float>::max())
            *static_cast<float*>(at) = json.get<float>();
        else
            return expects("a number that a float can hold");
        return true;
    case Kind::Text:
        if (!json.is_string()) return expects("a text");
        *static_cast<std::string*>(at) = json.get<std::string>();
        return true;
    case Kind::Enumeration: {
        auto* info = type.enumInfo();
        if (json.is_number() && (lenient || !info))
            return ReadInteger(type, at, json) || expects("a number of " + std::to_string(type.size * 8) + " bits");
        auto value = info && json.is_string() ? info->Parse(json.get<std::string>()) : std::nullopt;
        if (!value)
            return expects(info ? "one of " + ListNames(info->Members(), json.is_string() ? json.get<std::string>() : "")
                                : "a number");
        std::memcpy(at, &*value, type.size);
        return true;
    }
    case Kind::Reference:
    case Kind::Asset:
        if (json.is_null()) return type.setObject(at, nullptr);
        if (!json.is_string()) return expects("the path of " + std::string(type.target()->Name()));
        return ReadReference(type, at, json.get<std::string>(), path);
    case Kind::Optional:
        if (json.is_null()) return type.resize(at, 0);
        type.resize(at, 1);
        return Read(*type.element(), type.at(at, 0), json, path);
    case Kind::List:
    case Kind::Array: {
        if (!json.is_array()) return expects("a list");
        if (!type.resize(at, json.size())) return expects("a list of " + std::to_string(type.count(at)) + " entries");
        bool fine = true;
        for (size_t i = 0; i < json.size(); ++i)
            fine &= Read(*type.element(), type.at(at, i), json[i], path + "/" + std::to_string(i));
        return fine;
    }
    case Kind::Map: {
        if (!json.is_object()) return expects("an object");
        auto& keyType = *type.key();
        bool fine = true;
        std::vector<char> key(keyType.size);
        for (auto& [name, value] : json.items()) {
            std::string where = path + "/" + name;
            keyType.construct(key.data());
            Json keyJson = name;
            if (keyType.kind == Kind::Integer) keyJson = Json::parse(name, nullptr, false);
            if (Read(keyType, key.data(), keyJson, where))
                fine &= Read(*type.element(), type.insert(at, key.data()), value, where);
            else
                fine = false;
            keyType.destroy(key.data());
        }
        return fine;
    }
    case Kind::Record: return ReadFields(*type.target(), at, json, path);
    case Kind::Pointer:
    case Kind::Other: break;
    }
    Report(path, "a value of this type can't be written in JSON (" + std::string(type.name) + ")");
    return false;
}

bool JsonReader::ReadFields(const TypeInfo& type, void* at, const Json& json, const std::string& path)
{
    if (!json.is_object()) {
        Report(path, "expects an object with the fields of " + std::string(type.Name()));
        return false;
    }
    bool fine = true;
    for (auto& [name, value] : json.items()) {
        auto* field = type.FindField(name);
        if (field && field->use == Field::Authored) {
            fine &= Read(*field->type, field->At(at), value, path + "/" + name);
            continue;
        }
        if (lenient) continue;
        std::string known;
        for (auto* other : type.Fields())
            if (other->use == Field::Authored) known += (known.empty() ? "" : ", ") + std::string(other->name);
        Report(path, std::string(type.Name()) + " has no field \"" + name + "\" (it has: " + known + ")");
        fine = false;
    }
    return fine;
}

// --- writing ---------------------------------------------------------------------------------------------------------

Json WriteFields(const TypeInfo& type, const void* self)
{
    Json json = Json::object();
    for (auto* field : type.Fields())
        if (field->use == Field::Authored) json[std::string(field->name)] = WriteJson(*field->type, field->At(self));
    return json;
}

Json WriteJson(const ValueType& type, const void* at)
{
    if (auto* form = JsonForm::Find(type)) return form->write(at);
    void* place = const_cast<void*>(at);
    switch (type.kind) {
    case Kind::Bool: return *static_cast<const bool*>(at);
    case Kind::Integer:
        if (!type.isSigned) return uint64_t(LoadInteger(type, at));
        return LoadInteger(type, at);
    case Kind::Float:
        if (type.size == 4) { // the shortest text that reads back equal as a float, not as the double it became
            char text[32];
            auto end = std::to_chars(text, text + sizeof text, *static_cast<const float*>(at)).ptr;
            double shortest = 0;
            std::from_chars(text, end, shortest);
            return shortest;
        }
        return *static_cast<const double*>(at);
    case Kind::Text: return *static_cast<const std::string*>(at);
    case Kind::Enumeration: return LoadInteger(type, at);
    case Kind::Asset:
    case Kind::Reference: {
        auto* asset = dynamic_cast<AssetObject*>(type.getObject(at));
        return asset ? Json(asset->Name()) : Json();
    }
    case Kind::Optional:
        if (type.count(at)) return WriteJson(*type.element(), type.at(place, 0));
        return type.element()->kind == Kind::Text ? Json("") : Json(); // stored files have it so
    case Kind::List:
    case Kind::Array: {
        Json list = Json::array();
        for (size_t i = 0; i < type.count(at); ++i) list.push_back(WriteJson(*type.element(), type.at(place, i)));
        return list;
    }
    case Kind::Map: {
        struct Context {
            const ValueType& type;
            Json json;
        } context{type, Json::object()};
        type.forEach(at, &context, [](void* c, const void* key, void* value) {
            auto& context = *static_cast<Context*>(c);
            Json name = WriteJson(*context.type.key(), key);
            context.json[name.is_string() ? name.get<std::string>() : name.dump()] =
                WriteJson(*context.type.element(), value);
        });
        return context.json;
    }
    case Kind::Record: return WriteFields(*type.target(), at);
    case Kind::Pointer:
    case Kind::Other: break;
    }
    return {};
}

// --- records ---------------------------------------------------------------------------------------------------------

std::string RecordToText(const TypeInfo& type, const void* record, bool indented)
{
    // Texts may come from anywhere: what is no UTF-8 is written as U+FFFD.
    return WriteFields(type, record).dump(indented ? 4 : -1, ' ', false, Json::error_handler_t::replace);
}

bool TextToRecord(std::string_view text, const ValueType& type, void* record, std::string* reason)
{
    struct Reader : JsonReader {
        void Report(const std::string& path, const std::string& what) override
        {
            if (first.empty()) first = (path.empty() ? "" : path + ": ") + what;
        }
        std::string first;
    } reader;
    reader.lenient = true;
    auto json = ParseJson(text, &reader.first);
    if (json) {
        // Into a copy first: a text that fits only in part leaves the record as it was.
        std::vector<std::max_align_t> room(type.size / sizeof(std::max_align_t) + 1);
        type.copy(room.data(), record);
        bool fine = reader.Read(type, room.data(), *json, "");
        if (fine) type.assign(record, room.data());
        type.destroy(room.data());
        if (fine) return true;
    }
    if (reason) *reason = reader.first;
    return false;
}

} // namespace engine

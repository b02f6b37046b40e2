#include "game/core/json_object.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/core/output.h"
#include <charconv>

namespace Ostrel {

// --- text -----------------------------------------------------------------------------------------------------------

namespace {
void AppendEscape(std::string& builder, char16_t unit)
{
    static constexpr std::u16string_view known = u"\"\\\b\f\n\r\t";
    builder += '\\';
    if (auto at = known.find(unit); at != known.npos)
        builder += "\"\\bfnrt"[at];
    else
        builder += 'u' + ToLower(ToHex(unit, 4));
}
} // namespace

void JsonText::AppendString(std::string& builder, std::string_view text)
{
    builder += '"';
    for (char c : text) {
        if (c == '"' || c == '\\' || uint8_t(c) < 0x20)
            AppendEscape(builder, char16_t(c));
        else
            builder += c;
    }
    builder += '"';
}

void JsonText::AppendAsciiString(std::string& builder, std::string_view text)
{
    builder += '"';
    for (char16_t unit : ToUtf16(text)) {
        if (unit == '"' || unit == '\\' || unit < 0x20 || unit > 0x7E)
            AppendEscape(builder, unit);
        else
            builder += char(unit);
    }
    builder += '"';
}

void JsonText::AppendNumber(std::string& builder, int64_t number)
{
    char text[20];
    builder.append(text, std::to_chars(text, text + sizeof text, number).ptr);
}

namespace {
template<class T> void AppendShortest(std::string& builder, T number)
{
    if (!std::isfinite(number)) { // JSON has no such numbers
        builder += "null";
        return;
    }
    char text[32];
    std::string_view digits(text, std::to_chars(text, text + sizeof text, number).ptr);
    auto exponent = digits.find('e');
    // Our own reader takes a number without a point for a whole one, which has neither an exponent nor more than 63 bits.
    bool needsPoint = digits.find('.') == digits.npos && (exponent != digits.npos || std::abs(number) >= T(0x1p63));
    builder += digits.substr(0, exponent);
    if (needsPoint) builder += ".0";
    if (exponent != digits.npos) builder += digits.substr(exponent);
}
} // namespace
void JsonText::AppendNumber(std::string& builder, float number) { AppendShortest(builder, number); }
void JsonText::AppendNumber(std::string& builder, double number) { AppendShortest(builder, number); }

void JsonText::AppendRounded(std::string& builder, double number)
{
    if (!(std::abs(number) < 0x1p63)) { // also what is no number at all
        AppendNumber(builder, number);
        return;
    }
    if (number < 0) {
        builder += '-';
        number = -number;
    }
    auto whole = int64_t(number);
    double fraction = (number - double(whole)) * 10000;
    auto decimals = int64_t(fraction);
    if (fraction - double(decimals) >= 0.5) ++decimals;
    if (decimals == 10000) {
        ++whole;
        decimals = 0;
    }
    AppendNumber(builder, whole);
    if (decimals == 0) return;
    builder += '.';
    for (int64_t place = 1000; decimals; place /= 10) {
        builder += char('0' + decimals / place);
        decimals %= place;
    }
}

// --- single values --------------------------------------------------------------------------------------------------

JsonPtr<JSONString> JSONString::Create(std::optional<std::string> text)
{
    auto json = Spawn();
    json->Value = std::move(text);
    return json;
}
JsonPtr<JSONLong> JSONLong::Create(int64_t number)
{
    auto json = Spawn();
    json->Value = number;
    return json;
}
JsonPtr<JSONDouble> JSONDouble::Create(double number)
{
    auto json = Spawn();
    json->Value = number;
    return json;
}
JsonPtr<JSONBool> JSONBool::Create(bool value)
{
    auto json = Spawn();
    json->Value = value;
    return json;
}

bool JSONString::Encode(std::string& builder) const
{
    JsonText::AppendString(builder, Value ? *Value : "null");
    return true;
}
bool JSONLong::Encode(std::string& builder) const
{
    JsonText::AppendNumber(builder, Value);
    return true;
}
bool JSONDouble::Encode(std::string& builder) const
{
    JsonText::AppendRounded(builder, Value);
    return true;
}
bool JSONBool::Encode(std::string& builder) const
{
    builder += Value ? "true" : "false";
    return true;
}

// --- containers -----------------------------------------------------------------------------------------------------

namespace {
bool EncodeValue(const JsonPtr<>& value, std::string& builder)
{
    if (value) return value->Encode(builder);
    builder += "null";
    return true;
}
JsonPtr<> CloneValue(const JsonPtr<>& value) { return value ? value->Clone() : nullptr; }
} // namespace

bool JSONArray::Encode(std::string& builder) const
{
    builder += '[';
    for (auto& item : m_value) {
        if (&item != &m_value.front()) builder += ", ";
        if (!EncodeValue(item, builder)) return false;
    }
    builder += ']';
    return true;
}
JsonPtr<> JSONArray::Clone() const
{
    auto copy = Spawn();
    for (auto& item : m_value) copy->Add(CloneValue(item));
    return copy;
}
void JSONArray::Release()
{
    m_value.clear();
    JSONObjectPooled::Release();
}

bool JSONHashtable::Encode(std::string& builder) const
{
    builder += '{';
    bool first = true;
    for (auto& [key, value] : m_container) {
        if (!std::exchange(first, false)) builder += ", ";
        JsonText::AppendString(builder, key);
        builder += ':';
        if (!EncodeValue(value, builder)) return false;
    }
    builder += '}';
    return true;
}
JsonPtr<> JSONHashtable::Clone() const
{
    auto copy = Spawn();
    for (auto& [key, value] : m_container) copy->m_container.Add(key, CloneValue(value));
    return copy;
}

bool JSONDictionary::Encode(std::string& builder) const
{
    builder += '{';
    JsonText::AppendString(builder, TokenDictionaryKey);
    builder += ':';
    JsonText::AppendString(builder, TokenDictionaryValue);
    std::string keyText;
    for (auto& [key, value] : m_container) {
        if (!JSONHelper::TryConvertToType(key.get(), keyText) && key && !key->Encode(keyText)) return false;
        builder += ", ";
        JsonText::AppendString(builder, keyText);
        builder += ':';
        if (!EncodeValue(value, builder)) return false;
    }
    builder += '}';
    return true;
}
JsonPtr<> JSONDictionary::Clone() const
{
    auto copy = Spawn();
    for (auto& [key, value] : m_container) copy->m_container.Add(key, CloneValue(value));
    return copy;
}

// --- conversions ----------------------------------------------------------------------------------------------------

namespace JSONHelper {

bool TryConvertToType(const IJsonObject* value, std::string& result)
{
    auto* text = dynamic_cast<const JSONString*>(value);
    result = text ? text->Value.value_or("") : "";
    return text;
}
bool TryConvertToType(const IJsonObject* value, int64_t& result)
{
    auto* number = dynamic_cast<const JSONLong*>(value);
    result = number ? number->Value : 0;
    return number;
}
bool TryConvertToType(const IJsonObject* value, int32_t& result)
{
    int64_t wide;
    bool isNumber = TryConvertToType(value, wide);
    result = int32_t(wide);
    return isNumber;
}
bool TryConvertToType(const IJsonObject* value, double& result)
{
    if (auto* number = dynamic_cast<const JSONDouble*>(value)) {
        result = number->Value;
        return true;
    }
    int64_t whole;
    bool isNumber = TryConvertToType(value, whole);
    result = double(whole);
    return isNumber;
}
bool TryConvertToType(const IJsonObject* value, float& result)
{
    double wide;
    bool isNumber = TryConvertToType(value, wide);
    result = float(wide);
    return isNumber;
}
bool TryConvertToType(const IJsonObject* value, bool& result)
{
    std::optional<bool> read;
    if (auto* known = dynamic_cast<const JSONBool*>(value))
        read = known->Value;
    else if (auto* text = dynamic_cast<const JSONString*>(value))
        read = Parse<bool>(text->Value.value_or(""));
    result = read.value_or(false);
    return read.has_value();
}

Value GetBasicTypeFromJsonObject(const IJsonObject* value, const ValueType& type)
{
    auto convert = [value](auto result) { return TryConvertToType(value, result) ? Value(result) : Value(); };
    // Whole numbers of other widths, and enumerations, by their low bytes.
    auto wholeNumber = [&type](int64_t number) { return Value(type, &number); };

    if (type.kind == Kind::Text) return convert(std::string());
    if (type.kind == Kind::Bool) return convert(false);
    if (type.kind == Kind::Float) return type.size == sizeof(float) ? convert(0.f) : convert(0.0);
    if (type.kind == Kind::Integer) {
        int64_t number;
        return TryConvertToType(value, number) ? wholeNumber(number) : Value();
    }
    if (type.kind == Kind::Enumeration && type.enumInfo()) {
        std::string name;
        if (!TryConvertToType(value, name)) return {};
        if (auto number = type.enumInfo()->Parse(name)) return wholeNumber(*number);
        QXOutput::LogError("\"" + name + "\" is no " + std::string(type.enumInfo()->Name()));
    }
    return {};
}

} // namespace JSONHelper

} // namespace Ostrel

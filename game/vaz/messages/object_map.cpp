/*
 * Turns VazValue trees into JSON text and back, and copies them into and out of records whose
 * fields are declared. Encode writes a tree recursively, while Decode runs a recursive Parser that
 * looks one token ahead. PopulateObject and FromRecord walk the type descriptions instead, so a
 * record goes through a tree on its way to or from text. A failed parse and a JSON null can both
 * give an empty value, and the parser's success flag is what tells them apart.
 */
#include "game/vaz/messages/object_map.h"
#include "engine/base/date_time.h"
#include "engine/base/text.h"
#include "engine/json/json.h"
#include "engine/maths/scalar.h"

namespace Krell {

std::optional<double> VazValue::AsNumber() const
{
    if (auto* v = As<int32_t>()) return *v;
    if (auto* v = As<int64_t>()) return double(*v);
    if (auto* v = As<float>()) return *v;
    if (auto* v = As<double>()) return *v;
    return std::nullopt;
}

// Whole numbers are taken directly, as a double can't hold each int64_t exactly. Others are
// rounded, so 2.5 gives 2 and 3.5 gives 4. What doesn't fit T gives none rather than a cut-off
// number: 3000000000 is none as int32_t.
template<class T> std::optional<T> VazValue::AsWhole() const
{
    int64_t whole;
    if (auto* v = As<int32_t>())
        whole = *v;
    else if (auto* v = As<int64_t>())
        whole = *v;
    else {
        auto number = AsNumber();
        // The bound lies just below the end of int64_t, so the conversion is defined. Written with
        // "not less", the test also turns away NaN.
        if (!number || !(std::abs(*number) < 9.2e18)) return std::nullopt;
        whole = int64_t(std::nearbyint(*number)); // halves to the even number
    }
    return std::in_range<T>(whole) ? std::optional<T>(T(whole)) : std::nullopt;
}
// The template's body is in this file, so other files can link to just the types named here.
template std::optional<int32_t> VazValue::AsWhole() const;
template std::optional<int64_t> VazValue::AsWhole() const;

namespace QXVazJSONSerializer {

// --- writing ---------------------------------------------------------------------------------------------------------

namespace {
void WriteUnit(std::string& out, uint32_t unit)
{
    static constexpr char digits[] = "0123456789abcdef";
    out += "\\u";
    for (int shift = 12; shift >= 0; shift -= 4) out += digits[unit >> shift & 15];
}

// Writes pure ASCII: runs of plain characters are copied in one go, and the rest is escaped.
void WriteText(std::string& out, std::string_view text)
{
    out += '"';
    auto isPlain = [](char c) { return c >= ' ' && c < 127 && c != '"' && c != '\\'; };
    for (size_t i = 0; i < text.size();) {
        size_t end = i;
        while (end < text.size() && isPlain(text[end])) ++end;
        out.append(text, i, end - i);
        if ((i = end) == text.size()) break;
        unsigned char c = (unsigned char)text[i];
        if (c >= 0x80) {
            char32_t character = NextCharacter(text, i);
            // JSON escapes are 16 bits wide, so a character beyond them becomes a surrogate pair.
            // U+1F600 less 0x10000 is 0xF600: its upper bits give d83d, its lower ten give de00.
            // NextCharacter has already moved i on, hence the continue below.
            if (character >= 0x10000) {
                WriteUnit(out, 0xD800 + uint32_t((character - 0x10000) >> 10));
                character = 0xDC00 + ((character - 0x10000) & 0x3FF);
            }
            WriteUnit(out, uint32_t(character));
            continue;
        }
        ++i;
        switch (c) {
        case '\b': out += "\\b"; break;
        case '\t': out += "\\t"; break;
        case '\n': out += "\\n"; break;
        case '\f': out += "\\f"; break;
        case '\r': out += "\\r"; break;
        case '"': out += "\\\""; break;
        case '\\': out += "\\\\"; break;
        default: WriteUnit(out, c);
        }
    }
    out += '"';
}

void Write(std::string& out, const VazValue& value)
{
    if (auto* text = value.As<std::string>())
        WriteText(out, *text);
    else if (auto* map = value.AsMap()) {
        out += '{';
        bool first = true;
        for (auto& [name, member] : map->members) {
            if (!std::exchange(first, false)) out += ',';
            WriteText(out, name);
            out += ':';
            Write(out, member);
        }
        out += '}';
    } else if (auto* list = value.AsList()) {
        out += '[';
        for (size_t i = 0; i < list->size(); ++i) {
            if (i) out += ", ";
            Write(out, (*list)[i]);
        }
        out += ']';
    } else if (auto* flag = value.As<bool>())
        out += *flag ? "true" : "false";
    else if (auto* v = value.As<int32_t>())
        out += ToText(*v);
    else if (auto* v = value.As<int64_t>())
        out += ToText(*v);
    else if (auto* v = value.As<float>(); v && std::isfinite(*v))
        out += ToText(*v);
    else if (auto* v = value.As<double>(); v && std::isfinite(*v))
        out += ToText(*v);
    else
        out += "null"; // also for numbers that JSON can't hold
}

// --- reading ---------------------------------------------------------------------------------------------------------

class Parser {
public:
    explicit Parser(std::string_view text) : m_text(text) {}
    VazValue ParseValue(int depth = 0);
    // Cleared at the first failure and never set again. The nested calls return at once when they
    // see it, and whatever was built so far is dropped.
    bool success = true;

private:
    // The first seven after None must stay in the order of the characters that NextToken searches:
    // '{' at index 0 gives 1, CurlyOpen, and the quote at index 6 gives 7, String.
    enum Token {
        None,
        CurlyOpen,
        CurlyClose,
        SquaredOpen,
        SquaredClose,
        Colon,
        Comma,
        String,
        Number,
        True,
        False,
        Null
    };
    // Each level of nesting is a recursion, so this bounds the stack that a text can use up. The
    // outermost value has depth 0.
    static constexpr int kDeepest = 512;

    void EatWhitespace()
    {
        while (m_at < m_text.size() && std::string_view(" \t\n\r").find(m_text[m_at]) != std::string_view::npos) ++m_at;
    }
    Token NextToken()
    {
        EatWhitespace();
        if (m_at == m_text.size()) return None;
        char c = m_text[m_at];
        if (auto index = std::string_view("{}[]:,\"").find(c); index != std::string_view::npos) {
            ++m_at;
            return Token(index + 1);
        }
        if (c == '-' || (c >= '0' && c <= '9')) return ++m_at, Number;
        for (auto [word, token] : {std::pair("true", True), {"null", Null}, {"false", False}})
            if (m_text.substr(m_at).starts_with(word)) return m_at += std::strlen(word), token;
        return None;
    }
    // Puts the position back, even before any whitespace. That is why ParseString and ParseNumber
    // skip whitespace themselves and find their first character still unread.
    Token LookAhead()
    {
        size_t at = m_at;
        Token token = NextToken();
        m_at = at;
        return token;
    }
    VazValue Fail()
    {
        success = false;
        return {};
    }
    VazValue ParseObject(int depth);
    VazValue ParseArray(int depth);
    std::optional<std::string> ParseString(); // none when the text ends before the string does
    VazValue ParseNumber();

    std::string_view m_text;
    size_t m_at = 0;
};

VazValue Parser::ParseValue(int depth)
{
    if (depth > kDeepest) return Fail();
    switch (LookAhead()) {
    case CurlyOpen: return ParseObject(depth);
    case SquaredOpen: return ParseArray(depth);
    case String: {
        auto text = ParseString();
        return text ? VazValue{std::move(*text)} : VazValue{};
    }
    case Number: return ParseNumber();
    case True: return NextToken(), VazValue{true};
    case False: return NextToken(), VazValue{false};
    case Null: return NextToken(), VazValue{};
    default: return Fail();
    }
}

// Commas are skipped wherever a name could begin, so a trailing one does no harm. When a name
// occurs twice, the later value wins. The name may be dereferenced after the check, because
// ParseString returns none only together with a cleared success.
VazValue Parser::ParseObject(int depth)
{
    auto map = std::make_shared<QXVazObjectMap>();
    NextToken();
    for (;;) {
        Token token = LookAhead();
        if (token == None) return Fail();
        if (token == Comma) {
            NextToken();
            continue;
        }
        if (token == CurlyClose) return NextToken(), VazValue{map};
        auto name = ParseString();
        if (!success || NextToken() != Colon) return Fail();
        VazValue value = ParseValue(depth + 1);
        if (!success) return {};
        map->members.insert_or_assign(std::move(*name), std::move(value));
    }
}

VazValue Parser::ParseArray(int depth)
{
    auto list = std::make_shared<VazList>();
    NextToken();
    for (;;) {
        Token token = LookAhead();
        if (token == None) return Fail();
        if (token == Comma) {
            NextToken();
            continue;
        }
        if (token == SquaredClose) return NextToken(), VazValue{list};
        VazValue value = ParseValue(depth + 1);
        if (!success) return {};
        list->push_back(std::move(value));
    }
}

// Other bytes are copied as they are, so UTF-8 passes through. Escaped units wait until something
// else follows: d83d and de00 must be converted together to give one character.
std::optional<std::string> Parser::ParseString()
{
    EatWhitespace();
    ++m_at; // the opening quote
    std::string text;
    std::u16string units; // escaped units are gathered, so that the halves of a pair meet
    auto flush = [&] {
        if (!units.empty()) text += ToUtf8(std::exchange(units, {}));
    };
    while (m_at < m_text.size()) {
        char c = m_text[m_at++];
        if (c == '"') {
            flush();
            return text;
        }
        if (c != '\\') {
            flush();
            text += c;
            continue;
        }
        if (m_at == m_text.size()) break;
        c = m_text[m_at++];
        if (c == 'u') {
            if (m_text.size() - m_at < 4) break;
            auto unit = ParseHex(Trim(m_text.substr(m_at, 4)));
            m_at += 4;
            if (!unit) {
                success = false;
                return "";
            }
            units += char16_t(*unit);
            continue;
        }
        flush();
        // The two strings run in parallel: 'n' is at index 5 in the first, and the line feed at
        // index 5 in the second. An escape that isn't listed adds nothing.
        static constexpr std::string_view escapes = "\"\\/bfnrt", meanings = "\"\\/\b\f\n\r\t";
        if (auto index = escapes.find(c); index != escapes.npos) text += meanings[index];
    }
    success = false;
    return std::nullopt;
}

// A point makes it a float; otherwise it becomes an int64_t, however small. "1e3" is read through
// a double and gives 1000. What fits neither way, such as "5e-1" or a whole number of thirty
// digits, stays a text, so that its digits aren't lost.
VazValue Parser::ParseNumber()
{
    EatWhitespace();
    size_t end = m_text.find_first_not_of("0123456789+-.eE", m_at);
    std::string_view text = m_text.substr(m_at, end - m_at);
    m_at = std::min(end, m_text.size());
    if (text.find('.') != text.npos) {
        if (auto number = Parse<float>(text)) return {*number};
    } else if (auto number = Parse<int64_t>(text))
        return {*number};
    else if (auto exponent = Parse<double>(text); exponent && text.find_first_of("eE") != text.npos &&
                                                  std::trunc(*exponent) == *exponent && std::abs(*exponent) < 9.2e18)
        return {int64_t(*exponent)};
    return {std::string(text)};
}
} // namespace

std::string Encode(const VazValue& value)
{
    std::string out;
    Write(out, value);
    return out;
}

VazValue Decode(std::string_view text, bool& success)
{
    Parser parser(text);
    VazValue value = parser.ParseValue();
    success = parser.success;
    return value;
}

// A list or a text at the top gives an empty map, while null or an object that breaks off gives a
// null pointer, so callers must check.
std::shared_ptr<QXVazObjectMap> DecodeMap(std::string_view text)
{
    bool success;
    VazValue value = Decode(text, success);
    if (auto* map = value.As<std::shared_ptr<QXVazObjectMap>>()) return *map;
    return value.AsList() || value.As<std::string>() ? std::make_shared<QXVazObjectMap>() : nullptr;
}

std::shared_ptr<QXVazObjectMap> DecodeMap(ByteView bytes)
{
    std::string text(AsText(bytes));
    for (char& c : text)
        if ((unsigned char)c > 127) c = '?';
    return DecodeMap(text);
}

// --- declared records ------------------------------------------------------------------------------------------------

bool PopulateObject(const ValueType& type, void* at, const VazValue& value)
{
    // Null counts as absent: the field keeps the value it had.
    if (value.IsNull()) return false;
    switch (type.kind) {
    case Kind::Bool:
        if (auto* flag = value.As<bool>()) return *static_cast<bool*>(at) = *flag, true;
        return false;
    case Kind::Text:
        if (auto* text = value.As<std::string>()) return *static_cast<std::string*>(at) = *text, true;
        return false;
    case Kind::Integer:
    case Kind::Enumeration: {
        auto number = value.AsWhole<int64_t>();
        if (!number) return false;
        int64_t before = LoadInteger(type, at);
        // Stores the low bytes, which come first on a little-endian machine, and reads them back
        // to see whether the number fits. In an unsigned byte 300 would come back as 44, so the
        // old value is restored.
        std::memcpy(at, &*number, type.size);
        if (LoadInteger(type, at) == *number) return true;
        std::memcpy(at, &before, type.size); // it does not fit
        return false;
    }
    case Kind::Float: {
        auto number = value.AsNumber();
        if (!number) return false;
        if (type.size == 4)
            *static_cast<float*>(at) = float(*number);
        else
            *static_cast<double*>(at) = *number;
        return true;
    }
    case Kind::Record:
        if (auto* map = value.AsMap()) {
            // Walks the declared fields, so unknown members are ignored and missing ones leave
            // their fields alone. A member of the wrong type doesn't make the record fail.
            for (auto* field : type.target()->Fields())
                if (auto* member = map->Find(field->name)) PopulateObject(*field->type, field->At(at), *member);
            return true;
        }
        return false;
    case Kind::List:
        if (auto* list = value.AsList()) {
            // The old length is given up for the new one. An element that can't be converted still
            // keeps its place, so the indexes match those of the JSON list.
            type.resize(at, list->size());
            for (size_t i = 0; i < list->size(); ++i) PopulateObject(*type.element(), type.at(at, i), (*list)[i]);
            return true;
        }
        return false;
    default: return false;
    }
}

static VazValue FromField(const ValueType& type, const void* at)
{
    // Must come before the switch, which knows just the kind and would not write a date as text.
    if (&type == &ValueTypeOf<DateTime>()) return {static_cast<const DateTime*>(at)->ToText("o")};
    switch (type.kind) {
    case Kind::Bool: return {*static_cast<const bool*>(at)};
    case Kind::Text: return {*static_cast<const std::string*>(at)};
    case Kind::Integer:
    case Kind::Enumeration: return {LoadInteger(type, at)};
    case Kind::Float:
        if (type.size == 4) return {*static_cast<const float*>(at)};
        return {*static_cast<const double*>(at)};
    case Kind::Record: return FromRecord(*type.target(), at);
    case Kind::List: {
        auto list = std::make_shared<VazList>();
        // The cast is needed because type.at takes a pointer that isn't const; the elements are
        // only read.
        for (size_t i = 0; i < type.count(at); ++i)
            list->push_back(FromField(*type.element(), type.at(const_cast<void*>(at), i)));
        return {list};
    }
    default: return {};
    }
}

// Calls FromField for each declared field, which comes back here for nested records. Fields with
// default values are written too.
VazValue FromRecord(const TypeInfo& type, const void* record)
{
    auto map = std::make_shared<QXVazObjectMap>();
    for (auto* field : type.Fields())
        map->members[std::string(field->name)] = FromField(*field->type, field->At(record));
    return {map};
}

} // namespace QXVazJSONSerializer
} // namespace Krell

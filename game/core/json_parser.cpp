// The lenient reader behind JSONSerializer::Decode.
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/core/json_serializer.h"

namespace Ostrel {

namespace {

constexpr int kMaxLevels = 512; // deeper text is hostile: it would exhaust the stack

enum Token {
    TOKEN_NONE, // the end, or a character that begins nothing
    TOKEN_CURLY_OPEN,
    TOKEN_CURLY_CLOSE,
    TOKEN_SQUARED_OPEN,
    TOKEN_SQUARED_CLOSE,
    TOKEN_COLON,
    TOKEN_COMMA,
    TOKEN_STRING,
    TOKEN_NUMBER,
    TOKEN_TRUE,
    TOKEN_FALSE,
    TOKEN_NULL,
};

// With a sign before or after the number, as some peers write it; one sign at most.
std::string SignBefore(std::string_view text)
{
    std::string number(text);
    if (number.size() > 1 && (number.back() == '-' || number.back() == '+') && number[0] != '-' && number[0] != '+') {
        number.insert(0, 1, number.back());
        number.pop_back();
    }
    return number;
}

// Whole numbers may have an exponent: 1e3 is 1000, 1e-1 none.
std::optional<int64_t> ParseWhole(std::string number)
{
    auto mark = number.find_first_of("eE");
    if (mark == number.npos) return Parse<int64_t>(number);
    auto exponent = Parse<int32_t>(std::string_view(number).substr(mark + 1));
    number.resize(mark);
    if (!exponent || !Parse<int64_t>(number)) return {};
    if (number.find_first_of("123456789") == number.npos) return 0;
    if (*exponent > 18) return {};
    if (*exponent >= 0) return Parse<int64_t>(number.append(size_t(*exponent), '0'));
    for (int i = 0; i > *exponent; --i) {
        if (number.back() != '0') return {};
        number.pop_back();
    }
    return Parse<int64_t>(number);
}

class Parser {
public:
    explicit Parser(std::string_view text) : m_text(text) {}

    JsonPtr<> ParseValue()
    {
        switch (LookAhead()) {
        case TOKEN_STRING: return JSONString::Create(ParseString());
        case TOKEN_NUMBER: return ParseNumber();
        case TOKEN_CURLY_OPEN:
            return CheckType() ? ParseTable<JSONDictionary>(&Parser::ParseAnyKey)
                               : ParseTable<JSONHashtable>(&Parser::ParseTextKey);
        case TOKEN_SQUARED_OPEN: return ParseArray();
        case TOKEN_TRUE: NextToken(); return JSONBool::Create(true);
        case TOKEN_FALSE: NextToken(); return JSONBool::Create(false);
        case TOKEN_NULL: NextToken(); return nullptr;
        default: return Fail();
        }
    }
    bool Success() const { return m_success; }

private:
    JsonPtr<> Fail()
    {
        m_success = false;
        return nullptr;
    }

    void EatWhitespace()
    {
        while (m_index < m_text.size() && std::string_view(" \t\n\r").find(m_text[m_index]) != std::string_view::npos)
            ++m_index;
    }
    Token NextToken()
    {
        EatWhitespace();
        if (m_index == m_text.size()) return TOKEN_NONE;
        switch (char c = m_text[m_index++]) {
        case '{': return TOKEN_CURLY_OPEN;
        case '}': return TOKEN_CURLY_CLOSE;
        case '[': return TOKEN_SQUARED_OPEN;
        case ']': return TOKEN_SQUARED_CLOSE;
        case ':': return TOKEN_COLON;
        case ',': return TOKEN_COMMA;
        case '"': return TOKEN_STRING;
        default:
            if (c == '-' || (c >= '0' && c <= '9')) return TOKEN_NUMBER;
        }
        --m_index;
        static constexpr std::pair<std::string_view, Token> words[] = {
            {"false", TOKEN_FALSE}, {"true", TOKEN_TRUE}, {"null", TOKEN_NULL}};
        for (auto& [word, token] : words)
            if (m_text.substr(m_index).starts_with(word)) {
                m_index += word.size();
                return token;
            }
        return TOKEN_NONE;
    }
    Token LookAhead()
    {
        size_t before = m_index;
        Token token = NextToken();
        m_index = before;
        return token;
    }

    // None, and no success, when the text ends before the closing quote.
    std::optional<std::string> ParseString()
    {
        std::string text;
        EatWhitespace();
        if (m_index < m_text.size()) ++m_index; // the quote
        while (m_index < m_text.size()) {
            char c = m_text[m_index++];
            if (c == '"') return text;
            if (c != '\\') {
                text += c;
                continue;
            }
            if (m_index == m_text.size()) break;
            char32_t escape = NextCharacter(m_text, m_index);
            if (escape == 'u') {
                if (m_text.size() - m_index < 4) break;
                auto unit = ParseUnit();
                if (!unit) {
                    m_success = false;
                    return "";
                }
                AppendCharacter(text, *unit);
            } else if (escape == '"' || escape == '\\' || escape == '/')
                text += char(escape);
            else if (auto known = std::u32string_view(U"bfnrt").find(escape); known != std::u32string_view::npos)
                text += "\b\f\n\r\t"[known];
        }
        m_success = false;
        return std::nullopt;
    }
    std::optional<char32_t> ParseHexUnit(size_t at) const
    {
        auto number = at + 4 <= m_text.size() ? ParseHex(Trim(m_text.substr(at, 4))) : std::nullopt;
        return number ? std::optional(char32_t(*number)) : std::nullopt;
    }
    // The digits behind \u. Characters beyond U+FFFF are written as two escapes.
    std::optional<char32_t> ParseUnit()
    {
        auto unit = ParseHexUnit(m_index);
        if (!unit) return {};
        m_index += 4;
        if (*unit >= 0xD800 && *unit < 0xDC00 && m_text.substr(m_index).starts_with("\\u")) {
            auto low = ParseHexUnit(m_index + 2);
            if (low && *low >= 0xDC00 && *low < 0xE000) {
                m_index += 6;
                return 0x10000 + ((*unit - 0xD800) << 10) + (*low - 0xDC00);
            }
        }
        return unit;
    }

    JsonPtr<> ParseNumber()
    {
        EatWhitespace();
        size_t end = std::min(m_text.find_first_not_of("0123456789+-.eE", m_index), m_text.size());
        std::string_view text = m_text.substr(m_index, end - m_index);
        m_index = end;
        std::string number = SignBefore(text);
        if (text.find('.') != text.npos) {
            if (auto fraction = Parse<double>(number)) return JSONDouble::Create(*fraction);
        } else if (auto whole = ParseWhole(number))
            return JSONLong::Create(*whole);
        return JSONString::Create(std::string(text));
    }

    // What stands between the brackets. `parseItem` reads one and tells whether it could.
    template<class F> bool ParseItems(Token closing, F parseItem)
    {
        if (++m_level > kMaxLevels) return m_success = false;
        NextToken(); // the opening bracket
        while (m_success) {
            Token token = LookAhead();
            if (token == closing || token == TOKEN_COMMA) NextToken();
            if (token == closing) {
                --m_level;
                return true;
            }
            if (token == TOKEN_NONE || (token != TOKEN_COMMA && !parseItem())) m_success = false;
        }
        return false;
    }
    JsonPtr<> ParseArray()
    {
        auto array = JSONArray::Create();
        auto parseItem = [&] {
            array->Add(ParseValue());
            return m_success;
        };
        return ParseItems(TOKEN_SQUARED_CLOSE, parseItem) ? std::move(array) : nullptr;
    }
    template<class Table, class Key> JsonPtr<> ParseTable(Key (Parser::*parseKey)())
    {
        auto table = Table::Create();
        auto parseMember = [&] {
            Key key = (this->*parseKey)();
            if (!m_success || NextToken() != TOKEN_COLON) return false;
            auto value = ParseValue();
            return m_success && table->TryAdd(std::move(key), std::move(value)); // a repeated key is a mistake
        };
        return ParseItems(TOKEN_CURLY_CLOSE, parseMember) ? std::move(table) : nullptr;
    }
    std::string ParseTextKey() { return ParseString().value_or(""); }
    std::shared_ptr<IJsonObject> ParseAnyKey() { return ParseValue(); }

    // Whether the table ahead begins with the marker of a dictionary. Only compares: reading what stands there would
    // cost as much as the rest of the text, for each table.
    bool CheckType()
    {
        size_t before = m_index;
        auto isNext = [this](std::string_view text) {
            EatWhitespace();
            if (!m_text.substr(m_index).starts_with(text)) return false;
            m_index += text.size();
            return true;
        };
        auto isNextInQuotes = [&](std::string_view text) { return isNext("\"") && isNext(text) && isNext("\""); };
        bool isDictionary = isNext("{") && isNextInQuotes(JSONDictionary::TokenDictionaryKey) && isNext(":") &&
                            isNextInQuotes(JSONDictionary::TokenDictionaryValue);
        m_index = before;
        return isDictionary;
    }

    std::string_view m_text;
    size_t m_index = 0;
    int m_level = 0;
    bool m_success = true;
};

} // namespace

JsonPtr<> JSONSerializer::Decode(std::string_view text, bool& success)
{
    Parser parser(text);
    auto value = parser.ParseValue();
    success = parser.Success();
    return value;
}

} // namespace Ostrel

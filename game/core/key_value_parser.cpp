/*
 * Splits a text into entries and each entry at its first separator, and gathers them in a sorted
 * map of keys to optional values.
 */
#include "game/core/key_value_parser.h"
#include "engine/base/text.h"

namespace Ostrel {

static std::string EncodedMark(char32_t character)
{
    std::string text;
    AppendCharacter(text, character);
    return text;
}

KeyValueParser::Values KeyValueParser::Parse(std::string_view text) const
{
    return Parse(Split(text, EncodedMark(m_entrySeparator)));
}

KeyValueParser::Values KeyValueParser::Parse(std::span<const std::string_view> lines) const
{
    auto separator = EncodedMark(m_keyValueSeparator);
    auto trim = [this](std::string_view text) { return std::string(m_trimWhiteSpace ? Trim(text) : text); };
    Values values;
    for (auto line : lines) {
        // Blank entries are skipped whatever the trim settings are, so a separator at the end of
        // the text adds no empty key.
        if (IsBlank(line)) continue;
        // With the default separator, "a=b=c" gives the key "a" and the value "b=c".
        auto at = line.find(separator);
        if (at != line.npos)
            values[trim(line.substr(0, at))] = trim(line.substr(at + separator.size()));
        else if (!m_trimNullValues)
            values[trim(line)] = std::nullopt;
    }
    return values;
}

} // namespace Ostrel

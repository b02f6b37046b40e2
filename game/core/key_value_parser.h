// KeyValueParser: lines of "key = value". The value may hold the separator again; of a key given twice the last line
// counts; a line without a separator gives a key without a value.
#pragma once
#include "game/namespaces.h"
#include <map>

namespace Ostrel {

class KeyValueParser {
public:
    static constexpr char32_t DefaultEntrySeparator = '\n';
    static constexpr char32_t DefaultKeyValueSeparator = '=';
    using Values = std::map<std::string, std::optional<std::string>>;

    KeyValueParser& TrimWhiteSpace(bool shouldTrim) // on by default
    {
        m_trimWhiteSpace = shouldTrim;
        return *this;
    }
    KeyValueParser& TrimNullValues(bool shouldTrim) // leaves keys without a value out; off by default
    {
        m_trimNullValues = shouldTrim;
        return *this;
    }
    KeyValueParser& SetEntrySeparator(char32_t separator)
    {
        m_entrySeparator = separator;
        return *this;
    }
    KeyValueParser& SetKeyValueSeparator(char32_t separator)
    {
        m_keyValueSeparator = separator;
        return *this;
    }

    Values Parse(std::string_view text) const;
    Values Parse(std::span<const std::string_view> lines) const;

private:
    bool m_trimWhiteSpace = true, m_trimNullValues = false;
    char32_t m_entrySeparator = DefaultEntrySeparator, m_keyValueSeparator = DefaultKeyValueSeparator;
};

} // namespace Ostrel

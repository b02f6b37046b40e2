#include "engine/driver/arguments.h"
#include "engine/base/number.h"

namespace engine {

void Arguments::Trim()
{
    while (!m_rest.empty() && isspace(static_cast<unsigned char>(m_rest.front()))) m_rest.remove_prefix(1);
    while (!m_rest.empty() && isspace(static_cast<unsigned char>(m_rest.back()))) m_rest.remove_suffix(1);
}

std::string Arguments::Word(std::string_view name)
{
    if (m_rest.empty()) throw CommandError("Missing: " + std::string(name));
    std::string word;
    size_t at = 0;
    if (m_rest[0] == '"') {
        for (++at;; ++at) {
            if (at >= m_rest.size()) throw CommandError("A quote is not closed: " + std::string(m_rest));
            if (m_rest[at] == '"') break;
            if (m_rest[at] == '\\' && at + 1 < m_rest.size()) ++at;
            word += m_rest[at];
        }
        ++at;
    } else
        while (at < m_rest.size() && !isspace(static_cast<unsigned char>(m_rest[at]))) word += m_rest[at++];
    m_rest.remove_prefix(at);
    Trim();
    return word;
}

bool Arguments::Take(std::string_view word)
{
    Arguments ahead = *this;
    if (IsEmpty() || ahead.Word("") != word) return false;
    *this = ahead;
    return true;
}

double Arguments::Number(std::string_view name)
{
    auto word = Word(name);
    auto number = Parse<double>(word);
    if (!number || !std::isfinite(*number)) throw CommandError(std::string(name) + " is no number: " + word);
    return *number;
}

int Arguments::Integer(std::string_view name)
{
    auto word = Word(name);
    auto number = Parse<int32_t>(word);
    if (!number) throw CommandError(std::string(name) + " is no whole number: " + word);
    return *number;
}

std::string Arguments::Rest()
{
    if (!m_rest.empty() && m_rest[0] == '"') {
        Arguments ahead = *this;
        auto word = ahead.Word("");
        if (ahead.IsEmpty()) {
            m_rest = {};
            return word;
        }
    }
    return std::string(std::exchange(m_rest, {}));
}

void Arguments::End() const
{
    if (!m_rest.empty()) throw CommandError("Not understood: " + std::string(m_rest));
}

} // namespace engine

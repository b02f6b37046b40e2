/*
 * Keeps headers as a list of names, each with its values. Reading and adding go through GetAll,
 * which appends a name that it doesn't find, so even a read can grow the list. Contains and Write
 * pass over such names without values.
 */
#include "game/vaz/http/http_headers.h"
#include "engine/base/text.h"
#include <algorithm>

namespace Krell {

static auto Named(std::string_view name)
{
    // The view is captured, not the text, so the text must outlive the search.
    return [name](auto& header) { return EqualIgnoringCase(header.first, name); };
}

QXVazHTTPHeaders::Values& QXVazHTTPHeaders::GetAll(std::string_view name)
{
    auto found = std::ranges::find_if(m_headers, Named(name));
    // Appending may move the list's elements, so a reference from an earlier call can't be kept
    // once a new name is added.
    return found != m_headers.end() ? found->second : m_headers.emplace_back(name, Values()).second;
}

std::string QXVazHTTPHeaders::Get(std::string_view name)
{
    auto& values = GetAll(name);
    return values.empty() ? "" : values.front();
}

bool QXVazHTTPHeaders::Contains(std::string_view name) const
{
    auto found = std::ranges::find_if(m_headers, Named(name));
    return found != m_headers.end() && !found->second.empty();
}

void QXVazHTTPHeaders::Pop(std::string_view name)
{
    std::erase_if(m_headers, [name](auto& header) { return header.first == name; });
}

QXVazHTTPHeaders::Values QXVazHTTPHeaders::Keys() const
{
    Values names;
    for (auto& header : m_headers) names.push_back(header.first);
    return names;
}

std::string QXVazHTTPHeaders::Write() const
{
    std::string lines;
    for (auto& [name, values] : m_headers)
        for (auto& value : values) {
            auto line = name + ": " + value;
            // The joined line is searched, so a break in the name is caught too.
            if (line.find_first_of("\r\n") != line.npos)
                throw std::invalid_argument("The header " + name + " holds a line break");
            lines += line + "\r\n";
        }
    return lines;
}

} // namespace Krell

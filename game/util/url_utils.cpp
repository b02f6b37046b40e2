/*
 * Escapes an address by parsing it and writing it out again, then treats the plus signs ahead of
 * the query.
 */
#include "game/util/url_utils.h"
#include "engine/base/text.h"
#include "engine/base/url.h"

std::string Krell::UrlUtils::GetEscaped(std::string_view text)
{
    auto url = engine::Url::Parse(text);
    if (!url) return std::string(text);
    std::string escaped = url->ToText();
    if (!engine::Contains(text, " ") || !engine::Contains(text, "+")) return escaped;
    // Without a query, npos is cut down to the full length and everything counts as path.
    size_t query = std::min(escaped.find('?'), escaped.size());
    return engine::ReplaceAll(escaped.substr(0, query), "+", "%2B") + escaped.substr(query);
}

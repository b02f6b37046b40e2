/*
 * Takes URLs apart, escapes their parts and puts them together again. Url::Parse cuts one view
 * shorter step by step: scheme, fragment, query, path, user part, port; what is left is the host,
 * which goes through DomainToAscii unless it stands in brackets. That order decides which part a
 * '?', '@' or ':' belongs to. Query and fragment keep their leading sign, so ToText only has to
 * join the parts.
 */
#include "engine/base/url.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include <idn2.h>

namespace engine {

namespace {
constexpr std::string_view kLettersAndDigits = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";

// Without the cast a negative char would widen to 64 bits and print 16 digits instead of two.
void AppendEscaped(std::string& text, char byte) { text += "%" + ToHex(uint8_t(byte), 2); }
bool IsEscape(std::string_view text) // %XX
{
    return text.size() >= 3 && text[0] == '%' && ParseHex(text.substr(1, 2)).has_value();
}

// With keepEscapes a '%' before two hexadecimal digits stays, so nothing is escaped twice: "%41"
// stays, "50%" becomes "50%25".
std::string Escape(std::string_view text, std::string_view allowed, bool keepEscapes)
{
    std::string escaped;
    for (size_t i = 0; i < text.size(); ++i) {
        bool keep = kLettersAndDigits.find(text[i]) != text.npos || allowed.find(text[i]) != text.npos ||
                    (keepEscapes && IsEscape(text.substr(i)));
        if (keep)
            escaped += text[i];
        else
            AppendEscaped(escaped, text[i]);
    }
    return escaped;
}

// Cuts off the part that begins at the first of these characters.
std::string_view CutTail(std::string_view& text, std::string_view starts)
{
    // When none is found, npos becomes the size: the tail is empty and text stays whole.
    size_t at = std::min(text.find_first_of(starts), text.size());
    auto tail = text.substr(at);
    text = text.substr(0, at);
    return tail;
}
} // namespace

std::string EscapeUrlPart(std::string_view text) { return Escape(text, "-_.~", false); }

std::string UnescapeUrlPart(std::string_view text)
{
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        // Unescapes once only: "%2541" gives "%41".
        if (IsEscape(text.substr(i))) {
            plain += char(*ParseHex(text.substr(i + 1, 2)));
            i += 2;
        } else {
            plain += text[i];
        }
    }
    return plain;
}

std::optional<Url> Url::Parse(std::string_view text)
{
    constexpr std::string_view kAllowed = "-_.~!$&'()*+,;=:@/?[]";
    text = Trim(text);
    size_t colon = text.find(':');
    if (colon == text.npos || colon == 0) return {};
    Url url;
    url.scheme = ToLower(text.substr(0, colon));
    if (!IsLetter(char32_t(uint8_t(url.scheme[0]))) ||
        url.scheme.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789+-.") != text.npos)
        return {};
    text.remove_prefix(colon + 1);

    // Goes first, so that a '?' behind the '#' stays in the fragment.
    auto fragment = CutTail(text, "#");
    if (!fragment.empty()) url.fragment = "#" + Escape(fragment.substr(1), kAllowed, true);
    url.query = Escape(CutTail(text, "?"), kAllowed, true);
    url.hasHost = text.starts_with("//");
    if (!url.hasHost) {
        if (url.scheme == "http" || url.scheme == "https") return {};
        url.path = Escape(text, kAllowed, true);
        return url;
    }

    text.remove_prefix(2);
    url.path = Escape(CutTail(text, "/\\"), kAllowed, true);
    if (url.path.empty()) url.path = "/";
    if (size_t at = text.rfind('@'); at != text.npos) {
        url.userInfo = Escape(text.substr(0, at), kAllowed, true);
        text.remove_prefix(at + 1);
    }
    size_t port = text.rfind(':');
    // A ']' behind the colon means that the colon is part of a bracketed address: "[::1]" has no
    // port, "[::1]:8080" has 8080.
    if (port != text.npos && text.find(']', port) == text.npos) {
        auto number = text.substr(port + 1);
        if (!number.empty()) {
            auto value = ::engine::Parse<uint32_t>(number);
            // Parse allows blanks and a sign, so the digit test is what refuses "+80".
            if (!value || *value > 65535 || number.find_first_not_of("0123456789") != text.npos) return {};
            url.port = int(*value);
        }
        text = text.substr(0, port);
    }
    if (text.starts_with('[')) {
        if (!text.ends_with(']') || text.find_first_not_of("[]:.0123456789abcdefABCDEF") != text.npos) return {};
        url.host = ToLower(text);
        return url;
    }
    if (text.empty()) return url.scheme == "file" ? std::optional(url) : std::nullopt;
    auto host = DomainToAscii(text);
    if (!host || host->find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789-_.") != text.npos) return {};
    url.host = *host;
    return url;
}

std::string Url::ToText() const
{
    std::string text = scheme + ":";
    if (hasHost) {
        text += "//";
        if (!userInfo.empty()) text += userInfo + "@";
        text += host;
        // Url{scheme} has no port of its own and yields the scheme's default: for https 443 is
        // left out, 8443 is written.
        if (port && port != Url{scheme}.PortOrDefault()) text += ":" + std::to_string(port);
    }
    return text + path + query + fragment;
}

int Url::PortOrDefault() const { return port ? port : scheme == "https" ? 443 : scheme == "http" ? 80 : 0; }

std::optional<std::string> DomainToAscii(std::string_view domain, std::string* reason)
{
    char* ascii = nullptr;
    int result = idn2_to_ascii_8z(std::string(domain).c_str(), &ascii, IDN2_NFC_INPUT | IDN2_NONTRANSITIONAL);
    // c_str() ends at the first zero byte, so idn2 would have converted only the front of such a
    // name.
    if (result != IDN2_OK || domain.empty() || domain.find('\0') != domain.npos) {
        if (reason) *reason = result == IDN2_OK ? "The domain name is empty." : idn2_strerror(result);
        idn2_free(ascii);
        return {};
    }
    std::string name = ascii;
    idn2_free(ascii);
    return name;
}

} // namespace engine

// Addresses: percent-encoding, splitting, and domain names beyond ASCII.
#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// For a value within a query: everything but letters, digits and - _ . ~ becomes %XX.
std::string EscapeUrlPart(std::string_view text);
std::string UnescapeUrlPart(std::string_view text); // a % without two digits stays

// An absolute address, "https://user@host:8080/path?query#fragment" or "mailto:...".
struct Url {
    std::string scheme;   // lower case
    std::string userInfo; // without the @
    std::string host;     // lower case, in ASCII; [::1] keeps its brackets
    int port = 0;         // 0: the scheme's own
    std::string path;     // from the first / on; "/" when a host stands alone
    std::string query;    // from the ? on
    std::string fragment; // from the # on
    bool hasHost = false;

    // None when it is not absolute. Characters that may not stand in an address are escaped: a blank becomes %20.
    static std::optional<Url> Parse(std::string_view text);
    std::string ToText() const;
    std::string PathAndQuery() const { return path + query; }
    int PortOrDefault() const; // 443 for https, 80 for http
};

// "bücher.example" to "xn--bcher-kva.example". None when a label is not allowed, and a reason.
std::optional<std::string> DomainToAscii(std::string_view domain, std::string* reason = nullptr);

} // namespace engine

// QXVazCrypto: the bodies of requests and replies. JSON text, compressed where that pays, enciphered with the key of
// the setting "serverKey", as Base64.
#pragma once
#include "game/vaz/http/http_response.h"

namespace Krell::QXVazCrypto {

// `isCompressed` has to be told to the other side: header "QX-Ctrl". Throws when the settings hold no key.
std::string Encode(std::string_view input, bool& isCompressed);
// None when the body is damaged or was enciphered with another key.
std::optional<std::string> Decode(QXVazHTTPResponse& response);

} // namespace Krell::QXVazCrypto

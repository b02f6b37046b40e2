// QXVazCrypto: the bodies of requests and replies. JSON text, compressed where that pays, enciphered with the key of
// the setting "serverKey", as Base64.
#pragma once
#include "game/vaz/http/http_response.h"

namespace Krell::QXVazCrypto {

ByteView keyCrypto(); // main thread only; the key itself may be read anywhere, until the game ends

// `isCompressed` has to be told to the other side: header "QX-Ctrl". Throws when the settings hold no key.
std::string Encode(std::string_view input, bool& isCompressed);
// None when the body is damaged or was enciphered with another key.
std::optional<std::string> Decode(QXVazHTTPResponse& response, ByteView key = keyCrypto());
Bytes EncryptStringToBytes_Aes(ByteView plain, ByteView Key); // throws when the key isn't one of 16 bytes

} // namespace Krell::QXVazCrypto

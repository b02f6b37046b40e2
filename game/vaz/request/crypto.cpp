/*
 * Turns the text of a request into an enciphered Base64 body and the body of a reply back into
 * text. Encode zips where that pays, enciphers, then writes Base64; Decode undoes these steps in
 * reverse order. Both work with the key from keyCrypto, unless Decode is given another.
 */
#include "game/vaz/request/crypto.h"
#include "engine/app/session.h"
#include "engine/crypto/crypto.h"
#include "game/settings.h"
#include "game/vaz/request/vjvaz.h"

namespace Krell {

static constexpr size_t LargestText = 4 << 20;

ByteView QXVazCrypto::keyCrypto()
{
    static Session<Bytes> s_key([] { return FromBase64(Settings::Text("serverKey")).value_or(Bytes()); });
    return *s_key;
}

Bytes QXVazCrypto::EncryptStringToBytes_Aes(ByteView plain, ByteView Key)
{
    auto enciphered = EncipherEcb(Key, plain);
    if (!enciphered) throw std::runtime_error("The setting serverKey has to hold 16 bytes as Base64");
    return *enciphered;
}

std::string QXVazCrypto::Encode(std::string_view input, bool& isCompressed)
{
    auto payload = AsBytes(input);
    Bytes zipped;
    if (*VJVaz::UseClientCompression && input.size() >= 32) zipped = Gzip(payload);
    // Zipping has to save a fifth: 1000 bytes that shrink to 800 are sent zipped, at 801 they are
    // sent as they were.
    isCompressed = !zipped.empty() && zipped.size() <= input.size() * 80 / 100;
    return ToBase64(EncryptStringToBytes_Aes(isCompressed ? ByteView(zipped) : payload, keyCrypto()));
}

std::optional<std::string> QXVazCrypto::Decode(QXVazHTTPResponse& response, ByteView key)
{
    auto enciphered = FromBase64(AsText(response.bytes));
    auto payload = enciphered ? DecipherEcb(key, *enciphered) : std::nullopt;
    // The header's value isn't read: that it is there at all means the payload is zipped.
    if (payload && !response.GetHeader("QX-Ctrl").empty()) payload = Gunzip(*payload, LargestText);
    return payload ? std::optional<std::string>(AsText(*payload)) : std::nullopt;
}

} // namespace Krell

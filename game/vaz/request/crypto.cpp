#include "game/vaz/request/crypto.h"
#include "engine/crypto/crypto.h"
#include "game/settings.h"
#include "game/vaz/request/vjvaz.h"

namespace Krell {

static constexpr size_t LargestText = 4 << 20; // the game stands still while a reply is read

static Bytes ServerKey() { return FromBase64(Settings::Text("serverKey")).value_or(Bytes()); }

std::string QXVazCrypto::Encode(std::string_view input, bool& isCompressed)
{
    auto payload = AsBytes(input);
    Bytes zipped;
    if (*VJVaz::UseClientCompression && input.size() >= 32) zipped = Gzip(payload);
    isCompressed = !zipped.empty() && zipped.size() <= input.size() * 80 / 100;
    auto enciphered = EncipherEcb(ServerKey(), isCompressed ? ByteView(zipped) : payload);
    if (!enciphered) throw std::runtime_error("The setting serverKey has to hold 16 bytes as Base64");
    return ToBase64(*enciphered);
}

std::optional<std::string> QXVazCrypto::Decode(QXVazHTTPResponse& response)
{
    auto enciphered = FromBase64(AsText(response.bytes));
    auto payload = enciphered ? DecipherEcb(ServerKey(), *enciphered) : std::nullopt;
    if (payload && !response.GetHeader("QX-Ctrl").empty()) payload = Gunzip(*payload, LargestText);
    return payload ? std::optional<std::string>(AsText(*payload)) : std::nullopt;
}

} // namespace Krell

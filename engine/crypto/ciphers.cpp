/*
 * Runs AES-128 through OpenSSL, takes MD5 digests and converts to and from Base64. The four cipher
 * functions settle what their mode asks of vector, length and padding, then share RunCipher, which
 * checks the key and makes one pass over the data. Both Base64 directions work from one alphabet.
 */
#include "engine/crypto/crypto.h"
#include <array>
#include <memory>
#include <openssl/evp.h>

namespace engine {

namespace {
constexpr size_t kBlock = 16;
enum class Direction { Decipher = 0, Encipher = 1 };

std::optional<Bytes> RunCipher(const EVP_CIPHER* cipher, Direction direction, bool padded, ByteView key,
                               ByteView vector, ByteView data)
{
    // OpenSSL gets the key as a bare pointer and counts in int, hence both checks. The block taken
    // off keeps the padded length within int too.
    if (key.size() != 16 || data.size() > size_t(INT32_MAX) - kBlock) return {};
    std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // Padding can add a whole block: 16 bytes in give 32 out.
    Bytes result(data.size() + kBlock);
    int size = 0, rest = 0;
    // The final step writes behind what the update wrote. When deciphering with padding it fails
    // on malformed padding, which is how a wrong key usually shows.
    bool done = context &&
                EVP_CipherInit_ex(context.get(), cipher, nullptr, key.data(), vector.data(), int(direction)) == 1 &&
                EVP_CIPHER_CTX_set_padding(context.get(), padded) == 1 &&
                EVP_CipherUpdate(context.get(), result.data(), &size, data.data(), int(data.size())) == 1 &&
                EVP_CipherFinal_ex(context.get(), result.data() + size, &rest) == 1;
    if (!done) return {};
    result.resize(size + rest);
    return result;
}
} // namespace

std::optional<Bytes> EncipherEcb(ByteView key, ByteView data)
{
    return RunCipher(EVP_aes_128_ecb(), Direction::Encipher, true, key, {}, data);
}
std::optional<Bytes> DecipherEcb(ByteView key, ByteView data)
{
    // Padding makes even an empty text one block long, so EncipherEcb never returns empty data.
    if (data.empty()) return {};
    return RunCipher(EVP_aes_128_ecb(), Direction::Decipher, true, key, {}, data);
}

std::optional<Bytes> EncipherCbcZeros(ByteView key, ByteView vector, ByteView data)
{
    // Checked here because RunCipher can't: ECB hands it an empty vector.
    if (vector.size() != kBlock) return {};
    Bytes filled(data.begin(), data.end());
    // Rounds up to whole blocks: 17 bytes become 32, 16 stay 16. With padding off, a partial block
    // would fail in the final step.
    filled.resize((data.size() + kBlock - 1) / kBlock * kBlock);
    return RunCipher(EVP_aes_128_cbc(), Direction::Encipher, false, key, vector, filled);
}
std::optional<Bytes> DecipherCbcZeros(ByteView key, ByteView vector, ByteView data)
{
    if (vector.size() != kBlock || data.size() % kBlock != 0) return {};
    return RunCipher(EVP_aes_128_cbc(), Direction::Decipher, false, key, vector, data);
}

std::string Md5(ByteView data)
{
    std::array<uint8_t, EVP_MAX_MD_SIZE> digest;
    unsigned size = 0;
    if (EVP_Digest(data.data(), data.size(), digest.data(), &size, EVP_md5(), nullptr) != 1)
        throw std::runtime_error("This system's crypto library offers no MD5.");
    std::string text;
    for (unsigned i = 0; i < size; ++i) {
        text += "0123456789abcdef"[digest[i] >> 4];
        text += "0123456789abcdef"[digest[i] & 15];
    }
    return text;
}

// --- Base64 ----------------------------------------------------------------------------------------------------------

namespace {
constexpr std::string_view kAlphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
// -1 marks what is outside the alphabet, '=' included, so misplaced padding is refused.
constexpr auto kValues = [] {
    std::array<int8_t, 256> values;
    values.fill(-1);
    for (size_t i = 0; i < kAlphabet.size(); ++i) values[uint8_t(kAlphabet[i])] = int8_t(i);
    return values;
}();
} // namespace

std::string ToBase64(ByteView data)
{
    std::string text;
    text.reserve((data.size() + 2) / 3 * 4);
    for (size_t i = 0; i < data.size(); i += 3) {
        size_t count = std::min<size_t>(3, data.size() - i);
        uint32_t group = data[i] << 16 | (count > 1 ? data[i + 1] << 8 : 0) | (count > 2 ? data[i + 2] : 0);
        // A group of n bytes gives n + 1 letters, the rest is '='. The single byte 0x4D becomes
        // 0x4D0000, whose top sixes are 19 and 16: "TQ==".
        for (size_t k = 0; k < 4; ++k) text += k <= count ? kAlphabet[group >> (18 - 6 * k) & 63] : '=';
    }
    return text;
}

std::optional<Bytes> FromBase64(std::string_view text)
{
    if (text.size() % 4 != 0) return {};
    size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    Bytes data;
    data.reserve(text.size() / 4 * 3);
    uint32_t group = 0;
    for (size_t i = 0; i < text.size() - padding; ++i) {
        int value = kValues[uint8_t(text[i])];
        if (value < 0) return {};
        group = group << 6 | value;
        // The first letter completes no byte; the next three shift by 4, 2 and 0. Older bits fall
        // off in the cast.
        if (i % 4 != 0) data.push_back(uint8_t(group >> (6 - i % 4 * 2)));
    }
    return data;
}

} // namespace engine

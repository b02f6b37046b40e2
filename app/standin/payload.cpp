#include "app/standin/payload.h"
#include <memory>
#include <openssl/evp.h>
#include <zlib.h>

namespace Standin {

static constexpr size_t LargestText = 16 << 20;

static uint8_t* Bytes(std::string& text) { return reinterpret_cast<uint8_t*>(text.data()); }
static const uint8_t* Bytes(const std::string& text) { return reinterpret_cast<const uint8_t*>(text.data()); }

static std::optional<std::string> Run(const EVP_CIPHER* cipher, const std::string& key, const std::string& vector,
                                      const std::string& data, bool isEnciphering, bool isPadded)
{
    if (key.size() != 16) return {};
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
    EVP_CipherInit_ex(context.get(), cipher, nullptr, Bytes(key), vector.empty() ? nullptr : Bytes(vector),
                      isEnciphering);
    EVP_CIPHER_CTX_set_padding(context.get(), isPadded);
    std::string result(data.size() + 16, 0);
    int size = 0, rest = 0;
    if (!EVP_CipherUpdate(context.get(), Bytes(result), &size, Bytes(data), int(data.size()))) return {};
    if (!EVP_CipherFinal_ex(context.get(), Bytes(result) + size, &rest)) return {};
    result.resize(size_t(size + rest));
    return result;
}

std::string Encipher(const std::string& key, const std::string& plain)
{
    return Run(EVP_aes_128_ecb(), key, "", plain, true, true).value();
}

std::optional<std::string> Decipher(const std::string& key, const std::string& enciphered)
{
    return Run(EVP_aes_128_ecb(), key, "", enciphered, false, true);
}

std::string EncipherFile(const std::string& key, const std::string& vector, std::string plain)
{
    plain.resize((plain.size() + 15) / 16 * 16);
    return Run(EVP_aes_128_cbc(), key, vector, plain, true, false).value();
}

std::string ToBase64(const std::string& bytes)
{
    std::string text((bytes.size() + 2) / 3 * 4 + 1, 0);
    text.resize(size_t(EVP_EncodeBlock(Bytes(text), Bytes(bytes), int(bytes.size()))));
    return text;
}

std::optional<std::string> FromBase64(const std::string& text)
{
    auto padding = text.find('=') == text.npos ? 0 : text.size() - text.find('=');
    std::string bytes(text.size() / 4 * 3 + 1, 0);
    int size = EVP_DecodeBlock(Bytes(bytes), Bytes(text), int(text.size()));
    // The decoder passes over white space around the text; the game sends none.
    if (size != int(text.size() / 4 * 3) || text.size() % 4 || padding > 2) return {};
    bytes.resize(size_t(size) - padding);
    return bytes;
}

std::string Pack(const std::string& plain)
{
    z_stream stream{};
    deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, MAX_WBITS + 16, 8, Z_DEFAULT_STRATEGY); // +16: gzip
    std::string packed(deflateBound(&stream, plain.size()), 0);
    stream.next_in = const_cast<uint8_t*>(Bytes(plain));
    stream.avail_in = uInt(plain.size());
    stream.next_out = Bytes(packed);
    stream.avail_out = uInt(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::optional<std::string> Unpack(const std::string& packed)
{
    z_stream stream{};
    inflateInit2(&stream, MAX_WBITS + 16);
    stream.next_in = const_cast<uint8_t*>(Bytes(packed));
    stream.avail_in = uInt(packed.size());
    std::string plain;
    int result = Z_OK;
    while (result == Z_OK && plain.size() < LargestText) {
        std::string piece(64 << 10, 0);
        stream.next_out = Bytes(piece);
        stream.avail_out = uInt(piece.size());
        result = inflate(&stream, Z_NO_FLUSH);
        plain.append(piece, 0, piece.size() - stream.avail_out);
    }
    inflateEnd(&stream);
    if (result != Z_STREAM_END || stream.avail_in) return {};
    return plain;
}

} // namespace Standin

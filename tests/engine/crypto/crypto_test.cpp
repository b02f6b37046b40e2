/*
 * Checks AES in its ECB and CBC modes, MD5, Base64 and gzip, partly against published values and
 * partly by round trips. Input that cannot be right, such as a wrong length, damaged padding or a
 * broken check sum, gives an empty optional instead of partial data.
 */
#include "engine/base/text.h"
#include "engine/crypto/crypto.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

Bytes FromHex(std::string_view hex)
{
    Bytes bytes;
    // Two digits make a byte, so the text needs an even number of them; a last digit on its own
    // would be read as a whole byte.
    for (size_t i = 0; i < hex.size(); i += 2)
        bytes.push_back(uint8_t(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16)));
    return bytes;
}
// From the standard's own examples (NIST SP 800-38A).
const Bytes kKey = FromHex("2b7e151628aed2a6abf7158809cf4f3c"), kVector = FromHex("000102030405060708090a0b0c0d0e0f"),
            kPlain = FromHex("6bc1bee22e409f96e93d7e117393172a");

TEST(CryptoTest, EcbPadsToWholeBlocks)
{
    auto enciphered = EncipherEcb(kKey, kPlain);
    ASSERT_TRUE(enciphered);
    EXPECT_EQ(enciphered->size(), 32u); // a full block of padding follows
    EXPECT_EQ(Bytes(enciphered->begin(), enciphered->begin() + 16), FromHex("3ad77bb40d7a3660a89ecaf32466ef97"));
    // The lengths 0, 1, 16 and 21 cover an empty text, a short one, an exact block and more than
    // one block.
    for (std::string text : {"", "a", "0123456789abcdef", "longer than one block"})
        EXPECT_EQ(AsText(*DecipherEcb(kKey, *EncipherEcb(kKey, AsBytes(text)))), text);

    // Even an empty text gets a full block of padding, which is why empty input is refused when
    // deciphering.
    EXPECT_EQ(EncipherEcb(kKey, {})->size(), 16u);
    // One changed bit garbles the whole last block, so its padding no longer fits.
    enciphered->back() ^= 1;
    EXPECT_FALSE(DecipherEcb(kKey, *enciphered));
    EXPECT_FALSE(DecipherEcb(kKey, AsBytes("not a whole block")));
    EXPECT_FALSE(DecipherEcb(kKey, {}));
    EXPECT_FALSE(EncipherEcb(AsBytes("short key"), kPlain));
}

TEST(CryptoTest, CbcFillsWithZeros)
{
    EXPECT_EQ(EncipherCbcZeros(kKey, kVector, kPlain), FromHex("7649abac8119b246cee98e9b12e9197d")); // fits: no padding
    auto text = AsBytes("line\n");
    auto back = DecipherCbcZeros(kKey, kVector, *EncipherCbcZeros(kKey, kVector, text));
    // Five bytes are filled up with eleven zeros. Deciphering leaves them in, so the caller has to
    // know the true length.
    EXPECT_EQ(AsText(*back), std::string("line\n") + std::string(11, '\0'));
    EXPECT_FALSE(DecipherCbcZeros(kKey, kVector, text));
    // CBC needs a vector of a whole block, 16 bytes; 8 are refused.
    EXPECT_FALSE(EncipherCbcZeros(kKey, kKey.empty() ? kKey : Bytes(8), text));
}

TEST(CryptoTest, DigestsAndBase64)
{
    EXPECT_EQ(Md5({}), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(ToUpper(Md5(AsBytes("abc"))), "900150983CD24FB0D6963F7D28E17F72");
    // One byte is followed by two padding signs, two bytes by one, and three by none. The bytes FF
    // FE bring in the characters / and +.
    for (auto [plain, text] :
         {std::pair("", ""), {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foob\xFF\xFE", "Zm9vYv/+"}}) {
        EXPECT_EQ(ToBase64(AsBytes(plain)), text);
        EXPECT_EQ(AsText(FromBase64(text).value()), plain);
    }
    // Reading is strict: missing or misplaced padding, blanks, line ends and the alphabet with -
    // and _ are all refused.
    for (auto text : {"Zg", "Zg=", "Z===", "====", "Zm9v\n", "Zm 9", "Zm=v", "Zm-_"})
        EXPECT_FALSE(FromBase64(text)) << text;
}

TEST(CryptoTest, UnpacksNoMoreThanAllowed)
{
    Bytes data(1'000'000, 'x');
    auto packed = Gzip(data);
    // The packed size says little about the unpacked one, so the limit applies to the output. One
    // byte too few gives nothing, not a shortened result.
    EXPECT_LT(packed.size(), 5000u);
    EXPECT_EQ(Gunzip(packed, data.size()), data);
    EXPECT_FALSE(Gunzip(packed, data.size() - 1));
    EXPECT_EQ(Gunzip(Gzip({}), 0), Bytes());

    Bytes twice = packed;
    // Gzip allows several members in a row, which unpack to one text, so the end of the first is
    // not the end of the data.
    twice.insert(twice.end(), packed.begin(), packed.end());
    EXPECT_EQ(Gunzip(twice, SIZE_MAX)->size(), 2 * data.size());
    // The last eight bytes are the check sum and the length, four each. twice was copied earlier
    // and is still intact; cutting off four bytes removes its final length.
    packed[packed.size() - 8] ^= 0x55; // of the check sum
    EXPECT_FALSE(Gunzip(packed, SIZE_MAX));
    EXPECT_FALSE(Gunzip(ByteView(twice).first(twice.size() - 4), SIZE_MAX));
    EXPECT_FALSE(Gunzip({}, SIZE_MAX));
}

} // namespace

/*
 * Pins the checksums of texts to fixed numbers and shows how a text becomes bytes first: a case
 * mapping is applied, then one byte is taken from each UTF-16 code unit. The first test compares
 * with literal hashes, the second with byte arrays or other texts that must hash alike.
 */
#include "game/core/crc32.h"
#include <gtest/gtest.h>

using Ostrel::QXCRC32;

// Stored in saved files and content: these numbers never change.
TEST(QXCRC32, GivesTheStoredNumbers)
{
    struct {
        std::string_view text;
        QXCRC32::Case mapping;
        uint32_t hash;
    } cases[] = {
        {"abc", QXCRC32::Case::Upper, 0x5C7CFCB7},
        {"abc", QXCRC32::Case::AsIs, 0xCADBBE3D},
        {"ABC", QXCRC32::Case::Lower, 0xCADBBE3D},
        {"StringWithVariableCase", QXCRC32::Case::AsIs, 456953603},
        {"StringWithVariableCase", QXCRC32::Case::Upper, 411514475},
        {"StringWithVariableCase", QXCRC32::Case::Lower, 1017057915},
        {"", QXCRC32::Case::Upper, 0},
    };
    for (auto& c : cases) EXPECT_EQ(QXCRC32::Generate(c.text, c.mapping), c.hash) << c.text;
    // Evaluated while compiling, so GenerateInt has to stay usable in constant expressions; its
    // result is signed.
    static_assert(QXCRC32::GenerateInt("achievements") == -1141913583);
}

TEST(QXCRC32, CountsTheLowByteOfEachCodeUnit)
{
    uint8_t zero[] = {0};
    EXPECT_EQ(QXCRC32::Generate("\u0100", QXCRC32::Case::AsIs), QXCRC32::Generate(zero));
    // 0x0141 keeps only 0x41, the byte of A.
    EXPECT_EQ(QXCRC32::Generate("\u0141", QXCRC32::Case::AsIs), QXCRC32::Generate("A"));
    uint8_t surrogates[] = {0x3D, 0x00}; // U+1F600 is D83D DE00
    EXPECT_EQ(QXCRC32::Generate("\U0001F600"), QXCRC32::Generate(surrogates));
    EXPECT_EQ(QXCRC32::Generate("caf\u00E9 \u0161\u0436"), QXCRC32::Generate("CAF\u00C9 \u0160\u0416"));
}

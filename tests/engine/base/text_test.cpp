/*
 * Checks the helpers for UTF-8 text: lengths and cuts counted in UTF-16 units, conversion both
 * ways, case and comparison, trimming, splitting and joining. Characters beyond U+FFFF matter most
 * here, as they take two units in UTF-16 but four bytes in UTF-8.
 */
#include "engine/base/text.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

// A pair beyond U+FFFF, half a pair that stands alone, a byte that is no UTF-8.
const std::string kSmile = "\xF0\x9F\x98\x80", kHalf = "\xED\xA0\xBD", kBroken = "\xFF";

TEST(TextTest, CountsAndCutsInUtf16Units)
{
    std::string text = "a" + kSmile + "é";
    // One unit for a, two for the smile and one for é.
    EXPECT_EQ(Utf16Length(text), 4u);
    struct Case {
        size_t start, length;
        std::string part;
    };
    // A cut through a pair drops the half inside the part: units 0 and 1 give only "a", units 2
    // and 3 only "é". A start or length beyond the end is no error.
    for (auto& c : {Case{0, 1, "a"},
                    {0, 2, "a"},
                    {0, 3, "a" + kSmile},
                    {1, 2, kSmile},
                    {1, 1, ""},
                    {2, 2, "é"},
                    {3, 9, "é"},
                    {0, std::string::npos, text},
                    {4, 1, ""},
                    {9, 1, ""}})
        EXPECT_EQ(Utf16Part(text, c.start, c.length), c.part) << c.start << " " << c.length;
}

TEST(TextTest, HalvesOfPairsSurviveATripThroughUtf16)
{
    std::string text = "x" + kHalf + "y" + kSmile;
    // The lone half has the value of the smile's first unit, 0xD83D. Strict UTF-8 has no such
    // sequence, but the three bytes must come back unchanged. Other bad bytes become U+FFFD,
    // below.
    EXPECT_EQ(ToUtf16(text), (std::u16string{u'x', 0xD83D, u'y', 0xD83D, 0xDE00}));
    EXPECT_EQ(ToUtf8(ToUtf16(text)), text);
    EXPECT_EQ(ToUtf16(kBroken + "a\xC3"), u"\uFFFDa\uFFFD");
}

TEST(TextTest, CaseDoesNotDependOnTheLanguage)
{
    // ÿ is U+00FF and Ÿ is U+0178, so a fixed distance between small and capital letters would not
    // do.
    for (auto [small, capital] :
         {std::pair("abcxyz09_", "ABCXYZ09_"), {"çéñøžžđ", "ÇÉÑØŽŽĐ"}, {"жαω", "ЖΑΩ"}, {"ŷÿ", "ŶŸ"}}) {
        EXPECT_EQ(ToUpper(small), capital);
        EXPECT_EQ(ToLower(capital), small);
    }
    EXPECT_EQ(ToUpper("ßıi"), "ßıI"); // one character always gives one, and the dotless i stays apart
    EXPECT_EQ(ToLower("İI"), "İi");
    EXPECT_TRUE(IsLetter(U'字') && IsLetter(U'É') && IsDigit(U'٣') && IsUpper(U'Ā') && IsLower(U'ā'));
    EXPECT_FALSE(IsLetter(U'_') || IsLetter(U'€') || IsDigit(U'½') || IsUpper(U'字') || IsLetter(0x1F600));

    EXPECT_TRUE(EqualIgnoringCase("ÉcRan", "éCrAN"));
    EXPECT_LT(CompareIgnoringCase("abc", "ABCD"), 0);
    // By code B (0x42) comes before a (0x61). CompareNames looks at the letters first and uses
    // case only to break a tie, small before capital.
    EXPECT_LT(CompareOrdinal("B", "a"), 0);
    EXPECT_LT(CompareNames("anna", "Bert"), 0);
    EXPECT_LT(CompareNames("anna", "Anna"), 0);
}

TEST(TextTest, CutsAndJoins)
{
    EXPECT_EQ(Trim(" \t\u00A0a b\u3000\r\n"), "a b");
    EXPECT_EQ(Trim("\u2003 "), "");
    EXPECT_TRUE(IsBlank(" \u2028") && IsBlank("") && !IsBlank(" x"));
    using Pieces = std::vector<std::string_view>;
    // Three separators make four pieces, and an empty text is one empty piece unless empty ones
    // are dropped.
    EXPECT_EQ(Split("a,,b,", ","), (Pieces{"a", "", "b", ""}));
    EXPECT_EQ(Split("a,,b,", ",", Empty::Drop), (Pieces{"a", "b"}));
    EXPECT_EQ(Split("", ","), Pieces{""});
    EXPECT_EQ(Join(Pieces{"a", "", "b"}, ", "), "a, , b");
    // The replacement is not searched again: the first two letters become one a, and the third has
    // no partner left.
    EXPECT_EQ(ReplaceAll("aaa+b", "aa", "a"), "aa+b");
}

} // namespace

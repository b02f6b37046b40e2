/*
 * Checks how numbers become text, how text becomes numbers, and how Format puts arguments into a
 * text. ToText has a general form, named forms such as F2, and patterns made of digits and signs;
 * Format hands the part after a placeholder's colon on as such a form. Parse refuses what doesn't
 * fit its type, whereas the saturating functions stop at the nearest limit. Failure is an empty
 * optional, except in Format, which returns its text unchanged.
 */
#include "engine/base/format.h"
#include <cmath>
#include <gtest/gtest.h>

using namespace engine;

namespace {

TEST(NumberTest, GeneralForm)
{
    // A float is written with at most seven significant digits. 1234567 just fits, while 12345678
    // has eight and becomes 1.234568E+07, rounded; the exponent has at least two digits.
    for (auto [value, text] : {std::pair(0.1f, "0.1"),
                               {1 / 3.f, "0.3333333"},
                               {1e20f, "1E+20"},
                               {1e-5f, "1E-05"},
                               {-2.5f, "-2.5"},
                               {1234567.f, "1234567"},
                               {12345678.f, "1.234568E+07"},
                               {0.f, "0"}})
        EXPECT_EQ(ToText(value), text);
    // A double gets fifteen digits, which hides the error of 0.1 + 0.2, whose stored value is
    // about 0.30000000000000004. 1e15 would need sixteen, so it takes the exponent form.
    for (auto [value, text] : {std::pair(0.1 + 0.2, "0.3"),
                               {1 / 3., "0.333333333333333"},
                               {86400., "86400"},
                               {1e15, "1E+15"},
                               {-HUGE_VAL, "-Infinity"},
                               {std::nan(""), "NaN"}})
        EXPECT_EQ(ToText(value), text);
}

TEST(NumberTest, FormsAndPatterns)
{
    // Rounding starts from the shown decimal digits, with halves going away from zero: 2.675 is
    // stored slightly below that value, yet gives 2.68. It must happen before grouping, as 999.5
    // grows to 1,000 and gains a separator, and before the sign is chosen, as -0.001 becomes 0.00
    // without a minus.
    struct Case {
        std::string_view form;
        double value;
        std::string_view text;
    };
    // In a pattern, 0 is a digit that must appear and # one that may be left out, so "#" of 0 is
    // empty and "#.0" of 0.25 is ".3". A comma between digits asks for groups, % multiplies by
    // 100, and quoted characters stand for themselves. Digits are filled in from the right and the
    // surplus goes to the first place: 12345 in "00-00" gives 123-45.
    for (auto& c : std::initializer_list<Case>{{"F2", 2.675, "2.68"},
                                               {"F1", 0.05, "0.1"},
                                               {"F0", 0.5, "1"},
                                               {"F2", -0.001, "0.00"},
                                               {"F3", 9.9996, "10.000"},
                                               {"F", 1234.5, "1234.50"},
                                               {"N0", 1234567.5, "1,234,568"},
                                               {"N0", 999.5, "1,000"},
                                               {"N1", -1234.56, "-1,234.6"},
                                               {"0.##k", 12.345, "12.35k"},
                                               {"0.##M", 1.2, "1.2M"},
                                               {"0.#k", 123, "123k"},
                                               {"#,0", 9999, "9,999"},
                                               {"#,0", 0, "0"},
                                               {"0,0", 1234567, "1,234,567"},
                                               {"0,0", 5, "05"},
                                               {"#.0 GiB", 2, "2.0 GiB"},
                                               {"#.0", 0.25, ".3"},
                                               {" 0.# %", 0.1234, " 12.3 %"},
                                               {" # Hz", 60, " 60 Hz"},
                                               {"0.0 ms", 16.66, "16.7 ms"},
                                               {"000.00", 1.5, "001.50"},
                                               {"00-00", 1234, "12-34"},
                                               {"00-00", 12345, "123-45"},
                                               {"0.00", -0.004, "0.00"},
                                               {"'0'0", 7, "07"},
                                               {"#", 0, ""},
                                               {"0%", 0.5, "50%"},
                                               {"F1", 1e21, "1000000000000000000000.0"}})
        EXPECT_EQ(ToText(c.value, c.form), c.text) << c.form << " of " << c.value;
    EXPECT_EQ(ToText(0.15f, "F1"), "0.2"); // from the digits that the float stands for, not from those behind them
    // Only the named symbol is replaced; the others keep their defaults.
    EXPECT_EQ(ToFixed(1234.5, 1, {.point = ","}), "1234,5");
    EXPECT_EQ(ToGrouped(-1234567, {.group = " "}), "-1 234 567");
    // The magnitude of this number does not fit into int64_t, so it cannot be written by negating
    // it first.
    EXPECT_EQ(ToGrouped(std::numeric_limits<int64_t>::min()), "-9,223,372,036,854,775,808");
    EXPECT_EQ(ToText(1.5, "Q"), std::nullopt);
}

TEST(NumberTest, ParsesTheWholeTextOrNothing)
{
    // Blanks around the number are allowed, blanks inside it are not.
    EXPECT_EQ(Parse<int32_t>(" -42 "), -42);
    EXPECT_EQ(Parse<int32_t>("+7"), 7);
    EXPECT_EQ(Parse<uint64_t>("18446744073709551615"), UINT64_MAX);
    // 2147483648 is one more than int32_t can hold; it is refused, not cut to the limit as
    // ParseSaturated32 would do.
    for (auto text : {"", " ", "4x", "4 2", "2147483648", "1.0", "+-1", "0x10", "1,000"})
        EXPECT_EQ(Parse<int32_t>(text), std::nullopt) << text;
    // A minus is refused for unsigned types instead of wrapping round to 4294967295.
    EXPECT_EQ(Parse<uint32_t>("-1"), std::nullopt);
    EXPECT_EQ(Parse<float>(" 1.5e2 "), 150.f);
    EXPECT_EQ(Parse<double>(".5"), 0.5);
    EXPECT_EQ(Parse<double>("5."), 5);
    // Too small a number becomes zero, but one too large, such as 1e60 for a float, is refused
    // below.
    EXPECT_EQ(Parse<float>("1e-60"), 0.f);
    EXPECT_EQ(Parse<double>("1e-999"), 0.);
    // Infinity is read in the spelling that ToText writes; the short "inf" is not accepted.
    EXPECT_EQ(Parse<float>("-Infinity"), -HUGE_VALF);
    for (auto text : {"", "inf", "nan", "1,5", "1e60", "1e", "--1", "0x1p3"})
        EXPECT_EQ(Parse<float>(text), std::nullopt) << text;
    EXPECT_EQ(Parse<bool>(" TRUE "), true);
    EXPECT_EQ(ParseHex("fF"), 255u);
    EXPECT_EQ(ParseHex("-1"), std::nullopt);
}

TEST(NumberTest, ValuesFromOutsideStopAtTheEdge)
{
    struct Case {
        std::string_view text;
        std::optional<int32_t> narrow;
        std::optional<int64_t> wide;
    };
    // 3000000000 lies above INT32_MAX but fits into 64 bits, so only the narrow result stops at
    // the edge. Fractions are cut off, not rounded, and text that is no number gives nothing, not
    // zero.
    for (auto& c : std::initializer_list<Case>{{"12", 12, 12},
                                               {"3000000000", INT32_MAX, 3000000000},
                                               {"-3000000000", INT32_MIN, -3000000000},
                                               {"99999999999999999999999", INT32_MAX, INT64_MAX},
                                               {"-1e30", INT32_MIN, INT64_MIN},
                                               {"2.9", 2, 2},
                                               {"9223372036854775807", INT32_MAX, INT64_MAX},
                                               {"abc", {}, {}},
                                               {"-", {}, {}}}) {
        EXPECT_EQ(ParseSaturated32(c.text), c.narrow) << c.text;
        EXPECT_EQ(ParseSaturated64(c.text), c.wide) << c.text;
    }
    // Plain casts would wrap: 70000 to 4464 and -5 to 251. The limits must also hold between
    // signed and unsigned types.
    EXPECT_EQ(Saturate<int16_t>(70000u), INT16_MAX);
    EXPECT_EQ(Saturate<uint8_t>(-5), 0);
}

TEST(FormatTest, FillsInArguments)
{
    EXPECT_EQ(Format("{0:F2} of {1}, {0}", 1.5, "ten"), "1.50 of ten, 1.5");
    // Width counts characters, not bytes: é takes two bytes in UTF-8 but gets four blanks to fill
    // five places. A negative width aligns to the left, and the form comes before the padding, so
    // 7 becomes 07 and then " 07".
    EXPECT_EQ(Format("[{0,5}|{0,-5}|{1,3:D2}]", "é", 7), "[    é|é    | 07]");
    // Doubled braces stand for single ones, and an empty argument writes nothing.
    EXPECT_EQ(Format("{{{0}}} {1}{2}", true, std::string("x"), FormatArgument()), "{True} x");
    // Negative numbers in hex have the width of their own type: eight digits for an int, two for
    // an int8_t.
    EXPECT_EQ(Format("{0:X} {1:X8} {2:X2}", -1, 255, int8_t(-2)), "FFFFFFFF 000000FF FE");
    // Only the first colon separates the form, so the colons of the time belong to the pattern.
    EXPECT_EQ(Format("{0:MM/dd/yy H:mm:ss}", DateTime(2026, 1, 2, 3, 4, 5)), "01/02/26 3:04:05");
    EXPECT_EQ(FormatWith("{1} {0}", std::vector<std::string>{"a", "b"}), "b a");
    EXPECT_EQ(FormatWith("×{0}", std::vector{FormatArgument(1.5f)}, {.point = ","}), "×1,5");
}

TEST(FormatTest, ABadFormatGivesTheTextAsItIs)
{
    // One bad placeholder leaves the whole text as it was. Besides broken syntax this covers an
    // index without an argument, an unknown form, numbers too large for an int, and a width whose
    // negation would overflow.
    for (auto text : {"{1}", "{0", "{", "}", "a } b", "{x}", "{-1}", "{0:Q}", "{0,}", "{0,a}", "{0 1}", "{99999999999}",
                      "{}", "{0,101}", "{0,-2147483648}"})
        EXPECT_EQ(Format(text, 5), text);
}

} // namespace

#include "game/util/op_string.h"
#include "game/util/string_extensions.h"
#include "game/util/type_extensions.h"
#include "game/util/url_utils.h"
#include <gtest/gtest.h>
#include <thread>

namespace Krell {

namespace Extensions = StringExtensions;

namespace {

TEST(OpStringTest, AppendsValuesInPlace)
{
    std::string text = OpString::i() + 0 + " " + -45 + " " + INT32_MIN + " " + UINT32_MAX + ' ' + true + " " + 1.5f +
                       std::string("/") + (OpString::small() + "inner") + U'é';
    EXPECT_EQ(text, "0 -45 -2147483648 4294967295 True 1.5/inneré");
    EXPECT_EQ(std::string((OpString::medium() + "Abcé Abc").Replace("Abc", "x").Remove(1, 2).ToUpper()), "XX");
    EXPECT_THROW((OpString::small() + "abc").Remove(2, 2), std::out_of_range);
}

TEST(OpStringTest, JoinsHalvesOfACharacter)
{
    std::string text = OpString::i() + "é" + u'é' + u"😀"[0] + u"😀"[1] + u"😀"[1] + u'€';
    EXPECT_EQ(text, "éé😀\xED\xB8\x80€");
    std::string builder;
    StringBuilderExtensions::Append(builder, true, U'😀');
    StringBuilderExtensions::Append(builder, false, 'x');
    StringBuilderExtensions::Append(builder, true, 'y');
    EXPECT_EQ(builder, "😀y");
}

TEST(OpStringTest, TheSharedBuilderBelongsToOneThread)
{
    OpString first = OpString::i() + "text";
    OpString second = OpString::i();
    EXPECT_TRUE(first.IsSameAs(second));
    EXPECT_EQ(first.Length(), 0);
    EXPECT_GE(first.Capacity(), 1024);
    std::thread([&] {
        OpString other = OpString::i() + "mine";
        EXPECT_FALSE(other.IsSameAs(second) || other.IsSameAs(OpString::i()));
        EXPECT_EQ(other.ToString(), "mine");
    }).join();
}

TEST(OpStringTest, TrimsUnlessAllIsBlank)
{
    EXPECT_EQ((OpString::small() + "abc  ").TrimEnd().ToString(), "abc");
    EXPECT_EQ((OpString::small() + "  abc ").TrimStart().ToString(), "abc ");
    EXPECT_EQ((OpString::small() + " \ta b\n").Trim().ToString(), "a b");
    EXPECT_EQ((OpString::small() + "   ").Trim().ToString(), "   ");
}

TEST(StringExtensionsTest, SnakeCase)
{
    struct Case {
        std::string_view text, snake;
        bool beforeDigits = false, afterDigits = false;
    };
    for (auto& c : std::initializer_list<Case>{{"PlayerStateHTMLParser", "player_state_html_parser"},
                                               {"Level2Boss", "level_2_boss", true, true},
                                               {"Level2Boss", "level2boss"},
                                               {"Level2Boss", "level2_boss", false, true},
                                               {"  Hello   World!! ", "hello_world"},
                                               {"HTML page, A Bc", "html_page_a_bc"}, // one line between words
                                               {"GooglePlay", "google_play"},
                                               {"__", ""},
                                               {"", ""}})
        EXPECT_EQ(Extensions::ToSnake(c.text, nullptr, c.beforeDigits, c.afterDigits), c.snake) << c.text;
    EXPECT_EQ(Extensions::ToSnake("ID", Culture::Find("tr")), "ıd");
}

TEST(StringExtensionsTest, ChangesTexts)
{
    for (auto [text, spaced] : {std::pair("AddSpaces", "Add Spaces"),
                                {"myHTMLParser", "my HTML Parser"},
                                {"Level2Boss", "Level2 Boss"},
                                {"Is There", "Is There"},
                                {"", ""}})
        EXPECT_EQ(Extensions::AddSpaces(text), spaced);
    EXPECT_EQ(Extensions::MakeAlphanumeric("a-b_c!", "_"), "ab_c");
    EXPECT_EQ(Extensions::RemoveWhitespace("3:04 PM\u2003"), "3:04PM");
    EXPECT_EQ(Extensions::TrimEndString("file.txt", ".txt"), "file");
    EXPECT_EQ(Extensions::TrimEndString("file", ".txt"), "file");

    std::string output;
    EXPECT_TRUE(Extensions::TryRemoveLastSubstring("a.b.c", ".", output));
    EXPECT_EQ(output, "a.bc");
    EXPECT_TRUE(Extensions::TryRemoveFirstSubstring("a.b.c", ".", output));
    EXPECT_EQ(output, "ab.c");
    EXPECT_FALSE(Extensions::TryRemoveFirstSubstring("abc", "", output));
    EXPECT_EQ(output, "abc");
    EXPECT_TRUE(Extensions::TryInsertLastText("name  ", "!", output));
    EXPECT_EQ(output, "name!  ");
    EXPECT_TRUE(Extensions::TryInsertFirstText("  name", "!", output));
    EXPECT_EQ(output, "  !name");
}

TEST(StringExtensionsTest, MakesOneShortLine)
{
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},           {" \n ", ""},        {"Ann", "Ann"},       {"Annie", "Annie"},
        {"Annika", "Annik…"}, {" A\n\tb\x01 ", "A b"}, {"Ännie B", "Ännie…"}, {"Anni Bo", "Anni…"}};
    for (auto [text, line] : cases) EXPECT_EQ(StringExtensions::Shortened(text, 5), line) << text;
}

TEST(StringExtensionsTest, AnswersQuestions)
{
    EXPECT_TRUE(Extensions::IsUpper("") && Extensions::IsUpper("A-1") && !Extensions::IsUpper("Aé") && Extensions::IsLower("a1") &&
                !Extensions::IsLower("É"));
    EXPECT_TRUE(Extensions::HasSpecialChars("a b") && !Extensions::HasSpecialChars("a b", " ") && !Extensions::HasSpecialChars("é9"));
    EXPECT_EQ(Extensions::GetIndentSize("\t\tx"), 2);
    EXPECT_EQ(Extensions::GetIndentSize("   "), 3);
    EXPECT_EQ(Extensions::GetLastNonWhiteSpaceIndex("ab  "), 1);
    EXPECT_EQ(Extensions::GetLastNonWhiteSpaceIndex("  "), 0);
    char16_t character = 'x';
    EXPECT_TRUE(Extensions::TryGetCharacter("aé", 1, character));
    EXPECT_EQ(character, u'é');
    EXPECT_FALSE(Extensions::TryGetCharacter("aé", 2, character));
    EXPECT_EQ(character, 0);
}

TEST(StringExtensionsTest, ReadsAndWritesNumbers)
{
    EXPECT_EQ(Extensions::Get0PlaceholderFormat(-7, 2), "07");
    EXPECT_EQ(Extensions::Get0PlaceholderFormat(123, 2), "123");
    EXPECT_EQ(Extensions::Format0PlaceholderTime("", 3, 7, true), "03:07");
    EXPECT_EQ(Extensions::Format0PlaceholderTime("T", -1, 5, true), "T-01:05");
    EXPECT_EQ(Extensions::Format0PlaceholderTime("", 125, 0, false), "125:00");
    EXPECT_EQ(Extensions::ToFloatInvariant(" "), 0);
    EXPECT_EQ(Extensions::ToFloatInvariant("1.5"), 1.5f);
    EXPECT_THROW(Extensions::ToFloatInvariant("1.5x"), std::invalid_argument);
}

TEST(UrlUtilsTest, EscapesForDownload)
{
    for (auto [url, escaped] : {std::pair("https://h/a b+c?d=e+f", "https://h/a%20b%2Bc?d=e+f"),
                                {"https://h/a b+c", "https://h/a%20b%2Bc"},
                                {"https://h/ab+c?d", "https://h/ab+c?d"},
                                {"no address + blank", "no address + blank"}})
        EXPECT_EQ(UrlUtils::GetEscaped(url), escaped);
}

static_assert(TypeExtensions::IsDelegate<std::function<void(int)>>() && TypeExtensions::IsDelegate<Callback<int>>() &&
              !TypeExtensions::IsDelegate<int>());

} // namespace

} // namespace Krell

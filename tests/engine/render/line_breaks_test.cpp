/*
 * Breaks texts of several scripts into lines, each time handing the rest to FindLineEnd, and
 * compares the pieces with the expected ones. Width is counted in letters, so no typeface is
 * needed.
 */
#include "engine/render/line_breaks.h"
#include <gtest/gtest.h>
#include <vector>

namespace engine {
namespace {

TEST(LineBreaksTest, EachScriptBreaksItsLinesWhereItsReadersExpectIt)
{
    using Lines = std::vector<std::u32string_view>;
    struct {
        std::u32string_view text;
        size_t letters; // for which a line has room
        Lines lines;
    } cases[] = {{U"空へ走ろう", 3, {U"空へ", U"走ろう"}},
                 {U"空へ。走ろう", 2, {U"空", U"へ。", U"走ろ", U"う"}},
                 {U"もっと「速く」", 4, {U"もっと", U"「速く」"}},
                 {U"速いリングが25個", 4, {U"速い", U"リングが", U"25個"}},
                 {U"달려라 친구야", 5, {U"달려라", U"친구야"}},
                 {U"Plus 1 000 m !", 8, {U"Plus", U"1 000", U"m !"}},
                 {U"hello   worlds", 5, {U"hello", U"world", U"s"}}};
    for (auto& [text, letters, lines] : cases) {
        Lines found;
        for (auto rest = text; !rest.empty();) {
            // The line stops at end and the next begins at next; the spaces between are dropped.
            // "hello   worlds" with room for 5 gives 5 and 8. The loop ends only because next is
            // always above 0.
            auto [end, next] = FindLineEnd(rest, letters);
            found.push_back(rest.substr(0, end));
            rest.remove_prefix(next);
        }
        EXPECT_EQ(found, lines);
    }
}

} // namespace
} // namespace engine

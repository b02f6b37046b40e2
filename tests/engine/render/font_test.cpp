// Text as pages need it: measured sizes that hold the text, lines that break where readers expect it.
#include "engine/base/text.h"
#include "engine/render/font.h"
#include "tests/engine/game_loop.h"

namespace engine {
namespace {

// Turns the ranges of letters that a layout gives for its lines back into UTF-8, so that tests can
// compare them with plain literals.
std::vector<std::string> Lines(std::string_view text, const TextFormat& format)
{
    std::vector<std::string> lines;
    auto block = Font::LayOut(text, format);
    for (auto& line : block.lines) {
        lines.emplace_back();
        for (char32_t c : block.letters.substr(line.begin, line.count)) AppendCharacter(lines.back(), c);
    }
    return lines;
}
using List = std::vector<std::string>;

TEST(FontTest, BreaksBetweenWordsAndInsideOnlyWhenAWordIsTooLong)
{
    GameLoop loop;
    TextFormat format{.size = 20};
    // Measured while no wrap width is set, so this is the width of the unbroken line.
    format.wrapWidth = Font::Measure("hello world", format).x;
    EXPECT_EQ(Lines("hello world", format), List({"hello world"})); // a box of the measured width holds it
    // One letter more no longer fits; the break takes the place of the space, which belongs to
    // neither line.
    EXPECT_EQ(Lines("hello worlds", format), List({"hello", "worlds"}));
    // An empty line is kept, and so are two spaces within a line.
    EXPECT_EQ(Lines("a\n\nb  c", format), List({"a", "", "b  c"}));
    EXPECT_EQ(Lines("hello world hello", format), List({"hello world", "hello"}));
    // Room for exactly three letters: a word of five without any space breaks into three and two.
    format.wrapWidth = Font::Measure("www", format).x;
    EXPECT_EQ(Lines("wwwww", format), List({"www", "ww"}));
    format.wrapWidth = 1;
    EXPECT_EQ(Lines("ab c", format), List({"a", "b", "c"})); // goes on, however narrow
    EXPECT_TRUE(Lines("", format).empty());
}

TEST(FontTest, ShrinksUntilTheBoxHoldsTheText)
{
    GameLoop loop;
    // A wrap width of 1 would put each letter on a line of its own, and a box 80 high would then
    // force a tiny size. The result above 15 shows that the width of the box counts instead.
    TextFormat format{.size = 60, .wrapWidth = 1};
    Vector2 box{200, 80};
    std::string text = "Several words that don't fit at first";
    format.size = Font::SizeThatFits(text, format, box, 5);
    // Measuring has to wrap at the box as well, or the needed size would be that of another
    // layout.
    format.wrapWidth = box.x;
    Vector2 needed = Font::Measure(text, format);
    EXPECT_LE(needed.x, 200.1f);
    EXPECT_LE(needed.y, 80.1f);
    EXPECT_GT(format.size, 15);
    // A text that fits already keeps its size: it is never enlarged to fill the box.
    EXPECT_EQ(Font::SizeThatFits("Hi", {.size = 30}, box, 5), 30);
}

TEST(FontTest, LettersThatTheTypefaceLacksComeFromTheOtherOne)
{
    GameLoop loop;
    std::vector<GlyphQuad> quads;
    // Gives a rough fingerprint of the last glyph, the sum of its texture coordinates, or 0 if
    // nothing was drawn. Two letters shown by the same glyph in the atlas give the same sum.
    auto seen = [&](std::string_view text) {
        quads.clear();
        Font::AddGlyphs(Font::LayOut(text, {.size = 40}), {.size = 40}, 1, quads);
        return quads.empty() ? 0.f : quads.back().uv.x + quads.back().uv.y;
    };
    EXPECT_NE(seen("\u2603"), seen("\U0010fffd")) << "a snowman looks like a letter that there is nowhere";
}

TEST(FontTest, ThereIsRoomForAnyNumberOfLetters)
{
    GameLoop loop;
    TextFormat format{.size = 128};
    std::vector<GlyphQuad> quads;
    Asset<Picture> first;
    // 64 rounds of 16 letters, 1024 large ones in all, to need more room than a few texts do.
    for (char32_t begin = 0x100; begin < 0x500; begin += 16) {
        std::string text;
        for (char32_t c = begin; c < begin + 16; ++c) AppendCharacter(text, c);
        quads.clear();
        auto picture = Font::AddGlyphs(Font::LayOut(text, format), format, 1, quads);
        EXPECT_GE(quads.size(), 14u) << text; // some are blank
        // Held from the first round on, so that the end can tell whether its pixels outlasted all
        // later letters.
        if (!first) first = picture;
    }
    auto& ink = first->Data();
    EXPECT_TRUE(std::ranges::any_of(ink, [](uint8_t pixel) { return pixel > 0; })) << "who shows it, still can";
}

TEST(FontTest, LettersStayWithinTheirBlockAndAreSharedBetweenTexts)
{
    GameLoop loop;
    TextFormat format{.size = 40, .align = 0.5f};
    auto block = Font::LayOut("Größe\nİ", format);
    std::vector<GlyphQuad> quads, again;
    auto atlas = Font::AddGlyphs(block, format, 1, quads);
    // Five letters and one: the line break gets no quad.
    ASSERT_EQ(quads.size(), 6u);
    for (auto& quad : quads) {
        EXPECT_GT(quad.place.x, -3);
        EXPECT_LT(quad.place.XMax(), block.size.x + 3);
        // The block hangs down from 0 to minus its height; 3 units allow for strokes that reach a
        // little over the edge.
        EXPECT_LT(quad.place.YMax(), 3);
        EXPECT_GT(quad.place.y, -block.size.y - 3);
    }
    EXPECT_NEAR(quads[5].place.Centre().x, block.size.x / 2, 3); // the short line stands in the middle
    EXPECT_EQ(Font::AddGlyphs(block, format, 1, again), atlas);
    // Quad 3 is the ß: asked for again, it has the same place in the atlas and isn't stored twice.
    EXPECT_EQ(again[3].uv, quads[3].uv);

    // The pixels are counted next, so glyphs still waiting have to be drawn first.
    Font::DrawPending();
    int ink = 0;
    for (auto pixel : atlas->Data()) ink += pixel > 128;
    EXPECT_GT(ink, 500);
}

} // namespace
} // namespace engine

// Font: measures and lays out text, and gives the triangles to draw it. The same with and without a window.
//
//     TextFormat format{.size = 36, .wrapWidth = 400, .align = 0.5f};
//     TextBlock block = Font::LayOut("Some words", format);        // sizes in the units of format.size
//     const auto& atlas = Font::AddGlyphs(block, format, pixelsPerUnit, quads); // quads show this picture
//
// Letters are drawn once into pictures of a few sizes and shown from the next larger one.
#pragma once
#include "engine/maths/vector.h"
#include "engine/render/picture.h"

namespace engine {

struct TextFormat {
    float size = 24; // height of the letters' square, in the caller's units
    bool bold = false;
    float lineSpacing = 1;   // factor on the distance between lines
    float letterSpacing = 0; // added after each letter, as a share of the size
    float wrapWidth = 0;     // lines break between words to stay below it; 0: only where the text says so
    float align = 0;         // of the lines to each other: 0 left, 0.5 centre, 1 right
};

struct TextLine {
    size_t begin = 0, count = 0; // of the block's letters, without the blanks at which it was broken
    float width = 0;
    float x = 0; // of its left end, from that of the block
};
struct TextBlock {
    std::u32string letters;
    std::vector<TextLine> lines;
    Vector2 size; // the widest line; all lines from the top of the first to the bottom of the last
};

// +y up; (0, 0) is the upper left corner of the block, so that all y are below 0.
struct GlyphQuad {
    Rect place, uv;
};

namespace Font {
TextBlock LayOut(std::string_view text, const TextFormat& format);
void LayOut(std::string_view text, const TextFormat& format, TextBlock& block); // in the memory of an earlier one
Vector2 Measure(std::string_view text, const TextFormat& format);
float LineHeight(const TextFormat& format);
// The largest size from `smallest` to format.size at which the text stays within the box.
float SizeThatFits(std::string_view text, TextFormat format, Vector2 box, float smallest);
// How far the letters up to this one (in code points) reach into its line: for a cursor.
float Advance(std::u32string_view letters, const TextFormat& format);

// Adds the letters of the block, as seen with so many pixels for a unit, and returns the picture that they show.
const Asset<Picture>& AddGlyphs(const TextBlock& block, const TextFormat& format, float pixelsPerUnit,
                                std::vector<GlyphQuad>& quads);
void DrawPending(); // for the renderer: letters wait for it, so that without a window none is drawn
} // namespace Font

} // namespace engine

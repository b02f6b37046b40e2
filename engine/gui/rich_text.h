// A text in pieces of one colour and weight: <b>...</b> and <color=name>...</color>. Laid out once and remembered for
// as long as it is shown.
#pragma once
#include "engine/gui/skin.h"
#include "engine/render/font.h"

namespace engine {

struct RichLetters {
    std::vector<GlyphQuad> quads; // from the upper left corner, y upwards
    Asset<Picture> picture;
    std::optional<Colour> colour; // none: the style's
};
struct RichText {
    Vector2 size;
    std::vector<RichLetters> pieces; // only when it is to be drawn
};

// width 0: breaks only where the text says so. The result is valid until the next frame.
const RichText& LayOutRichText(const std::string& text, const GuiStyle& style, float width, float pixelsPerUnit,
                               bool draw);
void ForgetOldTexts(); // once a frame

std::optional<Colour> ColourByName(std::string_view name); // cyan, blue, green, ...; in any case

} // namespace engine

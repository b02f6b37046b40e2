/*
 * Turns a string into glyph quads inside the owner's rectangle and tells the layout how large the
 * string would like to be. Drawing lays it out at its size, or at a smaller one when smallestSize
 * allows; what still overflows then is shrunk further or cut, the rest has its lines evened out.
 * Measuring is a separate path that ignores smallestSize. The static buffers are shared by all
 * texts, so two meshes can't be built at once.
 */
#include "engine/ui/text.h"
#include "engine/base/text.h"
#include <bit>

namespace engine {

DESCRIBE(Text, Graphic) { MEMBERS(text, size, smallestSize, bold, alignment, wrap, lineSpacing, fitWidth, fitHeight) }

void Text::Note(Fingerprint& print) const
{
    Graphic::Note(print);
    print.Add(text).Add(size).Add(smallestSize).Add(bold).Add(alignment).Add(wrap).Add(lineSpacing);
}

TextFormat Text::Format(float width) const
{
    TextFormat format;
    format.size = size;
    format.bold = bold;
    format.lineSpacing = lineSpacing;
    // A wrapWidth of 0 means no wrapping, so a wrapping text in a rectangle without width gets 1.
    format.wrapWidth = wrap ? std::max(1.f, width) : 0;
    format.align = float(Column(alignment)) / 2;
    return format;
}

// --- size -----------------------------------------------------------------------------------------------------------

Vector2 Text::Measured(float width) const // 0: unwrapped
{
    Fingerprint print;
    print.Add(text).Add(size).Add(bold).Add(wrap ? width : 0).Add(lineSpacing);
    // One slot for the unwrapped question and one for the wrapped, so that asking both in turn
    // doesn't push out the other's answer.
    auto& known = m_measured[width > 0];
    if (known.print == print.Value()) return known.size;
    TextFormat format = Format(width);
    // For a wrapping text Format() has raised 0 to 1, which would wrap it as narrowly as possible.
    if (width <= 0) format.wrapWidth = 0;
    known = {print.Value(), Font::Measure(text, format)};
    return known.size;
}

float Text::PreferredWidth() const { return Measured(0).x; }
float Text::PreferredHeight(float width) const { return Measured(std::max(1.f, width)).y; }

void Text::Measure(int axis)
{
    auto* rect = Owner().GetRect();
    // The height is measured at the width the rectangle has by now, so axis 0 has to come before
    // axis 1.
    if (!rect || !(axis == 0 ? fitWidth : fitHeight)) return;
    // A hair wider, so that rounding never breaks the line that was measured.
    rect->SetExtent(axis, axis == 0 ? PreferredWidth() + 0.01f : PreferredHeight(rect->Width()));
}

uint64_t Text::Print() const
{
    Fingerprint print;
    // In a rectangle that follows neither way, a new text leaves the print as it was.
    if (fitWidth || fitHeight) Note(print);
    return print.Add(fitWidth).Add(fitHeight).Value();
}

// --- mesh -----------------------------------------------------------------------------------------------------------

// Perhaps with a unit: "12,345 m". Without its end it would be another one, so that it shrinks as far as it takes.
static bool IsNumber(std::u32string_view letters)
{
    return std::ranges::any_of(letters, IsDigit) && std::ranges::count_if(letters, IsLetter) <= 3;
}

// Ends with "…" what there is no room for.
static void Shorten(TextBlock& block, const TextFormat& format, Vector2 room)
{
    constexpr char32_t kMore = 0x2026;
    auto& [letters, lines, size] = block;
    float lineHeight = Font::LineHeight(format);
    size_t most = size_t(std::max(1.f, room.y / lineHeight + 0.25f)); // below its letters a line has some room to spare
    auto dropBlankLines = [&](size_t least) {
        while (lines.size() > least && !lines.back().count) lines.pop_back();
    };
    dropBlankLines(most);
    bool isCut = lines.size() > most;
    if (isCut) lines.resize(most);
    if (isCut) dropBlankLines(1);
    size.x = 0;
    for (auto& line : lines) {
        bool isLast = isCut && &line == &lines.back();
        if (isLast || line.width > room.x * 1.01f) {
            auto whole = std::u32string_view(letters).substr(line.begin, line.count);
            float left = room.x - Font::Advance({&kMore, 1}, format);
            auto fits = [&](size_t count) { return Font::Advance(whole.substr(0, count), format) <= left; };
            size_t count = 0;
            // Halving steps find how many letters fit: of 11 letters with room for 9, 8 are taken,
            // 12 are too many, 10 too wide, 9 are taken.
            for (size_t step = std::bit_floor(whole.size()); step > 0; step /= 2)
                if (count + step <= whole.size() && fits(count + step)) count += step;
            while (count > 0 && whole[count - 1] == ' ') --count;
            // The ellipsis replaces the letter after the kept ones, so that the begins of the
            // other lines stay right; only at the very end there is none to replace. Appending may
            // move the letters, so whole must not be read after it.
            if (line.begin + count == letters.size()) letters += kMore;
            letters[line.begin + count] = kMore;
            line.count = count + 1;
            line.width = Font::Advance(std::u32string_view(letters).substr(line.begin, line.count), format);
        }
        size.x = std::max(size.x, line.width);
    }
    for (auto& line : lines) line.x = (size.x - line.width) * format.align;
    // The first line counts without the spacing: at a line height of 48 with a spacing of 1.2,
    // three lines take 40 + 2 * 48 = 136.
    size.y = lineHeight * (1 / format.lineSpacing + float(lines.size()) - 1);
}

// Breaks a few lines anew so that they are about as long as each other: no word is left alone below a headline.
static void Balance(const std::string& text, TextFormat format, TextBlock& block)
{
    static TextBlock narrower;
    size_t count = block.lines.size();
    if (format.wrapWidth <= 0 || count < 2 || count > 4) return;
    auto breaksWords = [](const TextBlock& tried) {
        return std::any_of(tried.lines.begin() + 1, tried.lines.end(), [&](auto& line) {
            return line.begin > 0 && line.begin < tried.letters.size() && tried.letters[line.begin - 1] > ' ';
        });
    };
    // Searches the narrowest width that keeps the number of lines and splits no word. Two lines,
    // the longer one 600 wide, start between 300 and 600 and try 450 first. When no try fits, the
    // block stays as it came.
    for (float low = block.size.x / float(count), high = block.size.x; high - low > format.size / 4;) {
        format.wrapWidth = (low + high) / 2;
        Font::LayOut(text, format, narrower);
        bool fits = narrower.lines.size() == count && !breaksWords(narrower);
        (fits ? high : low) = format.wrapWidth;
        if (fits) std::swap(block, narrower);
    }
}

void Text::BuildMesh(MeshBuilder& mesh, float pixelsPerUnit)
{
    static std::vector<GlyphQuad> quads;
    static TextBlock block;
    if (text.empty()) return;
    Rect place = GetRect();
    TextFormat format = Format(place.width);
    if (smallestSize > 0) format.size = Font::SizeThatFits(text, format, place.Size(), std::min(smallestSize, size));
    Font::LayOut(text, format, block);
    if (smallestSize > 0 && (block.size.x > place.width || block.size.y > place.height)) {
        if (IsNumber(block.letters)) {
            // A number goes below smallestSize rather than lose digits.
            format.size = Font::SizeThatFits(text, format, place.Size(), 1);
            Font::LayOut(text, format, block);
        } else
            Shorten(block, format, place.Size());
    } else
        Balance(text, format, block);
    quads.clear();
    m_letters = Font::AddGlyphs(block, format, pixelsPerUnit, quads);
    // Places the block as a whole; its lines are already aligned within it.
    float left = place.x + (place.width - block.size.x) * float(Column(alignment)) / 2;
    float top = place.YMax() - (place.height - block.size.y) * float(Row(alignment)) / 2;
    for (auto& quad : quads)
        mesh.Rectangle({left + quad.place.x, top + quad.place.y, quad.place.width, quad.place.height}, quad.uv, colour,
                       colour);
}

} // namespace engine

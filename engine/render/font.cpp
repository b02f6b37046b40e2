#include "engine/render/font.h"
#include "engine/app/session.h"
#include "engine/base/culture.h"
#include "engine/base/text.h"
#include "engine/device/device.h"
#include "engine/files/files.h"
#include "engine/log/log.h"
#include "engine/render/line_breaks.h"

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#define STBTT_STATIC
#define STB_TRUETYPE_IMPLEMENTATION
#include <stb/stb_truetype.h>
#pragma GCC diagnostic pop

namespace engine::Font {

namespace {
constexpr int kBakedSizes[] = {16, 24, 32, 48, 64, 128};
constexpr int kAtlasWidths[] = {512, 512, 1024, 1024, 1024, 2048}; // room for some 450 letters of each size

struct Glyph {
    int index;
    float advance; // shares of the size
};

struct FontFile {
    Bytes bytes;
    stbtt_fontinfo info{};
    float unit = 0; // share of the size for one unit of the file; 0: there is no such font

    explicit FontFile(const std::string& name)
    {
        auto path = Files::Content() / "fonts" / name;
        if (auto read = Files::ReadBytes(path)) bytes = std::move(*read);
        if (!bytes.empty() && stbtt_InitFont(&info, bytes.data(), 0))
            unit = stbtt_ScaleForMappingEmToPixels(&info, 1);
        else
            Log::Error(path.string() + ": no font there; its letters stay invisible");
    }
};

// One weight of the typeface. Letters that its own file lacks come from others.
struct Face {
    static constexpr int kOther = 1 << 16; // added to the indices of the first of them, twice to those of the second ...
    struct Other {
        std::string name;
        std::optional<FontFile> file; // opened at the first letter that needs it
    };
    FontFile own;
    std::vector<Other> others; // one for all the world, then East Asia's: many characters have a form in each country
    float unit = 0;
    float ascent = 0.93f, descent = -0.24f, gap = 0;
    std::unordered_map<char32_t, Glyph> glyphs;
    std::unordered_map<uint64_t, float> kerning;

    explicit Face(const std::string& weight) : own(weight + ".ttf"), unit(own.unit)
    {
        others.push_back({weight == "Bold" ? "DejaVuSans-Bold.ttf" : "DejaVuSans.ttf", {}});
        for (auto* language : {"ja", "zh", "ko"}) {
            auto at = language == LanguageOf(Device().language) ? others.begin() + 1 : others.end();
            others.insert(at, {std::string(language) + "-" + weight + ".otf", {}});
        }
        if (unit <= 0) return;
        auto& info = own.info;
        int up, down, between;
        stbtt_GetFontVMetrics(&info, &up, &down, &between);
        ascent = float(up) * unit;
        descent = float(down) * unit;
        gap = float(between) * unit;
    }
    float Height() const { return ascent - descent + gap; }

    const FontFile& FileOf(int index) const
    {
        return index >= kOther ? *others[size_t(index / kOther - 1)].file : own;
    }
    int FindElsewhere(char32_t letter)
    {
        size_t first = IsEastAsian(letter) ? 1 : 0, end = first ? others.size() : 1;
        for (size_t i = first; i < end; ++i) {
            auto& [name, file] = others[i];
            if (!file) file.emplace(name);
            int index = file->unit > 0 ? stbtt_FindGlyphIndex(&file->info, int(letter)) : 0;
            if (index) return kOther * int(i + 1) + index;
        }
        return 0;
    }

    const Glyph& Find(char32_t letter)
    {
        auto [at, isNew] = glyphs.try_emplace(letter, Glyph{0, 0.5f});
        if (!isNew || unit <= 0) return at->second;
        int index = stbtt_FindGlyphIndex(&own.info, int(letter));
        if (!index) index = FindElsewhere(letter);
        int advance = 0, bearing;
        auto& file = FileOf(index);
        stbtt_GetGlyphHMetrics(&file.info, index % kOther, &advance, &bearing);
        at->second = {index, float(advance) * file.unit};
        return at->second;
    }
    // What brings two letters closer together, or further apart.
    float Kerning(const Glyph& a, const Glyph& b)
    {
        if (unit <= 0 || std::max(a.index, b.index) >= kOther) return 0;
        auto [at, isNew] = kerning.try_emplace(uint64_t(a.index) << 32 | uint32_t(b.index));
        if (isNew) at->second = float(stbtt_GetGlyphKernAdvance(&own.info, a.index, b.index)) * unit;
        return at->second;
    }
};

// The letters of one weight and baked size in one picture.
struct Atlas {
    static constexpr int kGap = 4; // between letters, so that none shows at the edge of another when they shrink
    struct Place {
        Rect box, uv; // the box from the letter's origin, in baked pixels; empty for blanks
    };
    struct Pending {
        int glyph, x, y, width, height;
    };
    Face* face;
    int size;
    Asset<Picture> picture;
    std::unordered_map<int, Place> places; // by glyph
    std::vector<Pending> pending;
    int x = kGap, y = kGap, rowHeight = 0;
    bool isFull = false;

    Atlas(Face* face, int size, int width)
        : face(face), size(size), picture(Asset<Picture>::Make(width, width, Picture::Format::Alpha))
    {}

    const Place& Find(int glyph)
    {
        auto [at, isNew] = places.try_emplace(glyph);
        if (isNew) at->second = Add(glyph);
        return at->second;
    }
    void DrawPending();

private:
    Place Add(int glyph)
    {
        if (face->unit <= 0) return {};
        auto& file = face->FileOf(glyph);
        float scale = file.unit * float(size);
        int left, top, right, bottom; // y downwards
        stbtt_GetGlyphBitmapBox(&file.info, glyph % Face::kOther, scale, scale, &left, &top, &right, &bottom);
        int width = right - left, height = bottom - top, side = picture->Width();
        if (width <= 0 || height <= 0) return {};
        if (x + width + kGap > side) {
            x = kGap;
            y += rowHeight + kGap;
            rowHeight = 0;
        }
        if (y + height + kGap > side) {
            isFull = true;
            return {};
        }
        pending.push_back({glyph, x, y, width, height});
        float pixel = 1 / float(side);
        // One pixel of the empty border belongs to the letter, so that its edges are smooth when it is turned.
        Place place{{float(left) - 1, float(-bottom) - 1, float(width) + 2, float(height) + 2},
                    {float(x - 1) * pixel, float(y - 1) * pixel, float(width + 2) * pixel, float(height + 2) * pixel}};
        x += width + kGap;
        rowHeight = std::max(rowHeight, height);
        return place;
    }
};

void Atlas::DrawPending()
{
    if (pending.empty()) return;
    std::vector<uint8_t> letter;
    auto& data = picture->Data();
    size_t side = picture->Width();
    for (auto& p : pending) {
        letter.assign(size_t(p.width) * p.height, 0);
        auto& file = face->FileOf(p.glyph);
        float scale = file.unit * float(size);
        stbtt_MakeGlyphBitmap(&file.info, letter.data(), p.width, p.height, p.width, scale, scale,
                              p.glyph % Face::kOther);
        for (int row = 0; row < p.height; ++row) // the picture's rows go upwards
            std::copy_n(&letter[size_t(row) * p.width], p.width, &data[(p.y + p.height - 1 - row) * side + p.x]);
    }
    pending.clear();
    picture->MarkChanged();
}

struct Fonts {
    std::unique_ptr<Face> faces[2];
    std::unique_ptr<Atlas> atlases[2][std::size(kBakedSizes)];

    Face& GetFace(bool bold)
    {
        auto& face = faces[bold];
        if (!face) face = std::make_unique<Face>(bold ? "Bold" : "Regular");
        return *face;
    }
    std::unique_ptr<Atlas>& GetAtlas(bool bold, float pixels)
    {
        size_t i = 0;
        while (i + 1 < std::size(kBakedSizes) && float(kBakedSizes[i]) < pixels * 0.999f) ++i;
        auto& atlas = atlases[bold][i];
        if (!atlas) atlas = std::make_unique<Atlas>(&GetFace(bold), kBakedSizes[i], kAtlasWidths[i]);
        return atlas;
    }
};
Session<Fonts> s_fonts;

// Calls each(glyph, x) for every letter, x as a share of the size; returns the width.
template<class F> float Walk(Face& face, std::u32string_view letters, float spacing, F&& each)
{
    float x = 0;
    const Glyph* last = nullptr;
    for (char32_t letter : letters) {
        const Glyph& glyph = face.Find(letter);
        if (last) x += face.Kerning(*last, glyph) + spacing;
        each(glyph, x);
        x += glyph.advance;
        last = &glyph;
    }
    return x;
}

// Cuts one paragraph, from `begin` to the end of the block's letters, into lines that stay below the width.
void Wrap(Face& face, size_t begin, const TextFormat& format, TextBlock& block)
{
    std::u32string_view text = std::u32string_view(block.letters).substr(begin);
    auto widthOf = [&](std::u32string_view part) {
        return Walk(face, part, format.letterSpacing, [](auto&, float) {}) * format.size;
    };
    auto add = [&](std::u32string_view line) {
        block.lines.push_back({size_t(line.data() - block.letters.data()), line.size(), widthOf(line)});
    };
    if (format.wrapWidth <= 0 || widthOf(text) <= format.wrapWidth) return add(text);

    // Shares of rounding: a box that was given the measured width holds the text.
    float most = format.wrapWidth * 1.0001f;
    while (!text.empty()) {
        size_t fits = 0;
        float x = 0;
        const Glyph* last = nullptr;
        for (; fits < text.size(); ++fits) { // no further than this line: texts may be very long
            const Glyph& glyph = face.Find(text[fits]);
            if (last) x += face.Kerning(*last, glyph) + format.letterSpacing;
            x += glyph.advance;
            last = &glyph;
            if (!IsBreak(text[fits]) && x * format.size > most) break;
        }
        auto [end, next] = FindLineEnd(text, fits);
        add(text.substr(0, end));
        text.remove_prefix(next);
    }
}
// As a share of the size.
float WidestWord(Face& face, std::string_view text, float spacing)
{
    float widest = 0, x = 0;
    for (char32_t c : Characters(text)) {
        x = c == '\n' || IsBreak(c) || StandsAlone(c) ? 0 : x + face.Find(c).advance + spacing;
        widest = std::max(widest, x);
    }
    return widest;
}
} // namespace

float LineHeight(const TextFormat& format)
{
    return s_fonts->GetFace(format.bold).Height() * format.size * format.lineSpacing;
}

TextBlock LayOut(std::string_view text, const TextFormat& format)
{
    TextBlock block;
    LayOut(text, format, block);
    return block;
}

void LayOut(std::string_view text, const TextFormat& format, TextBlock& block)
{
    Face& face = s_fonts->GetFace(format.bold);
    block.letters.clear();
    block.lines.clear();
    block.size = {};
    size_t paragraph = 0;
    for (char32_t c : Characters(text)) {
        if (c == '\n') {
            Wrap(face, paragraph, format, block);
            paragraph = block.letters.size();
        } else if (c != '\r')
            block.letters += c;
    }
    if (!text.empty()) Wrap(face, paragraph, format, block);

    for (auto& line : block.lines) block.size.x = std::max(block.size.x, line.width);
    for (auto& line : block.lines) line.x = (block.size.x - line.width) * format.align;
    if (!block.lines.empty())
        block.size.y = face.Height() * format.size * (1 + float(block.lines.size() - 1) * format.lineSpacing);
}

Vector2 Measure(std::string_view text, const TextFormat& format)
{
    static TextBlock block;
    LayOut(text, format, block);
    return block.size;
}

float SizeThatFits(std::string_view text, TextFormat format, Vector2 box, float smallest)
{
    if (format.wrapWidth > 0) format.wrapWidth = box.x;
    Vector2 needed;
    auto fits = [&](float size) {
        format.size = size;
        needed = Measure(text, format);
        return needed.x <= box.x * 1.0001f && needed.y <= box.y * 1.0001f;
    };
    float high = format.size, low = std::min(smallest, high);
    if (format.wrapWidth > 0) { // rather smaller letters than a word in two pieces
        float word = WidestWord(s_fonts->GetFace(format.bold), text, format.letterSpacing);
        if (word * high > box.x) high = std::max(low, box.x / word);
    }
    if (fits(high)) return high;
    // Without line breaks everything grows with the size.
    if (format.wrapWidth <= 0) return std::max(low, high * std::min(box.x / needed.x, box.y / needed.y));
    while (high - low > 0.25f) {
        float middle = (low + high) / 2;
        (fits(middle) ? low : high) = middle;
    }
    return low;
}

float Advance(std::u32string_view letters, const TextFormat& format)
{
    return Walk(s_fonts->GetFace(format.bold), letters, format.letterSpacing, [](auto&, float) {}) * format.size;
}

static void AddGlyphs(const TextBlock& block, const TextFormat& format, Face& face, Atlas& atlas,
                      std::vector<GlyphQuad>& quads)
{
    float scale = format.size / float(atlas.size), baseline = -face.ascent * format.size;
    for (auto& line : block.lines) {
        auto letters = std::u32string_view(block.letters).substr(line.begin, line.count);
        Walk(face, letters, format.letterSpacing, [&](auto& glyph, float x) {
            auto& place = atlas.Find(glyph.index);
            if (place.box.width <= 0) return;
            quads.push_back({{line.x + x * format.size + place.box.x * scale, baseline + place.box.y * scale,
                              place.box.width * scale, place.box.height * scale},
                             place.uv});
        });
        baseline -= face.Height() * format.size * format.lineSpacing;
    }
}

const Asset<Picture>& AddGlyphs(const TextBlock& block, const TextFormat& format, float pixelsPerUnit,
                                std::vector<GlyphQuad>& quads)
{
    Face& face = s_fonts->GetFace(format.bold);
    auto& atlas = s_fonts->GetAtlas(format.bold, format.size * pixelsPerUnit);
    size_t before = quads.size();
    AddGlyphs(block, format, face, *atlas, quads);
    if (atlas->isFull) {
        // A new one begins with this text. The others go on showing the old one, which goes with the last of them.
        quads.resize(before);
        atlas->DrawPending();
        atlas = std::make_unique<Atlas>(&face, atlas->size, atlas->picture->Width());
        AddGlyphs(block, format, face, *atlas, quads);
        if (atlas->isFull) Log::Warning("A text has more different letters than one picture can hold.");
    }
    return atlas->picture;
}

void DrawPending()
{
    for (auto& weight : s_fonts->atlases)
        for (auto& atlas : weight)
            if (atlas) atlas->DrawPending();
}

} // namespace engine::Font

#include "engine/gui/rich_text.h"
#include "engine/app/session.h"
#include "engine/base/text.h"
#include "engine/ui/graphic.h"

namespace engine {

std::optional<Colour> ColourByName(std::string_view name)
{
    static constexpr std::pair<std::string_view, Colour> colours[] = {
        {"cyan", {0, 1, 1}},          {"blue", {0.3f, 0.45f, 1}}, {"green", {0.2f, 0.85f, 0.3f}},
        {"yellow", {1, 0.92f, 0.2f}}, {"orange", {1, 0.65f, 0}},  {"red", {1, 0.25f, 0.2f}},
        {"magenta", {1, 0, 1}},       {"white", {1, 1, 1}},       {"grey", {0.5f, 0.5f, 0.5f}},
        {"black", {0, 0, 0}}};
    auto same = [&](std::string_view other) {
        return name.size() == other.size() &&
               std::equal(name.begin(), name.end(), other.begin(), [](char a, char b) { return (a | 32) == b; });
    };
    for (auto& [known, colour] : colours)
        if (same(known)) return colour;
    return std::nullopt;
}

namespace {
struct Known {
    RichText text;
    int unused = 0; // frames
};
Session<std::unordered_map<uint64_t, Known>> s_known;

struct Look {
    bool bold = false;
    std::optional<Colour> colour;
};

// The next tag at the start of the text, or 0. Anything else in angle brackets is ordinary text.
size_t ReadTag(std::string_view text, std::vector<Look>& looks)
{
    auto close = text.find('>');
    if (text.empty() || text[0] != '<' || close == text.npos) return 0;
    auto tag = text.substr(1, close - 1);
    Look look = looks.back();
    if (tag == "b")
        look.bold = true;
    else if (tag.starts_with("color=")) {
        look.colour = ColourByName(tag.substr(6));
        if (!look.colour) return 0;
    } else if (tag == "/b" || tag == "/color") {
        if (looks.size() > 1) looks.pop_back();
        return close + 1;
    } else
        return 0;
    looks.push_back(look);
    return close + 1;
}

// Words follow one another; each is laid out by the font on its own.
struct Composer {
    const GuiStyle& style;
    float width, pixels;
    bool draw;
    RichText result;
    float x = 0, y = 0;

    TextFormat Format(bool bold) const
    {
        TextFormat format;
        format.size = float(style.fontSize);
        format.bold = bold;
        return format;
    }
    void BreakLine()
    {
        x = 0;
        y += Font::LineHeight(Format(false));
    }
    void Word(std::string_view word, const Look& look)
    {
        TextFormat format = Format(look.bold);
        float length = Font::Measure(word, format).x;
        if (width > 0 && x > 0 && x + length > width + 0.01f && word[0] != ' ') BreakLine();
        if (draw && word[0] != ' ') {
            RichLetters piece;
            piece.picture = Font::AddGlyphs(Font::LayOut(word, format), format, pixels, piece.quads);
            piece.colour = look.colour;
            for (auto& quad : piece.quads) quad.place.x += x, quad.place.y -= y;
            result.pieces.push_back(std::move(piece));
        }
        x += length;
        result.size.x = std::max(result.size.x, x);
    }
};
} // namespace

const RichText& LayOutRichText(const std::string& text, const GuiStyle& style, float width, float pixelsPerUnit,
                               bool draw)
{
    if (!style.wordWrap) width = 0;
    Fingerprint print;
    print.Add(text).Add(style.fontSize).Add(style.richText).Add(width).Add(pixelsPerUnit).Add(draw);
    auto [at, isNew] = s_known->try_emplace(print.Value());
    at->second.unused = 0;
    if (!isNew) return at->second.text;

    Composer composer{style, width, pixelsPerUnit, draw, {}};
    std::vector<Look> looks(1);
    std::string_view left = text;
    while (!left.empty()) {
        if (size_t tag = style.richText ? ReadTag(left, looks) : 0) {
            left.remove_prefix(tag);
        } else if (left[0] == '\n') {
            composer.BreakLine();
            left.remove_prefix(1);
        } else {
            // Blanks and what lies between them by turns. A "<" begins a new piece, as it may begin a tag.
            bool blank = left[0] == ' ';
            size_t end = 1;
            while (end < left.size() && left[end] != '\n' && left[end] != '<' && (left[end] == ' ') == blank) ++end;
            composer.Word(left.substr(0, end), looks.back());
            left.remove_prefix(end);
        }
    }
    composer.result.size.y = composer.y + Font::LineHeight(composer.Format(false));
    return at->second.text = std::move(composer.result);
}

void ForgetOldTexts()
{
    for (auto at = s_known->begin(); at != s_known->end();)
        at = ++at->second.unused > 2 ? s_known->erase(at) : std::next(at);
}

} // namespace engine

// Turns the passes of a frame into triangles.
#include "engine/device/device.h"
#include "engine/gui/gui_state.h"
#include "engine/render/frame_picture.h"
#include "engine/ui/canvas_tree.h"

namespace engine {

namespace {
struct Brush {
    CanvasOutput& out;
    const GuiPass& pass;
    Rect clip; // pixels

    void Rectangle(Rect place, Rect uv, const Asset<Picture>& picture, Colour colour) // pixels
    {
        if (place.width <= 0 || place.height <= 0 || colour.a <= 0) return;
        auto* batch = out.batches.empty() ? nullptr : &out.batches.back();
        if (!batch || batch->picture != picture || batch->clip != clip) {
            out.batches.push_back({picture, nullptr, clip, uint32_t(out.vertices.size()), 0});
            batch = &out.batches.back();
        }
        Colour32 c = colour;
        CanvasVertex corners[] = {{{place.x, place.y}, {uv.x, uv.y}, {}, c},
                                  {{place.x, place.YMax()}, {uv.x, uv.YMax()}, {}, c},
                                  {{place.XMax(), place.YMax()}, {uv.XMax(), uv.YMax()}, {}, c},
                                  {{place.XMax(), place.y}, {uv.XMax(), uv.y}, {}, c}};
        for (int i : {0, 1, 2, 0, 2, 3}) out.vertices.push_back(corners[i]);
        batch->count += 6;
    }
    void Plain(Rect place, Colour colour) { Rectangle(pass.ToPixels(place), {}, nullptr, colour); }

    void Text(const std::string& text, const GuiStyle& style, Rect place, Colour colour)
    {
        if (text.empty()) return;
        auto& rich = LayOutRichText(text, style, place.width, pass.scale.y, true);
        float left = place.x + std::max(0.f, place.width - rich.size.x) * float(Column(style.alignment)) / 2;
        float top = place.y + (place.height - rich.size.y) * float(Row(style.alignment)) / 2;
        float height = float(Device().screenHeight);
        for (auto& piece : rich.pieces)
            for (auto& quad : piece.quads)
                Rectangle({(left + quad.place.x) * pass.scale.x,
                           height - top * pass.scale.y + quad.place.y * pass.scale.y, quad.place.width * pass.scale.x,
                           quad.place.height * pass.scale.y},
                          quad.uv, piece.picture, piece.colour ? *piece.colour * Colour(1, 1, 1, colour.a) : colour);
    }

    void Node(const GuiNode& node)
    {
        auto& style = node.style;
        auto& p = style.padding;
        float fade = node.enabled ? 1 : 0.5f, line = float(style.fontSize) * 1.4f;
        Colour front = style.textColour * node.colours.content * node.colours.all * Colour(1, 1, 1, fade);
        Colour back = style.background * node.colours.background * node.colours.all * Colour(1, 1, 1, fade);
        bool likeButton = style.name != "toggle";
        if (node.kind == GuiKind::Toggle && likeButton && node.on)
            back = Lerp(back, Colour(0.45f, 0.75f, 1, back.a), 0.5f);
        Plain(node.rect, back);

        Rect inner{node.rect.x + p.left, node.rect.y + p.top, node.rect.width - p.left - p.right,
                   node.rect.height - p.top - p.bottom};
        if (node.kind == GuiKind::Toggle && !likeButton) {
            float side = float(style.fontSize);
            Rect tick{inner.x, inner.y + (inner.height - side) / 2, side, side};
            Plain(tick, front * Colour(1, 1, 1, 0.35f));
            if (node.on) Plain({tick.x + 3, tick.y + 3, side - 6, side - 6}, front);
            inner.x += line;
            inner.width -= line;
        } else if (node.kind == GuiKind::Slider) {
            Plain({node.rect.x + (node.rect.width - 16) * node.value, node.rect.y, 16, node.rect.height},
                  Colour(0.7f, 0.8f, 0.95f, fade));
        } else if (node.kind == GuiKind::Scroll && node.value > 0) {
            float share = node.rect.height / (node.rect.height + node.value);
            Plain({node.rect.XMax() - 7, node.rect.y + node.rect.height * (1 - share) * node.scroll.y / node.value, 5,
                   node.rect.height * share},
                  Colour(1, 1, 1, 0.4f));
        } else if (node.kind == GuiKind::Window)
            inner.height = float(style.fontSize) * 1.3f;
        if (node.content.picture) {
            float side = float(style.fontSize) * 1.2f;
            Rectangle(pass.ToPixels({inner.x, inner.y + (inner.height - side) / 2, side, side}), {0, 0, 1, 1},
                      node.content.picture, front);
            inner.x += line;
            inner.width -= line;
        }
        Text(node.content.text, style, inner, front);
    }
};
} // namespace

void GuiState::Draw()
{
    output.vertices.clear();
    output.batches.clear();
    ForgetOldTexts();
    if (!Drawing::HasPainter()) return;
    for (auto& done : passes)
        for (auto& node : done.nodes) {
            Brush brush{output, done, done.ToPixels(node.clip)};
            if (brush.clip.width > 0 && brush.clip.height > 0) brush.Node(node);
        }
    output.version = CanvasTree::NextVersion();
    if (!output.batches.empty()) Drawing::AddCanvas(output, nullptr);
}

} // namespace engine

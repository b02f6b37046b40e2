// The layout of one pass: natural widths from the inside out, widths from the outside in, then the same for the
// heights, as wrapped texts need to know how wide they are.
#include "engine/device/device.h"
#include "engine/gui/gui_state.h"

namespace engine {

namespace {
constexpr float kGap = 4; // between the parts of a row or column

bool IsPlaced(GuiKind kind) { return kind == GuiKind::Area || kind == GuiKind::Window; } // by the caller
bool IsGroup(GuiKind kind)
{
    return kind == GuiKind::Row || kind == GuiKind::Column || kind == GuiKind::Scroll || IsPlaced(kind);
}
Rect Common(Rect a, Rect b)
{
    float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::max(0.f, std::min(a.XMax(), b.XMax()) - x), std::max(0.f, std::min(a.YMax(), b.YMax()) - y)};
}
} // namespace

template<class F> void GuiPass::ForChildren(int node, F&& visit)
{
    for (int i = node + 1; i < nodes[node].end; i = nodes[i].end)
        if (!IsPlaced(nodes[i].kind) && nodes[i].kind != GuiKind::DragStrip) visit(i);
}

Vector2 GuiPass::Room(int i) const
{
    auto& node = nodes[i];
    auto& p = node.style.padding;
    Vector2 room(p.left + p.right, p.top + p.bottom);
    if (node.kind == GuiKind::Scroll) room.x += 10;
    if (node.kind == GuiKind::Window) room.y += float(node.style.fontSize) * 1.3f;
    return room;
}

void GuiPass::MeasureWidth(int i)
{
    auto& node = nodes[i];
    float own = node.width > 0 ? node.width : node.style.fixedWidth;
    float inside = 0;
    if (IsGroup(node.kind)) {
        int count = 0;
        ForChildren(i, [&](int child) {
            inside =
                node.kind == GuiKind::Row ? inside + nodes[child].natural.x : std::max(inside, nodes[child].natural.x);
            ++count;
        });
        if (node.kind == GuiKind::Row && count) inside += kGap * float(count - 1);
    } else if (!node.content.text.empty())
        inside = LayOutRichText(node.content.text, node.style, 0, 1, false).size.x;
    if (node.content.picture) inside += float(node.style.fontSize) * 1.4f;
    if (node.kind == GuiKind::Toggle && node.style.name == "toggle") inside += float(node.style.fontSize) * 1.4f;
    node.natural.x = own > 0 ? own : inside + Room(i).x;
}

void GuiPass::ShareWidth(int i)
{
    auto& node = nodes[i];
    float inner = node.rect.width - Room(i).x;
    auto hasOwn = [](const GuiNode& n) { return n.width > 0 || n.style.fixedWidth > 0; };
    if (node.kind != GuiKind::Row) {
        ForChildren(i, [&](int child) {
            auto& part = nodes[child];
            part.rect.width = hasOwn(part) ? std::min(part.natural.x, inner) : inner;
        });
        return;
    }
    int count = 0, flexible = 0, open = 0;
    float taken = 0;
    ForChildren(i, [&](int child) {
        auto& part = nodes[child];
        ++count;
        taken += part.natural.x;
        flexible += part.kind == GuiKind::Space && part.width == 0;
        open += !hasOwn(part);
    });
    float left = inner - taken - kGap * float(std::max(0, count - 1));
    float shrink = left < 0 && taken > 0 ? std::max(0.f, (taken + left) / taken) : 1;
    ForChildren(i, [&](int child) {
        auto& part = nodes[child];
        bool takes = flexible ? part.kind == GuiKind::Space && part.width == 0 : !hasOwn(part);
        part.rect.width = part.natural.x * shrink + (takes && left > 0 ? left / float(flexible ? flexible : open) : 0);
    });
}

void GuiPass::MeasureHeight(int i)
{
    auto& node = nodes[i];
    node.grows = (node.kind == GuiKind::Scroll && node.height == 0) ||
                 (node.kind == GuiKind::Space && node.width == 0 && nodes[node.parent].kind != GuiKind::Row);
    float inside = 0;
    if (IsGroup(node.kind)) {
        int count = 0;
        ForChildren(i, [&](int child) {
            float height = nodes[child].natural.y;
            inside = node.kind == GuiKind::Row ? std::max(inside, height) : inside + height;
            node.grows |= nodes[child].grows && node.kind != GuiKind::Scroll;
            ++count;
        });
        if (node.kind != GuiKind::Row && count) inside += kGap * float(count - 1);
    } else if (node.kind == GuiKind::Space)
        inside = nodes[node.parent].kind == GuiKind::Row ? 0 : node.width;
    else {
        float width = node.rect.width - Room(i).x - (node.content.picture ? float(node.style.fontSize) * 1.4f : 0);
        inside = node.content.text.empty() ? float(node.style.fontSize) * 1.2f
                                           : LayOutRichText(node.content.text, node.style, width, 1, false).size.y;
    }
    if (node.kind == GuiKind::Scroll) node.value = inside; // the content's whole height
    float own = node.height > 0 ? node.height : node.style.fixedHeight;
    node.natural.y = own > 0                        ? own
                     : node.kind == GuiKind::Scroll ? 60
                     : node.kind == GuiKind::Space  ? inside
                                                    : inside + Room(i).y;
}

void GuiPass::Place(int i)
{
    auto& node = nodes[i];
    auto& p = node.style.padding;
    Rect inner{node.rect.x + p.left, node.rect.y + p.top, node.rect.width - Room(i).x, node.rect.height - Room(i).y};
    if (node.kind == GuiKind::Window) inner.y += Room(i).y - p.top - p.bottom;
    Rect clip = node.kind == GuiKind::Row || node.kind == GuiKind::Column ? node.clip : Common(node.clip, node.rect);
    if (node.kind == GuiKind::Scroll) {
        node.value = std::max(0.f, node.value - inner.height); // how far it can scroll
        node.scroll.y = std::clamp(node.scroll.y, 0.f, node.value);
        inner.y -= node.scroll.y;
    }
    float taken = 0;
    int growing = 0, count = 0;
    ForChildren(i, [&](int child) {
        taken += nodes[child].natural.y;
        growing += nodes[child].grows;
        ++count;
    });
    float left =
        node.kind == GuiKind::Scroll ? 0 : std::max(0.f, inner.height - taken - kGap * float(std::max(0, count - 1)));
    Vector2 at(inner.x, inner.y);
    ForChildren(i, [&](int child) {
        auto& part = nodes[child];
        part.clip = clip;
        part.rect.x = at.x;
        part.rect.y = at.y;
        if (node.kind == GuiKind::Row) {
            part.rect.height = inner.height;
            at.x += part.rect.width + kGap;
        } else {
            part.rect.height = part.natural.y + (part.grows ? left / float(growing) : 0);
            at.y += part.rect.height + kGap;
        }
    });
    for (int child = i + 1; child < node.end; child = nodes[child].end) {
        auto& part = nodes[child];
        if (part.kind == GuiKind::DragStrip) { // given from the window's corner
            part.rect = {part.scroll.x + node.rect.x, part.scroll.y + node.rect.y, part.width, part.height};
            part.rect = Common(part.rect, node.rect);
            part.clip = clip;
        } else if (IsPlaced(part.kind))
            part.clip = nodes[0].rect;
    }
}

void GuiPass::LayOut()
{
    auto& device = Device();
    nodes[0].rect = nodes[0].clip = {0, 0, float(device.screenWidth) / scale.x, float(device.screenHeight) / scale.y};
    int count = int(nodes.size());
    for (int i = count; i-- > 0;) MeasureWidth(i);
    for (int i = 0; i < count; ++i)
        if (IsGroup(nodes[i].kind)) ShareWidth(i);
    for (int i = count; i-- > 0;)
        if (i > 0) MeasureHeight(i);
    for (int i = 0; i < count; ++i)
        if (IsGroup(nodes[i].kind)) Place(i);
}

Rect GuiPass::ToPixels(Rect rect) const
{
    float height = float(Device().screenHeight);
    return {rect.x * scale.x, height - rect.YMax() * scale.y, rect.width * scale.x, rect.height * scale.y};
}

} // namespace engine

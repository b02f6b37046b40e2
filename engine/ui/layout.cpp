#include "engine/ui/layout.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text.h"

namespace engine {

DESCRIBE(LayoutGroup, Component) { MEMBERS(padding, alignment, fitWidth, fitHeight) }
DESCRIBE(LineLayout, LayoutGroup) { MEMBERS(spacing, share, stretch, grow) }
DESCRIBE(RowLayout, LineLayout) {}
DESCRIBE(ColumnLayout, LineLayout) {}
DESCRIBE(GridLayout, LayoutGroup) { MEMBERS(cellSize, spacing, columns) }

static float Length(const RectPlacement& rect, int axis) { return axis == 0 ? rect.Width() : rect.Height(); }

// --- all layouts ----------------------------------------------------------------------------------------------------

const std::vector<RectPlacement*>& LayoutGroup::Children() const
{
    static std::vector<RectPlacement*> children;
    children.clear();
    for (auto& child : Owner().Children())
        if (child->IsActive() && child->GetRect()) children.push_back(child->GetRect());
    return children;
}

float LayoutGroup::Inner(int axis) const
{
    float own = Length(*Owner().GetRect(), axis);
    return own - (axis == 0 ? padding.left + padding.right : padding.top + padding.bottom);
}

void LayoutGroup::Measure(int axis)
{
    if (!Owner().GetRect() || !(axis == 0 ? fitWidth : fitHeight)) return;
    float room = axis == 0 ? padding.left + padding.right : padding.top + padding.bottom;
    Owner().GetRect()->SetExtent(axis, Preferred(axis) + room);
}

uint64_t LayoutGroup::Print() const
{
    return Fingerprint().Add(padding).Add(alignment).Add(fitWidth).Add(fitHeight).Value();
}

void LayoutGroup::Place(RectPlacement& child, int axis, float start, float length) const
{
    // Anchored to the upper left corner, whatever the file says: the layout owns the place.
    Vector2 min = child.AnchorMin(), max = child.AnchorMax(), size = child.Size(), at = child.AnchoredPosition();
    if (axis == 0) {
        min.x = max.x = 0;
        size.x = length;
        at.x = padding.left + start + length * child.Pivot().x;
    } else {
        min.y = max.y = 1;
        size.y = length;
        at.y = -(padding.top + start + length * (1 - child.Pivot().y));
    }
    child.SetAnchors(min, max);
    child.SetSize(size);
    child.SetAnchoredPosition(at);
}

// --- rows and columns -----------------------------------------------------------------------------------------------

float LineLayout::Preferred(int axis)
{
    auto& children = Children();
    float sum = 0, largest = 0;
    for (auto* child : children) {
        sum += Length(*child, axis);
        largest = std::max(largest, Length(*child, axis));
    }
    return axis != Axis() ? largest : children.empty() ? 0 : sum + spacing * float(children.size() - 1);
}

uint64_t LineLayout::Print() const
{
    return Fingerprint().Add(LayoutGroup::Print()).Add(spacing).Add(share).Add(stretch).Add(grow.Get()).Value();
}

void LineLayout::Arrange(int axis)
{
    if (!Owner().GetRect()) return;
    float inner = Inner(axis);
    int side = axis == 0 ? Column(alignment) : Row(alignment); // 0 start, 1 middle, 2 end
    if (axis != Axis()) {
        for (auto* child : Children()) {
            float length = stretch ? inner : Length(*child, axis);
            Place(*child, axis, (inner - length) * float(side) / 2, length);
        }
        return;
    }
    float left = inner - Preferred(axis);
    auto& children = Children();
    if (children.empty()) return;
    auto* growing = grow && grow->IsActive() ? grow->GetRect() : nullptr;
    float each = (inner - spacing * float(children.size() - 1)) / float(children.size());
    float at = share || growing ? 0 : left * float(side) / 2;
    for (auto* child : children) {
        float length = share ? each : Length(*child, axis);
        if (child == growing && !share) length = std::max(0.f, length + left);
        Place(*child, axis, at, length);
        at += length + spacing;
    }
}

// --- grids ----------------------------------------------------------------------------------------------------------

int GridLayout::Columns(int children) const
{
    if (columns > 0) return columns;
    if (fitWidth) return std::max(1, children);
    return std::max(1, int((Inner(0) + spacing.x + 0.01f) / std::max(1.f, cellSize.x + spacing.x)));
}

float GridLayout::Preferred(int axis)
{
    int count = int(Children().size()), across = Columns(count);
    int cells = axis == 0 ? std::min(across, count) : (count + across - 1) / across;
    float cell = axis == 0 ? cellSize.x : cellSize.y, gap = axis == 0 ? spacing.x : spacing.y;
    return cells ? float(cells) * (cell + gap) - gap : 0;
}

uint64_t GridLayout::Print() const
{
    return Fingerprint().Add(LayoutGroup::Print()).Add(cellSize).Add(spacing).Add(columns).Value();
}

void GridLayout::Arrange(int axis)
{
    if (!Owner().GetRect()) return;
    int side = axis == 0 ? Column(alignment) : Row(alignment);
    float start = (Inner(axis) - Preferred(axis)) * float(side) / 2;
    auto& children = Children();
    int across = Columns(int(children.size()));
    for (int i = 0; i < int(children.size()); ++i) {
        if (axis == 0)
            Place(*children[i], 0, start + float(i % across) * (cellSize.x + spacing.x), cellSize.x);
        else
            Place(*children[i], 1, start + float(i / across) * (cellSize.y + spacing.y), cellSize.y);
    }
}

// --- the pass -------------------------------------------------------------------------------------------------------

void RunLayouts(const std::vector<LayoutPart*>& parts)
{
    for (int axis : {0, 1}) {
        for (size_t i = parts.size(); i-- > 0;) parts[i]->Measure(axis);
        for (auto* part : parts) part->Arrange(axis);
    }
}

void LayoutNow(SceneObject& root)
{
    std::vector<LayoutPart*> parts;
    root.VisitBelow<Component>(false, [&](Component& component) {
        if (!component.IsActiveAndEnabled()) return true;
        if (auto* group = detail::CastObject<LayoutGroup>(component)) parts.push_back(group);
        if (auto* text = detail::CastObject<Text>(component)) parts.push_back(text);
        return true;
    });
    RunLayouts(parts);
}

} // namespace engine

#include "engine/objects/rect_placement.h"
#include "engine/objects/scene_object.h"

namespace engine {

static Vector2 Times(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }

void RectPlacement::Changed()
{
    // Rectangles below may hang on this one's size: their places have to be found anew even if ours stayed.
    m_owner.WorldPlace();
    m_owner.Moved();
}

void RectPlacement::SetAnchors(Vector2 min, Vector2 max)
{
    if (m_anchorMin == min && m_anchorMax == max) return;
    m_anchorMin = min;
    m_anchorMax = max;
    Changed();
}
void RectPlacement::SetPivot(Vector2 pivot)
{
    if (m_pivot == pivot) return;
    m_pivot = pivot;
    Changed();
}
void RectPlacement::SetAnchoredPosition(Vector2 position)
{
    if (m_position == position) return;
    m_position = position;
    Changed();
}
void RectPlacement::SetSize(Vector2 size)
{
    if (m_size == size) return;
    m_size = size;
    Changed();
}

Vector2 RectPlacement::OffsetMin() const { return m_position - Times(m_size, m_pivot); }
Vector2 RectPlacement::OffsetMax() const { return m_position + Times(m_size, Vector2(1, 1) - m_pivot); }
void RectPlacement::SetOffsets(Vector2 min, Vector2 max)
{
    m_size = max - min;
    m_position = min + Times(m_size, m_pivot);
    Changed();
}

void RectPlacement::CopyFrom(const RectPlacement& other)
{
    m_anchorMin = other.m_anchorMin;
    m_anchorMax = other.m_anchorMax;
    m_pivot = other.m_pivot;
    m_position = other.m_position;
    m_size = other.m_size;
    Changed();
}

void RectPlacement::SetExtent(int axis, float length)
{
    Vector2 parent = ParentSize(), size = m_size;
    if (axis == 0)
        size.x = length - parent.x * (m_anchorMax.x - m_anchorMin.x);
    else
        size.y = length - parent.y * (m_anchorMax.y - m_anchorMin.y);
    SetSize(size);
}

Vector2 RectPlacement::ParentSize() const
{
    auto* parent = m_owner.m_parent ? m_owner.m_parent->GetRect() : nullptr;
    if (!parent) return {0, 0};
    Rect rect = parent->GetRect();
    return {rect.width, rect.height};
}

Rect RectPlacement::GetRect() const
{
    Vector2 size = m_size;
    if (m_anchorMin.x != m_anchorMax.x || m_anchorMin.y != m_anchorMax.y)
        size = size + Times(ParentSize(), m_anchorMax - m_anchorMin);
    return {-size.x * m_pivot.x, -size.y * m_pivot.y, size.x, size.y};
}

Vector2 RectPlacement::AnchorPoint() const
{
    auto* parent = m_owner.m_parent ? m_owner.m_parent->GetRect() : nullptr;
    if (!parent) return {0, 0};
    Rect above = parent->GetRect();
    Vector2 share = m_anchorMin + Times(m_anchorMax - m_anchorMin, m_pivot);
    return {above.x + above.width * share.x, above.y + above.height * share.y};
}

std::array<Vector3, 4> RectPlacement::WorldCorners() const
{
    Rect rect = GetRect();
    auto& toWorld = m_owner.LocalToWorld();
    float right = rect.x + rect.width, top = rect.y + rect.height;
    return {toWorld.MultiplyPoint({rect.x, rect.y, 0}), toWorld.MultiplyPoint({rect.x, top, 0}),
            toWorld.MultiplyPoint({right, top, 0}), toWorld.MultiplyPoint({right, rect.y, 0})};
}

} // namespace engine

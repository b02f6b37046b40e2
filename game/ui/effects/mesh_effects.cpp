/*
 * Alters the triangles of a UI graphic in place, each effect through its ModifyMesh. Gradient
 * recolours the vertices, Arc, Shear and Flip move them, ProgressLadderChevronBar writes a
 * coordinate for the material, and BetterOutline adds shifted copies. Where an effect needs the
 * size of the mesh it measures the vertices with Extent, so the result follows what is really
 * drawn and not the rectangle of the graphic.
 */
#include "game/ui/effects/mesh_effects.h"
#include "engine/maths/scalar.h"
#include "game/foundation/device_classes.h"

// The least and the greatest value over all corners.
template<class F> static std::pair<float, float> Extent(const engine::UiTriangles& triangles, F&& value)
{
    // Without vertices the pair stays inverted, least above greatest. Callers that divide by the
    // difference must therefore test for max > min first.
    std::pair extent(std::numeric_limits<float>::max(), std::numeric_limits<float>::lowest());
    for (auto& vertex : triangles) {
        float at = value(vertex.position);
        extent = {std::min(extent.first, at), std::max(extent.second, at)};
    }
    return extent;
}
static float X(engine::Vector3 position) { return position.x; }
static float Y(engine::Vector3 position) { return position.y; }

namespace Ostrel::UI {

DESCRIBE(Gradient, MeshEffect)
{
    MEMBERS(m_start, m_end, m_direction, m_offset, m_scale)
    PROPERTY(StartColour, StartColour, SetStartColour)
    PROPERTY(EndColour, EndColour, SetEndColour)
    PROPERTY(Direction, Direction, SetDirection)
    PROPERTY(Offset, Offset, SetOffset)
    PROPERTY(Scale, Scale, SetScale)
}
DESCRIBE(Arc, MeshEffect) { MEMBERS(m_mode, m_angle, m_radius) }
DESCRIBE(Shear, MeshEffect) { MEMBERS(m_vertical, m_horizontal) }
DESCRIBE(ProgressLadderChevronBar, MeshEffect) {}
DESCRIBE(BetterShadow, Shadow)
{
    MEMBER_AS(betterEffectColor, colour)
    WRITTEN_BY(betterEffectColor, SetColour)
}
DESCRIBE(BetterOutline, Shadow)
{
    MEMBERS(m_vertexMultiplier)
    MEMBER_AS(betterEffectColor, colour)
    WRITTEN_BY(betterEffectColor, SetColour)
}

// --- gradient --------------------------------------------------------------------------------------------------------

void Gradient::SetStartColour(Colour colour)
{
    // The exchange stores the new colour and returns the old one, so setting the same colour again
    // does not mark the mesh dirty.
    if (colour != std::exchange(m_start, colour)) MarkDirty();
}
void Gradient::SetEndColour(Colour colour)
{
    if (colour != std::exchange(m_end, colour)) MarkDirty();
}
void Gradient::SetDirection(Vector2 direction)
{
    float length = direction.Length();
    // Kept at unit length; a direction too short to normalise becomes straight up instead of
    // dividing by almost 0.
    m_direction = length > 1e-5f ? direction / length : Vector2(0, 1);
    MarkDirty();
}
void Gradient::SetOffset(float offset)
{
    m_offset = offset;
    MarkDirty();
}
void Gradient::SetScale(float scale)
{
    m_scale = std::max(scale, 0.f);
    MarkDirty();
}

static uint8_t Blend(uint8_t from, uint8_t to, float share) { return uint8_t(from + float(to - from) * share); }

void Gradient::ModifyMesh(UiTriangles& triangles)
{
    // Projects the position onto the direction, so one number tells how far along the ramp a
    // vertex lies.
    auto along = [this](Vector3 position) { return position.x * m_direction.x + position.y * m_direction.y; };
    auto [min, max] = Extent(triangles, along);
    Colour32 start = m_start, end = m_end;
    for (auto& vertex : triangles) {
        // Without an extent everything lies at the start; with a scale of 0 the ramp is an edge in its middle.
        float at = max > min ? m_offset + (along(vertex.position) - min) / (max - min) - 0.5f : -0.5f;
        // The scale is the part of the extent that the ramp takes up, around its middle. With
        // offset 0 and scale 0.5, a vertex at 0.4 of the extent has at = -0.1 and share = -0.1 /
        // 0.5 + 0.5 = 0.3; one at 0.25 or less keeps the pure start colour.
        float share = m_scale > 0 ? Clamp01(at / m_scale + 0.5f) : at > 0 ? 1.f : 0.f;
        // Replaces the colour the vertex had, alpha included, instead of tinting it.
        vertex.colour = {Blend(start.r, end.r, share), Blend(start.g, end.g, share), Blend(start.b, end.b, share),
                         Blend(start.a, end.a, share)};
    }
}

// --- shapes ----------------------------------------------------------------------------------------------------------

void Arc::ModifyMesh(UiTriangles& triangles)
{
    auto graphic = GetGraphic();
    auto [min, max] = Extent(triangles, X);
    float width = max - min;
    // These tests keep the divisions below from meeting 0. The negated comparison also catches an
    // empty mesh, whose width is negative.
    if (!graphic || std::abs(m_angle) < 1 || !(width > 0) || (m_mode == Mode::ForceRadius && m_radius == 0)) return;
    float angle = m_mode == Mode::ForceRadius ? width / m_radius : m_angle * kRadians;
    // ForceRadius derives the angle from the radius and ForceAngle the radius from the angle, so
    // that angle times radius equals the width and the line at y = 0 keeps its length. A mesh 200
    // wide with radius 100 spans 2 radians.
    float radius = m_mode == Mode::ForceAngle ? width / angle : m_radius;
    Rect rect = graphic->GetRect();
    float pivot = rect.width > 0 ? -rect.x / rect.width : 0.5f;
    for (auto& vertex : triangles) {
        auto& p = vertex.position;
        float turn = angle * ((p.x - pivot) / width);
        // The circle's centre lies one radius below the origin. A turn of 0 leaves the height as
        // it was, and with a positive radius both ends bend downwards.
        p = {(radius + p.y) * std::sin(turn), (radius + p.y) * std::cos(turn) - radius, p.z};
    }
}

void Shear::ModifyMesh(UiTriangles& triangles)
{
    Vector3 middle;
    // The mean of all vertices stays in place while the rest slants around it. It has to be
    // complete before the second loop moves anything.
    for (auto& vertex : triangles) middle += vertex.position / float(triangles.size());
    for (auto& vertex : triangles) {
        Vector3 away = vertex.position - middle;
        // With m_horizontal at 0.2, a vertex 10 above the middle moves 2 to the right and one 10
        // below moves 2 to the left.
        vertex.position += Vector3(away.y * m_horizontal, away.x * m_vertical, 0);
    }
}

void ProgressLadderChevronBar::ModifyMesh(UiTriangles& triangles)
{
    auto [min, max] = Extent(triangles, X);
    if (!(max > min)) return;
    // Runs from 0 at the left edge to 1 at the right across the whole mesh, however many quads it
    // consists of.
    for (auto& vertex : triangles) vertex.uv1 = {(vertex.position.x - min) / (max - min), 0, 0, 0};
}

// --- shadows ---------------------------------------------------------------------------------------------------------

void BetterShadow::OnCreate()
{
    // Where DetailedUI is not supported the component removes itself on creation, and the graphic
    // goes without this shadow.
    if (!Krell::SupportedFeatures::IsFeatureSupported(Krell::SupportedFeatures::FeatureType::DetailedUI)) Destroy(*this);
}

void BetterOutline::ModifyMesh(UiTriangles& triangles)
{
    size_t first = 0;
    for (int i = 0; i < m_vertexMultiplier; ++i) {
        constexpr float kHalfTurn = 180 * kRadians;
        // Spreads the copies evenly around the circle, starting half a step in: a multiplier of 4
        // gives 45, 135, 225 and 315 degrees, the four diagonals.
        float turn = kHalfTurn / float(m_vertexMultiplier) + float(i) * 2 * kHalfTurn / float(m_vertexMultiplier);
        size_t last = triangles.size();
        AddShadow(triangles, first, last, colour, {std::sin(turn) * distance.x, std::cos(turn) * distance.y});
        // The next pass starts where the list ended before this one, so it is handed only the
        // vertices that this pass appended.
        first = last;
    }
}

} // namespace Ostrel::UI

namespace Velox::UI {

DESCRIBE(Flip, MeshEffect)
{
    MEMBERS(flipHorizontal, flipVertical, FlipHorizontal, FlipVertical, SetHorizontalFlip, SetVerticalFlip, ForceUpdate)
}

void Flip::ModifyMesh(UiTriangles& triangles)
{
    auto [left, right] = Extent(triangles, X);
    auto [bottom, top] = Extent(triangles, Y);
    for (auto& vertex : triangles) {
        // Mirrors within the mesh's own extent, so its outer bounds stay put: between 10 and 50, a
        // vertex at 20 goes to 40. One flip alone reverses the winding of the triangles; both
        // together restore it.
        if (flipHorizontal) vertex.position.x = left + right - vertex.position.x;
        if (flipVertical) vertex.position.y = bottom + top - vertex.position.y;
    }
}

} // namespace Velox::UI

namespace OstrelProject {
DESCRIBE(Touchable, engine::HitArea) {}
}

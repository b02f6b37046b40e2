#include "engine/ui/graphic.h"
#include "engine/render/picture.h"

namespace engine {

DESCRIBE(Graphic, Component) { MEMBERS(colour, material, rayTarget, reach, MarkDirty) }
DESCRIBE(MeshEffect, Component) { MEMBERS(MarkDirty) }
DESCRIBE(Shadow, MeshEffect)
{
    MEMBERS(colour, distance, useGraphicAlpha)
    WRITTEN_BY(colour, SetColour)
    WRITTEN_BY(distance, SetDistance)
}
DESCRIBE(HitArea, Graphic) {}

namespace {
// Shared by all graphics: a rebuild allocates nothing once these have grown.
struct SharedMesh {
    MeshBuilder builder;
    UiTriangles triangles;
};
std::unique_ptr<SharedMesh> s_shared;
} // namespace

void Graphic::DropBuildMesh() { s_shared.reset(); }

const Asset<Picture>& Graphic::Texture() const
{
    static const Asset<Picture> none;
    return none;
}

Rect Graphic::GetRect() const
{
    auto* rect = Owner().GetRect();
    return rect ? rect->GetRect() : Rect();
}

bool Graphic::IsHit(Vector2 point) const
{
    Rect rect = GetRect();
    return Rect{rect.x - reach, rect.y - reach, rect.width + 2 * reach, rect.height + 2 * reach}.Contains(point);
}

bool Graphic::RebuildIfChanged(float pixelsPerUnit)
{
    Fingerprint print;
    print.Add(GetRect()).Add(pixelsPerUnit).Add(material.Get());
    Note(print);
    if (!m_dirty && print.Value() == m_built) return false;
    m_built = print.Value();
    m_dirty = false;
    if (!s_shared) s_shared = std::make_unique<SharedMesh>();
    auto& builder = s_shared->builder;
    builder.vertices.clear();
    BuildMesh(builder, pixelsPerUnit);
    ApplyEffects(builder);
    bool isInvisible = std::ranges::all_of(builder.vertices, [](auto& v) { return v.colour.a == 0; });
    if (isInvisible && !material) builder.vertices.clear(); // it only takes touches
    m_mesh.assign(builder.vertices.begin(), builder.vertices.end());
    Vector2 min(1e30f, 1e30f), max = -min;
    for (auto& v : m_mesh) {
        min = {std::min(min.x, v.position.x), std::min(min.y, v.position.y)};
        max = {std::max(max.x, v.position.x), std::max(max.y, v.position.y)};
    }
    m_bounds = m_mesh.empty() ? Rect() : Rect{min.x, min.y, max.x - min.x, max.y - min.y};
    return true;
}

void Graphic::ApplyEffects(MeshBuilder& builder)
{
    auto& triangles = s_shared->triangles;
    bool widened = false;
    for (auto& component : Owner().Components()) {
        auto* effect = detail::CastObject<MeshEffect>(*component);
        if (!effect || !(effect->IsActiveAndEnabled() || effect->WorksWhenDisabled())) continue;
        if (!widened) {
            widened = true;
            triangles.assign(builder.vertices.size(), UiVertex());
            auto* wide = triangles.data();
            for (auto& v : builder.vertices) {
                wide->position = v.position;
                wide->colour = v.colour;
                wide->uv0 = {v.uv.x, v.uv.y, 0, 0};
                wide++->uv1 = {v.uv1.x, v.uv1.y, 0, 0};
            }
        }
        effect->ModifyMesh(triangles);
    }
    if (!widened) return;
    builder.vertices.resize(triangles.size() / 3 * 3);
    auto* wide = triangles.data();
    for (auto& v : builder.vertices) {
        v = {wide->position, {wide->uv0.x, wide->uv0.y}, {wide->uv1.x, wide->uv1.y}, wide->colour};
        ++wide;
    }
}

// --- effects --------------------------------------------------------------------------------------------------------

void MeshEffect::MarkDirty()
{
    for (auto& component : Owner().Components())
        if (auto* graphic = detail::CastObject<Graphic>(*component)) graphic->MarkDirty();
}

void Shadow::SetColour(Colour value)
{
    colour = value;
    MarkDirty();
}
void Shadow::SetDistance(Vector2 value)
{
    distance = value;
    MarkDirty();
}

void Shadow::ModifyMesh(UiTriangles& triangles) { AddShadow(triangles, 0, triangles.size(), colour, distance); }

void Shadow::AddShadow(UiTriangles& triangles, size_t first, size_t last, Colour32 shade, Vector2 offset) const
{
    triangles.reserve(triangles.size() + last - first);
    for (size_t i = first; i < last; ++i) {
        triangles.push_back(triangles[i]);
        auto& moved = triangles[i];
        moved.position += Vector3(offset.x, offset.y, 0);
        uint8_t alpha = useGraphicAlpha ? uint8_t(shade.a * moved.colour.a / 255) : shade.a;
        moved.colour = shade;
        moved.colour.a = alpha;
    }
}

} // namespace engine

// Graphic: base of everything that a canvas draws. Fields are plain and public: write them whenever you like, the
// canvas notices changes by itself and rebuilds only what changed. Mesh effects beside a graphic rewrite its triangles.
#pragma once
#include "engine/base/fingerprint.h"
#include "engine/objects/component.h"
#include "engine/reflect/asset.h"
#include "engine/render/material.h"
#include "engine/ui/ui_mesh.h"

namespace engine {

class Picture;

class Graphic : public Component {
    TYPE(Graphic)
public:
    Colour colour;
    Asset<Material> material; // none: drawn plainly
    bool rayTarget = true;    // takes pointer events, and keeps them from what lies below
    float reach = 0;          // units beyond its edges where it does so, too

    // Only for changes that no field shows, such as those of a mesh effect.
    void MarkDirty() { m_dirty = true; }
    Rect GetRect() const; // in the object's own space

    virtual bool IsHit(Vector2 point) const; // in the object's own space

    // For the canvas.
    bool RebuildIfChanged(float pixelsPerUnit); // true when the mesh is a new one
    const std::vector<MeshVertex>& Mesh() const { return m_mesh; }
    Rect Bounds() const { return m_bounds; }       // of the mesh, seen from the front
    virtual const Asset<Picture>& Texture() const; // what the mesh's uv speak of; none: plain colour
    Colour tint;                                   // multiplied in when drawing: pressed and disabled states

    // All graphics share one buffer while they build. Dropped, it is made again when next needed.
    static void DropBuildMesh();

protected:
    // Everything that BuildMesh reads, apart from the rectangle and the scale.
    virtual void Note(Fingerprint& print) const { print.Add(colour); }
    virtual void BuildMesh(MeshBuilder&, float /*pixelsPerUnit*/) {}

private:
    void ApplyEffects(MeshBuilder& builder);
    std::vector<MeshVertex> m_mesh;
    Rect m_bounds;
    uint64_t m_built = 0;
    bool m_dirty = true;
};

// Rewrites the triangles of the graphic beside it, each time that is rebuilt.
class MeshEffect : public Component {
    TYPE(MeshEffect)
public:
    virtual void ModifyMesh(UiTriangles& triangles) = 0;
    virtual bool WorksWhenDisabled() const { return false; }
    Ref<Graphic> GetGraphic() const { return Get<Graphic>(); }
    void MarkDirty(); // the graphic's mesh is built anew
    void OnEnable() override { MarkDirty(); }
    void OnDisable() override { MarkDirty(); }
    void OnAnimated() override { MarkDirty(); }
};

// Draws the triangles a second time below themselves, moved and in one colour.
class Shadow : public MeshEffect {
    TYPE(Shadow)
public:
    Colour colour{0, 0, 0, 0.5f};
    Vector2 distance{1, -1};
    bool useGraphicAlpha = true; // fades with the graphic

    void SetColour(Colour value); // this and the next also mark the mesh dirty
    void SetDistance(Vector2 value);
    void ModifyMesh(UiTriangles& triangles) override;

protected:
    // The triangles from `first` up to `last` get the offset and the colour; what they were is added at the end.
    void AddShadow(UiTriangles& triangles, size_t first, size_t last, Colour32 colour, Vector2 offset) const;
};

// Invisible, and hit by every ray.
class HitArea : public Graphic {
    TYPE(HitArea)
public:
    bool IsHit(Vector2) const override { return true; }
};

} // namespace engine

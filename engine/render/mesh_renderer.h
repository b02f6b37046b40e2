// What stands in the scene and is seen: meshes, the sun, and soft shadows on the ground.
#pragma once
#include "engine/objects/component.h"
#include "engine/render/drawing_state.h"
#include "engine/render/shapes.h"

namespace engine {

// Base of all that draws something at the place of its object. Switched off, the object is there but not seen.
class Renderer : public Component, public Drawable {
    TYPE(Renderer)
public:
    Asset<Material> material; // none: plain and lit
    int order = 0;            // among what is see-through: higher ones are drawn later

    // The material is shared until it is asked for like this: from then on this renderer has its own.
    Material& OwnMaterial();

    void OnEnable() override;
    void OnDisable() override;

protected:
    Material* MaterialOrPlain() const;

private:
    Asset<Material> m_ownMaterial;
};

class MeshRenderer : public Renderer {
    TYPE(MeshRenderer)
public:
    Asset<Mesh> mesh;
    Colour colour; // multiplied with that of the material
    bool castsShadow = true;

    void AddTo(FramePicture& frame) override;
};

// The sun: shines along +z of its object. The one that was enabled last counts; without any there is a default one.
class Sun : public Component, public Drawable {
    TYPE(Sun)
public:
    Colour colour{1, 0.95f, 0.85f};

    void AddTo(FramePicture& frame) override;
    void OnEnable() override;
    void OnDisable() override;
};

// A soft dark spot that lies flat around its object, for whatever has no real shadow.
class Projector : public Component, public Drawable {
    TYPE(Projector)
public:
    Asset<Material> material; // none: the shader "Spot" in black
    Vector2 size{1, 1};       // to the sides, and ahead and back
    Colour colour{0, 0, 0, 0.45f};

    void AddTo(FramePicture& frame) override;
    void OnEnable() override;
    void OnDisable() override;
};

} // namespace engine

// Effects on texts and images of the front end: gradients, curved and slanted texts, mirrored images, outlines. Each
// stands beside its graphic; several apply in their order.
#pragma once
#include "engine/ui/graphic.h"
#include "game/ui/namespaces.h"

namespace Ostrel::UI {

// Colours every corner by its place between two edges; the graphic's own colour is not kept.
class Gradient : public MeshEffect {
    TYPE(Gradient)
public:
    Colour StartColour() const { return m_start; }
    void SetStartColour(Colour colour);
    Colour EndColour() const { return m_end; }
    void SetEndColour(Colour colour);
    void SetColours(Colour start, Colour end)
    {
        SetStartColour(start);
        SetEndColour(end);
    }
    Vector2 Direction() const { return m_direction; }
    void SetDirection(Vector2 direction);
    float Offset() const { return m_offset; }
    void SetOffset(float offset); // shifts the ramp, as a share of the width
    float Scale() const { return m_scale; }
    void SetScale(float scale); // 0.5: the ramp takes up the middle half

    void ModifyMesh(UiTriangles& triangles) override;
    void OnCreate() override { SetDirection(m_direction); }

private:
    Colour m_start, m_end;
    Vector2 m_direction{0, 1}; // from start to end
    float m_offset = 0, m_scale = 1;
};

// Bends a text along a circle.
class Arc : public MeshEffect {
    TYPE(Arc)
public:
    enum class Mode { ForceAngle, ForceRadius, ForceBoth }; // what is given; the other follows from the text's width
    void ModifyMesh(UiTriangles& triangles) override;

private:
    Mode m_mode = Mode::ForceAngle;
    float m_angle = 0; // degrees; less than 1 leaves the text straight, in every mode
    float m_radius = 10;
};
ENUM(Arc::Mode, ForceAngle, ForceRadius, ForceBoth)

class Shear : public MeshEffect {
    TYPE(Shear)
public:
    void ModifyMesh(UiTriangles& triangles) override;

private:
    float m_vertical = 0, m_horizontal = 0;
};

// Tells the bar's material how far along each corner lies.
class ProgressLadderChevronBar : public MeshEffect {
    TYPE(ProgressLadderChevronBar)
public:
    void ModifyMesh(UiTriangles& triangles) override;
};

// A shadow that weak devices do without.
class BetterShadow : public Shadow {
    TYPE(BetterShadow)
public:
    void OnCreate() override;
};

// As many copies around the graphic as the multiplier says.
class BetterOutline : public Shadow {
    TYPE(BetterOutline)
public:
    void ModifyMesh(UiTriangles& triangles) override;

private:
    int m_vertexMultiplier = 4;
};

} // namespace Ostrel::UI

namespace Velox::UI {

// Mirrors the graphic within its own bounds, also while disabled. Call ForceUpdate after a flag was changed by code.
class Flip : public MeshEffect {
    TYPE(Flip)
public:
    void FlipHorizontal() { flipHorizontal = !flipHorizontal; }
    void FlipVertical() { flipVertical = !flipVertical; }
    void SetHorizontalFlip(bool on) { flipHorizontal = on; }
    void SetVerticalFlip(bool on) { flipVertical = on; }
    void ForceUpdate() { MarkDirty(); }
    void ModifyMesh(UiTriangles& triangles) override;
    bool WorksWhenDisabled() const override { return true; }

    bool flipHorizontal = false, flipVertical = false;
};

} // namespace Velox::UI

namespace OstrelProject {

// Catches touches and shows nothing.
class Touchable : public engine::HitArea {
    TYPE(Touchable)
};

} // namespace OstrelProject

namespace Krell {
using Ostrel::UI::Gradient;
}

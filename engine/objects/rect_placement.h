// RectPlacement: the rectangle of an object on a canvas, in the units of its parent's rectangle.
//
// The corners hang on two anchors, given as shares of the parent's rectangle (0, 0 is its lower left corner; values
// outside 0 to 1 are allowed). With equal anchors `size` is the size itself; with different ones it is added to what
// lies between them. The pivot is the own point that is placed and turned about.
#pragma once
#include "engine/maths/vector.h"
#include <array>

namespace engine {

class SceneObject;

class RectPlacement {
public:
    explicit RectPlacement(SceneObject& owner) : m_owner(owner) {}

    Vector2 AnchorMin() const { return m_anchorMin; }
    Vector2 AnchorMax() const { return m_anchorMax; }
    Vector2 Pivot() const { return m_pivot; }
    Vector2 AnchoredPosition() const { return m_position; } // of the pivot, from its point between the anchors
    Vector2 Size() const { return m_size; }                 // as described above
    void SetAnchors(Vector2 min, Vector2 max);
    void SetPivot(Vector2 pivot);
    void SetAnchoredPosition(Vector2 position);
    void SetSize(Vector2 size);
    // Distances of the lower left and upper right corner from their anchors.
    Vector2 OffsetMin() const;
    Vector2 OffsetMax() const;
    void SetOffsets(Vector2 min, Vector2 max);
    void CopyFrom(const RectPlacement& other);
    // Gives the rectangle this width or height whatever the anchors are.
    void SetExtent(int axis, float length);

    // The rectangle in the object's own space: the pivot stands at (0, 0).
    Rect GetRect() const;
    float Width() const { return GetRect().width; }
    float Height() const { return GetRect().height; }
    // Lower left, upper left, upper right, lower right, in the world.
    std::array<Vector3, 4> WorldCorners() const;

private:
    friend class SceneObject;
    friend class World;
    Vector2 ParentSize() const;
    Vector2 AnchorPoint() const; // where the pivot stands with an anchored position of 0, from the parent's pivot
    void Changed();

    SceneObject& m_owner;
    Vector2 m_anchorMin{0.5f, 0.5f}, m_anchorMax{0.5f, 0.5f}, m_pivot{0.5f, 0.5f}, m_position, m_size{100, 100};
    Rect m_told; // what OnRectChanged last spoke of
};

} // namespace engine

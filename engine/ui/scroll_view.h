// ScrollView: moves its content behind its viewport, by drags and from code. Beyond the ends the content follows the
// finger less and less and springs back; let go, it coasts. All of it runs on unscaled time: lists scroll while the
// game is paused.
#pragma once
#include "engine/objects/callback_list.h"
#include "engine/objects/component.h"
#include "engine/ui/pointer_event.h"

namespace engine {

class ScrollView : public Component {
    TYPE(ScrollView)
public:
    Ref<SceneObject> content;  // the rectangle that moves
    Ref<SceneObject> viewport; // what is seen of it: nothing below shows outside; the own object when not set
    bool horizontal = false, vertical = true;
    bool elastic = true;         // false: stops dead at the ends
    float deceleration = 0.135f; // share of the speed that is left after a second of coasting; 0: no coasting
    CallbackList onChanged;      // with both positions, when the content or either size has changed

    SceneObject& Viewport() const;
    // Shares of the hidden length: x 0 left to 1 right, y 0 bottom to 1 top. A content that fits stands at (0, 1).
    Vector2 Position() const;
    void SetPosition(Vector2 position);
    void SetHorizontalPosition(float position);
    void SetVerticalPosition(float position);
    void StopMovement() { m_velocity = {}; }
    bool Turn(float notches);                       // a mouse's wheel; false when nothing moves

    void OnAfterFrame() override;
    void OnDragBegin(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;
    void OnDisable() override;

private:
    Rect ContentInView() const;         // the content's rectangle in the viewport's space
    Vector2 Beyond(Rect content) const; // how far to move it so that no gap shows
    void MoveContent(Vector2 by);
    void Set(int axis, float position);

    Vector2 m_velocity,
        m_dragged; // m_dragged: where the finger alone would have taken the content, from the drag's start
    Rect m_start, m_toldContent, m_toldView;
    int m_finger = -1;
    Vector2 m_last; // of the content, for the speed while dragging
};

} // namespace engine

// What the pointer hooks of components are told: OnPointerDown, OnDragBegin, OnDrag, OnDragEnd.
#pragma once
#include "engine/maths/vector.h"
#include "engine/reflect/ref.h"

namespace engine {

class SceneObject;

struct PointerEvent {
    int finger = 0;
    Vector2 position, delta;  // pixels, y upwards; delta since the last event of this finger
    Vector2 pressPosition;    // where the finger went down
    Ref<SceneObject> pressed; // what it went down on
};

} // namespace engine

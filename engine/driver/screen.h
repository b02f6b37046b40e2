// What a player sees on the canvas, for the commands of the driver.
#pragma once
#include "engine/driver/driver.h"
#include "engine/ui/widget.h"

namespace engine {

struct SeenText {
    Ref<SceneObject> object;
    std::string text;
};
std::vector<SeenText> TextsOnScreen(); // in the order of drawing
std::vector<Ref<Widget>> WidgetsOnScreen();

// By the path of its object or by a text on it, exact ones first. Throws CommandError with what there is.
Ref<Widget> FindWidget(std::string_view pathOrText);
// Where a finger operates it. Throws CommandError with what stands in the way: hidden, covered, not interactable.
Vector2 PlaceToTouch(const Ref<Widget>& widget);

} // namespace engine

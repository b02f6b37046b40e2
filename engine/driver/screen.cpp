#include "engine/driver/screen.h"
#include "engine/device/device.h"
#include "engine/driver/members.h"
#include "engine/ui/canvas_tree.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace engine {

static Vector2 Middle(const CanvasNode& node, Rect rect)
{
    return node.ToPixels({rect.x + rect.width / 2, rect.y + rect.height / 2, 0});
}
// Banners that wait for their clip are scaled down to nothing.
static bool IsSeen(const CanvasNode& node, Rect rect)
{
    float scale = node.map[0][0] * node.map[1][1] - node.map[0][1] * node.map[1][0];
    return node.shown && node.alpha > 0.01f && std::abs(scale) > 1e-4f && node.clip.Contains(Middle(node, rect));
}

// A plain ground without a picture that lets nothing through.
static bool Hides(const CanvasNode& node, Vector2 pixel)
{
    auto* ground = dynamic_cast<Image*>(node.graphic);
    if (!ground || ground->Shown() || ground->softness > 0 || ground->fill < 1 || node.alpha < 1) return false;
    bool isOpaque = ground->colour.a >= 1 && (!ground->bottomColour || ground->bottomColour->a >= 1);
    auto place = isOpaque && IsSeen(node, ground->GetRect()) ? node.FromPixels(pixel) : std::nullopt;
    return place && node.clip.Contains(pixel) && ground->GetRect().Contains(*place);
}

// Those that are covered as well: who wants to press one is told what lies over it.
static std::vector<SeenText> Texts(bool alsoCovered)
{
    struct Found {
        SeenText text;
        Vector2 place;
    };
    std::vector<Found> found;
    for (auto* tree : CanvasTree::All())
        for (auto& node : tree->Nodes()) {
            auto* text = dynamic_cast<Text*>(node.graphic);
            if (text && !text->text.empty() && text->colour.a > 0.01f && IsSeen(node, text->GetRect()))
                found.push_back({{node.object, text->text}, Middle(node, text->GetRect())});
            else if (!text && !alsoCovered)
                std::erase_if(found, [&](auto& earlier) { return Hides(node, earlier.place); });
        }
    std::vector<SeenText> texts;
    for (auto& [text, place] : found) texts.push_back(std::move(text));
    return texts;
}
std::vector<SeenText> TextsOnScreen() { return Texts(false); }

std::vector<Ref<Widget>> WidgetsOnScreen()
{
    std::vector<Ref<Widget>> widgets;
    for (auto* tree : CanvasTree::All())
        for (auto& node : tree->Nodes())
            if (auto* rect = node.object->GetRect(); node.widget && rect && IsSeen(node, rect->GetRect()))
                widgets.push_back(node.widget);
    return widgets;
}

Ref<Widget> FindWidget(std::string_view pathOrText)
{
    Ref<Widget> named;
    if (auto object = FindObjectByPath(pathOrText))
        if (named = object->GetBelow<Widget>(true); !named) named = object->GetAbove<Widget>();
    if (named && named->Owner().IsActive()) return named;
    auto texts = Texts(true);
    for (bool exact : {true, false})
        for (auto& [object, text] : texts)
            if (exact ? text == pathOrText : text.find(pathOrText) != text.npos)
                if (auto widget = object->GetAbove<Widget>()) return widget;
    if (named) return named; // whoever wants to operate it hears that it is hidden
    std::string seen;
    for (auto& widget : WidgetsOnScreen()) seen += "\n  " + widget->Owner().Path();
    throw CommandError("Nothing to operate is called \"" + std::string(pathOrText) + "\". On the screen:" + seen);
}

static std::string WhyNotInteractable(const Widget& widget)
{
    for (auto* object = &widget.Owner(); object; object = object->Parent().Get())
        if (!object->IsActiveSelf()) return object->Path() + " is not active";
    if (!widget.IsEnabled()) return "it is not enabled";
    if (!widget.interactable) return "it is not interactable";
    for (auto* object = &widget.Owner(); object; object = object->Parent().Get())
        if (auto group = object->Get<CanvasGroup>(); group && !group->interactable)
            return "the canvas group of " + object->Path() + " is not interactable";
    return "it is not interactable";
}

Vector2 PlaceToTouch(const Ref<Widget>& widget)
{
    auto path = widget->Owner().Path();
    if (!widget->IsInteractable()) throw CommandError(path + " can't be operated: " + WhyNotInteractable(*widget));
    auto place = Pointers::CentreOf(widget->Owner());
    if (!place) throw CommandError(path + " can't be operated: no canvas shows it");
    if (!Rect{0, 0, float(Device().screenWidth), float(Device().screenHeight)}.Contains(*place))
        throw CommandError(path + " can't be operated: it is outside of the screen");
    auto hit = Pointers::Hit(*place);
    if (!hit || hit->GetAbove<Widget>() != widget)
        throw CommandError(path + " can't be operated: " +
                           (hit ? hit->Path() + " covers it" : "no ray caster lets a finger through to it"));
    return *place;
}

} // namespace engine

#include "game/util/transform_utils.h"
#include "engine/app/app.h"
#include "engine/base/format.h"
#include "engine/physics/physics.h"
#include "game/core/output.h"
#include "game/util/names.h"
#include "game/util/object_utils.h"

namespace Ostrel {

// --- placement -------------------------------------------------------------------------------------------------------

namespace TransformUtils {
void ResetTransformToIdentity(SceneObject& object)
{
    object.SetLocalPosition({});
    object.SetLocalRotation({});
    object.SetLocalScale({1, 1, 1});
}
void CopyLocalTransform(SceneObject& transformTo, const SceneObject& transformFrom)
{
    transformTo.SetLocalPosition(transformFrom.LocalPosition());
    transformTo.SetLocalRotation(transformFrom.LocalRotation());
    transformTo.SetLocalScale(transformFrom.LocalScale());
}
void ParentAndRetainLocalTransform(SceneObject& child, SceneObject* parent) { child.SetParent(parent, false); }

bool HasZeroScale(const SceneObject& object)
{
    for (Ref<const SceneObject> at = &object; at; at = at->Parent())
        if (at->LocalScale().SquaredLength() < 1e-10f) return true;
    return false;
}
bool IsParentOf(Ref<const SceneObject> parent, Ref<const SceneObject> child)
{
    while (child) {
        child = child->Parent();
        if (child == parent) return true;
    }
    return false;
}

std::string GetParentsSceneHierarchy(const SceneObject& object)
{
    auto parent = object.Parent();
    return parent ? GetSceneHierarchy(*parent) + std::string(PathSeparator) : "";
}
std::string GetSceneHierarchy(const SceneObject& object)
{
    return ObjectUtils::GetSceneObjectPath(object, PathSeparator);
}

// --- rectangles ------------------------------------------------------------------------------------------------------

static Rect Around(const Rect& a, const Rect& b)
{
    float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.XMax(), b.XMax()) - x, std::max(a.YMax(), b.YMax()) - y};
}
static void Widen(Rect& bounds, const SceneObject& object)
{
    if (auto* rect = object.GetRect()) bounds = Around(bounds, rect->GetRect());
    for (auto& child : object.Children()) Widen(bounds, *child);
}
Rect CalculateBoundingRect(const SceneObject& object)
{
    if (!object.GetRect()) return {};
    Rect bounds = object.GetRect()->GetRect();
    Widen(bounds, object);
    return bounds;
}
Rect CalculateScreenRect(const SceneObject& object, const Camera* camera)
{
    if (!object.GetRect() || !camera) return {};
    std::optional<Rect> bounds;
    for (auto corner : object.GetRect()->WorldCorners()) {
        Vector3 point = camera->WorldToScreen(corner);
        Rect place{point.x, point.y, 0, 0};
        bounds = bounds ? Around(*bounds, place) : place;
    }
    return *bounds;
}
} // namespace TransformUtils

void RectTransformExtensions::GetImmediateChildren(const SceneObject& object, std::vector<Ref<SceneObject>>& children)
{
    children.clear();
    for (auto& child : object.Children()) children.push_back(child->GetRect() ? child.get() : nullptr);
}
void RectTransformExtensions::ResetToFullscreen(SceneObject& object)
{
    auto& rect = object.MakeRect();
    rect.SetAnchors({0, 0}, {1, 1});
    rect.SetOffsets({}, {});
}
Vector3 RectTransformExtensions::GetPointOnRectEdge(const SceneObject& object, Vector2 localDirection)
{
    Vector2 d = localDirection;
    if (d.SquaredLength() >= 1e-10f) d = d / std::max(std::abs(d.x), std::abs(d.y));
    Rect rect = object.GetRect()->GetRect();
    return {rect.Centre().x + d.x * 0.5f * rect.width, rect.Centre().y + d.y * 0.5f * rect.height, 0};
}

// --- screen ----------------------------------------------------------------------------------------------------------

float CanvasScalerExtensions::GetInvertedScaleFactor(const CanvasScaler* scaler)
{
    if (!scaler || scaler->referenceResolution.x <= 0 || scaler->referenceResolution.y <= 0) return -1;
    float byWidth = scaler->referenceResolution.x / float(Device().screenWidth);
    float byHeight = scaler->referenceResolution.y / float(Device().screenHeight);
    switch (scaler->mode) {
    case CanvasScaler::Mode::MatchWidthOrHeight:
        return std::log2(Lerp(std::exp2(byWidth), std::exp2(byHeight), scaler->match));
    case CanvasScaler::Mode::Expand: return std::max(byWidth, byHeight);
    case CanvasScaler::Mode::Shrink: return std::min(byWidth, byHeight);
    }
    QXOutput::LogError(Format("Screen match mode {0} is not supported yet.", int(scaler->mode)));
    return -1;
}

void ScrollRectExtensions::ResetScroll(ScrollView* view)
{
    if (!view) return;
    view->StopMovement();
    if (view->horizontal) view->SetHorizontalPosition(0);
    if (view->vertical) view->SetVerticalPosition(1);
}

Ref<SceneObject> PhysicsUtilities::ProjectScreenPointToSceneObject(const Camera& camera, Vector2 position,
                                                                   std::string_view tag)
{
    static constexpr int m_maxNumRaycastHits = 16;
    std::array<RayHit, m_maxNumRaycastHits> hits;
    int ignored = App::LayerByName(Krell::LayerNames::IgnoreRaycast);
    uint32_t layers = ignored < 0 ? Physics::kAllLayers : ~LayerMaskExtensions::Bit(ignored);
    size_t count = Physics::CastRay(camera.RayThrough(position), hits, Physics::kEndless, layers);

    Vector3 eye = camera.Owner().Position();
    Ref<SceneObject> nearest;
    float nearestDistance = 0;
    for (auto& hit : std::span(hits).first(count)) {
        if (!hit.collider || (!tag.empty() && hit.collider->Owner().Tag() != tag)) continue;
        float distance = (hit.collider->Owner().Position() - eye).SquaredLength();
        if (nearest && distance >= nearestDistance) continue;
        nearest = &hit.collider->Owner();
        nearestDistance = distance;
    }
    return nearest;
}

} // namespace Ostrel

/*
 * Switches off list entries outside a scroll view, limits a view's height, scrolls a selected
 * entry into view, offers a refresh when a list is pulled down, and fits a rectangle to the usable
 * part of the screen. The culling base class finds out when to look and which entries are visible,
 * and its subclasses only decide what Switch turns on or off. Focus and refresh read the scroll
 * view's position anew in each frame. The screen offsets are session state shared by the
 * SetCanvasBounds components, and each of those remembers what it applied last.
 */
#include "game/ui/widgets/scroll_helpers.h"
#include "engine/app/session.h"
#include "engine/app/time.h"
#include "engine/device/device.h"

namespace Krell {

DESCRIBE(ScrollRectCulling, Component) { MEMBERS(SetDirty, SetDirtySkipAFrame) }
DESCRIBE(ScrollRectOptimiser, ScrollRectCulling) {}
DESCRIBE(ScrollRectCanvasOptimiser, ScrollRectCulling) {}
DESCRIBE(ScrollRectRendererOptimiserHelper, Component) {}
DESCRIBE(ScrollRectRendererOptimiser, ScrollRectCulling) {}
DESCRIBE(ScrollRoom, LayoutGroup) { MEMBERS(m_largestHeight, m_page, m_heightOfRest) }
DESCRIBE(UIScrollRectFocus, Component) { MEMBERS(m_lerpSpeed, m_vertical, m_mode) }
DESCRIBE(PullDownRefresh, Component)
{
    MEMBERS(m_refreshTime, m_dragDistance, m_dragMargin, m_onRefresh)
    STATES(StartedScrolledForRefresh, EnoughScrolledForRefresh, ProgressScrolledForRefresh)
}
DESCRIBE(SetCanvasBounds, Component) {}

// --- culling ---------------------------------------------------------------------------------------------------------

void ScrollRectCulling::OnStart()
{
    m_scrollRect = Get<ScrollView>();
    if (m_scrollRect) m_changed = m_scrollRect->onChanged.Add([this] { SetDirty(); });
    SetDirtyAndAgain();
}

// A change is noticed by the number of children only, so code that swaps entries one for one has
// to call SetDirty itself. The count starts at -1, which no list has, so the first pass looks in
// any case.
void ScrollRectCulling::OnAfterFrame()
{
    if (!m_scrollRect || !m_scrollRect->content) return;
    int count = m_scrollRect->content->ChildCount();
    if (count != std::exchange(m_numChildren, count)) SetDirtyAndAgain();
    if (std::exchange(m_dirty, false)) Cull();
    // Taken over after the check above, so a delayed request is carried out in the next frame.
    // SetDirtyAndAgain therefore culls twice: now, and once more when the layout has settled.
    m_dirty |= std::exchange(m_dirtySkipAFrame, false);
}

void ScrollRectCulling::Cull()
{
    auto edges = [](SceneObject& object) { // bottom and top
        auto corners = object.GetRect()->WorldCorners();
        return std::pair(corners[0].y, corners[1].y);
    };
    auto [bottom, top] = edges(Owner());
    for (auto& entry : m_scrollRect->content->Children()) {
        if (!entry->GetRect()) continue;
        auto [entryBottom, entryTop] = edges(*entry);
        // Touching counts as visible. With a view from 0 to 100, an entry from -20 to 0 stays on
        // and one from -30 to -10 goes off. Only heights are compared, so this suits lists that
        // scroll vertically.
        Switch(*entry, entryTop >= bottom && entryBottom <= top);
    }
}

static Ref<SceneObject> FirstChild(SceneObject& entry)
{
    return entry.ChildCount() ? Ref<SceneObject>(entry.Children()[0].get()) : nullptr;
}

void ScrollRectOptimiser::Switch(SceneObject& entry, bool visible)
{
    // The entry itself is left alone, because its own rectangle is what Cull measures to find out
    // when the child has to come back.
    if (auto child = FirstChild(entry)) child->SetActive(visible);
}

void ScrollRectCanvasOptimiser::Switch(SceneObject& entry, bool visible)
{
    auto child = FirstChild(entry);
    if (auto canvas = child ? child->Get<Canvas>() : nullptr) canvas->SetEnabled(visible);
}

void ScrollRectRendererOptimiser::Switch(SceneObject& entry, bool visible)
{
    auto helper = entry.Get<ScrollRectRendererOptimiserHelper>();
    // The helper's own enabled state records how the graphics were switched last, which spares a
    // walk through them while nothing changes.
    if (!helper || helper->IsEnabled() == visible) return;
    helper->SetGraphicsEnabled(visible);
    helper->SetEnabled(visible);
}

void ScrollRectRendererOptimiserHelper::OnCreate() { m_graphics = Owner().GetAllBelow<Graphic>(true); }
void ScrollRectRendererOptimiserHelper::SetGraphicsEnabled(bool enabled)
{
    // Covers a call before OnCreate has run, and searches again as long as no graphics were found.
    // Once some are found the list stays as it is, so graphics added later are not switched.
    if (m_graphics.empty()) OnCreate();
    for (auto& graphic : m_graphics)
        if (graphic) graphic->SetEnabled(enabled);
}

float ScrollRoom::Preferred(int axis)
{
    // The tallest child counts, not the sum. With a page of 800 and a rest of 200 the limit is
    // 600: a child of 450 gives 450, one of 700 gives 600.
    float highest = 0;
    for (auto* child : Children()) highest = std::max(highest, child->Height());
    float limit = m_page ? m_page->GetRect()->Height() - m_heightOfRest : m_largestHeight;
    return axis == 1 ? std::min(highest, limit) : Owner().GetRect()->Width();
}

// --- focus -----------------------------------------------------------------------------------------------------------

void UIScrollRectFocus::SetSelectedItem(SceneObject* item, bool instant)
{
    auto scroll = Get<ScrollView>();
    if (!scroll) return;
    m_selected = item;
    // Whatever moved the list before this call must not look like the player's doing, so the
    // comparison in Scroll starts from here.
    m_prevNormalizedPosition = scroll->Position();
    m_viewSize = scroll->Viewport().GetRect()->GetRect().Size();
    if (!instant) return;
    // Besides the jump below, the next two frames jump as well, which catches entries that are
    // laid out late. The check for the player's own scrolling rests during that time.
    m_instant = 2;
    Scroll(true);
}

void UIScrollRectFocus::OnFrame()
{
    // A window of another size moves the list as well: that wasn't the player.
    if (auto scroll = Get<ScrollView>(); scroll && m_selected) {
        Vector2 size = scroll->Viewport().GetRect()->GetRect().Size();
        if (size != std::exchange(m_viewSize, size)) m_instant = 2;
    }
    Scroll(m_instant > 0);
    if (m_instant > 0) --m_instant;
}

void UIScrollRectFocus::Scroll(bool instant)
{
    auto scroll = Get<ScrollView>();
    if (!m_selected || !scroll || !scroll->content || !m_selected->GetRect()) return;
    constexpr float kMoved = 0.001f;
    // The position is a share of the scrollable distance, so over a distance of 2000 units a move
    // of up to 2 passes as no move.
    if (m_instant <= 0 && (scroll->Position() - m_prevNormalizedPosition).Length() > kMoved) {
        m_selected = nullptr; // the player has taken over
        return;
    }
    auto along = [this](Vector2 v) { return m_vertical ? v.y : v.x; };
    auto length = [this](const Rect& rect) { return m_vertical ? rect.height : rect.width; };
    Rect content = scroll->content->GetRect()->GetRect();
    auto corners = m_selected->GetRect()->WorldCorners();
    Vector3 local = scroll->content->PointToLocal((corners[0] + corners[2]) * 0.5f); // its middle, whatever its pivot
    // The range is how far the content can travel. It divides below, so content no longer than the
    // view has to leave first.
    float view = length(scroll->Viewport().GetRect()->GetRect()), range = length(content) - view;
    if (!(range > 0)) return; // all of it is in view
    float position = along(scroll->Position()), current = range * position;
    // Measured from the edge of the content at which the position is 0, so that it compares with
    // current, where the view begins.
    float item = along({local.x - content.x, local.y - content.y});
    float half = length(m_selected->GetRect()->GetRect()) / 2;
    bool centre = m_mode == Mode::CentreSelected;
    // The item's middle has to lie between lower and upper. For a view of 400, content of 1000 and
    // position 0.5, the view begins at 300. An item of length 100 with its middle at 750 exceeds
    // the upper bound of 650, so the target is (750 - 650 + 300) / 600, about 0.67, and the item
    // ends flush with the view.
    float upper = centre ? current + view / 2 : current + view - half;
    float lower = centre ? upper : current + half;
    if (item <= upper && item >= lower) return;
    float target = (item - (item > upper ? upper : lower) + current) / range;
    // Entries near either end cannot reach the middle without scrolling past the content. The
    // other mode only goes as far as the entry's own edge, which lies within it.
    if (centre) target = std::clamp(target, 0.f, 1.f);
    // Covers a share of what is left, so it slows down on arrival: at speed 5 and a frame of 0.02
    // seconds, a tenth of the remaining way.
    if (!instant) target = position + (target - position) * m_lerpSpeed * Time::Delta();
    m_vertical ? scroll->SetVerticalPosition(target) : scroll->SetHorizontalPosition(target);
    // Without this the next frame would take the component's own scrolling for the player's and
    // drop the selection.
    m_prevNormalizedPosition = scroll->Position();
}

// --- pull to refresh -------------------------------------------------------------------------------------------------

void PullDownRefresh::OnDrag(PointerEvent&)
{
    m_dragging = true;
    // Each movement of the finger starts the wait again, so the time only adds up while it rests.
    m_timer = 0;
}

void PullDownRefresh::OnFrame()
{
    auto scroll = Get<ScrollView>();
    if (!scroll || !scroll->content) return;
    // Pulling down makes y negative: with a distance of 100, y at -50 gives 0.5. Scrolling the
    // other way gives a negative progress.
    float progress = scroll->content->GetRect()->AnchoredPosition().y / -m_dragDistance;
    ProgressScrolledForRefresh = progress;
    // From 1 on this is false although EnoughScrolledForRefresh may still be waiting for the hold
    // time, so for a moment neither is set.
    StartedScrolledForRefresh = progress > m_dragMargin && progress < 1;
    if (!m_dragging) return;
    // Letting the list slip back before release withdraws the refresh.
    if (progress < 1) {
        EnoughScrolledForRefresh = false;
        m_timer = 0;
    } else if ((m_timer += Time::Delta()) > m_refreshTime) {
        EnoughScrolledForRefresh = true;
        StartedScrolledForRefresh = false;
    }
}

void PullDownRefresh::OnDragEnd(PointerEvent&)
{
    m_dragging = false;
    // The refresh happens on release, not when the hold time is over, and the flags are cleared so
    // that the next release does not fire it again.
    if (!EnoughScrolledForRefresh) return;
    m_onRefresh.Fire();
    StartedScrolledForRefresh = EnoughScrolledForRefresh = false;
    ProgressScrolledForRefresh = m_timer = 0;
}

// --- the usable part of the screen -----------------------------------------------------------------------------------

static Session<SetCanvasBounds::Offsets> s_offsets;
static Session<std::shared_ptr<SetCanvasBounds::ICanvasBoundsHandler>> s_handler;

void SetCanvasBounds::SetCanvasBoundHandler(std::shared_ptr<ICanvasBoundsHandler> handler)
{
    *s_handler = std::move(handler);
}

void SetCanvasBounds::OnFrame()
{
    // Tried in each frame, so a handler may be set after this component was created.
    if (*s_handler && !m_changed) {
        m_changed = (*s_handler)->OnCanvasBoundsChanged.Add([this](const Offsets& taken) {
            auto& all = *s_offsets;
            // Each edge keeps its largest value: a top of 50 followed by a top of 30 and a bottom
            // of 20 leaves 50 and 20. Only the restore signal makes them smaller.
            all = {std::max(all.top, taken.top), std::max(all.bottom, taken.bottom), std::max(all.left, taken.left),
                   std::max(all.right, taken.right)};
            ApplySafeArea();
        });
        m_restored = (*s_handler)->OnRestoreInitialCanvasBounds.Add([this] {
            *s_offsets = {};
            ApplySafeArea();
        });
    }
    ApplySafeArea();
}

void SetCanvasBounds::ApplySafeArea()
{
    auto* rect = Owner().GetRect();
    auto& taken = *s_offsets;
    // m_applied is empty at first, so the first call with a rectangle sets the anchors even when
    // all offsets are zero.
    if (!rect || m_applied == taken) return;
    m_applied = taken;
    float width = float(Device().screenWidth), height = float(Device().screenHeight);
    // Anchors are shares of the screen: 50 pixels on the left of 1000 put the left anchor at 0.05,
    // and 100 at the top of 2000 put the upper one at 0.95.
    rect->SetAnchors({taken.left / width, taken.bottom / height}, {1 - taken.right / width, 1 - taken.top / height});
}

SetCanvasBounds::Offsets SetCanvasBounds::GetSafeAreaOffsets() const
{
    auto* rect = Owner().GetRect();
    if (!rect) return {};
    Vector2 min = rect->AnchorMin(), max = rect->AnchorMax();
    // Works back to the parent's size, provided the rectangle exactly fills its anchors: 950 wide
    // between 0.05 and 1 means a parent of 1000, hence 50 on the left.
    float width = rect->Width() / (max.x - min.x), height = rect->Height() / (max.y - min.y);
    return {height * (1 - max.y), height * min.y, width * min.x, width * (1 - max.x)};
}

} // namespace Krell

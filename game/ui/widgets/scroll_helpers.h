// Helpers for scroll views. All but the last sit on the scroll view itself.
#pragma once
#include "engine/base/signal.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "game/namespaces.h"

namespace Krell {

// --- culling: what scrolls out of sight is switched off. Derived classes say what of each entry that is --------------

class ScrollRectCulling : public Component {
    TYPE(ScrollRectCulling)
public:
    void SetDirty() { m_dirty = true; }                     // looks again after this frame's updates
    void SetDirtySkipAFrame() { m_dirtySkipAFrame = true; } // one frame later: the entries have been laid out then

    void OnStart() override;
    void OnEnable() override { SetDirtyAndAgain(); }
    void OnAfterFrame() override;

protected:
    virtual void Switch(SceneObject& entry, bool visible) = 0;

private:
    void SetDirtyAndAgain() { m_dirty = m_dirtySkipAFrame = true; } // the entries may not have been laid out yet
    void Cull();
    Ref<ScrollView> m_scrollRect;
    int m_numChildren = -1;
    bool m_dirty = false, m_dirtySkipAFrame = false;
    Connection m_changed;
};

class ScrollRectOptimiser : public ScrollRectCulling { // each entry's first child
    TYPE(ScrollRectOptimiser)
protected:
    void Switch(SceneObject& entry, bool visible) override;
};

class ScrollRectCanvasOptimiser : public ScrollRectCulling { // the canvas on it
    TYPE(ScrollRectCanvasOptimiser)
protected:
    void Switch(SceneObject& entry, bool visible) override;
};

// On entries whose graphics ScrollRectRendererOptimiser switches.
class ScrollRectRendererOptimiserHelper : public Component {
    TYPE(ScrollRectRendererOptimiserHelper)
public:
    void SetGraphicsEnabled(bool enabled);
    void OnCreate() override;

private:
    std::vector<Ref<Graphic>> m_graphics;
};

class ScrollRectRendererOptimiser : public ScrollRectCulling {
    TYPE(ScrollRectRendererOptimiser)
protected:
    void Switch(SceneObject& entry, bool visible) override;
};

// --- height: as high as the content, up to a limit -------------------------------------------------------------------
// The limit is a number, or what is left of a page beside the rest of it.

class ScrollRoom : public LayoutGroup {
    TYPE(ScrollRoom)
public:
    void Arrange(int) override {} // the scroll view moves the content

protected:
    float Preferred(int axis) override;

private:
    float m_largestHeight = 1000;
    Ref<SceneObject> m_page;
    float m_heightOfRest = 0;
};

// --- focus: scrolls an entry into view, until the player scrolls himself ---------------------------------------------

class UIScrollRectFocus : public Component {
    TYPE(UIScrollRectFocus)
public:
    enum class Mode { CentreSelected, ContainSelected }; // into the middle, or just as far as it takes to see all of it

    void SetSelectedItem(SceneObject* item, bool instant); // none: follows nothing
    void OnFrame() override;

private:
    void Scroll(bool instant);
    float m_lerpSpeed = 5; // share of the way in a second
    bool m_vertical = false;
    Mode m_mode = Mode::ContainSelected;
    Ref<SceneObject> m_selected;
    Vector2 m_prevNormalizedPosition, m_viewSize;
    int m_instant = 0; // frames for which it still jumps there
};
ENUM(UIScrollRectFocus::Mode, CentreSelected, ContainSelected)

// --- pull to refresh -------------------------------------------------------------------------------------------------

class PullDownRefresh : public Component {
    TYPE(PullDownRefresh)
public:
    bool StartedScrolledForRefresh = false, EnoughScrolledForRefresh = false; // for what the list shows meanwhile
    float ProgressScrolledForRefresh = 0;                                     // 1: as far as it takes

    void OnDragBegin(PointerEvent&) override {}
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;
    void OnFrame() override;

private:
    float m_refreshTime = 0.2f; // seconds for which the finger has to hold still
    float m_dragDistance = 100, m_dragMargin = 0.2f;
    CallbackList m_onRefresh;
    float m_timer = 0;
    bool m_dragging = false;
};

// --- the usable part of the screen -----------------------------------------------------------------------------------

// Keeps its rectangle within the screen's edges, less what a provider takes away: a banner of adverts, for example.
// Nobody provides anything: there are no adverts.
class SetCanvasBounds : public Component {
    TYPE(SetCanvasBounds)
public:
    struct Offsets {
        float top = 0, bottom = 0, left = 0, right = 0; // pixels
        bool operator==(const Offsets&) const = default;
    };
    struct ICanvasBoundsHandler {
        Signal<const Offsets&> OnCanvasBoundsChanged; // they only ever grow
        Signal<> OnRestoreInitialCanvasBounds;
    };
    static void SetCanvasBoundHandler(std::shared_ptr<ICanvasBoundsHandler> handler);
    Offsets GetSafeAreaOffsets() const; // in the units of the parent

    void OnCreate() override { ApplySafeArea(); }
    void OnFrame() override;

private:
    void ApplySafeArea();
    std::optional<Offsets> m_applied;
    Connection m_changed, m_restored;
};

} // namespace Krell

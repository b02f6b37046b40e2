// Overlays: pages above or below the stacks, shown and hidden on their own. The last request wins: a show takes back a
// hide that still waits for the fade, and the other way round.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/ui/gui_group.h"
#include <set>

namespace Krell {

class EventView;

class OverlaySystem final : public Object {
    TYPE(OverlaySystem)
public:
    using OnLoaded = std::function<void(OverlayPage&)>;
    static OverlaySystem& Instance();

    void ShowPage(OverlayPageIdentifier page, Value parameters = {}) { ShowPage(page, nullptr, std::move(parameters)); }
    void ShowPage(OverlayPageIdentifier page, OnLoaded callback, Value parameters = {});
    void ShowPage(Ref<OverlayPage> page, Value parameters = {});
    void HidePage(OverlayPageIdentifier page);
    void HidePage(Ref<OverlayPage> page);
    bool IsOpen(OverlayPageIdentifier page) const;
    bool IsOpen(Ref<OverlayPage> page) const;
    bool AnyOpen() const { return !m_openPages.empty(); }

    // Loads for good what a run needs; the event is none outside event runs.
    void LoadInGameOverlays(const EventView* currentEvent);
    void HideInGameOverlays(); // all that was loaded so
    static bool ShouldLoadInGame(OverlayPageIdentifier page, const EventView* currentEvent);

private:
    struct PendingShow {
        Ref<OverlayPage> page;
        Value parameters;
    };
    void PageLoaded(OverlayPage& page, const Value& parameters);
    void PageOpenedHandler();
    void PageClosedHandler(OverlayPage& page);
    void StartHiding(OverlayPage& page);
    void ListenTo(OverlayPage& page);

    std::vector<Ref<OverlayPage>> m_openPages;               // in the order in which they were shown
    std::vector<Ref<OverlayPage>> m_pendingClosures;         // hides that wait for the fade-in
    std::vector<PendingShow> m_pendingShows;                 // shows that wait for the fade-out
    std::map<int32_t, std::shared_ptr<bool>> m_loadingShows; // shows that wait for the scene: still wanted?
    std::set<OverlayPageIdentifier> m_inGameOverlays;        // loaded for runs
    std::map<uint64_t, Connection> m_closed;                 // by page
};

// The value a banner is shown with.
struct OverlayBannerParameters {
    int BannerBackgroundHeightInPixels = 0;
};

class OverlayBanner : public OverlayPage {
    TYPE(OverlayBanner)
public:
    void Show(const Value& parameters = {}) override;
    void SetBannerBackgroundHeightInPixels(int pixels);
    void SetBannerBackgroundSizeDeltaY(float height); // in the canvas's units
    void OnCreate() override;

private:
    Ref<SceneObject> m_backgroundSizeHandler;
    Ref<CanvasScaler> m_canvasScaler;
    float m_screenAspectRatio = 1;
};

// The two full-screen backgrounds behind the menus.
class GuiBackgroundManager : public SceneSingleton<GuiBackgroundManager> {
    TYPE(GuiBackgroundManager)
public:
    void SetUIBackgroundToDefault() { Show(true, false); }
    void SetUIBackgroundToDark() { Show(false, true); }
    void OnStart() override;

private:
    void Show(bool defaultOne, bool darkOne);
    void Event_StartRunning() { Show(false, false); }
    void Event_EndRunning(const Value&, const Value&) { SetUIBackgroundToDefault(); }
    Ref<SceneObject> m_defaultBackground, m_darkbackground;
};

class UIBackgroundHelper : public Component {
    TYPE(UIBackgroundHelper)
public:
    void SetDefaultBackground();
    void SetDarkBackground();
};

} // namespace Krell

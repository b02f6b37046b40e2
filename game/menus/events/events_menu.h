// EventsMenu: the page "events", with a banner for each timed event that the player can see.
#pragma once
#include "game/menus/events/event_banner.h"
#include "game/menus/events/event_top_bar.h"
#include "game/ui/gui_group.h"

namespace Krell {

class EventsMenu : public MenuPage {
    TYPE(EventsMenu)
public:
    static inline Session<Ref<EventsMenu>> Instance; // none while the page isn't loaded

    void Refresh();
    void PullDownRefresh(); // asks the server
    void ClearDisplayItems();
    const std::vector<Ref<EventBanner>>& Banners() const { return m_generatedEventBannerList; }
    std::string EventMenuTitle() const; // how many tickets there are, and when the next one comes
    bool HasNoEvents() const { return m_generatedEventBannerList.empty(); }

    void OnCreate() override;
    void OnFrame() override;
    void Show(const Value& parameters = {}) override;
    void Hide() override;

private:
    Asset<Template> m_eventBanner; // the EventBanner is on a child of its root
    Ref<SceneObject> m_eventsPanel;
    std::vector<Ref<EventBanner>> m_generatedEventBannerList;
    float m_refreshTime = 0;
    EventTopBar m_topBar;
    Connection m_bannersChanged;
};

} // namespace Krell

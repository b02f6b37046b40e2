// InboxMenu: the page that lists what waits for the player. InboxNotification: the mark on whatever leads there.
#pragma once
#include "game/ui/gui_group.h"

namespace Velox::UI::Content {

class InboxMenu : public MenuPage {
    TYPE(InboxMenu)
public:
    int TotalInboxMessages() const { return m_totalInboxMessages; } // also those beyond the last banner
    bool InboxEmpty() const;
    bool VadiriviInboxEmpty() const; // the kids' edition has no events to win prizes in
    int UnreadInboxMessages() const;

    void Show(const Value& parameters = {}) override;
    void Hide() override;
    void OnAfterFrame() override;
    void Refresh();
    void ShowInboxIcon();
    void HideInboxIcon();

private:
    int BannerLimit() const;
    bool IsRevealing() const;                     // some claimed banner still shows its prizes
    Ref<SceneObject> m_inboxBanner, m_inboxPanel; // the first banner is the template of the others
    bool m_shownNoInternetDialog = false;
    int m_totalInboxMessages = 0;
};

class InboxNotification : public Component {
    TYPE(InboxNotification)
public:
    int NumInboxItems() const;
    void OnFrame() override;
    void OnAfterFrame() override;

private:
    Ref<SceneObject> m_notificationElement, m_inboxButtonCallout;
    bool m_inboxCalloutActive = false, m_inboxCalloutNeeded = false;
};

} // namespace Velox::UI::Content

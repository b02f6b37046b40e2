#include "game/menus/inbox/inbox_menu.h"
#include "game/foundation/device_classes.h"
#include "game/foundation/event_dispatch.h"
#include "game/menus/inbox/inbox_banner.h"
#include "game/menus/inbox/inbox_message_box.h"
#include "game/menus/menu_hud.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/store/ads/krell_ad_settings.h"
#include "game/ui/page_registry.h"
#include "game/vaz/server_dispatch.h"

namespace Velox::UI::Content {

DESCRIBE(InboxMenu, MenuPage)
{
    MEMBERS(m_inboxBanner, m_inboxPanel, Refresh, ShowInboxIcon, HideInboxIcon)
    READONLY(TotalInboxMessages, TotalInboxMessages)
    READONLY(InboxEmpty, InboxEmpty)
    READONLY(VadiriviInboxEmpty, VadiriviInboxEmpty)
    READONLY(UnreadInboxMessages, UnreadInboxMessages)
}
DESCRIBE(InboxNotification, Component)
{
    MEMBERS(m_notificationElement, m_inboxButtonCallout)
    READONLY(NumInboxItems, NumInboxItems)
}
DESCRIBE(InboxMessageBox, Component) { MEMBERS(MessageTitle, MessageBody, OnShow) }
DESCRIBE(InboxLevelUp, Component) { MEMBERS(LevelString, GlobalMultiplierString) }

static int Count() { return InboxManager::NotNull() ? InboxManager::Instance()->NumItems() : 0; }

bool InboxMenu::InboxEmpty() const { return !Platform::IsVuzuzeVadirivi() && m_totalInboxMessages == 0; }
bool InboxMenu::VadiriviInboxEmpty() const { return Platform::IsVuzuzeVadirivi() && m_totalInboxMessages == 0; }
int InboxMenu::UnreadInboxMessages() const { return Count(); }

void InboxMenu::Show(const Value& parameters)
{
    MenuPage::Show(parameters);
    Refresh();
    if (auto stats = PlayerStats::Instance()) stats->IncreaseStatBy(PlayerStats::GenericStat::InboxVisit, 1);
    if (!m_shownNoInternetDialog && !ServerDispatch::EnsureConnectionNotifyUser()) m_shownNoInternetDialog = true;
    AdvertUtility::ShowBannerAdvert(BannerType::Standard, AdBannerPlacement::InboxMenu);
}

void InboxMenu::Hide()
{
    MenuPage::Hide();
    QXEventDispatch::GenerateEvent("OnPauseCounterReset");
    AdvertUtility::HideBannerAdvert(BannerType::Standard);
}

int InboxMenu::BannerLimit() const
{
    return std::min(Count(),
                    SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::DetailedUI) ? 20 : 10);
}

void InboxMenu::Refresh()
{
    auto inbox = InboxManager::Instance();
    if (inbox) inbox->Refresh();
    m_totalInboxMessages = Count();
    if (!inbox || !m_inboxPanel || !m_inboxBanner) return;
    m_inboxBanner->SetActive(true);
    auto banners = m_inboxPanel->ChildrenWithTag("InboxBanner");
    int limit = BannerLimit();
    while (int(banners.size()) < limit) banners.push_back(&Copy(*m_inboxBanner, m_inboxPanel.Get()));
    for (int i = 0; i < int(banners.size()); ++i) {
        auto& object = *banners[size_t(i)];
        if (i < limit) {
            if (auto banner = object.GetBelow<InboxBanner>(true)) banner->Setup(inbox->GetItem(i));
        } else if (&object == m_inboxBanner.Get())
            object.SetActive(false);
        else {
            object.SetParent(nullptr);
            Destroy(object);
        }
    }
}

bool InboxMenu::IsRevealing() const
{
    auto banners = m_inboxPanel ? m_inboxPanel->GetAllBelow<InboxBanner>() : std::vector<Ref<InboxBanner>>();
    return std::ranges::any_of(banners, [](auto& banner) { return banner->IsClaimed(); });
}

// A list that moved while prizes are being revealed would take them away.
void InboxMenu::OnAfterFrame()
{
    auto inbox = InboxManager::Instance();
    if (!inbox || !inbox->IsUpdated || MenuSystem::Instance().CurrentPage() != this || IsRevealing()) return;
    Refresh();
    inbox->IsUpdated = false;
}

void InboxMenu::ShowInboxIcon()
{
    if (auto bar = MenuHud::IfLoaded()) bar->EnableInbox();
}
void InboxMenu::HideInboxIcon()
{
    if (auto bar = MenuHud::IfLoaded()) bar->DisableInbox();
}

// --- the mark

int InboxNotification::NumInboxItems() const { return Count(); }

void InboxNotification::OnFrame()
{
    if (InboxManager::IsNull() || !m_notificationElement) return;
    m_inboxCalloutNeeded = Count() > 0;
    m_notificationElement->SetActive(m_inboxCalloutNeeded);
}
void InboxNotification::OnAfterFrame()
{
    if (!m_inboxButtonCallout || m_inboxCalloutActive == m_inboxCalloutNeeded) return;
    m_inboxCalloutActive = m_inboxCalloutNeeded;
    m_inboxButtonCallout->SetActive(m_inboxCalloutActive);
}

// --- a message

void InboxMessageBox::OnShow(const Value& data)
{
    if (auto* message = data.As<InboxMessage>()) {
        MessageTitle = message->MessageTitle;
        MessageBody = message->MessageBody;
    }
}

} // namespace Velox::UI::Content

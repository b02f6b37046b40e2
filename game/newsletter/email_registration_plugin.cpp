#include "game/newsletter/email_registration_plugin.h"
#include "engine/base/text.h"
#include "engine/device/device.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/property_store.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/profile/state/player_state_writer.h"
#include "game/settings.h"
#include "game/store/vendor.h"
#include "game/vaz/server_dispatch.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(KrellEmailRegistrationPlugin, Object)
{
    PRIVATE_MEMBERS(Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad, Event_PlayerStateLoadComplete)
}

KrellEmailRegistrationPlugin::KrellEmailRegistrationPlugin()
{
    for (auto* event : {QXPropertyStore::PropertyStore_SaveEvent, QXPropertyStore::PropertyStore_LoadEvent,
                        "PlayerStateLoadComplete"})
        QXEventDispatch::RegisterInterest(event, this);
}

const Culture& KrellEmailRegistrationPlugin::SystemCulture() const
{
    return Culture::ForDevice(Device().language, Device().region);
}
int KrellEmailRegistrationPlugin::CountryOverAge() const { return LungeLegalPlugin::GetCountryOverage(); }

bool KrellEmailRegistrationPlugin::IsRewarded() const
{
    auto profile = PlayerState::Instance();
    return !profile || (*profile)->IsEmailRegistrationRewarded;
}
bool KrellEmailRegistrationPlugin::IsVerified() const
{
    auto profile = PlayerState::Instance();
    return !profile || (*profile)->IsEmailRegistrationSubscribed;
}

bool KrellEmailRegistrationPlugin::IsButtonVisible() const
{
    using Phase = TutorialView::Phase;
    constexpr auto early = Phase(int(Phase::FTUE_Start) | int(Phase::FTUE_Inbox_First_Prize) |
                                 int(Phase::FTUE_Character_Purchase) | int(Phase::FTUE_Run_With_Second_Character));
    return !Settings::Text("newsletterHost").empty() && LungeLegalPlugin::RestrictedAgeModeInitialised() &&
           !LungeLegalPlugin::RestrictedAgeMode() && !TutorialView::Current().IsAnyPhaseActive(early) &&
           !IsRewarded() && !IsVerified();
}

const OstrelProject::EmailRegistrationCountryProvider& KrellEmailRegistrationPlugin::CountryProvider()
{
    if (!m_countries) m_countries.emplace();
    return *m_countries;
}

void KrellEmailRegistrationPlugin::SubscribePlayer(const SubscribeResult& result)
{
    m_subscribed = result.Success;
    if (result.IsVerified) MarkVerified(true);
    QXPropertyStore::Save();
}
void KrellEmailRegistrationPlugin::ChangeEmail()
{
    Email.clear();
    m_subscribed = false;
    QXPropertyStore::Save();
}

void KrellEmailRegistrationPlugin::MarkVerified(bool verified)
{
    WithPlayerStateWriter("Email registration subscribed", [=](PlayerStateWriter& writer) {
        writer.PlayerState().SetEmailRegistrationSubscribed(verified);
    });
}

void KrellEmailRegistrationPlugin::RewardPlayer()
{
    auto vendor = Vendor::Instance();
    auto profile = PlayerState::Instance();
    if (!vendor || !profile || (*profile)->IsEmailRegistrationRewarded || !(*profile)->IsEmailRegistrationSubscribed)
        return;
    WithPlayerStateWriter("Email registration rewarded", [&](PlayerStateWriter& writer) {
        // The catalogue may not be there yet: the landing page offers the reward again then.
        if (vendor->RewardContent(RewardContext(RewardProductId, RewardQuantity, AnalyticsReason::EmailRegistration),
                                  writer))
            writer.PlayerState().SetEmailRegistrationRewarded(true);
    });
}

void KrellEmailRegistrationPlugin::Event_OnPropertyStoreSave(QXPropertyList* list)
{
    if (IsVerified() || !m_subscribed)
        list->RemoveProperty(IsEmailRegistrationSubscribedProperty);
    else
        list->AddProperty(IsEmailRegistrationSubscribedProperty, Email);
}
void KrellEmailRegistrationPlugin::Event_OnPropertyStoreLoad(QXPropertyList* list)
{
    Email = list->AsString(IsEmailRegistrationSubscribedProperty).value_or("");
    m_subscribed = !IsBlank(Email);
}

// Another player has signed in: the former one's address is none of his, and neither is the reward for it.
void KrellEmailRegistrationPlugin::Event_PlayerStateLoadComplete(PlayerState*)
{
    if (!*ServerDispatch::LoginPendingAccountChange) return;
    Email.clear();
    DateOfBirth.clear();
    m_subscribed = false;
    m_controller.ForgetPlayer();
}

} // namespace Krell

#include "game/platform/notification_manager.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/property_list.h"
#include "game/platform/compliance/age_limit_manager.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/platform/deep_linking.h"
#include "game/platform/device_utils.h"
#include "game/platform/notification_scheduler.h"
#include "game/profile/state/player_state_writer.h"
#include "game/ui/general_information_helper.h"
#include "game/ui/page_identifiers.h"
#include "game/views/server_view.h"

namespace Krell {

DESCRIBE(NotificationManager, SingletonComponent)
{
    MEMBERS(Event_PlayerStateCreated, Event_PlayerStateMigrated, Event_LegalAccessGranted, Event_OnPropertyStoreSave,
            Event_OnPropertyStoreLoad)
}

// The buttons of the dialog that asks the player.
class NotificationUIHelper : public Component {
    TYPE(NotificationUIHelper)
public:
    void AcceptNotifications() { NotificationManager::NotificationResult(true); }
    void RejectNotifications() { NotificationManager::NotificationResult(false); }
};
DESCRIBE(NotificationUIHelper, Component) { MEMBERS(AcceptNotifications, RejectNotifications) }

static constexpr const char* kPrompted = "PromptedForNotifications"; // as saved

static bool IsBlocked() { return AgeLimitManager::IsFeatureBlocked(FeatureAgeRangeGated::Notifications); }
static void SetAll(EditablePlayerState& profile, bool enabled)
{
    for (auto& kind : EnumOf<NotificationType>().Members())
        profile.SetNotificationEnabled(NotificationType(kind.value), enabled);
}

void NotificationManager::OnStart()
{
    for (auto* event : {"OnPropertyStoreLoad", "OnPropertyStoreSave", "PlayerStateCreated", "PlayerStateMigrated",
                        "LegalAccessGranted"})
        QXEventDispatch::RegisterInterest(event, this);
}
void NotificationManager::OnDestroy() // not when the game quits: it is saved once more then
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

bool NotificationManager::IsEnabled()
{
    return !IsBlocked() && WasPrompted() && QXNotifications::IsPermissionGranted();
}

// --- his answers -----------------------------------------------------------------------------------------------------

static void AllowWhatTheDeviceAllows(EditablePlayerState& profile)
{
    SetAll(profile, !IsBlocked() && QXNotifications::IsPermissionGranted());
    profile.SetInGameNotificationPromptShown(false);
    profile.SetDeviceNotificationPromptShown(false);
}
void NotificationManager::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    AllowWhatTheDeviceAllows(writer->PlayerState());
}
// Each start grants access: what he has answered himself outlives it.
void NotificationManager::Event_LegalAccessGranted()
{
    auto profile = PlayerState::Instance();
    // Those of a grown-up who played here stay planned otherwise.
    if (IsBlocked() && WasPrompted()) QXNotifications::CancelAllNotifications();
    if (!profile || !IsEnabled()) return;
    if (!(*profile)->InGameNotificationPromptShown)
        WithPlayerStateWriter("Notification enabling",
                              [](PlayerStateWriter& writer) { AllowWhatTheDeviceAllows(writer.PlayerState()); });
    NotificationScheduler::RefreshReminders(); // until now he counted as a child, who gets none
    HandleReceivedNotifications(true);
}

bool NotificationManager::TryEnableNotificationScheduling()
{
    auto profile = PlayerState::Instance();
    if (!profile || !Instance()) return false;
    bool isDeviceOff = WasPrompted() && !QXPlugin::Utils::AreNotificationsEnabled();
    bool wantsAny = (*profile)->NotificationsEnabledFlags != 0;
    if ((*profile)->InGameNotificationPromptShown ? !wantsAny || WasPrompted() : isDeviceOff) return false;
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::notification_prompt);
    return true;
}

void NotificationManager::NotificationResult(bool confirmed)
{
    WithPlayerStateWriter("Notification enabling", [=](PlayerStateWriter& writer) {
        SetAll(writer.PlayerState(), confirmed);
        writer.PlayerState().SetInGameNotificationPromptShown(true);
    });
    ServerView::RequestResendPushToken();
    if (!confirmed) return;
    if (auto self = Instance()) self->TryPromptForNotifications();
    NotificationScheduler::RefreshReminders();
}

void NotificationManager::TryPromptForNotifications()
{
    if (!std::exchange(m_promptedForNotifications, true) && !IsBlocked()) QXNotifications::RegisterForNotifications();
}

void NotificationManager::UserRegisteredNotificationSettings(bool isAllowed)
{
    using enum LanguageStringIdentifier;
    if (isAllowed) NotificationScheduler::RefreshReminders(); // a phone answers long after it was asked
    auto profile = PlayerState::Instance();
    if (!profile || (*profile)->DeviceNotificationPromptShown) return;
    WithPlayerStateWriter("SetDeviceNotificationPromptShown", [](PlayerStateWriter& writer) {
        writer.PlayerState().SetDeviceNotificationPromptShown(true);
    });
    if (isAllowed) return;
    GeneralInformationProperties hint;
    hint.m_titleID = NOTIFICATION_DEVICE_OFF_TITLE;
    hint.m_informationLabelID = NOTIFICATION_DEVICE_OFF_BODY;
    hint.m_positiveButtonLabelID = ACTION_OK;
    hint.m_negativeButtonEnabled = hint.m_closeButtonEnabled = false;
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(std::move(hint), true);
}

void NotificationManager::SetNotificationEnabled(NotificationType kind, bool enabled)
{
    {
        NonCriticalPlayerStateWriter writer;
        writer.PlayerState().SetNotificationEnabled(kind, enabled);
        writer.PlayerState().SetInGameNotificationPromptShown(true); // it is an answer, too
    }
    if (!enabled)
        CancelNotifications(kind);
    else if (auto self = Instance())
        self->TryPromptForNotifications();
    if (kind == NotificationType::PushNotifications) ServerView::RequestResendPushToken();
}

// --- planning --------------------------------------------------------------------------------------------------------

void NotificationManager::ScheduleNotification(const std::string& message, DateTime fireDate, NotificationType kind,
                                               const std::optional<std::string>& id, const NotificationActions& actions)
{
    auto profile = PlayerState::Instance();
    if (!WasPrompted() || IsBlocked() || !QXPlugin::Utils::AreNotificationsEnabled() || !profile ||
        !profile->IsNotificationEnabled(kind))
        return;
    QXNotifications::ScheduleLocalNotification(message, fireDate, id, std::string(NameOf(kind)), actions);
}
void NotificationManager::CancelNotifications(NotificationType kind)
{
    if (IsEnabled()) QXNotifications::CancelNotification(std::string(NameOf(kind)));
}
void NotificationManager::CancelNotification(NotificationType kind, const std::string& id)
{
    if (IsEnabled()) QXNotifications::CancelNotification(std::string(NameOf(kind)), id);
}
void NotificationManager::CancelAllNotifications()
{
    if (IsEnabled()) QXNotifications::CancelAllNotifications();
}

// --- what has come ---------------------------------------------------------------------------------------------------

void NotificationManager::HandleReceivedNotifications(bool isColdStart)
{
    if (!IsEnabled()) return;
    if (auto data = QXNotifications::GetReceivedNotificationData())
        if (auto action = data->find("action"); action != data->end())
            DeepLinkingUtilities::HandleReceivedNotifications(isColdStart, action->second, *data);
    QXNotifications::ClearNotificationBadge();
    QXNotifications::ClearAllReceived();
}
void NotificationManager::OnPause(bool) { HandleReceivedNotifications(false); }

std::string NotificationManager::GetDevicePushNotificationToken()
{
    auto profile = PlayerState::Instance();
    bool isWanted = LungeLegalPlugin::AccessGranted() && IsEnabled() && profile && profile->IsPushNotificationEnabled();
    return isWanted ? QXNotifications::GetPushToken() : "";
}
bool NotificationManager::IsDevicePushNotificationTokenAvailable()
{
    if (!LungeLegalPlugin::AccessGranted() || !WasPrompted()) return false;
    return IsBlocked() || (IsEnabled() && !QXNotifications::GetPushToken().empty());
}

// --- what is kept ----------------------------------------------------------------------------------------------------

void NotificationManager::Event_OnPropertyStoreSave(QXPropertyList* list)
{
    list->AddProperty(kPrompted, m_promptedForNotifications);
}
void NotificationManager::Event_OnPropertyStoreLoad(QXPropertyList* list)
{
    if (list->PropertyValid(kPrompted)) m_promptedForNotifications = list->AsBool(kPrompted);
}

// Older profiles kept the switches in other ways: a flag each, then a dictionary by name.
void NotificationManager::Event_PlayerStateMigrated(PlayerStateWriter* writer, PlayerState* profile, int version)
{
    using enum NotificationType;
    auto& now = writer->PlayerState();
    const PlayerState& old = *profile;
    if (version == 2) {
        if (old->SeenEventRewardPopup) now.SetNotificationEnabled(CollectPrize, old->EventOverNotificationEnabled);
        if (old->SeenTicketsOverPopup) now.SetNotificationEnabled(TicketsRefilled, old->TicketNotificationEnabled);
        if (old->SeenEventNearlyOverPopup)
            now.SetNotificationEnabled(EventIsEnding, old->EventNearlyOverNotificationEnabled);
        now.SetNotificationEnabled(FreeSpriteDrop, old->SpriteNotificationEnabled);
        now.SetNotificationEnabled(PlayReminder, true);
        now.SetDeviceNotificationPromptShown(true);
    }
    if (version == 5) now.SetNotificationEnabled(PushNotifications, true);
    if (version != 7) return;
    for (auto kind : {PlayReminder, GarnetRingReminder}) now.SetNotificationEnabled(kind, true);
    for (auto kind : {PlayReminder, TicketsRefilled, FreeSpriteDrop, EventIsEnding, CollectPrize, PushNotifications}) {
        auto answer = old->NotificationsEnabled.find(std::string(NameOf(kind)));
        if (answer == old->NotificationsEnabled.end()) continue;
        now.SetNotificationEnabled(kind, answer->second);
        if (kind == PlayReminder) now.SetNotificationEnabled(GarnetRingReminder, answer->second);
        now.SetInGameNotificationPromptShown(true);
    }
}

} // namespace Krell

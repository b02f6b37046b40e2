#include "game/menus/settings_page.h"
#include "engine/base/format.h"
#include "engine/base/url.h"
#include "engine/device/actions.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/platform.h"
#include "game/foundation/time_display.h"
#include "game/platform/compliance/age_limit_manager.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/platform/device_utils.h"
#include "game/platform/notification_scheduler.h"
#include "game/platform/social/social_plugin.h"
#include "game/profile/progression/achievement.h"
#include "game/run/global_settings.h"
#include "game/run/presentation/common_audio.h"
#include "game/runscreens/ftue/ftue_manager.h"
#include "game/settings.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/ui/parts.h"
#include "game/vaz/server_dispatch.h"

namespace Velox::UI::Content {

DESCRIBE(SettingsPage, MenuPage)
{
    MEMBERS(m_scrollRect)
    MEMBERS(m_MusicToggle, m_SFXToggle, m_spriteNotification, m_ticketNotification, m_eventOverNotification,
            m_pushNotification, m_playReminderNotification, m_grnReminderNotification, m_krellBoostReminderNotification,
            m_notificationAlert, m_notificationsButton, m_signInPanel, m_OptOutPanel, m_noConnectionHint,
            m_resetTutorialButton, m_VersionText, m_buildNumber, m_AccountNumText, m_supportAddress, ToggleMusicVolume,
            ToggleSfxVolume, ToggleSpriteNotification, ToggleTicketNotification, ToggleEventOverNotification,
            TogglePushNotification, TogglePlayReminder, ToggleGRNReminder, ToggleKrellBoostReminder,
            SetNotificationButtonActive, OpenAppSettings, ReplayTutorial, DisplayAchievements, SendSupportEmail,
            Action_OptOut, Action_SetAgeClicked, Action_PrivacyPolicyClicked, Action_TermsOfUseClicked)
    PRIVATE_MEMBERS(Event_PlayersAgeRangeSet, Event_PlayersAgeSet, Event_PlayerStateLoadComplete)
    READONLY(IsLoggedInToGameCenter, IsLoggedInToGameCenter)
    READONLY(IsLoggedOutOfGameCenter, IsLoggedOutOfGameCenter)
    READONLY(HasLegalDocuments, HasLegalDocuments)
}

using enum Krell::NotificationType;

static bool IsOn(const Ref<Toggle>& toggle) { return toggle && toggle->IsOn(); }
static bool AllowsNotifications() { return !AgeLimitManager::IsFeatureBlocked(FeatureAgeRangeGated::Notifications); }

bool SettingsPage::IsLoggedInToGameCenter() const
{
    return WQPluginSocial::LocalLoggedIn(WQSocialNetworkType::GameCenter);
}

void SettingsPage::OnStart()
{
    MenuPage::OnStart();
    QXEventDispatch::RegisterInterest("PlayersAgeRangeSet", this);
    for (auto* event : {"PlayersAgeSet", "PlayerStateLoadComplete"})
        QXEventDispatch::RegisterInterest(event, this, QXEventDispatch::Priority::Lowest);
    SafeSetActive(m_noConnectionHint, false);
}

void SettingsPage::Show(const Value& parameters)
{
    MenuPage::Show(parameters);
    m_notificationAgeLimit = AllowsNotifications();
    if (auto settings = GlobalSettings::Instance()) {
        if (m_MusicToggle) m_MusicToggle->SetOn(settings->MusicVolume() > 0);
        if (m_SFXToggle) m_SFXToggle->SetOn(settings->SfxVolume() > 0);
    }
    ShowTexts();
    ShowNotifications();
    using Phase = TutorialView::Phase;
    auto& tutorial = TutorialView::Current();
    if (m_resetTutorialButton)
        m_resetTutorialButton->interactable =
            tutorial.IsPhaseComplete(Phase::Tutorial_Gameplay) && tutorial.IsPhaseComplete(Phase::Tutorial_Junction);
    SetNotificationButtonActive(m_notificationAgeLimit);
    ShowSignIn();
    ShowOptOut();
    UpdateNotificationAlert();
    if (auto* place = parameters.As<float>()) StartRoutine(ScrollTo(*place));
    m_pageActive = true;
}

// He comes back from a page that he opened here.
Routine SettingsPage::ScrollTo(float place)
{
    co_await EndOfFrame(); // the list is laid out then
    if (m_scrollRect) m_scrollRect->SetVerticalPosition(place);
}

void SettingsPage::ShowTexts()
{
    auto set = [strings = QXLanguage::Strings()](const Ref<engine::Text>& label, LanguageStringIdentifier id,
                                                 const auto& value) {
        if (label && strings) label->text = Format(strings->GetString(id).value_or(""), value);
    };
    set(m_VersionText, LanguageStringIdentifier::LABEL_SETTINGS_VERSION_NUMBER, VersionIdentifiers::Version());
    int64_t account = ServerDispatch::SafeLocalPlayerID();
    set(m_AccountNumText, LanguageStringIdentifier::LABEL_SETTINGS_ACCOUNT_ID, account);
    if (m_AccountNumText) m_AccountNumText->Owner().SetActive(account >= 0); // he has none without a server
    if (m_supportAddress) m_supportAddress->text = Settings::Text("supportAddress");
    auto server = ServerDispatch::Instance();
    if (m_buildNumber) // with the state of synchronisation, for whoever is asked for help
        m_buildNumber->text =
            server ? Format("{0} ({1})", VersionIdentifiers::BundleVersion(), int(server->GetSynchState()))
                   : VersionIdentifiers::BundleVersion();
}

void SettingsPage::Hide()
{
    PlayerStateWriter("Saving Settings"); // opened and closed: one transaction for whatever the toggles changed
    m_pageActive = false;
    if (m_scrollRect) MenuSystem::Instance().SetCurrentData(m_scrollRect->Position().y);
    MenuPage::Hide();
}

// --- sound -----------------------------------------------------------------------------------------------------------

void SettingsPage::ToggleMusicVolume()
{
    auto settings = GlobalSettings::Instance();
    if (!m_pageActive || !settings || !m_MusicToggle) return;
    settings->ChangeMusicVolume(m_MusicToggle->IsOn() ? 1.f : 0.f);
    CommonAudio::Play(CommonAudio::AudioType::Toggle);
}

void SettingsPage::ToggleSfxVolume()
{
    auto settings = GlobalSettings::Instance();
    if (!m_pageActive || !settings || !m_SFXToggle) return;
    settings->ChangeSfxVolume(m_SFXToggle->IsOn() ? 1.f : 0.f);
    CommonAudio::Play(CommonAudio::AudioType::Toggle);
}

// --- reminders -------------------------------------------------------------------------------------------------------

void SettingsPage::ShowNotifications()
{
    auto profile = PlayerState::Instance();
    if (!profile) return;
    const std::pair<Ref<Toggle>, NotificationType> choices[] = {{m_spriteNotification, FreeSpriteDrop},
                                                                {m_ticketNotification, TicketsRefilled},
                                                                {m_eventOverNotification, EventIsEnding},
                                                                {m_pushNotification, PushNotifications},
                                                                {m_playReminderNotification, PlayReminder},
                                                                {m_grnReminderNotification, GarnetRingReminder},
                                                                {m_krellBoostReminderNotification, KrellBoostReminder}};
    for (auto& [toggle, kind] : choices)
        if (toggle) toggle->SetOn(profile->IsNotificationEnabled(kind));
}

void SettingsPage::Switch(const Ref<Toggle>& toggle, std::initializer_list<NotificationType> kinds)
{
    if (!m_pageActive || !toggle) return;
    for (auto kind : kinds) NotificationScheduler::SetNotificationEnabled(kind, toggle->IsOn());
    UpdateNotificationAlert();
}
void SettingsPage::ToggleSpriteNotification() { Switch(m_spriteNotification, {FreeSpriteDrop}); }
void SettingsPage::ToggleTicketNotification() { Switch(m_ticketNotification, {TicketsRefilled}); }
void SettingsPage::ToggleEventOverNotification() { Switch(m_eventOverNotification, {CollectPrize, EventIsEnding}); }
void SettingsPage::TogglePushNotification() { Switch(m_pushNotification, {PushNotifications}); }
void SettingsPage::TogglePlayReminder() { Switch(m_playReminderNotification, {PlayReminder}); }
void SettingsPage::ToggleGRNReminder() { Switch(m_grnReminderNotification, {GarnetRingReminder}); }
void SettingsPage::ToggleKrellBoostReminder() { Switch(m_krellBoostReminderNotification, {KrellBoostReminder}); }

void SettingsPage::SetNotificationButtonActive(bool setActive)
{
    SafeSetActive(m_notificationsButton,
                  setActive && Platform::AreNotificationsEnabled() && QXNotifications::HasService());
}

void SettingsPage::UpdateNotificationAlert()
{
    bool wantsAny = IsOn(m_spriteNotification) || IsOn(m_ticketNotification) || IsOn(m_eventOverNotification) ||
                    IsOn(m_pushNotification);
    if (m_notificationAlert) m_notificationAlert->SetActive(wantsAny && !QXPlugin::Utils::AreNotificationsEnabled());
}
void SettingsPage::OnPause(bool paused)
{
    if (!paused && m_pageActive) UpdateNotificationAlert(); // he may come from the device's settings
}
void SettingsPage::Event_PlayersAgeRangeSet(PlayerStateWriter*)
{
    if (!m_pageActive) return;
    m_notificationAgeLimit = AllowsNotifications();
    SetNotificationButtonActive(m_notificationAgeLimit);
    ShowSignIn();
}
void SettingsPage::OpenAppSettings() { QXPlugin::Utils::OpenAppSettings(); }

// Whoever is signed in finds the way out here.
void SettingsPage::ShowSignIn()
{
    SafeSetActive(m_signInPanel, WQPluginSocial::IsSocialLoggedIn() || WQPluginSocial::OffersSignIn());
}

// --- the rest --------------------------------------------------------------------------------------------------------

void SettingsPage::ReplayTutorial()
{
    if (auto tutorial = FTUEManager::Instance()) tutorial->ReplayTutorial();
}
void SettingsPage::DisplayAchievements()
{
    if (auto achievements = AchievementsManager::Instance()) achievements->ReportAllProgress();
    WQPluginSocial::DisplayAchievements();
}
void SettingsPage::ShowOptOut()
{
    SafeSetActive(m_OptOutPanel, !Platform::IsVuzuzeVadirivi() && LungeLegalPlugin::CanUserOptOutOfAds());
}
// At another age, his own or another player's, he has chosen nothing yet.
void SettingsPage::Event_PlayersAgeSet(PlayerStateWriter*) { ShowOptOut(); }
void SettingsPage::Event_PlayerStateLoadComplete(PlayerState*) { ShowOptOut(); }
void SettingsPage::Action_OptOut() { LungeLegalPlugin::OptOutAds(); }
void SettingsPage::Action_SetAgeClicked() { DialogSystem::Instance().ShowPage(DialogPageIdentifier::age_gate, true); }

// The kids' edition has these texts on pages of its own.
void SettingsPage::Action_PrivacyPolicyClicked()
{
    if (Platform::IsVuzuzeVadirivi()) return MenuSystem::Instance().MoveToPage(MenuPageIdentifier::privacy);
    m_documents.Open(ComplianceManager::LegalDocumentType::PrivacyPolicy, m_noConnectionHint);
}
void SettingsPage::Action_TermsOfUseClicked()
{
    if (Platform::IsVuzuzeVadirivi()) return MenuSystem::Instance().MoveToPage(MenuPageIdentifier::eula);
    m_documents.Open(ComplianceManager::LegalDocumentType::TermsOfUse, m_noConnectionHint);
}

static std::string EscapeMailAddress(const std::string& address)
{
    auto at = address.rfind('@');
    if (at == std::string::npos) return EscapeUrlPart(address);
    return EscapeUrlPart(address.substr(0, at)) + "@" + EscapeUrlPart(address.substr(at + 1));
}

// What it holds in the kids' edition, TEXT_PRIVACY_5_BODY tells the parents.
void SettingsPage::SendSupportEmail()
{
    bool isChild = LungeLegalPlugin::RestrictedAgeMode(); // everybody in the kids' edition
    std::string adId = isChild ? "" : " \nAdvertisement Id: " + QXPlugin::Utils::GetDeviceAdId();
    std::string body = "Jorrin Krell Version: " + VersionIdentifiers::Version() +
                       " \nAccount Number: " + ToText(ServerDispatch::SafeLocalPlayerID()) + adId +
                       " \nDevice Id: " + QXPlugin::Utils::GetDeviceId() + " \nDevice: " + Device().model +
                       " \nOperating System: " + Device().operatingSystem + " \nPlease add feedback below:\n\n";
    OpenLink("mailto:" + EscapeMailAddress(Settings::Text("supportAddress")) +
             "?subject=" + EscapeUrlPart(Settings::Text("supportSubject")) + "&body=" + EscapeUrlPart(body));
}

} // namespace Velox::UI::Content

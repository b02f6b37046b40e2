// SettingsPage: music and sounds, what the game may remind of, the legal texts, help, the version and the player's
// number.
#pragma once
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "game/menus/legal_links.h"
#include "game/platform/notification_type.h"
#include "game/profile/state/player_state_writer.h"
#include "game/ui/gui_group.h"

namespace Velox::UI::Content {

class SettingsPage : public MenuPage {
    TYPE(SettingsPage)
public:
    void OnStart() override;
    void Show(const Value& parameters = {}) override;
    void Hide() override;
    void OnPause(bool paused) override;

    bool IsLoggedInToGameCenter() const;
    bool IsLoggedOutOfGameCenter() const { return !IsLoggedInToGameCenter(); }
    bool HasLegalDocuments() const { return LungeLegalPlugin::HasLegalDocuments(); }

    // --- for the page's toggles and buttons
    void ToggleMusicVolume();
    void ToggleSfxVolume();
    void ToggleSpriteNotification();
    void ToggleTicketNotification();
    void ToggleEventOverNotification();
    void TogglePushNotification();
    void TogglePlayReminder();
    void ToggleGRNReminder();
    void ToggleKrellBoostReminder();
    void SetNotificationButtonActive(bool setActive);
    void OpenAppSettings();
    void ReplayTutorial(); // in the next run
    void DisplayAchievements();
    void SendSupportEmail();
    void Action_OptOut();
    void Action_SetAgeClicked();
    void Action_PrivacyPolicyClicked();
    void Action_TermsOfUseClicked();

private:
    using NotificationType = Krell::NotificationType;
    Routine ScrollTo(float place);
    void ShowTexts();
    void ShowNotifications();
    void UpdateNotificationAlert();
    void Switch(const Ref<Toggle>& toggle, std::initializer_list<NotificationType> kinds);
    void ShowSignIn();
    void ShowOptOut();
    void Event_PlayersAgeRangeSet(PlayerStateWriter* writer);
    void Event_PlayersAgeSet(PlayerStateWriter* writer);
    void Event_PlayerStateLoadComplete(PlayerState* profile);

    Ref<ScrollView> m_scrollRect;
    Ref<Toggle> m_MusicToggle, m_SFXToggle;
    Ref<Toggle> m_spriteNotification, m_ticketNotification, m_eventOverNotification, m_pushNotification,
        m_playReminderNotification, m_grnReminderNotification, m_krellBoostReminderNotification;
    Ref<SceneObject> m_notificationAlert; // the device blocks what the player wants
    Ref<SceneObject> m_notificationsButton, m_signInPanel, m_OptOutPanel, m_noConnectionHint;
    Ref<Button> m_resetTutorialButton;
    Ref<engine::Text> m_VersionText, m_buildNumber, m_AccountNumText;
    Ref<engine::Text> m_supportAddress;  // for who has no program for mail: nobody can tell whether one opened
    bool m_notificationAgeLimit = false; // his age allows them
    bool m_pageActive = false;           // changes of the toggles are the player's
    LegalLinks m_documents;
};

} // namespace Velox::UI::Content

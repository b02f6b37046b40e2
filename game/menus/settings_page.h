// SettingsPage: music and sounds, the legal texts, the version.
//
// So far: these. Notifications, support, the age and the player's account follow with the systems behind them.
#pragma once
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "game/ui/gui_group.h"

namespace Velox::UI::Content {

class SettingsPage : public MenuPage {
    TYPE(SettingsPage)
public:
    void Show(const Value& parameters = {}) override;
    void Hide() override;

    // For the page's toggles and buttons.
    void ToggleMusicVolume();
    void ToggleSfxVolume();
    void ReplayTutorial(); // in the next run
    void Action_PrivacyPolicyClicked();
    void Action_TermsOfUseClicked();

private:
    Ref<Toggle> m_MusicToggle, m_SFXToggle;
    Ref<engine::Text> m_VersionText;
    bool m_pageActive = false; // changes of the toggles are the player's
};

} // namespace Velox::UI::Content

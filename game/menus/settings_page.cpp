#include "game/menus/settings_page.h"
#include "engine/base/format.h"
#include "game/foundation/language.h"
#include "game/foundation/time_display.h"
#include "game/run/global_settings.h"
#include "game/run/presentation/common_audio.h"
#include "game/runscreens/ftue/ftue_manager.h"
#include "game/ui/page_systems.h"

namespace Velox::UI::Content {

DESCRIBE(SettingsPage, MenuPage)
{
    MEMBERS(m_MusicToggle, m_SFXToggle, m_VersionText, ToggleMusicVolume, ToggleSfxVolume, ReplayTutorial,
            Action_PrivacyPolicyClicked, Action_TermsOfUseClicked)
}

void SettingsPage::Show(const Value& parameters)
{
    MenuPage::Show(parameters);
    if (auto settings = GlobalSettings::Instance()) {
        if (m_MusicToggle) m_MusicToggle->SetOn(settings->MusicVolume() > 0);
        if (m_SFXToggle) m_SFXToggle->SetOn(settings->SfxVolume() > 0);
    }
    if (auto strings = QXLanguage::Strings(); strings && m_VersionText)
        m_VersionText->text =
            Format(strings->GetString(LanguageStringIdentifier::LABEL_SETTINGS_VERSION_NUMBER).value_or(""),
                   VersionIdentifiers::Version());
    m_pageActive = true;
}

void SettingsPage::Hide()
{
    PlayerStateWriter writer("Saving Settings"); // one transaction for whatever the toggles changed
    m_pageActive = false;
    MenuPage::Hide();
}

void SettingsPage::ReplayTutorial()
{
    if (auto tutorial = FTUEManager::Instance()) tutorial->ReplayTutorial();
}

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

// The kids' edition has these texts on pages of its own.
void SettingsPage::Action_PrivacyPolicyClicked() { MenuSystem::Instance().MoveToPage(MenuPageIdentifier::privacy); }
void SettingsPage::Action_TermsOfUseClicked() { MenuSystem::Instance().MoveToPage(MenuPageIdentifier::eula); }

} // namespace Velox::UI::Content

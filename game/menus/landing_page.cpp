#include "game/menus/landing_page.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/platform.h"
#include "game/menus/characters/team_swap_information.h"
#include "game/menus/menu_hud.h"
#include "game/menus/missions/mission_text.h"
#include "game/menus/prompts/interstitial_ads_manager.h"
#include "game/newsletter/email_registration_menu.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/platform/plugin_controller.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/inventory/daily_login_bonus_manager.h"
#include "game/profile/state/player_state.h"
#include "game/run/game_flow.h"
#include "game/runner/team/character_loader.h"
#include "game/runscreens/ftue/ftue_manager.h"
#include "game/store/ads/offerwall.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/vaz/server_dispatch.h"

namespace Velox::UI::Content {

DESCRIBE(LandingPage, MenuPage)
{
    MEMBERS(m_characterSlots, m_emailRegistrationButton, m_offerWallButton, m_useAlternateStartButtons,
            m_standardStartButtons, m_alternateStartButtons, StartGame, StartMission, Action_TryShowOfferWallButton,
            Action_OpenEmailRegistrationMenu)
    PRIVATE_MEMBERS(Event_PlayerStateLoadComplete)
}

static auto Newsletter() { return *QXPluginController::EmailRegistrationPlugin; }

void LandingPage::OnCreate()
{
    MenuPage::OnCreate();
    for (auto& place : Owner().GetAllBelow<SpriteSlotImageSelector>(true))
        if (!place->Owner().Get<FTUEHelper>()) m_spriteSlots.push_back(place);
    RefreshCharacters();
    QXEventDispatch::RegisterInterest("PlayerStateLoadComplete", this, QXEventDispatch::Priority::Lowest);
}

void LandingPage::Show(const Value& parameters)
{
    MenuPage::Show(parameters);
    if (auto bar = MenuHud::IfLoaded()) bar->ShowInbox(); // the leaderboards hide it
    if (m_emailRegistrationButton)
        m_emailRegistrationButton->Owner().SetActive(Newsletter() && Newsletter()->IsButtonVisible());
    if (auto loader = CharacterLoader::Instance()) loader->SetupDefault();
    RefreshCharacters();
    SetupSpriteSlots();
    RefreshMissions();
    if (m_standardStartButtons) m_standardStartButtons->SetActive(!m_useAlternateStartButtons);
    if (m_alternateStartButtons) m_alternateStartButtons->SetActive(m_useAlternateStartButtons);
}

void LandingPage::ShowComplete()
{
    MenuPage::ShowComplete();
    m_speech = StartRoutine(Speak());
}
void LandingPage::OnPause(bool paused)
{
    if (!paused && IsShowing()) StartRoutine(GreetOnNewDay());
}
// Whoever left the game in the phone's memory comes back like at a start.
Routine LandingPage::GreetOnNewDay()
{
    co_await NextFrame(); // everybody has heard that he is back
    co_await Until([] { return DialogSystem::Instance().Empty(); }); // he may have left with one open
    auto bonus = DailyLoginBonusManager::Instance();
    if (!IsShowing() || !bonus || !bonus->IsBonusOpen()) co_return;
    Routines::Stop(m_speech);
    m_speech = StartRoutine(Speak());
}

// What the game has to say by itself comes when the page stands, never over a dialog or the beginning of a run. A prize
// that the player takes while another device's profile is on its way would be one more difference between the two.
Routine LandingPage::Speak()
{
    // When he was asked for his consent, or which of them he wants, that dialog has to close first.
    co_await Until([] {
        return LungeLegalPlugin::AccessGranted() && !ServerDispatch::IsOtherProfileDue() &&
               !DialogSystem::Instance().IsTransitioning();
    });
    if (!ServerDispatch::CanShowDialog() || TryShowEmailRegistrationReward()) co_return;
    if (auto prompts = InterstitialAdsManager::Instance()) prompts->TryShowDialogs();
}

// Another device's may come while the page is open.
void LandingPage::Event_PlayerStateLoadComplete(const Value&)
{
    if (auto loader = CharacterLoader::Instance(); loader && IsShowing()) loader->SetupDefault();
    RefreshCharacters();
    SetupSpriteSlots();
    RefreshMissions();
}

void LandingPage::Hide()
{
    MenuPage::Hide();
    if (MenuSystem::Instance().NextPageID() == int32_t(MenuPageIdentifier::splash))
        OverlaySystem::Instance().HidePage(OverlayPageIdentifier::info);
}

void LandingPage::RefreshCharacters()
{
    auto profile = PlayerState::Instance();
    for (int slot = 0; profile && slot < 3; ++slot) {
        auto character = profile->GetCharacterSlot(slot);
        TeamSwapInformation::UpdateTeam(slot, character);
        if (auto place = m_characterSlots[size_t(slot)]) place->SetCharacter(character);
    }
    SendBelow(Owner(), "OnCharacterChange");
}

void LandingPage::SetupSpriteSlots()
{
    for (auto& place : m_spriteSlots)
        if (place) place->Refresh();
}

// A chain without a mission has hidden its own box, which can't find out any more that there is one.
void LandingPage::RefreshMissions()
{
    for (auto& box : Owner().GetAllBelow<SimpleMissionBox>(true)) box->Refresh(true);
    for (auto& part : Owner().GetAllBelow<MissionText>(true)) part->Setup();
}

bool LandingPage::TryShowEmailRegistrationReward() const
{
    auto newsletter = Newsletter();
    if (Platform::IsVuzuzeVadirivi() || !newsletter || newsletter->IsRewarded() || !newsletter->IsVerified())
        return false;
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::email_registration_reward);
    return true;
}

void LandingPage::Start(RunType type)
{
    auto flow = GameFlow::Instance();
    if (!flow) return;
    CharacterLoader::Instance()->SetRegularCharacterLineUp();
    flow->GameStartSelected(type);
}

void LandingPage::Action_TryShowOfferWallButton()
{
    using Place = OfferwallPlacementLocation;
    if (m_offerWallButton && !Platform::IsVuzuzeVadirivi())
        m_offerWallButton->Owner().SetActive(TapjoyOfferwallManager::OfferwallContentReadyToDisplay(Place::MainMenu));
}
void LandingPage::Action_OpenEmailRegistrationMenu()
{
    MenuSystem::Instance().MoveToPageWithData(MenuPageIdentifier::email_registration, false,
                                              EmailRegistrationMenuParameters{Newsletter()});
}

} // namespace Velox::UI::Content

#include "game/menus/landing_page.h"
#include "game/menus/characters/team_swap_information.h"
#include "game/profile/inventory/daily_login_bonus_manager.h"
#include "game/profile/state/player_state.h"
#include "game/run/game_flow.h"
#include "game/store/vip_manager.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_systems.h"

namespace Velox::UI::Content {

DESCRIBE(LandingPage, MenuPage) { MEMBERS(m_characterSlots, StartGame) }

void LandingPage::Show(const Value& parameters)
{
    MenuPage::Show(parameters);
    RefreshCharacters();
}

// What the game has to say by itself comes one at a time, and never over a dialog.
void LandingPage::ShowComplete()
{
    MenuPage::ShowComplete();
    if (!DialogSystem::Instance().Empty()) return;
    auto bonus = DailyLoginBonusManager::Instance();
    if (bonus && bonus->TryShowDailyLoginBonusScreen()) return;
    if (auto upsell = DailyVipUpsellManager::Instance()) upsell->TryShowVipUpsell();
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

void LandingPage::StartGame()
{
    if (auto flow = GameFlow::Instance()) flow->StartFreeRun();
}

} // namespace Velox::UI::Content

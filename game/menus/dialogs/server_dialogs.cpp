/*
 * Serves the dialogs about an outdated game and about two saved games in conflict.
 * PlayerStateUIQuery reads the same three values from the server's copy and from the profile on
 * the device, for comparison; -1 means that the source object doesn't exist.
 * ServerConflictUIHelper then tells PlayerStateManager which of the two to accept. Nothing is
 * cached, so a value is read anew at each call.
 */
#include "game/menus/dialogs/server_dialogs.h"
#include "engine/base/number.h"
#include "engine/device/actions.h"
#include "game/menus/prompts/rate_us.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/profile/state/player_state_manager.h"

namespace Krell {

DESCRIBE(UpdateGameDialog, Component)
{
    MEMBERS(m_idText, Setup, OpenAppStore)
    PROPERTY(AllowPlayToContinue, AllowPlayToContinue, SetAllowPlayToContinue)
}
DESCRIBE(PlayerStateUIQuery, Component)
{
    READONLY(CloudGoldRings, CloudGoldRings)
    READONLY(CloudGarnetRings, CloudGarnetRings)
    READONLY(CloudXPLevel, CloudXPLevel)
    READONLY(DeviceGoldRings, DeviceGoldRings)
    READONLY(DeviceGarnetRings, DeviceGarnetRings)
    READONLY(DeviceXPLevel, DeviceXPLevel)
}
DESCRIBE(ServerConflictUIHelper, Component) { MEMBERS(SyncCloud, SyncDevice, AccountChanged) }

// --- an old version --------------------------------------------------------------------------------------------------

void UpdateGameDialog::Setup()
{
    m_allowPlayToContinue = false;
    // The label with the id starts hidden.
    if (m_idText) m_idText->Owner().SetActive(false);
}

void UpdateGameDialog::OpenAppStore()
{
    // The store's address comes from RateUs; without it the button does nothing.
    if (auto rating = RateUs::Instance()) OpenLink(rating->StoreURL());
}

// --- two saved games -------------------------------------------------------------------------------------------------

// Comes from outside: what is missing or no number counts as 0.
static int CloudValue(std::string_view key)
{
    auto& copy = PlayerStateManager::Instance()->ConflictDictionary();
    return copy ? ParseSaturated32(copy->ExtractData(key)).value_or(0) : 0;
}

int PlayerStateUIQuery::CloudGoldRings() const { return PlayerStateManager::IsNull() ? -1 : CloudValue("Rings"); }
int PlayerStateUIQuery::CloudGarnetRings() const
{
    if (PlayerStateManager::IsNull()) return -1;
    // Added in 64 bits, since two values near 2147483647 would overflow an int; the sum is then
    // cut to what an int can hold.
    return Saturate<int>(int64_t(CloudValue("GarnetRingsPurchased")) + CloudValue("GarnetRingsFree"));
}
int PlayerStateUIQuery::CloudXPLevel() const
{
    // Levels count from 0 inside and from 1 on the screen: level 4 is shown as 5. DeviceXPLevel
    // adds the same 1, so that both sides can be compared.
    return PlayerStateManager::IsNull() ? -1 : ProgressLadderManager::GetLevelForXp(CloudValue("XP")) + 1;
}

// Hands the profile to the function given, or returns -1 if there is none, as the cloud values do
// without a manager.
template<class F> static int OfProfile(F&& value)
{
    auto profile = PlayerState::Instance();
    return profile ? value(*profile) : -1;
}
int PlayerStateUIQuery::DeviceGoldRings() const
{
    return OfProfile([](auto& profile) { return profile->Rings; });
}
int PlayerStateUIQuery::DeviceGarnetRings() const
{
    return OfProfile([](auto& profile) { return profile.GetGarnetRings(); });
}
int PlayerStateUIQuery::DeviceXPLevel() const
{
    return OfProfile([](auto& profile) { return profile.GetXPLevel() + 1; });
}

void ServerConflictUIHelper::SyncCloud()
{
    // Accepting one side settles the conflict for that copy: the server's here, the device's in
    // SyncDevice. Without a manager neither does anything.
    if (auto profiles = PlayerStateManager::Instance()) profiles->ResolveConflictAcceptServerVersion();
}
void ServerConflictUIHelper::SyncDevice()
{
    if (auto profiles = PlayerStateManager::Instance()) profiles->ResolveConflictAcceptLocalVersion();
}

} // namespace Krell

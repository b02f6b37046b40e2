// CharacterAbilityLevels sells the next level of an ability.
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/profile/characters/character_ability_levels.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/store/vendor.h"
#include "game/ui/confirmed_purchase_helper.h"

namespace Krell {

using Type = CharacterDefines::Type;

// For None both outputs stay as the caller set them. The index is the level the character has now,
// so the step from level 2 to level 3 is sold under index 2.
void CharacterAbilityLevels::CalcNextAbilityProductID(Type character, std::string& productID, int& index) const
{
    if (character == Type::None) return;
    productID = m_characterUpgradeProductIDs;
    index = GetUpgradableLevel(character);
}
// Gives -1 when there is no vendor, no such product, or no price for the present level. Callers
// have to rule that out before they compare or show the amount.
int CharacterAbilityLevels::CalcNextAbilityLevelCost(Type character) const
{
    auto vendor = Vendor::Instance();
    auto product = vendor ? vendor->GetProduct(m_characterUpgradeProductIDs) : nullptr;
    int index = GetUpgradableLevel(character);
    return product && product->GetSupportsProductCostIndex(index) ? product->CalculateCost(index).amount : -1;
}

// Only starts the purchase; the level rises in CompleteLevelUpgrade, once the vendor reports
// success. The check and the price go by character, while the level raised is that of
// characterContent, which travels as Metadata, so the two have to name the same one.
void CharacterAbilityLevels::UpgradeAbility(Type character, Type characterContent, ConfirmOperation confirmCallback)
{
    auto vendor = Vendor::Instance();
    if (!CanUpgrade(character) || !vendor) return;
    PurchaseContext purchase(m_characterUpgradeProductIDs);
    purchase.Metadata = characterContent;
    // Takes the price index from the level at the time of this call, not of the request. The
    // answer is false once this object is gone or the character can't be upgraded any more.
    purchase.Renew = [self = Ref(this), character](PurchaseContext& now) {
        now.PurchaseIndex = self ? self->GetUpgradableLevel(character) : 0;
        return self && self->CanUpgrade(character);
    };
    purchase.Reason = AnalyticsReason::CharacterUpgrade;
    // Stored before the attempt, so that it is in place even if the vendor answers within the
    // call. There is one slot: a later request replaces it.
    m_upgradeConfirmedCallback = std::move(confirmCallback);
    vendor->AttemptPurchase(purchase,
                            [self = Ref(this)](bool success, PlayerStateWriter* writer, VendorContext& context) {
                                return self && self->CompleteLevelUpgrade(success, writer, context);
                            });
}

bool CharacterAbilityLevels::CompleteLevelUpgrade(bool success, PlayerStateWriter* writer, VendorContext& context)
{
    if (!success || !writer) return false;
    auto* character = std::get_if<Type>(&context.Metadata);
    if (character && *character != Type::None) {
        // Has to come first: the test for full upgrade and Announce both look at the level just
        // reached.
        DoUpgradeLevel(*writer, *character);
        // Whoever can't be upgraded right after this step has reached the top with it.
        if (auto stats = PlayerStats::Instance(); stats && !CanUpgrade(*character))
            stats->IncreaseStatBy(PlayerStats::GenericStat::CharactersFullyUpgraded, 1);
        QXEventDispatch::GenerateEvent("OnUpgradeCharacter");
        Announce(*writer, *character);
    }
    if (m_upgradeConfirmedCallback) m_upgradeConfirmedCallback();
    return true;
}

// The first level and those at which he evolves are told; evolving brings experience, too.
void CharacterAbilityLevels::Announce(PlayerStateWriter& writer, Type character)
{
    int level = GetUpgradableLevel(character);
    // Levels count from 0: with 10 of them the last is 9.
    bool isLast = level == GetNumUpgradeLevels(character) - 1;
    bool evolves = level == firstAbilityLockedLevel || level == secondAbilityLockedLevel || isLast;
    ConfirmedPurchaseProperties properties;
    properties.m_character = character;
    properties.m_characterSpriteLabelID = CharacterDefines::GetLocalisedName(character);
    auto vendor = Vendor::Instance();
    auto ladder = ProgressLadderManager::Instance();
    // With experience at its maximum an evolution still opens the dialog, but without the evolve
    // mark, the subtitle and the reward.
    bool bringsXP = evolves && !ProgressLadderManager::HasMaxXP();
    properties.m_evolve = bringsXP;
    if (bringsXP) properties.m_subTitleID = LanguageStringIdentifier::LABEL_EVOLVE_INFO;
    if (bringsXP && vendor && ladder) {
        // One of the three cases holds here, as bringsXP includes evolves, so the first evolution
        // can be the fallback. A level that is both the second locked one and the last pays the
        // second reward.
        int experience = level == secondAbilityLockedLevel ? ladder->CharacterSecondEvolveXP()
                         : isLast                          ? ladder->CharacterFinalEvolveXP()
                                                           : ladder->CharacterFirstEvolveXP();
        // The reward goes through the same writer as the new level.
        vendor->RewardContent(
            RewardContext(Vendor::ProductNames::XPProductName, experience, AnalyticsReason::CharacterUpgrade), writer);
    }
    properties.m_Ability1DescID = CharacterDefines::GetLocalisedUpgradeAbility(character);
    properties.m_Ability1NameID = CharacterDefines::GetLocalisedScoreBonusDescription(character, false, false);
    GetUpgradableMultiplierValue(character, properties.m_upgradeNumber);
    if (level == 1 || evolves) DialogConfirmedPurchaseHelper::OpenDialogConfirmedPurchase(std::move(properties));
}

void CharacterAbilityLevels::DoUpgradeLevel(PlayerStateWriter& writer, Type character)
{
    if (character == Type::None) return;
    CharacterState state;
    // Counts from the level that the price was taken from: sold under index 2, the character gets
    // level 3.
    state.SetUpgradeLevel(GetUpgradableLevel(character) + 1); // a stored one may lie below the first
    writer.PlayerState().SetCharacterState(character, state);
    // Fired after the state is set, so that listeners are told of the new level.
    OnCharacterAbilityLevelsChange.Fire(character, DataOf(character));
}

// Shared by the two methods below, which pass the change as a member function. Unlike
// DoUpgradeLevel it fires no signal, and it checks no limits of its own.
static void ChangeLevel(PlayerStateWriter& writer, Type character, void (CharacterState::*change)())
{
    if (character == Type::None) return;
    auto& profile = writer.PlayerState();
    // A copy: the change reaches the profile only through SetCharacterState.
    auto state = profile.Instance().GetCharacterState(character);
    (state.*change)();
    profile.SetCharacterState(character, state);
}
void CharacterAbilityLevels::UpgradableLevel_Increase(PlayerStateWriter& writer, Type character)
{
    ChangeLevel(writer, character, &CharacterState::IncreaseUpgradeLevel);
}
void CharacterAbilityLevels::UpgradableLevel_Decrease(PlayerStateWriter& writer, Type character)
{
    ChangeLevel(writer, character, &CharacterState::DecreaseUpgradeLevel);
}

} // namespace Krell

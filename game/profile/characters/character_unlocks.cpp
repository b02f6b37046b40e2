/*
 * Keeps the set of unlocked characters as bits of one number in the profile, and decides what a
 * character costs and when he comes free. A purchase starts in PurchaseCharacter, goes through the
 * Vendor and returns to ConfirmPurchaseCharacter, which sets no bit itself but fires OnPurchased
 * with the open writer. UnLock is the way in for a single character, TakeFreeOnes calls it for
 * those who cost nothing, and a new profile starts with Jorrin alone.
 */
#include "game/profile/characters/character_unlocks.h"
#include "game/foundation/event_dispatch.h"
#include "game/platform/analytics/game_analytics_collector.h"
#include "game/profile/characters/character_information.h"
#include "game/profile/progression/player_stats.h"
#include "game/store/vendor.h"
#include "game/views/team_display.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(CharacterUnLocks, SingletonComponent) { MEMBERS(Event_PlayerStateCreated) }

void CharacterUnLocks::OnStart() { QXEventDispatch::RegisterInterest("PlayerStateCreated", this); }

// Id 0 gives 1 and id 3 gives 8. Ids have to be small enough for the bit to fit an int; the
// functions that take a type deal with None before they come here.
static int BitOf(CharacterDefines::Type type) { return 1 << CharacterDefines::GetCharacterID(type); }

bool CharacterUnLocks::GetIsUnlocked(CharacterDefines::Type type)
{
    // The empty slot counts as unlocked, which also keeps TakeFreeOnes and PurchaseCharacter from
    // acting on it.
    if (type == CharacterDefines::Type::None) return true;
    auto profile = PlayerState::Instance();
    return profile && ((*profile)->CharacterUnlocks & BitOf(type));
}

void CharacterUnLocks::UnLock(CharacterDefines::Type type, AnalyticsReason reason, PlayerStateWriter* writer)
{
    auto profile = PlayerState::Instance();
    if (type == CharacterDefines::Type::None || !profile) return;
    // Has to come before the bit is set, or the character would already count as unlocked.
    // Unlocking him again leaves the statistic alone, but the event and the analytics are still
    // sent.
    if (auto stats = PlayerStats::Instance(); stats && !GetIsUnlocked(type))
        stats->IncreaseStatBy(PlayerStats::GenericStat::CharactersUnlocked, 1);
    // Listeners get the caller's writer, which may be null.
    QXEventDispatch::GenerateEvent("OnUnlockCharacter", writer);
    // Read only now: who heard the event may have unlocked another one.
    auto unlock = [type](PlayerStateWriter& open) {
        // If the set was 1 and a listener added 2, adding 4 now gives 7; a value read before the
        // event would give 5 and lose the 2.
        int unlocked = open.PlayerState().Instance()->CharacterUnlocks;
        open.PlayerState().SetCharacterUnlocks(unlocked | BitOf(type));
    };
    // A caller with an open writer has the change made through it; otherwise one is opened just
    // for this.
    if (writer)
        unlock(*writer);
    else
        WithPlayerStateWriter("CharacterUnlocks", unlock);
    GameAnalyticsCollector::UnlockCharacterEvent(type, reason);
}

void CharacterUnLocks::TakeFreeOnes()
{
    // In the lesson one is free for who has spent everything, and has to be bought all the same.
    auto profile = PlayerState::Instance();
    if (!profile || TutorialView::Current().IsPhaseActive(TutorialView::Phase::FTUE_Character_Purchase)) return;
    for (auto& member : EnumOf<CharacterDefines::Type>().Members()) {
        auto type = CharacterDefines::Type(member.value);
        auto record = CharacterDefines::GetCharacterInfo(type);
        // The required level itself is enough, and a character without a record has no level to
        // wait for.
        bool isOpen = !record || profile->GetXPLevel() >= record->m_unlocksAtLevel;
        // A product that can't be found costs -1, not 0, so it isn't given away.
        if (isOpen && !GetIsUnlocked(type) && GetCharacterCost(type) == 0)
            UnLock(type, AnalyticsReason::AutoUnlocked, nullptr);
    }
}

void CharacterUnLocks::Lock(CharacterDefines::Type type)
{
    if (type == CharacterDefines::Type::None) return;
    WithPlayerStateWriter("CharacterUnlocks", [type](PlayerStateWriter& writer) {
        // Clears just this bit: 7 without 2 leaves 5.
        writer.PlayerState().SetCharacterUnlocks(writer.PlayerState().Instance()->CharacterUnlocks & ~BitOf(type));
    });
}
void CharacterUnLocks::ResetCharacterUnlocks(PlayerStateWriter& writer)
{
    // Replaces the whole set instead of adding to it.
    writer.PlayerState().SetCharacterUnlocks(BitOf(CharacterDefines::Type::Jorrin));
}

static int ListPrice(CharacterDefines::Type type)
{
    auto vendor = Vendor::Instance();
    auto product = vendor ? vendor->GetProduct(CharacterDefines::GetProductName(type)) : nullptr;
    return product ? product->CalculateCost(0).amount : -1;
}

// The lesson asks for the cheapest second runner. Who has spent his rings since pays what he has left.
int CharacterUnLocks::GetCharacterCost(CharacterDefines::Type type)
{
    constexpr int MostGiven = 30;
    int price = ListPrice(type);
    auto profile = PlayerState::Instance();
    // With 12 rings a price of 30 drops to 12, and with 50 rings it stays 30. A price of 31 is
    // beyond the help and is asked in full.
    bool isHelped = profile && price <= MostGiven &&
                    TutorialView::Current().IsPhaseActive(TutorialView::Phase::FTUE_Character_Purchase);
    return isHelped ? std::min(price, profile->GetGarnetRings()) : price;
}
bool CharacterUnLocks::CanAffordCharacter(CharacterDefines::Type type)
{
    auto profile = PlayerState::Instance();
    return profile && profile->GetGarnetRings() >= GetCharacterCost(type);
}

static float PriceMultiplier(CharacterDefines::Type type)
{
    int cost = CharacterUnLocks::GetCharacterCost(type), price = ListPrice(type);
    // For a price of 30 and a cost of 12 this is 11.5 / 30, which comes to about 11.5 and is
    // rounded up to 12. A plain 12 / 30 could land a hair above 12 and become 13. The max keeps a
    // cost of 0 at 0, and equal amounts skip the division, so a price of 0 does no harm.
    return cost == price ? 1 : std::max(0.f, float(cost) - 0.5f) / float(price); // what comes out is rounded up
}

void CharacterUnLocks::PurchaseCharacter(CharacterDefines::Type type, bool)
{
    auto vendor = Vendor::Instance();
    if (GetIsUnlocked(type) || !vendor) return;
    PurchaseContext purchase(CharacterDefines::GetProductName(type));
    // The factor is worked out on each call, from the rings and the tutorial phase of that moment,
    // not those at the time of the tap.
    purchase.Renew = [type](PurchaseContext& now) {
        now.PriceMultiplier = PriceMultiplier(type);
        return true;
    };
    purchase.Reason = AnalyticsReason::CharacterPurchase;
    vendor->AttemptPurchase(purchase,
                            [self = Ref(this)](bool success, PlayerStateWriter* writer, VendorContext& context) {
                                return !self || self->ConfirmPurchaseCharacter(success, writer, context);
                            });
}

static Session<Signal<CharacterDefines::Type, PlayerStateWriter&>> s_purchased;
Signal<CharacterDefines::Type, PlayerStateWriter&>& CharacterUnLocks::OnPurchased() { return *s_purchased; }

bool CharacterUnLocks::ConfirmPurchaseCharacter(bool success, PlayerStateWriter* writer, VendorContext& context)
{
    using enum TutorialView::Phase;
    auto* character = std::get_if<CharacterDefines::Type>(&context.Metadata);
    // Nothing is done without success, an open writer and a character in the metadata, yet the
    // answer is true in these cases too.
    if (!success || !writer || !character) return true;
    // Fired before the phase is completed, so listeners that ask for the cost still get the
    // lesson's price.
    OnPurchased().Fire(*character, *writer);
    auto& tutorial = TutorialView::Current();
    if (tutorial.IsPhaseActive(FTUE_Character_Purchase))
        tutorial.CompletePhaseImmediately(FTUE_Character_Purchase, *writer);
    return true;
}

void CharacterUnLocks::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    using Type = CharacterDefines::Type;
    // Jorrin stands at index 1, the same number that ShowInTeam gets below; profile and display
    // have to agree.
    const Type team[] = {Type::None, Type::Jorrin, Type::None};
    ResetCharacterUnlocks(*writer);
    ShowInTeam(1, Type::Jorrin);
    writer->PlayerState().SetCharacterSlots(team);
}

} // namespace Krell

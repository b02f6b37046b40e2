#include "game/profile/characters/character_unlocks.h"
#include "game/foundation/event_dispatch.h"
#include "game/platform/analytics/game_analytics_collector.h"
#include "game/profile/progression/player_stats.h"
#include "game/store/vendor.h"
#include "game/views/team_display.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(CharacterUnLocks, SingletonComponent) { MEMBERS(Event_PlayerStateCreated) }

void CharacterUnLocks::OnStart() { QXEventDispatch::RegisterInterest("PlayerStateCreated", this); }
void CharacterUnLocks::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

static int BitOf(CharacterDefines::Type type) { return 1 << CharacterDefines::GetCharacterID(type); }

bool CharacterUnLocks::GetIsUnlocked(CharacterDefines::Type type)
{
    if (type == CharacterDefines::Type::None) return true;
    auto profile = PlayerState::Instance();
    return profile && ((*profile)->CharacterUnlocks & BitOf(type));
}

void CharacterUnLocks::UnLock(CharacterDefines::Type type, AnalyticsReason reason, PlayerStateWriter* writer)
{
    auto profile = PlayerState::Instance();
    if (type == CharacterDefines::Type::None || !profile) return;
    if (auto stats = PlayerStats::Instance(); stats && !GetIsUnlocked(type))
        stats->IncreaseStatBy(PlayerStats::GenericStat::CharactersUnlocked, 1);
    QXEventDispatch::GenerateEvent("OnUnlockCharacter", writer);
    // Read only now: who heard the event may have unlocked another one.
    auto unlock = [type](PlayerStateWriter& open) {
        int unlocked = open.PlayerState().Instance()->CharacterUnlocks;
        open.PlayerState().SetCharacterUnlocks(unlocked | BitOf(type));
    };
    if (writer)
        unlock(*writer);
    else
        WithPlayerStateWriter("CharacterUnlocks", unlock);
    GameAnalyticsCollector::UnlockCharacterEvent(type, reason);
}

void CharacterUnLocks::Lock(CharacterDefines::Type type)
{
    if (type == CharacterDefines::Type::None) return;
    WithPlayerStateWriter("CharacterUnlocks", [type](PlayerStateWriter& writer) {
        writer.PlayerState().SetCharacterUnlocks(writer.PlayerState().Instance()->CharacterUnlocks & ~BitOf(type));
    });
}
void CharacterUnLocks::ResetCharacterUnlocks(PlayerStateWriter& writer)
{
    writer.PlayerState().SetCharacterUnlocks(BitOf(CharacterDefines::Type::Jorrin));
}

int CharacterUnLocks::GetCharacterCost(CharacterDefines::Type type)
{
    auto vendor = Vendor::Instance();
    auto product = vendor ? vendor->GetProduct(CharacterDefines::GetProductName(type)) : nullptr;
    return product ? product->CalculateCost(0).amount : -1;
}
bool CharacterUnLocks::CanAffordCharacter(CharacterDefines::Type type)
{
    auto profile = PlayerState::Instance();
    return profile && profile->GetGarnetRings() >= GetCharacterCost(type);
}

// The lesson asks for the cheapest second runner. Who has spent his rings since pays what he has left.
static float PriceInLesson(CharacterDefines::Type type)
{
    constexpr int MostGiven = 30;
    int cost = CharacterUnLocks::GetCharacterCost(type), owned = PlayerState::Instance()->GetGarnetRings();
    if (cost <= owned || cost > MostGiven ||
        !TutorialView::Current().IsPhaseActive(TutorialView::Phase::FTUE_Character_Purchase))
        return 1;
    return std::max(0.f, float(owned) - 0.5f) / float(cost); // the price is rounded up
}

void CharacterUnLocks::PurchaseCharacter(CharacterDefines::Type type, bool)
{
    auto vendor = Vendor::Instance();
    if (GetIsUnlocked(type) || !vendor) return;
    PurchaseContext purchase(CharacterDefines::GetProductName(type));
    purchase.Renew = [type](PurchaseContext& now) {
        now.PriceMultiplier = PriceInLesson(type);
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
    if (!success || !writer || !character) return true;
    OnPurchased().Fire(*character, *writer);
    auto& tutorial = TutorialView::Current();
    if (tutorial.IsPhaseActive(FTUE_Character_Purchase))
        tutorial.CompletePhaseImmediately(FTUE_Character_Purchase, *writer);
    return true;
}

void CharacterUnLocks::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    using Type = CharacterDefines::Type;
    const Type team[] = {Type::None, Type::Jorrin, Type::None};
    ResetCharacterUnlocks(*writer);
    ShowInTeam(1, Type::Jorrin);
    writer->PlayerState().SetCharacterSlots(team);
}

} // namespace Krell

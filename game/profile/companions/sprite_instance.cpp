/*
 * Implements the companions a player owns, on top of the catalogue entry and the ability that each
 * refers to. The base class ties a companion to its scene objects during a run and remembers
 * whether its effect shows. A consumable adds a price by rank; a durable one adds a level that
 * rises through purchases. Such a purchase goes from Upgrade to the vendor and comes back through
 * a callback to CompleteUpgrade, where SetLevel changes the level and calls OnChangedFunc so that
 * the profile can follow.
 */
#include "game/profile/companions/sprite_instance.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/companions/sprite_behaviours.h"
#include "game/profile/companions/sprite_database.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/store/vendor.h"

namespace Krell {

DESCRIBE(SpriteInstance, Object) {}
DESCRIBE(ConsumableSpriteInstance, SpriteInstance) {}
DESCRIBE(DurableSpriteInstance, SpriteInstance) {}

// Each subclass passes its parent on to here and keeps it again under its own type, so both must
// be the same entry.
SpriteInstance::SpriteInstance(Ref<Sprite> parent, Ref<SpriteBehaviour> behaviour)
    : m_parent(parent), m_parentBehaviour(behaviour)
{}
SpriteDefinition SpriteInstance::Definition() const
{
    return m_parent ? m_parent->Definition() : SpriteDefinition::CreateEmpty();
}
SpriteDefines::SpriteType SpriteInstance::Type() const
{
    return m_parent ? m_parent->Type() : SpriteDefines::SpriteType::None;
}

Colour SpriteInstance::PrimaryColour() const { return m_parent ? m_parent->PrimaryColour() : Colour(0, 0, 0); }

void SpriteInstance::OnSpriteInstanceLoad(Ref<SceneObject> instance, Ref<SceneObject> activeEffect)
{
    m_inGameInstance = instance;
    m_inGameActiveEffect = activeEffect;
    // The ability may have begun before the scene objects were there; SetEffectActive then
    // recorded the state alone, and the effect takes it over here.
    if (activeEffect) activeEffect->SetActive(m_behaviourActive);
}
void SpriteInstance::OnSpriteInstanceUnload()
{
    m_inGameInstance = m_inGameActiveEffect = nullptr;
    // Left set, the flag would make the next load show the effect before the ability acts.
    m_behaviourActive = false; // the next run shows it anew
}

void SpriteInstance::SetEffectActive(bool active)
{
    if (active == m_behaviourActive) return;
    m_behaviourActive = active;
    if (m_inGameInstance && m_inGameActiveEffect) m_inGameActiveEffect->SetActive(active);
}

// --- consumable ------------------------------------------------------------------------------------------------------

ConsumableSpriteInstance::ConsumableSpriteInstance(Ref<ConsumableSprite> parent, Ref<SpriteBehaviour> behaviour)
    : SpriteInstance(parent, behaviour), m_parent(parent)
{}

int ConsumableSpriteInstance::RingBreakdownValue() const
{
    // Prices attached to the companion's own entry go before the defaults of the database.
    if (auto own = m_parent->Get<SpriteSellPrices>()) return own->GetConsumableSellPrice(m_parent->Rank());
    auto database = SpriteDatabase::Instance();
    return database ? database->GetDefaultConsumeableSpritePrice(m_parent->Rank()) : 0;
}

// --- durable ---------------------------------------------------------------------------------------------------------

DurableSpriteInstance::DurableSpriteInstance(Ref<DurableSprite> parent, Ref<SpriteBehaviour> behaviour,
                                             DurableSpriteData data)
    : SpriteInstance(parent, behaviour), m_level(std::clamp(data.m_level, 0, LastLevel)), m_parent(parent)
{}

const DurableSprite::Recipe* DurableSpriteInstance::GetEvolveRecipe() const
{
    if (IsAdult()) return nullptr;
    // The answer holds for the whole age, not just its last level: level 2 gives the teen recipe,
    // level 7 the adult one. IsInEvolveLevel tells whether the step is due.
    return HasEvolved() ? &m_parent->GetAdultEvolveRecipe() : &m_parent->GetTeenEvolveRecipe();
}

int DurableSpriteInstance::GetAwardedXPForCurrentLevel() const
{
    if (ProgressLadderManager::HasMaxXP()) return 0;
    // Counts for the level just reached, so it must be asked after the step: arriving at 5, 10 or
    // 14 brings XP, arriving at 6 brings none.
    if (m_level == DurableSprite::TeenLevelStart) return m_parent->FirstEvolveAwardedXP();
    if (m_level == DurableSprite::AdultLevelStart) return m_parent->SecondEvolveAwardedXP();
    return IsAtMaxLevel() ? m_parent->MaxLevelAwardedXP() : 0;
}

int DurableSpriteInstance::RingBreakdownValue() const
{
    if (auto own = m_parent->Get<SpriteSellPrices>()) return own->GetDurableSellPrice(m_level);
    auto database = SpriteDatabase::Instance();
    return database ? database->GetDefaultDurableSpritePrice(m_level) : 0;
}

Asset<Picture> DurableSpriteInstance::DisplayImageEvolved() const
{
    return m_parent->DisplayImage(HasEvolved() ? DurableSprite::AdultLevelStart : DurableSprite::TeenLevelStart);
}

void DurableSpriteInstance::SetLevel(int level, PlayerStateWriter& writer)
{
    // The level must change before the call, because the inventory's function packs the companions
    // as they are at that moment. A companion that no inventory holds has no function, and nothing
    // is written. The range isn't checked here: callers pass 0 or GetNextLevel.
    m_level = level;
    if (OnChangedFunc) OnChangedFunc(writer);
}
void DurableSpriteInstance::Reset(PlayerStateWriter& writer) { SetLevel(0, writer); }

// The purchase may end after the companion has gone: sold, or replaced by a loaded profile. Then nothing is taken.
void DurableSpriteInstance::Upgrade()
{
    Upgrade([self = Ref<DurableSpriteInstance>(this)](bool success, PlayerStateWriter* writer, VendorContext& context) {
        return self && self->CompleteUpgrade(success, writer, context);
    });
}
void DurableSpriteInstance::Upgrade(OnPurchaseComplete callback)
{
    if (IsAtMaxLevel()) return; // there is no price for a step beyond
    PurchaseContext purchase(Vendor::ProductNames::SpriteUpgradeProductName);
    purchase.Renew = [self = Ref<DurableSpriteInstance>(this)](PurchaseContext& now) {
        // The present level picks the price: at level 3 the index is 3, for the step to 4. Reading
        // it inside Renew lets a level that has changed since the request count, and a companion
        // that is gone or at the top is refused.
        now.PurchaseIndex = self ? self->m_level : 0;
        return self && !self->IsAtMaxLevel();
    };
    purchase.Reason = AnalyticsReason::SpriteUpgrade;
    if (auto vendor = Vendor::Instance()) vendor->AttemptPurchase(purchase, std::move(callback));
}
void DurableSpriteInstance::EvolvePayInRings(OnPurchaseComplete callback)
{
    // On any other level nothing is bought and the callback isn't called.
    if (IsInEvolveLevel()) Upgrade(std::move(callback));
}

bool DurableSpriteInstance::CompleteUpgrade(bool success, PlayerStateWriter* writer, const VendorContext&)
{
    if (!success) return true;
    // At the last level GetNextLevel returns the same level. The comparison with this value then
    // keeps XP and the count of fully evolved companions from being granted again.
    int before = m_level;
    SetLevel(GetNextLevel(), *writer);
    int xp = m_level == before ? 0 : GetAwardedXPForCurrentLevel();
    if (auto vendor = Vendor::Instance(); vendor && xp > 0)
        vendor->RewardContent(RewardContext(Vendor::ProductNames::XPProductName, xp, AnalyticsReason::SpriteEvolution),
                              *writer);
    auto stats = PlayerStats::Instance();
    // Reads the new level: a step from 4 to 5 counts as an evolution, one from 13 to 14 as fully
    // evolved, and one from 6 to 7 as neither.
    if (stats && EvolvedLastLevel())
        stats->IncreaseStatBy(GenericPlayerStat::SpritesEvolved, 1);
    else if (stats && m_level != before && IsAtMaxLevel())
        stats->IncreaseStatBy(GenericPlayerStat::SpritesFullyEvolved, 1);
    QXEventDispatch::GenerateEvent("OnEvolveSprite");
    return true;
}

} // namespace Krell

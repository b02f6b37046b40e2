// What befalls the runner: power-ups, hits, death and revival.
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/progression/end_run.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/combo.h"
#include "game/run/objects/ring_explosion.h"
#include "game/run/scoring.h"
#include "game/run/unbreakable_combo_controller.h"
#include "game/runner/character/character.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/store/vendor.h"
#include "game/track/run_events.h"
#include "game/track/tracks_manager.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/views/companion_feedback.h"

namespace Velox::Player {

// --- modes of power-ups ----------------------------------------------------------------------------------------------

void Character::AdvanceModes(float seconds)
{
    auto hasEnded = [&](Flags mode, float& timer) { return m_flags.IsSet(mode) && (timer -= seconds) < 0; };
    if (hasEnded(MagnetMode, m_magnetModeTimer)) {
        SetMagnetMode(false, Magnetizer::MagneticObject::All);
        TellRun("OnMagnetEnded");
    }
    if (hasEnded(ShieldMode, m_shieldModeTimer)) SetShieldMode(false);
    if (hasEnded(ScoreDoublerMode, m_scoreDoublerModeTimer)) SetScoreDoublerMode(false);
}

void Character::ExpireModes()
{
    m_magnetModeTimer = m_shieldModeTimer = m_scoreDoublerModeTimer = m_scoreDoublerModeMaxTimeInverse = 0;
}

// At once: he goes, and nobody would tell those who wait for the end.
void Character::EndModes()
{
    ExpireModes();
    AdvanceModes(1);
}

// What a companion with that ability adds to a mode. Its effect is seen as long as the mode lasts.
template<class T> static float ExtraFromCompanion(float (T::*amount)(const SpriteInstance&, bool) const, bool activate)
{
    Ref<SpriteInstance> companion;
    auto ability = SpriteInventory::GetEquippedBehaviour<T>(companion);
    if (!ability) return 0;
    companion->SetEffectActive(activate);
    return ((*ability).*amount)(*companion, false);
}

void Character::SetMagnetMode(bool activate, Magnetizer::MagneticObject kind)
{
    float extra = ExtraFromCompanion(&RingMagnetDurationBehaviour::GetExtraDuration, activate);
    m_flags.Set(MagnetMode, activate);
    if (!activate) return m_animationController.MagnetExpire();
    m_animationController.MagnetCollect();
    TellRun("OnMagnetActivated", kind);
    m_magnetModeTimer = extra + m_parameters->m_magnetModeDuration;
}

void Character::SetShieldMode(bool activate)
{
    float extra = ExtraFromCompanion(&ShieldDurationBehaviour::GetExtraDuration, activate);
    m_flags.Set(ShieldMode, activate);
    SetShieldActive(activate);
    if (!activate) return m_animationController.ShieldExpire();
    m_animationController.ShieldCollect();
    m_shieldModeTimer = extra + m_parameters->m_shieldModeDuration;
}

void Character::SetScoreDoublerMode(bool activate)
{
    float extra = ExtraFromCompanion(&TwoTimesMultiplierDurationBehaviour::GetDurationFactor, activate);
    m_flags.Set(ScoreDoublerMode, activate);
    if (activate) {
        m_animationController.ScoreDoublerCollect();
        m_scoreDoublerModeTimer = extra + m_parameters->m_scoreDoublerModeDuration;
        m_scoreDoublerModeMaxTimeInverse = 1 / m_scoreDoublerModeTimer;
        TellRun("DoubleScoreModeStarted");
    } else {
        m_animationController.ScoreDoublerExpire();
        TellRun("DoubleScoreModeEnded");
    }
}

void Character::SetShieldActive(bool active)
{
    if (m_shieldObject) m_shieldObject->SetActive(active);
}

void Character::BreakShield() { m_shieldModeTimer = std::min(m_shieldModeTimer, m_parameters->m_shieldBreakTime); }

// --- hits ------------------------------------------------------------------------------------------------------------

static void ForgetAvoidedDamage()
{
    if (auto stats = PlayerStats::Instance()) stats->ResetStat(PlayerStat::DamageAvoidedDistance_Run);
}

// Some companions save a part of the rings that fly off.
static void BankDroppedRings(int dropped)
{
    Ref<SpriteInstance> companion;
    auto ability = SpriteInventory::GetEquippedBehaviour<BankDroppedRingsBehaviour>(companion);
    int amount = ability ? int(ability->GetMultiplier(*companion) * float(dropped)) : 0;
    if (amount == 0) return;
    Scoring::Instance()->BankRingsAmount(amount);
    companion->SetEffectActive(true);
    OverlaySystem::Instance().ShowPage(
        OverlayPageIdentifier::sprite_ingame_feedback,
        Value(CompanionFeedback{CompanionFeedback::Deed::BankedRings, companion->DisplayImage(),
                                companion->PrimaryColour(), amount}));
}

void Character::TakeSoftHit(bool tripForwardIfDeath)
{
    ForgetAvoidedDamage();
    BreakCombo(false);
    auto scoring = Scoring::Instance();
    if (IsInShieldMode()) {
        BreakShield();
        DoStumble();
        TellRun("OnShieldHit");
    } else if (!scoring || scoring->CurrentHeldRings() <= 0)
        m_MainTrackMovementController->TriggerDeathState(tripForwardIfDeath);
    else {
        DoStumble();
        RingExplosion::TriggerRingLoss(scoring->CurrentHeldRings());
        BankDroppedRings(scoring->CurrentHeldRings());
        scoring->ResetCurrentHeldRings();
        TellRun("OnRingsLost");
    }
}

void Character::DoStumble()
{
    m_invincibility.SetInvincible(true);
    m_animationController.TriggerStumble();
}

void Character::BreakCombo(bool isDead)
{
    auto combo = Combo::Instance();
    if (!combo) return;
    auto unbreakable = UnbreakableComboController::Instance();
    if (!unbreakable || !unbreakable->CharacterHasUnbreakableCombo(m_characterDefineType)) return combo->BreakCombo();
    if (combo->ComboCount() <= 0 || (isDead && !m_MainTrackMovementController->isAbleToResurrect())) return;
    OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::ingame_combo_protected);
    if (!isDead) return;
    m_animationController.ProtectedCombo();
    if (IsDead()) combo->PauseTimer();
}

// --- death and revival -----------------------------------------------------------------------------------------------

void Character::KillPlayer()
{
    if (!TracksManager::Instance()->IsRunning()) return; // the run has ended already
    IsAlive = false;
    ForgetAvoidedDamage();
    EndRun("End of Run", "Completed");
}

void Character::GenerateOnPlayerDeathEvent()
{
    ForgetAvoidedDamage();
    WithPlayerStateWriter("OnPlayerDeath", [](PlayerStateWriter& writer) { TellRun("OnPlayerDeath", &writer); });
}

void Character::Revive()
{
    ForgetAvoidedDamage();
    m_invincibility.Reset(); // a hit shortly before his death has begun one
    m_invincibility.SetInvincible(true);
    m_invincibility.JustRespawned = true;
    m_MainTrackMovementController->SetReviveCountDown();
    ExpireModes();
    SettleAnew();
}

int Character::MaxNumRevives() const
{
    auto product =
        Vendor::NotNull() ? Vendor::Instance()->GetProduct(Vendor::ProductNames::ReviveProductName) : nullptr;
    int count = 0;
    while (product && product->GetSupportsProductCostIndex(count) && product->GetRawCostValue(count) != -1) ++count;
    return count;
}

int Character::GetReviveCost(int index) const
{
    auto& costs = m_parameters->m_reviveCosts;
    if (index < 0 || index >= MaxNumRevives() || costs.empty()) return 0;
    return costs[std::min(size_t(index), costs.size() - 1)];
}

} // namespace Velox::Player

/*
 * Takes each marker from its registration to a thrown mine. Markers wait in a list sorted along
 * the track; OnFrame moves those within firing distance to the primed list, drops the ones that
 * got too near and tells the animator whether it may fire. FirePrimedMine then takes the nearest
 * primed marker, copies a mine for it and enters that mine in its lane's queue and among the
 * active ones. RemoveMinePosition clears a marker out of whichever stage it has reached.
 */
#include "game/run/boss/boss_vorbald_weapon_controller.h"
#include "engine/render/frame_picture.h"
#include "game/run/boss/boss_loader.h"
#include "game/run/boss/boss_vorbald_behaviour.h"
#include "game/runner/team/current_runner.h"
#include "game/runner/team/team.h"

namespace Krell {

DESCRIBE(BossVorbaldWeaponController, Component)
{
    PRIVATE_MEMBERS(m_permanentMineObjectTemplate, m_interactableMineObjectTemplate, m_mineEmittingBone,
                    m_mineEmittingOffset, m_flight, m_stagingPauseDuration, m_invalidTimeToDodgeMine)
    STATES(m_drawsMarkers)
}

void BossVorbaldWeaponController::OnCreate()
{
    m_movementController = Get<BossMovementController>();
    m_effectController = Get<BossVorbaldEffectsController>();
    m_bossBehaviour = Get<BossVorbaldBehaviour>();
    m_animationController = Get<BossVorbaldAnimationController>();
}

void BossVorbaldWeaponController::OnDestroy()
{
    // The mines stand below the loader's holder and not below the boss, so they wouldn't go with
    // him.
    for (auto& active : m_activeMines)
        if (active.mine) Destroy(active.mine->Owner());
}

// --- markers ---------------------------------------------------------------------------------------------------------

static float ZOf(const Ref<BossMine>& marker) { return marker->Owner().Position().z; }

void BossVorbaldWeaponController::AddMinePosition(BossMine& marker)
{
    float z = ZOf(&marker);
    // Searches from the back, which is short when markers arrive in track order. PrimeMines relies
    // on the sorting. A marker at 20 added to 10, 20, 30 goes in front of the old 20.
    auto place = m_minePositions.end();
    while (place != m_minePositions.begin() && ZOf(*std::prev(place)) >= z) --place;
    m_minePositions.insert(place, &marker);
}

void BossVorbaldWeaponController::RemoveMinePosition(BossMine& marker)
{
    std::erase(m_minePositions, &marker);
    std::erase(m_primedMines, &marker);
    // Backwards, because entries are erased on the way. The mine is copied out first, as
    // DestroyMineController searches this same list.
    for (size_t i = m_activeMines.size(); i-- > 0;) {
        if (m_activeMines[i].marker != &marker) continue;
        auto mine = m_activeMines[i].mine;
        m_activeMines.erase(m_activeMines.begin() + int(i));
        if (mine) DestroyMineController(*mine);
    }
}

void BossVorbaldWeaponController::OnFrame()
{
    auto runner = CurrentRunner();
    if (!runner) return;
    // At a speed of 10 the default times add up to 3.5 seconds, so markers are primed when less
    // than 35 units ahead.
    float speed = runner->CurrentBaseSpeed(), firingDistance = speed * RequiredFiringTime();
    PrimeMines(firingDistance);
    // In the same example the limit is 35 - 10 = 25, which gives the animator about a second to
    // fire. Checking after priming also drops a marker that first turned up nearer than that.
    CheckForInvalidPrimedMines(firingDistance - speed * m_invalidTimeToDodgeMine);
    // Must be set before the two calls below, which read it. While the runner stands still,
    // markers stay primed but none may be fired.
    m_characterIsMoving = runner->CurrentActualSpeed() > 0.001f;
    m_animationController->SetCanFire(HasPrimedMineReady());
    m_animationController->SetCanFireMultiple(HasMultiplePrimedMineReady());
    if (m_drawsMarkers) DrawMarkers();
}

// A chain along those that wait, blue and red in turn, with a cross on each; green from the boss to those that are
// next.
void BossVorbaldWeaponController::DrawMarkers() const
{
    using Drawing::AddLine;
    constexpr Colour kBlue{0, 0, 1}, kRed{1, 0, 0}, kGreen{0, 1, 0};
    for (size_t i = 0; i + 1 < m_minePositions.size(); ++i) {
        Vector3 from = m_minePositions[i]->Owner().Position();
        Colour colour = i % 2 ? kRed : kBlue;
        AddLine(from, m_minePositions[i + 1]->Owner().Position(), colour);
        for (Vector3 axis : {Vector3(1, 0, 0), Vector3(0, 1, 0), Vector3(0, 0, 1)})
            AddLine(from - axis, from + axis, colour);
    }
    for (auto& marker : m_primedMines) AddLine(Owner().Position(), marker->Owner().Position(), kGreen);
}

void BossVorbaldWeaponController::PrimeMines(float distance)
{
    float runner = CurrentRunner()->CurrentPosition().z;
    // Each turn removes the front marker, so the loop ends. With the runner at 100 and a distance
    // of 35, a marker at 95 is discarded, one at 120 is primed and one at 140 stops the search,
    // since all behind it are at least as far.
    while (auto first = GetFirstUnprimedMine()) {
        float ahead = ZOf(first) - runner;
        if (ahead >= distance) return;
        if (ahead < 0)
            KillFirstMine();
        else
            PrimeFirstForFiring();
    }
}

void BossVorbaldWeaponController::PrimeFirstForFiring()
{
    // Copied before the removal, after which the front would be the next marker.
    m_primedMines.push_back(GetFirstUnprimedMine());
    KillFirstMine();
}

void BossVorbaldWeaponController::CheckForInvalidPrimedMines(float distance)
{
    float runner = CurrentRunner()->CurrentPosition().z;
    // If the invalid time exceeds the whole firing time, distance is negative; the limit of 0 then
    // still drops markers behind the runner.
    auto isTooNear = [&](const Ref<BossMine>& marker) { return ZOf(marker) - runner < std::max(0.f, distance); };
    m_primedMines.erase(m_primedMines.begin(), std::ranges::find_if_not(m_primedMines, isTooNear));
}

// --- firing ----------------------------------------------------------------------------------------------------------

void BossVorbaldWeaponController::FirePrimedMine()
{
    auto loader = BossLoader::Instance();
    // Asked again here, because the marker may have been removed or the runner gone since OnFrame
    // gave the animator its permission.
    if (!loader || !m_movementController->Runner() || !HasPrimedMineReady() || !CurrentRunner()) return;
    auto marker = m_primedMines.front();
    bool canReturn = marker->Type() == BossMine::MineType::Interactable;
    auto& source = canReturn ? m_interactableMineObjectTemplate : m_permanentMineObjectTemplate;
    if (!source || !m_mineEmittingBone) return;
    // Only now, so that a missing template or bone leaves the marker primed.
    m_primedMines.erase(m_primedMines.begin());

    auto& object =
        Copy(source->Root(), m_mineEmittingBone->Position(), Quaternion(), loader->ProjectilesHolder().Get());
    auto mine = object.Get<BossMineController>();
    // Queued before StartFiring, because a mine that isn't in the queue is given position 0, as if
    // it were the first.
    AddToStagingQueue(*mine, marker->Lane());
    mine->MineDestination = LightweightTransform(marker->Owner());
    mine->SourceBoss = m_mineEmittingBone;
    mine->SourceBossOffset = m_mineEmittingOffset;
    mine->BossBehaviour = m_bossBehaviour;
    mine->Lane = marker->Lane();
    m_activeMines.push_back({marker, mine});
    mine->StartFiring(m_flight);
    m_effectController->TriggerFiringEffects();
}

void BossVorbaldWeaponController::DestroyMineController(BossMineController& mine, float delay)
{
    std::erase_if(m_activeMines, [&](auto& active) { return active.mine == &mine; });
    // Those behind it in the lane each move up one position, even if the object itself stays for
    // the delay.
    RemoveFromStagingQueue(mine);
    mine.DestroyAfter(delay);
}

// --- the queue -------------------------------------------------------------------------------------------------------

void BossVorbaldWeaponController::AddToStagingQueue(BossMineController& mine, Lane lane)
{
    m_mineStagingQueue.at(size_t(lane)).push_back(&mine);
}
void BossVorbaldWeaponController::RemoveFromStagingQueue(BossMineController& mine)
{
    // Looks through every lane, as the caller doesn't say which one the mine waits in.
    for (auto& queue : m_mineStagingQueue) std::erase(queue, &mine);
}
int BossVorbaldWeaponController::GetPositionInStagingQueue(const BossMineController& mine, Lane lane) const
{
    auto& queue = m_mineStagingQueue.at(size_t(lane));
    auto found = std::ranges::find_if(queue, [&](auto& waiting) { return waiting.Get() == &mine; });
    return found == queue.end() ? 0 : int(found - queue.begin());
}

} // namespace Krell

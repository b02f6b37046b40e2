// BossVorbaldWeaponController: throws the mines that the track's markers ask for, so early that the player can still
// see them fall.
//
// A marker is registered with its segment, primed when the runner will be there soon enough, and fired at the
// animator's word (FirePrimedMine), or dropped when that came too late. The mine waits in the air above its lane,
// behind those that were thrown before it, and falls onto the marker just in time.
#pragma once
#include "game/run/boss/boss_mine.h"
#include "game/run/boss/boss_mine_controllers.h"

namespace Krell {

class BossMovementController;
class BossVorbaldAnimationController;
class BossVorbaldBehaviour;
class BossVorbaldEffectsController;

class BossVorbaldWeaponController : public Component {
    TYPE(BossVorbaldWeaponController)
public:
    using Lane = TrackPiece::Lane;

    void AddMinePosition(BossMine& marker);
    void RemoveMinePosition(BossMine& marker); // with the mine that was thrown at it
    void FirePrimedMine();

    // --- priming
    float RequiredFiringTime() const // seconds before the runner is there
    {
        return m_flight.m_firingDuration + m_flight.m_fallToGroundDuration + m_flight.m_timeToDodgeMine +
               m_stagingPauseDuration;
    }
    bool HasPrimedMineReady() const { return m_characterIsMoving && !m_primedMines.empty(); }
    bool HasMultiplePrimedMineReady() const { return m_characterIsMoving && m_primedMines.size() > 1; }
    void PrimeMines(float distance);                 // all that are nearer than twice the way, but no nearer than it
    void CheckForInvalidPrimedMines(float distance); // drops what is nearer
    const std::vector<Ref<BossMine>>& PrimedMines() const { return m_primedMines; }
    size_t NumActiveMines() const { return m_activeMines.size(); }

    // --- the queue of those that wait in the air
    void AddToStagingQueue(BossMineController& mine, Lane lane);
    void RemoveFromStagingQueue(BossMineController& mine);
    int GetPositionInStagingQueue(const BossMineController& mine, Lane lane) const; // 0 when it isn't there
    void DestroyMineController(BossMineController& mine, float delay = 0);          // forgets it at once

    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    using Markers = std::vector<Ref<BossMine>>;
    struct ActiveMine {
        Ref<BossMine> marker;
        Ref<BossMineController> mine;
    };
    void PrimeFirstForFiring();
    void KillFirstMine() { m_minePositions.erase(m_minePositions.begin()); }
    Ref<BossMine> GetFirstUnprimedMine() const { return m_minePositions.empty() ? nullptr : m_minePositions.front(); }
    void DrawMarkers() const;

    Markers m_minePositions; // not yet primed, by their way along the track
    Markers m_primedMines;   // nearest first
    std::vector<ActiveMine> m_activeMines;
    std::array<std::vector<Ref<BossMineController>>, 3> m_mineStagingQueue; // by lane
    Ref<BossMovementController> m_movementController;
    Ref<BossVorbaldEffectsController> m_effectController;
    Ref<BossVorbaldBehaviour> m_bossBehaviour;
    Ref<BossVorbaldAnimationController> m_animationController;
    bool m_characterIsMoving = true;
    bool m_drawsMarkers = false; // as lines, for those who lay out his track

    Asset<Template> m_permanentMineObjectTemplate, m_interactableMineObjectTemplate;
    Ref<SceneObject> m_mineEmittingBone;
    Vector3 m_mineEmittingOffset;
    MineFlight m_flight;
    float m_stagingPauseDuration = 1;   // seconds for which a mine may have to wait
    float m_invalidTimeToDodgeMine = 1; // seconds; a primed marker that much nearer than it should be is dropped
};

} // namespace Krell

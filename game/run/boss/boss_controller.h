// BossController: the root of a loaded boss, beside the components that make him fly, show himself and throw mines.
#pragma once
#include "game/namespaces.h"

namespace Krell {

class BossMine;
class BossMovementController;
class BossVorbaldBehaviour;
class BossVorbaldEffectsController;
class BossVorbaldWeaponController;

class BossController : public Component {
    TYPE(BossController)
public:
    void Initialise(bool startBehaviour); // else he waits for "StartRunning"

    // The places where mines are to lie, told by the track.
    void AddMinePosition(BossMine& marker);
    void RemoveMinePosition(BossMine& marker);

    Ref<BossVorbaldBehaviour> VorbaldBehaviour() const { return m_vorbaldBoss; }
    Ref<BossVorbaldWeaponController> VorbaldWeaponController() const;
    Ref<BossMovementController> MovementController() const;
    Ref<BossVorbaldEffectsController> EffectsController() const;

private:
    Ref<BossVorbaldBehaviour> m_vorbaldBoss;
};

} // namespace Krell

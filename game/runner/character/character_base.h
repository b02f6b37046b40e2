// CharacterBase: what a team needs of each of its members: his movement, his animation, who he is and whether he rests.
#pragma once
#include "engine/physics/body.h"
#include "game/foundation/character_defines.h"
#include "game/runner/character/animation_controller.h"
#include "game/runner/namespaces.h"
#include "game/track/track_piece.h"

namespace Velox::Player {

class CharacterBase : public Component {
    TYPE(CharacterBase)
public:
    CharacterBase();
    ~CharacterBase() override;

    bool EnableInput() const; // never while the game is paused
    void SetEnableInput(bool enabled) { m_characterInputEnabled = enabled; }
    void SetActive(bool active);
    // Comes running beside the one who runs; in the middle lane: is the one.
    void StartTeamSwap(TrackPiece::Lane lane);

    const std::unique_ptr<MainTrackMovementController> m_MainTrackMovementController;
    CharacterAnimationController m_animationController;
    CharacterDefines::Type m_characterDefineType = CharacterDefines::Type::None; // set with the line-up
    Ref<CharacterSwapController> m_characterSwapController;
    Ref<Body> m_rigidBody;
    bool m_characterInputEnabled = false;
    bool Hibernate = false; // hidden, untouchable, standing still
};

} // namespace Velox::Player

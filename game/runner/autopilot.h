// Autopilot: runs by itself and takes everything that the track offers: forks, tunnels, springs to the rails, the
// grapple beam. It shows the game to whoever builds it (krell --ride) and plays for
// tests and benchmarks.
#pragma once
#include "game/runner/namespaces.h"
#include "game/track/track_piece.h"

namespace Krell {

class Autopilot : public Component {
    TYPE(Autopilot)
public:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

    bool m_startsGame = false;   // and begins a run as soon as it can
    bool m_isInvincible = true;  // else only as good as it steers
    bool m_choosesRunner = true; // in tunnels; else somebody touches the one who goes on

private:
    using Lane = TrackPiece::Lane;
    Routine StartGame();
    static void Learn();
    void Steer(Velox::Player::Character& runner) const;
    void Dodge(Velox::Player::Character& runner) const;
    static Lane WantedLane(const Velox::Player::Character& runner);
};

} // namespace Krell

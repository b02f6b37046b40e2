// Ride: starts a run without the front end, for whoever builds the track: krell --ride. RideCamera follows the runner.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/views/run_view.h"

namespace Krell {

class Ride : public Component {
    TYPE(Ride)
public:
    Routine Start();
    void OnStart() override { StartRoutine(Start()); }

private:
    std::vector<std::string> m_scenes; // loaded one after the other
};

// The run's side of a ride: three members, and a swap in each tunnel in which nobody has to choose.
class RideTeam : public SceneSingleton<RideTeam>, public RunView {
    TYPE(RideTeam)
public:
    bool IsRunnerPaused() const { return m_runnerPaused; } // while the next zone is loaded
    int GetLoadedTeamSize() const override { return 3; }
    int GetPendingTeamSize() const override { return 3; }

    void OnCreate() override;
    void OnDestroy() override;

private:
    Routine SwapTeam();
    void Event_StartTeamSwap() { StartRoutine(SwapTeam()); }
    bool m_runnerPaused = false;
};

class RideCamera : public Component {
    TYPE(RideCamera)
public:
    void OnCreate() override;
    void OnAfterFrame() override;
    void OnDestroy() override;

private:
    void Event_ResetToOrigin(Matrix4 reset);
    // Seen from the runner.
    Vector3 m_offset{0, 3.4f, -5.2f}, m_lookAt{0, 1.1f, 6};
    Vector3 m_offsetBelowBeam{0, 0.6f, -6}; // the beam would hide him
    float m_turnTime = 0.25f; // seconds after which most of a turn is followed
    Quaternion m_heading;
    Vector3 m_currentOffset;
};

} // namespace Krell

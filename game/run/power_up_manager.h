// PowerUpManager: what comes up where a template would like a power-up, and how many premium rings a run, a session and
// a day may bring. Those that were collected are granted when the runner dies and when the run ends.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/foundation/game_clock.h"
#include "game/run/objects/power_up.h"

namespace Krell {

class PlayerState;
class PlayerStateWriter;

class PowerUpManager : public SceneSingleton<PowerUpManager> {
    TYPE(PowerUpManager)
public:
    // --- choices; none: nothing shows up
    std::optional<PowerUp::Type> PickRandomPowerUp(bool isMainTrack, const PowerUp& placement) const;
    std::optional<PowerUp::Type> PickGRNOrBundles();
    // Whether a fixed placement shows up: as often as chance would have brought that type.
    bool CanSpawnNoRandomPowerUp(PowerUp::Type type, bool isMainTrack, const PowerUp& placement);

    // --- premium rings
    void GRNSpawned() { ++m_numGRNSOnTrack; }
    void GRNDespawned() { --m_numGRNSOnTrack; }
    void GRNCollected();
    int GRNCollectedToday() const { return m_numGRNCollectedToday; }
    int GRNMaxPerDay() const { return m_grnMaxPerDay; }
    void BankGarnetRings(PlayerStateWriter& writer); // what this run has brought since the last time

    void OnCreate() override;
    void OnStart() override;

private:
    bool IsGRNCapReached() const;
    void CheckChangeDay();
    void Event_PlayerStateLoadComplete(PlayerState* profile);
    void Event_ResetRunning() { m_numGRNSOnTrack = 0; }
    void Event_StartRunning();
    void Event_OnPlayerDeath(PlayerStateWriter* writer);
    void Event_EndRunning(PlayerStateWriter* writer, const std::string& reason);

    // Chances in percent.
    float m_basePowerUpChancePercent = 5; // of each kind
    float m_grnBaseChancePercent = 5, m_ringsBigBundleChancePercent = 10, m_ringsSmallBundleChancePercent = 15;
    int m_grnMaxPerRun = 2, m_grnMaxPerSession = 5, m_grnMaxPerDay = 10; // with those that still lie on the track

    int m_numGRNSOnTrack = 0, m_numGRNCollectedToday = 0;
    int64_t m_grnGrantedThisRun = 0;
    QXTime::QXDateTime m_lastDaySpawnedGRN; // when that day began
};

} // namespace Krell

// TurboCharger: an extra score multiplier for an hour, earned by watching a video. A run keeps what it started with.
#pragma once
#include "engine/objects/callback_list.h"
#include "game/core/scene_singleton.h"
#include "game/foundation/countdown_start.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class TurboCharger : public SceneSingleton<TurboCharger> {
    TYPE(TurboCharger)
public:
    struct TurboChargePrizes {
        float m_addtionalMultiplier = 2;
        int m_weight = 1;
    };

    bool IsTurboChargerPermittedForThisUser() const; // not in the kids' edition
    bool IsTurboChargeAdReadyForThisUser() const;
    bool HasTurboChargeAdditionalMultiplier() const; // one is running
    float GetCurrentTurboChargeAdditionalMultiplier() const; // 0 without
    TimeSpan GetRemainingTurboChargeTime() const;
    float GetBestMultiplier() const; // among the prizes
    bool IsCurrentTurboChargeAdditionalMultiplierAtMaximum() const;
    float GetRandomTurboChargePrize() const; // the first ones in a fixed order, then by chance
    void WatchAdForTurboCharge();
    bool Reward(bool success, PlayerStateWriter& writer); // the video has ended

    void OnFrame() override;

private:
    TimeSpan Elapsed() const;
    int m_turboChargeDurationInMinutes = 60;
    std::vector<TurboChargePrizes> m_multiplierPrizes;
    std::vector<int> m_prizeWinningSequence; // places among the prizes
    CountdownStart m_begin;                  // of the one that runs
    bool m_turboWasChargeActive = false;
};
RECORD(TurboCharger::TurboChargePrizes, m_addtionalMultiplier, m_weight)

// The same for screens.
class TurboChargerHelper : public Component {
    TYPE(TurboChargerHelper)
public:
    bool IsTurboChargerPermittedForThisUser() const;
    bool IsTurboChargeAdReadyForThisUser() const;
    bool HasInternetConnection() const;
    bool HasTurboChargeAdditionalMultiplier() const;
    float CurrentTurboChargeAdditionalMultiplier() const;
    bool IsCurrentTurboChargeAdditionalMultiplierAtMaximum() const;
    bool IsCurrentTurboChargeAdditionalMultiplierBelowMaximum() const;
    std::string CurrentTurboChargeAdditionalMultiplierString() const; // "+2", or empty
    std::string TurboChargeTimeRemainingString() const;
    std::string BaseGlobalMultiplier() const; // "x3"
    std::string BoostedGlobalMultiplierString() const;

    void OnCreate() override;

private:
    void Event_OnTurboChargeModified();
    CallbackList m_onTurboChargeRewarded, m_onTurboChargeRemoved;
};

} // namespace Krell

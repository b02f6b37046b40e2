// DailyLoginBonusManager: a prize for each day on which the game is played. The days form a calendar that begins anew
// behind its last one; a day without a visit is no day of the calendar.
//
// Whether there is something to claim is decided by the game's clock, once per start and with each new session.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/inventory/daily_login_bonus.h"

namespace Krell {

class DailyLoginBonusManager : public SceneSingleton<DailyLoginBonusManager> {
    TYPE(DailyLoginBonusManager)
public:
    enum class ClaimStatus { claimed, unlocked_claim, locked_claim };

    void Add(DailyLoginBonus& dailyLoginBonus);
    // Days count from 1.
    ClaimStatus GetClaimStatus(const SceneObject* owner, int claimDay) const;
    std::optional<std::vector<std::string>> GetRewardProductIdsForDay(int claimDay) const;
    std::vector<int> GetDailyPrizeTotals() const; // of each day's first prize

    bool IsBonusOpen() const { return !m_bonusClaimedToday; }
    void ClaimBonuses();                 // today's prizes go to the inbox; nothing once that is done
    bool TryShowDailyLoginBonusScreen(); // true when its dialog is on its way
    void WarnAboutUntrustedTime();
    void Debug_FakeLoginYesterday();

    void OnStart() override;

private:
    int ClaimedDays() const; // of this round of the calendar
    Routine TakeTimeOnceTrusted();
    void TakeTime();
    void UpdateTrustedClaimDay();
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
    void Event_PlayerStateLoadComplete(PlayerState* profile);
    void Event_SessionStarted();

    std::vector<Ref<DailyLoginBonus>> m_dailyLoginBonuses; // by their order
    QXTime::QXDateTime m_bootTime;
    bool m_bootTimeValid = false, m_playerStateValid = false, m_bonusClaimedToday = true;
};
ENUM(DailyLoginBonusManager::ClaimStatus, claimed, unlocked_claim, locked_claim)

} // namespace Krell

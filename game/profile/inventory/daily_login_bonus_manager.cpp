#include "game/profile/inventory/daily_login_bonus_manager.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/platform.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/ui/general_information_helper.h"
#include "game/ui/page_identifiers.h"
#include "game/vaz/server_dispatch.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(DailyLoginBonusManager, SingletonComponent)
{
    MEMBERS(Event_PlayerStateCreated, Event_PlayerStateLoadComplete, Event_SessionStarted, Debug_FakeLoginYesterday)
}

void DailyLoginBonusManager::OnStart()
{
    for (auto* event : {"PlayerStateCreated", "PlayerStateLoadComplete", "SessionStarted"})
        QXEventDispatch::RegisterInterest(event, this);
    if (Platform::IsVuzuzeVadirivi())
        TakeTime();
    else
        StartRoutine(TakeTimeOnceTrusted());
}

// --- the calendar

void DailyLoginBonusManager::Add(DailyLoginBonus& dailyLoginBonus)
{
    m_dailyLoginBonuses.push_back(&dailyLoginBonus);
    std::ranges::stable_sort(m_dailyLoginBonuses, {}, [](auto& day) { return day->Order(); });
}

// A later version's calendar may be longer. The player keeps his place there, and here another round goes on.
int DailyLoginBonusManager::ClaimedDays() const
{
    auto profile = PlayerState::Instance();
    int days = int(m_dailyLoginBonuses.size());
    return profile && days > 0 ? std::max((*profile)->LastClaimedDay, 0) % days : 0;
}

DailyLoginBonusManager::ClaimStatus DailyLoginBonusManager::GetClaimStatus(const SceneObject*, int claimDay) const
{
    int claimed = ClaimedDays();
    if (claimed >= claimDay) return ClaimStatus::claimed;
    return claimDay - claimed == 1 ? ClaimStatus::unlocked_claim : ClaimStatus::locked_claim;
}

std::optional<std::vector<std::string>> DailyLoginBonusManager::GetRewardProductIdsForDay(int claimDay) const
{
    if (claimDay < 1 || size_t(claimDay) > m_dailyLoginBonuses.size()) return std::nullopt;
    std::vector<std::string> products;
    for (auto& reward : m_dailyLoginBonuses[size_t(claimDay) - 1]->Rewards()) products.push_back(reward->ProductID());
    return products;
}

std::vector<int> DailyLoginBonusManager::GetDailyPrizeTotals() const
{
    std::vector<int> totals;
    for (auto& day : m_dailyLoginBonuses)
        totals.push_back(day->Rewards().empty() ? 0 : day->Rewards().front()->RewardInteger());
    return totals;
}

// --- claiming

// Prizes and day go into one transaction: a game that is killed here gives all of it or nothing.
void DailyLoginBonusManager::ClaimBonuses()
{
    using TextId = InboxManager::TextId;
    auto inbox = InboxManager::Instance();
    if (m_bonusClaimedToday || !inbox) return;
    m_bonusClaimedToday = true;
    m_bootTime = QXTime::GetCurrentTime(); // behind midnight: a profile loaded anew has to find the bonus claimed
    WithPlayerStateWriter("DailyLoginBonusClaimBonus", [&](PlayerStateWriter& writer) {
        int day = writer.PlayerState().Instance()->LastClaimedDay, days = int(m_dailyLoginBonuses.size());
        if (days > 0)
            for (auto& reward : m_dailyLoginBonuses[size_t(ClaimedDays())]->Rewards())
                inbox->AddItem(TextId::INBOX_DAILY_PRIZE, TextId::INBOX_DAILY_LOGIN, reward->ProductID(),
                               reward->RewardInteger(), writer, AnalyticsReason::DailyPrizeBox);
        bool isLast = day == days - 1 || day == std::numeric_limits<int>::max();
        writer.PlayerState().SetLastClaimDetails(isLast ? 0 : std::max(day, 0) + 1, m_bootTime);
    });
}

bool DailyLoginBonusManager::TryShowDailyLoginBonusScreen()
{
    constexpr auto phase = TutorialView::Phase::FTUE_Run_With_Second_Character;
    if (m_bonusClaimedToday || !TutorialView::Current().IsPhaseComplete(phase)) return false;
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::daily_login_bonus);
    return true;
}

void DailyLoginBonusManager::WarnAboutUntrustedTime()
{
    DialogGeneralInformationHelper::DisplayProperties properties;
    properties.m_titleID = LanguageStringIdentifier::TRUSTED_TIME_TITLE;
    properties.m_informationLabelID = LanguageStringIdentifier::TRUSTED_TIME_INFO;
    properties.m_positiveButtonLabelID = LanguageStringIdentifier::ACTION_OK;
    properties.m_negativeButtonEnabled = properties.m_closeButtonEnabled = false;
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(std::move(properties), true);
}

void DailyLoginBonusManager::Debug_FakeLoginYesterday()
{
    WithPlayerStateWriter("DailyLoginBonusFakeLogin", [&](PlayerStateWriter& writer) {
        auto yesterday = m_bootTimeValid ? m_bootTime : QXTime::GetCurrentTime(); // no server has answered yet
        yesterday.CurrentTime -= TimeSpan::FromDays(1);
        writer.PlayerState().SetLastClaimDetails(writer.PlayerState().Instance()->LastClaimedDay, yesterday);
    });
    m_bonusClaimedToday = false;
}

// --- is there something to claim today?

Routine DailyLoginBonusManager::TakeTimeOnceTrusted()
{
    co_await Until([] { return QXTime::ServerContacted(); });
    TakeTime();
}
void DailyLoginBonusManager::TakeTime()
{
    m_bootTime = QXTime::GetCurrentTime();
    m_bootTimeValid = true;
    UpdateTrustedClaimDay();
}

void DailyLoginBonusManager::UpdateTrustedClaimDay()
{
    m_bonusClaimedToday = true;
    auto profile = PlayerState::Instance();
    if (!m_bootTimeValid || !m_playerStateValid || !profile) return;
    auto& last = (*profile)->LastClaimDate;
    DateTime now = m_bootTime.CurrentTime;
    if (m_bootTime.IsTrustedTime || last.IsTrustedTime)
        m_bonusClaimedToday = now.Date() == last.CurrentTime.Date();
    else
        ServerDispatch::EnsureConnectionNotifyUser();
}

void DailyLoginBonusManager::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    // A day ago, so that the first one can be claimed at once.
    m_bootTime = QXTime::GetCurrentTime();
    auto yesterday = m_bootTime;
    yesterday.CurrentTime -= TimeSpan::FromDays(1);
    writer->PlayerState().SetLastClaimDetails(0, yesterday);
}
void DailyLoginBonusManager::Event_PlayerStateLoadComplete(PlayerState*)
{
    m_playerStateValid = true;
    UpdateTrustedClaimDay();
}
// Phones keep a game in memory for days.
void DailyLoginBonusManager::Event_SessionStarted()
{
    if (m_bootTimeValid) TakeTime();
}

} // namespace Krell

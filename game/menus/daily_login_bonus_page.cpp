#include "game/menus/daily_login_bonus_page.h"
#include "engine/base/format.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/profile/inventory/daily_login_bonus_manager.h"
#include "game/profile/inventory/prize_manager.h"

namespace Krell {

DESCRIBE(DailyLoginBonusPage, Component)
{
    MEMBERS(m_prizeTotalDay1, m_prizeTotalDay2, m_prizeTotalDay3, m_prizeTotalDay4, m_prizeTotalDay5, m_prizeTotalDay6,
            m_prizeTotalDay7, m_prizeTotalDay8, m_prizeLableDay1, m_prizeLableDay2, m_prizeLableDay3, m_prizeLableDay4,
            m_prizeLableDay5, m_prizeLableDay6, m_prizeLableDay7, m_prizeLableDay8, m_onClaimed, m_onLastClaimed)
    MEMBERS(OnShow, SetAllDailyPrizeTotals, ClaimBonuses)
    READONLY(CanClaim, CanClaim)
    READONLY(HasClaimed, HasClaimed)
}
DESCRIBE(DailyLoginBonusEvents, Component)
{
    MEMBERS(m_claimDay, m_OnActivationClaimed, m_OnActivationUnlockedClaim, m_OnActivationLockedClaim)
}
DESCRIBE(DailyLoginBonusPrizeEvent, Component) { MEMBERS(m_claimDay, m_prizeImage, m_prizeDescription) }

void DailyLoginBonusPage::SetAllDailyPrizeTotals()
{
    std::string* captions[] = {&m_prizeLableDay1, &m_prizeLableDay2, &m_prizeLableDay3, &m_prizeLableDay4,
                               &m_prizeLableDay5, &m_prizeLableDay6, &m_prizeLableDay7, &m_prizeLableDay8};
    int* totals[] = {&m_prizeTotalDay1, &m_prizeTotalDay2, &m_prizeTotalDay3, &m_prizeTotalDay4,
                     &m_prizeTotalDay5, &m_prizeTotalDay6, &m_prizeTotalDay7, &m_prizeTotalDay8};
    auto strings = QXLanguage::Strings();
    auto caption = strings ? strings->GetString(LanguageStringIdentifier::LABEL_DAY_NUMBER).value_or("") : "";
    auto calendar = DailyLoginBonusManager::Instance();
    auto prizes = calendar ? calendar->GetDailyPrizeTotals() : std::vector<int>();
    for (size_t i = 0; i < std::size(totals); ++i) {
        *captions[i] = Format(caption, int(i + 1));
        if (i < prizes.size()) *totals[i] = prizes[i];
    }
}

bool DailyLoginBonusPage::CanClaim() const
{
    auto calendar = DailyLoginBonusManager::Instance();
    return calendar && calendar->IsBonusOpen();
}

void DailyLoginBonusPage::ClaimBonuses()
{
    if (!CanClaim()) return;
    auto& calendar = *DailyLoginBonusManager::Instance();
    calendar.ClaimBonuses();
    bool isNew = calendar.GetClaimStatus(&Owner(), 1) != DailyLoginBonusManager::ClaimStatus::claimed;
    (isNew ? m_onLastClaimed : m_onClaimed).Fire();
}

void DailyLoginBonusEvents::OnEnable()
{
    using Status = DailyLoginBonusManager::ClaimStatus;
    auto calendar = DailyLoginBonusManager::Instance();
    if (!calendar) return;
    switch (calendar->GetClaimStatus(&Owner(), m_claimDay)) {
    case Status::claimed: return m_OnActivationClaimed.Fire();
    case Status::unlocked_claim: return m_OnActivationUnlockedClaim.Fire();
    case Status::locked_claim: return m_OnActivationLockedClaim.Fire();
    }
}

void DailyLoginBonusPrizeEvent::OnEnable()
{
    auto calendar = DailyLoginBonusManager::Instance();
    auto products = calendar ? calendar->GetRewardProductIdsForDay(m_claimDay) : std::nullopt;
    if (!products || products->empty()) return;
    if (m_prizeImage) m_prizeImage->picture = PrizeManager::ProductIdToPrizeImage(products->front());
    if (m_prizeDescription) m_prizeDescription->text = PrizeManager::ProductIdToPrizeText(products->front());
}

} // namespace Krell

// The widgets of the dialog with the calendar of daily prizes. Days count from 1.
#pragma once
#include "engine/objects/callback_list.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/namespaces.h"

namespace Krell {

// Its texts bind to these members.
class DailyLoginBonusPage : public Component {
    TYPE(DailyLoginBonusPage)
public:
    void OnShow(const Value&) { SetAllDailyPrizeTotals(); }
    void SetAllDailyPrizeTotals();
    void ClaimBonuses();
    bool CanClaim() const; // what the buttons show: there is something for today
    bool HasClaimed() const { return !CanClaim(); }

    int m_prizeTotalDay1 = 0, m_prizeTotalDay2 = 0, m_prizeTotalDay3 = 0, m_prizeTotalDay4 = 0, m_prizeTotalDay5 = 0,
        m_prizeTotalDay6 = 0, m_prizeTotalDay7 = 0, m_prizeTotalDay8 = 0;
    std::string m_prizeLableDay1, m_prizeLableDay2, m_prizeLableDay3, m_prizeLableDay4, m_prizeLableDay5,
        m_prizeLableDay6, m_prizeLableDay7, m_prizeLableDay8;

private:
    CallbackList m_onClaimed, m_onLastClaimed; // the calendar has begun anew behind its last day
};

// Tells content how its day stands, each time it is switched on.
class DailyLoginBonusEvents : public Component {
    TYPE(DailyLoginBonusEvents)
public:
    void OnEnable() override;

private:
    int m_claimDay = 1;
    CallbackList m_OnActivationClaimed, m_OnActivationUnlockedClaim, m_OnActivationLockedClaim;
};

// Shows its day's first prize. A day that isn't there changes nothing.
class DailyLoginBonusPrizeEvent : public Component {
    TYPE(DailyLoginBonusPrizeEvent)
public:
    void OnEnable() override;

private:
    int m_claimDay = 1;
    Ref<Image> m_prizeImage;
    Ref<Text> m_prizeDescription;
};

} // namespace Krell

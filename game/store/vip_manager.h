// VIP: a time in which the player revives for free once a run, may hold more tickets and gets companions sooner. Who
// grants these things asks here. The status follows the game's clock alone; a period that lies ahead, noted by a wrong
// date, has just begun.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/foundation/property_list.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class VipManager : public SceneSingleton<VipManager> {
    TYPE(VipManager)
public:
    bool IsVip() const; // its first and last moments included
    int CurrentVipTicketCapIncrease() const { return IsVip() ? m_vipTicketCapIncrease : 0; }
    int VipTicketCapIncreaseValue() const { return m_vipTicketCapIncrease; }
    int CurrentVipFreeRevives() const { return IsVip() ? m_vipFreeRevives : 0; }
    static const char* ProductForSale(); // the first one is cheaper
    int SubscriptionDays() const { return m_vipSubscriptionDays; }
    int GetRemainingVIPTimeInSeconds() const;
    DateTime GetExpiryTime() const; // never, without VIP

    // Prolongs the running period or begins one, and fills up the tickets.
    void PurchaseVipMode(int hours, PlayerStateWriter& writer);
    void PurchaseVipModeSubscription(PlayerStateWriter& writer);
    // What is left on another device's profile of so many subscriptions that this one doesn't know.
    void TakeOver(const PlayerState& other, int subscriptions, PlayerStateWriter& writer);

    void OnStart() override;
    void OnFrame() override;

private:
    struct Period {
        DateTime start;
        int hours = 0;
        bool operator==(const Period&) const = default;
    };
    // Bought before the server had told the time: it begins once that is known, and what held before is looked at anew.
    struct Untimed {
        Period before, now; // in the profile
        int hours = 0;
    };
    static Period PeriodOf(const PlayerState& profile);
    static void Write(const Period& period, PlayerState::EditablePlayerState& profile);
    void Prolong(int hours, PlayerState::EditablePlayerState& profile) const;
    void Event_OnPropertyStoreSave(QXPropertyList* list);
    void Event_OnPropertyStoreLoad(QXPropertyList* list);
    std::optional<Untimed> m_untimed;
    int m_vipSubscriptionDays = 30, m_vipTicketCapIncrease = 4, m_vipFreeRevives = 1;
};

// Offers VIP once a day in a dialog.
class DailyVipUpsellManager : public SceneSingleton<DailyVipUpsellManager> {
    TYPE(DailyVipUpsellManager)
public:
    bool TryShowVipUpsell(); // true when the dialog is on its way

private:
    int m_numberRunsBeforeVIPUpsell = 7;
    int m_firstVipUpsellCount = 0; // how many occasions of a day pass before
};

// The status for pages that bind it.
class VipChecker : public Component {
    TYPE(VipChecker)
public:
    static bool IsPlayerVip() { return VipManager::NotNull() && VipManager::Instance()->IsVip(); }
    bool IsVip() const { return IsPlayerVip(); }
    bool IsNotVip() const { return !IsVip(); }
    bool ShowVipUpsell() const;
    std::string VipTime() const; // what is left, as a text; empty without VIP

private:
    void Ignore(bool) {}
    void IgnoreText(std::string) {}
};

} // namespace Krell

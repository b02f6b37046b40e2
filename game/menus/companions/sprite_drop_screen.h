// SpriteDropScreenController: the page of the free companion. It opens when the wait is over, or earlier for a price
// that falls as the wait gets shorter and while there is a place for him.
#pragma once
#include "engine/base/date_time.h"
#include "engine/ui/text.h"
#include "game/store/vendor_context.h"
#include "game/ui/gui_group.h"
#include "game/ui/property_reference.h"

namespace Krell {

class SpriteDropScreenController : public MenuPage {
    TYPE(SpriteDropScreenController)
public:
    static std::string Countdown(TimeSpan left); // "1:02:03", "3:00", "45s"; a wait that is over counts as none

    void OnPressBuyButton();
    void OnPressOpenButton();
    void WarnAboutUntrustedTime();
    void DialogGeneralInformationConfirm(); // back to where the player came from

    const std::string& NextSpriteTimeString() const { return m_nextSpriteTimeString; }
    const std::string& NextSpriteTimeStringVip() const { return m_nextSpriteTimeStringVip; }
    int CurrentPurchaseIndex() const { return m_currentPurchaseIndex; }
    bool ShowVipTimer() const;
    bool IsReady() const;
    // The next opening gives the tutorial's companion, ready or not.
    bool WantDurableFTUESprite() const { return m_wantDurable; }
    void SetWantDurableFTUESprite(bool wanted) { m_wantDurable = wanted; }
    bool WantConsumeableFTUESprite() const { return m_wantConsumable; }
    void SetWantConsumeableFTUESprite(bool wanted) { m_wantConsumable = wanted; }

    void Show(const Value& parameters = {}) override;
    void OnFrame() override;

private:
    bool WantsTutorialCompanion() const { return m_wantDurable || m_wantConsumable; }
    void ShowWait();
    void TakePriceIndex(int index);
    OnPurchaseComplete Completion();

    std::string m_nextSpriteTimeString = "99h 99m 99s", m_nextSpriteTimeStringVip = "99h 99m 99s";
    int m_currentPurchaseIndex = 0;
    bool m_wantDurable = false, m_wantConsumable = false;
    bool m_buying = false; // one drop for one press
    CallbackList m_onOpenBox;
    Ref<SceneObject> m_contentToggle;         // seen while the player waits
    Ref<SceneObject> m_buyButton, m_fullHint; // one of them, as long as he does
    Ref<Text> m_fullText;                     // what would give him a place
    PropertyReference m_vipModeButton;
};

} // namespace Krell

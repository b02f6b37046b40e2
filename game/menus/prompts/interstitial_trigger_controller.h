// A rule that opens a dialog nobody asked for: an offer, the news of an event. It looks whenever its menu page opens or
// closes, or when the landing page has nothing more urgent to say. Rules stand in a scene that stays loaded.
#pragma once
#include "engine/base/date_time.h"
#include "engine/objects/component.h"
#include "game/foundation/long_enumerations.h"
#include "game/foundation/property_list.h"
#include "game/ui/gui_group.h"

namespace Krell {

class Event;

class InterstitialTriggerController : public Component {
    TYPE(InterstitialTriggerController)
public:
    enum class TriggerType { // each set one has to pass
        OnceDaily = 1,
        TimeInterval = 2,
        NumberOfImpressions = 4,
        NumberOfRuns = 8,
        DateInterval = 16,
        EventActive = 32, // allowed by InterstitialTriggerManager
        MinimumRunsToday = 64,
        MinimumRunsSession = 128,
        FacebookLogin = 256,
        OnceSession = 512
    };
    enum class LocationType { PageLocation = 1, AfterDailyBonus = 2 };
    enum class WhenToShow { EnteringPage, LeavingPage };

    // The first rule that fires, or only the one with that id. Never after a level-up: one surprise is enough.
    static bool TryToShowDialog(std::string_view dialogId);

    const std::string& DialogId() const { return m_dialogId; }
    bool CanShow(); // as far as times, runs and showings go
    bool TryToShow(bool nonEvent);
    void SetPermissionToShow(bool value) { m_canShow = value; }
    void SetEventInstance(std::shared_ptr<Event> newEvent) { m_event = std::move(newEvent); }
    bool ShouldDialogBeShownToday(const std::string& key) const;
    bool ShouldDialogBeShownSession() const { return !m_shownSession; }
    void MarkDialogAsShownNow(const std::string& key);

    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

protected:
    virtual bool TryToDisplay_Derived() { return true; }

private:
    bool Has(TriggerType test) const { return int(m_triggerType) & int(test); }
    bool IsTimeRequirementMet() const;
    bool IsRunRequirementMet() const;
    bool IsDateRequirementMet() const;
    bool IsLoginRequirementMet() const;
    bool IsRunsTodayRequirementMet();
    void PageEvent(const MenuPage& page, WhenToShow timing);
    Routine ShowDelayed();

    void Event_MenuSystemPageOpened(MenuPage* page);
    void Event_MenuSystemPageClosing(MenuPage* page);
    void Event_OnPropertyStoreSave(QXPropertyList* properties);
    void Event_OnPropertyStoreLoad(QXPropertyList* properties);

    DialogPageIdentifier m_pageToOpen{};
    TriggerType m_triggerType = TriggerType::OnceDaily;
    bool m_killSwitch = false, m_allowInFtue = false;
    std::string m_dialogId; // names what the profile remembers, and the events that it tells of
    LocationType m_locationType = LocationType::PageLocation;
    MenuPageIdentifier m_location{};
    WhenToShow m_locationTiming{};
    int m_timesToShowTotal = -1, m_minRunCount = -1, m_intervalInRuns = -1;
    int m_intervalInDays = -1;
    float m_intervalInHours = -1, m_intervalInMinutes = -1;                       // the finest one that is set counts
    std::string m_startDate = "12/11/2015 18:11", m_endDate = "18/11/2015 18:11"; // of the device's clock
    int m_minRunsToday = -1, m_minRunsSession = -1;
    bool m_loginCheck = false, m_showAdIfDialogNotShown = false;

    int m_timesShown = 0;
    bool m_shownSession = false, m_canShow = false, m_dataLoaded = false;
    std::shared_ptr<Event> m_event;
    DateTime m_currentDayTracking; // since when runs of "today" are counted
    int64_t m_runCountAtDate = 0;
};
ENUM(InterstitialTriggerController::TriggerType, OnceDaily, TimeInterval, NumberOfImpressions, NumberOfRuns,
     DateInterval, EventActive, MinimumRunsToday, MinimumRunsSession, FacebookLogin, OnceSession)
ENUM(InterstitialTriggerController::LocationType, PageLocation, AfterDailyBonus)
ENUM(InterstitialTriggerController::WhenToShow, EnteringPage, LeavingPage)

// For the dialog with the offer of the day.
class TargettedOfferInterstitialTriggerController : public InterstitialTriggerController {
    TYPE(TargettedOfferInterstitialTriggerController)
protected:
    bool TryToDisplay_Derived() override;
};

} // namespace Krell

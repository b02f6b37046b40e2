/*
 * Tests the rules for when a dialog may come up and opens its page when they pass. Questions come
 * from TryToShowDialog, which walks the list of rules, or from a menu page that opens or closes;
 * both lead to TryToShow. That checks the general switches, the conditions whose trigger type is
 * set and the derived class, then records the showing and starts ShowDelayed, which queues the
 * page. Time, count and run of the last showing lie in the player state under the dialog id, so
 * rules with the same id share them.
 */
#include "game/menus/prompts/interstitial_trigger_controller.h"
#include "engine/app/time.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/menus/dialogs/dialog_content_controller.h"
#include "game/menus/prompts/interstitial_ads_manager.h"
#include "game/menus/prompts/interstitial_trigger_manager.h"
#include "game/platform/analytics/game_analytics_collector.h"
#include "game/platform/compliance/age_limit_manager.h"
#include "game/platform/social/social_plugin.h"
#include "game/profile/events/event.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state_writer.h"
#include "game/store/targetted_offer_manager.h"
#include "game/ui/page_systems.h"
#include "game/util/time_utils.h"
#include "game/views/flow_view.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(InterstitialTriggerController, Component)
{
    MEMBERS(m_pageToOpen, m_triggerType, m_killSwitch, m_allowInFtue, m_dialogId, m_locationType, m_location,
            m_locationTiming, m_timesToShowTotal, m_minRunCount, m_intervalInRuns, m_intervalInDays, m_intervalInHours,
            m_intervalInMinutes, m_startDate, m_endDate, m_minRunsToday, m_minRunsSession, m_loginCheck,
            m_showAdIfDialogNotShown)
    PRIVATE_MEMBERS(Event_MenuSystemPageOpened, Event_MenuSystemPageClosing, Event_OnPropertyStoreSave,
                    Event_OnPropertyStoreLoad)
}
DESCRIBE(TargettedOfferInterstitialTriggerController, InterstitialTriggerController) {}

namespace {

constexpr const char *TimeLastShown = "DialogTimeLastShown_", *TimesShown = "DialogTimesShown_",
                     *RunLastShown = "DialogRunLastShown_";

// OnCreate adds and OnDestroy removes. The order decides which dialog wins when several could be
// shown.
Session<std::vector<Ref<InterstitialTriggerController>>> s_listOfDialogs; // in the order of their creation

// No player state and no entry give the same empty result, which the callers treat as a dialog
// that hasn't been shown.
std::optional<std::string> Stored(const char* what, const std::string& id)
{
    auto profile = PlayerState::Instance();
    if (!profile) return std::nullopt;
    auto& entries = (*profile)->DialogManager;
    auto entry = entries.find(what + id);
    return entry == entries.end() ? std::nullopt : std::optional(entry->second);
}
int64_t StoredCount(const char* what, const std::string& id, int64_t otherwise)
{
    // A missing entry and one that isn't a number both end in the given fallback.
    return Parse<int64_t>(Stored(what, id).value_or("")).value_or(otherwise);
}

bool ReadDate(const std::string& text, DateTime& date)
{
    if (TimeUtils::DateTimeFromString(text, date)) return true;
    QXOutput::LogError("Parsing date failed: " + text + "\nExpected " + TimeUtils::DateTimeStringFormat);
    return false;
}

// A date more than a day ahead comes from a clock that was wrong: waiting for it could take years.
DateTime LastShown(const std::string& id)
{
    auto text = Stored(TimeLastShown, id);
    DateTime date;
    // At noon on the 10th, a stored 11:00 on the 11th is 23 hours ahead and is kept, while noon on
    // the 12th is two days ahead and is dropped. Whatever is dropped or missing becomes the epoch,
    // so long ago that the interval tests take it for a showing in the distant past.
    bool isKnown = text && ReadDate(*text, date) && (date - Time::DeviceLocal()).TotalDays() <= 1;
    return isKnown ? date : TimeUtils::Epoch;
}

int64_t RunsOf(PlayerStat stat) { return PlayerStats::Instance()->GetStat(stat); }
int64_t TotalRuns() { return RunsOf(PlayerStat::NumberOfRuns_TotalProfile); }

// A run that is still being set up counts too, so that no page is queued just before it begins.
bool Runs()
{
    auto& flow = FlowView::Current();
    return flow.IsRunIniting() || flow.IsRunInProgress();
}
// Having no event doesn't count as over, so rules without one aren't stopped by this.
bool IsOver(const std::shared_ptr<Event>& event) { return event && (event->IsDropped() || event->HasExpired()); }

} // namespace

void InterstitialTriggerController::OnCreate()
{
    s_listOfDialogs->push_back(this);
    if (auto manager = InterstitialTriggerManager::Instance()) manager->RegisterDialogTriggers(this);
    // The epoch is more than a day away, so the first question about today's runs starts a new
    // count, unless a load brings a stored date before it.
    m_currentDayTracking = TimeUtils::Epoch;
}
void InterstitialTriggerController::OnStart()
{
    auto adverts = m_showAdIfDialogNotShown ? InterstitialAdsManager::Instance() : nullptr;
    if (adverts) adverts->RegisterForAds(m_dialogId, std::string(NameOf(m_location)));
}
void InterstitialTriggerController::OnEnable()
{
    // Each name belongs to an Event_ method listed in DESCRIBE above. A disabled rule hears of no
    // pages, and neither saves nor loads its count of runs.
    for (auto* event : {"MenuSystemPageOpened", "MenuSystemPageClosing", "OnPropertyStoreSave", "OnPropertyStoreLoad"})
        QXEventDispatch::RegisterInterest(event, this);
}
void InterstitialTriggerController::OnDisable() { QXEventDispatch::UnregisterAllInterests(this); }
void InterstitialTriggerController::OnDestroy() { std::erase(*s_listOfDialogs, Ref(this)); }

// --- who asks --------------------------------------------------------------------------------------------------------

bool InterstitialTriggerController::TryToShowDialog(std::string_view dialogId)
{
    if (TutorialView::Current().LevelUpShownSinceLastRun()) return false;
    // Works on a copy, because creating or destroying a rule changes s_listOfDialogs and would
    // upset a loop over the list itself.
    auto rules = *s_listOfDialogs; // a dialog may bring rules of its own
    for (auto& rule : rules) {
        if (!rule || (!dialogId.empty() && rule->m_dialogId != dialogId)) continue;
        bool isShown = rule->TryToShow(true);
        // With an id, the first rule that has it settles the answer, shown or not. With an empty
        // id the search goes on until a rule shows its dialog.
        if (isShown || !dialogId.empty()) return isShown;
    }
    return false;
}

void InterstitialTriggerController::PageEvent(const MenuPage& page, WhenToShow timing)
{
    // m_locationType is a set of bits, so one rule can answer to a page and to the question after
    // the daily bonus as well.
    if (int(m_locationType) & int(LocationType::PageLocation) && page.Identifier() == NameOf(m_location) &&
        m_locationTiming == timing)
        TryToShow(false);
}
void InterstitialTriggerController::Event_MenuSystemPageOpened(MenuPage* page)
{
    if (page) PageEvent(*page, WhenToShow::EnteringPage);
}
void InterstitialTriggerController::Event_MenuSystemPageClosing(MenuPage* page)
{
    if (page) PageEvent(*page, WhenToShow::LeavingPage);
}

// --- the tests -------------------------------------------------------------------------------------------------------

bool InterstitialTriggerController::TryToShow(bool nonEvent)
{
    using Phase = TutorialView::Phase;
    // A rule for an event needs m_canShow, which ShowDelayed takes back after each showing, and an
    // event that isn't over.
    if (Has(TriggerType::EventActive) && (!m_canShow || IsOver(m_event))) return false;
    if (m_killSwitch) return false;
    if (!m_allowInFtue && !TutorialView::Current().IsPhaseComplete(Phase::FTUE_Events)) return false;
    // Questions from TryToShowDialog come with nonEvent set and reach only rules with the
    // AfterDailyBonus bit. Page events skip this test, as PageEvent has checked the place already.
    if (nonEvent && !(int(m_locationType) & int(LocationType::AfterDailyBonus))) return false;
    if (!CanShow()) return false;
    if (Has(TriggerType::FacebookLogin) && !IsLoginRequirementMet()) return false;
    // The derived class is asked after all other tests, and nothing is recorded when it refuses.
    if (!TryToDisplay_Derived()) return false;
    // Recorded before the page is queued, so a question that comes during the delay of ShowDelayed
    // already finds this showing in the daily, interval and session limits.
    MarkDialogAsShownNow(m_dialogId);
    StartRoutine(ShowDelayed());
    auto page = MenuSystem::Instance().CurrentPage();
    GameAnalyticsCollector::InterstitialShownEvent(m_dialogId, page ? page->Owner().Name() : "");
    return true;
}

// Only conditions whose trigger type is set are tested, and all of those must hold; a rule with
// none of them passes.
bool InterstitialTriggerController::CanShow()
{
    if (Has(TriggerType::OnceDaily) && !ShouldDialogBeShownToday(m_dialogId)) return false;
    if (Has(TriggerType::TimeInterval) && !IsTimeRequirementMet()) return false;
    if (Has(TriggerType::NumberOfRuns) && !IsRunRequirementMet()) return false;
    if (Has(TriggerType::NumberOfImpressions)) {
        // Takes the stored count into m_timesShown, to which MarkDialogAsShownNow then adds one.
        // With a total of 3, a stored 2 still passes and a stored 3 doesn't.
        m_timesShown = Saturate<int>(StoredCount(TimesShown, m_dialogId, 0));
        if (m_timesShown >= m_timesToShowTotal) return false;
    }
    if (Has(TriggerType::DateInterval) && !IsDateRequirementMet()) return false;
    if (Has(TriggerType::MinimumRunsToday) && !IsRunsTodayRequirementMet()) return false;
    if (Has(TriggerType::MinimumRunsSession) && RunsOf(PlayerStat::NumberOfRuns_Session) < m_minRunsSession)
        return false;
    return !Has(TriggerType::OnceSession) || !m_shownSession;
}

// A showing later than now, after the clock was set back, mostly counts as today's.
bool InterstitialTriggerController::ShouldDialogBeShownToday(const std::string& key) const
{
    auto last = LastShown(key), now = Time::DeviceLocal();
    // One larger part is enough. From 31 January to 1 February the day gets smaller but the month
    // larger; from 31 December to 1 January only the year grows.
    return now.Day() > last.Day() || now.Month() > last.Month() || now.Year() > last.Year();
}

bool InterstitialTriggerController::IsTimeRequirementMet() const
{
    auto passed = Time::DeviceLocal() - LastShown(m_dialogId);
    // The first interval above 0 decides, hours before minutes before days: with 12 hours and 3
    // days set, 13 hours are enough. With all three at 0 the rule doesn't pass.
    if (m_intervalInHours > 0) return passed.TotalHours() > m_intervalInHours;
    if (m_intervalInMinutes > 0) return passed.TotalMinutes() > m_intervalInMinutes;
    return m_intervalInDays > 0 && passed.TotalDays() > m_intervalInDays;
}

bool InterstitialTriggerController::IsRunRequirementMet() const
{
    // The fallback -1 stands for a dialog with no recorded run.
    int64_t runs = TotalRuns(), atLast = StoredCount(RunLastShown, m_dialogId, -1);
    bool wasShown = atLast >= 0 && atLast <= runs; // else the number is broken
    // Shown last at run 10 with an interval of 5, the dialog may come again from run 15 on.
    // Without a usable record it waits until the profile has m_minRunCount runs in total.
    return wasShown ? runs - atLast >= m_intervalInRuns : runs >= m_minRunCount;
}

bool InterstitialTriggerController::IsDateRequirementMet() const
{
    if (m_startDate.empty() || m_endDate.empty()) return false;
    DateTime start, end;
    // Both dates are read before either result is tested, so two broken dates give two log
    // entries. An empty date is refused earlier without any.
    bool hasStart = ReadDate(m_startDate, start), hasEnd = ReadDate(m_endDate, end);
    auto now = Time::DeviceLocal();
    // Both ends belong to the interval.
    return hasStart && hasEnd && start <= now && now <= end;
}

// Whoever isn't signed in is asked to: only where he can.
bool InterstitialTriggerController::IsLoginRequirementMet() const
{
    if (!m_loginCheck) return WQPluginSocial::OffersSignIn();
    return WQPluginSocial::IsSocialLoggedIn() && !AgeLimitManager::IsFeatureBlocked(FeatureAgeRangeGated::Social);
}

// The day begins with the first question, not at midnight.
bool InterstitialTriggerController::IsRunsTodayRequirementMet()
{
    auto now = Time::DeviceLocal();
    // If the first question comes at run 40, it starts the count and is refused; with
    // m_minRunsToday at 3 the rule passes from run 43 on. Once the start is more than a day away,
    // the count begins again. The absolute value does the same for a clock set back by more than a
    // day, and until the properties have been loaded every question starts anew.
    if (m_dataLoaded && std::abs((now - m_currentDayTracking).TotalDays()) <= 1)
        return TotalRuns() - m_runCountAtDate >= m_minRunsToday;
    m_currentDayTracking = now;
    m_runCountAtDate = TotalRuns();
    return false;
}

// Runs after the tests of the base class, so the current offer is determined only when the dialog
// could otherwise be shown. No manager, no offer and a blank offer all mean no dialog.
bool TargettedOfferInterstitialTriggerController::TryToDisplay_Derived()
{
    if (!TutorialView::Current().IsPhaseComplete(TutorialView::Phase::FTUE_Run_With_Second_Character)) return false;
    auto offers = TargettedOfferManager::Instance();
    auto* offer = offers ? offers->DetermineCurrentOffer() : nullptr;
    return offer && !offer->isBlank;
}

// --- showing ---------------------------------------------------------------------------------------------------------

void InterstitialTriggerController::MarkDialogAsShownNow(const std::string& key)
{
    ++m_timesShown;
    m_shownSession = true;
    NonCriticalPlayerStateWriter writer;
    auto& profile = writer.PlayerState();
    // Prefix and dialog id form the keys that Stored looks up. Changing either makes a dialog that
    // was shown before look new.
    profile.SetDialogManagerProperty(TimeLastShown + key, TimeUtils::DateTimeToStringInvariant(Time::DeviceLocal()));
    profile.SetDialogManagerProperty(TimesShown + key, ToText(m_timesShown));
    profile.SetDialogManagerProperty(RunLastShown + key, ToText(TotalRuns()));
}

Routine InterstitialTriggerController::ShowDelayed()
{
    // Event and page are kept as they are now, since both may be different when the waits below
    // are over.
    auto event = m_event;
    auto place = MenuSystem::Instance().CurrentPageID();
    co_await Seconds(0.2f);
    if (auto manager = InterstitialTriggerManager::Instance()) manager->CheckDialogTriggers();
    // Comes after CheckDialogTriggers, so the rule ends up lowered whatever that call does to
    // m_canShow.
    m_canShow = false;
    if (Runs()) { // he was quicker, and hears of it when he is back
        auto isBack = [place] {
            auto& menus = MenuSystem::Instance();
            // Being back means no run, open menus and the same page as at the start; on another
            // page the wait goes on.
            return !Runs() && menus.IsOpen() && menus.CurrentPageID() == place;
        };
        co_await Until(isBack);
        // The wait has no time limit, so the event can end during it, and then nothing is queued.
        if (IsOver(event)) co_return;
    }
    // The callback takes copies of the name and the event rather than this, so it doesn't depend
    // on the rule still being there when the page opens.
    DialogSystem::Instance().EnqueuePage(m_pageToOpen, {}, [name = m_dialogId, event](GuiPage& page) {
        if (auto content = page.GetBelow<DialogContentController>(true)) content->SetContent(name, event);
    });
}

// --- the runs of today outlive the program ---------------------------------------------------------------------------

void InterstitialTriggerController::Event_OnPropertyStoreSave(QXPropertyList* properties)
{
    if (!Has(TriggerType::MinimumRunsToday)) return;
    // Date and run count belong together: the count of today's runs is the total minus
    // m_runCountAtDate, and holds only for the day that began at this date.
    properties->AddProperty("DialogDateTracked" + m_dialogId,
                            TimeUtils::DateTimeToStringInvariant(m_currentDayTracking));
    properties->AddProperty("RunCountAtDate" + m_dialogId, ToText(m_runCountAtDate));
}

void InterstitialTriggerController::Event_OnPropertyStoreLoad(QXPropertyList* properties)
{
    m_dataLoaded = true;
    if (!Has(TriggerType::MinimumRunsToday)) return;
    auto date = properties->AsString("DialogDateTracked" + m_dialogId);
    DateTime read = m_currentDayTracking;
    // No stored date means the epoch, so the next question starts a new day. A stored date that
    // can't be read leaves the present one alone.
    if (!date || ReadDate(*date, read)) m_currentDayTracking = date ? read : TimeUtils::Epoch;
    auto runs = "RunCountAtDate" + m_dialogId;
    // Falling back on the total makes today's runs begin at 0; falling back on 0 would count every
    // run of the profile as played today.
    m_runCountAtDate = properties->PropertyValid(runs) ? properties->AsLong(runs) : TotalRuns();
}

} // namespace Krell

#include "game/menus/events/event_progress.h"
#include "engine/app/time.h"
#include "game/foundation/language_string_identifier.h"
#include "game/menus/events/event_prize.h"
#include "game/menus/themes/event_screen_themes.h"
#include "game/profile/events/events_controller.h"
#include "game/ui/parts.h"

namespace Krell {

using Classification = Event::Classification;

DESCRIBE(EventProgress, Component)
{
    MEMBERS(m_progress, m_labelText, m_percentageText, m_percentage, m_completed, m_inProgressCircle, m_completedCircle,
            m_dailyIcon, m_progressIcon, m_globalIcon, m_rewardProgressMarkerTemplate, m_rewardProgressMarkerParent,
            Refresh)
    READONLY(NumEventProgressRewards, NumEventProgressRewards)
}
DESCRIBE(EventPrizebox, Component)
{
    MEMBERS(m_prizeIdx, m_locked, m_unlocked, m_boxTag, m_fill, m_prizeImage, m_prizeText, m_percentage, m_progress,
            m_inProgressNumber, m_completedNumber, m_rewardNumber, Setup)
}

// During a run it is the run's event, whatever the menus showed before.
static std::shared_ptr<Event> EventInQuestion()
{
    auto& running = *EventsController::m_lastActiveEvent;
    if (running && running->Enrolled()) return running;
    for (auto* event : {&*EventsController::m_shownEvent, &*EventsController::m_eventRunEnded})
        if (*event) return *event;
    return running;
}

// A bar fills before the player's eyes, also while the game is paused.
static void Fill(const Ref<Image>& bar, float reached)
{
    if (bar && bar->fill != reached) bar->fill = std::min(reached, bar->fill + 1.4f * Time::UnscaledDelta());
}
static void ShowEmpty(const Ref<Image>& bar)
{
    if (bar) bar->fill = 0;
}

// --- the bar ---------------------------------------------------------------------------------------------------------

float EventProgress::RewardProgress(const Event& event)
{
    int count = event.GetNumProgressRewards();
    double part = event.PercentageComplete() / 100, target = double(event.Target()), reached = 0;
    if (count == 0 || target <= 0) return 0;
    for (int i = 0; i < count; ++i) {
        double next = event.GetProgressReward(i)->Threshold() / target;
        if (part <= next) {
            double within = next > reached ? std::clamp((part - reached) / (next - reached), 0.0, 1.0) : 1;
            return float((i + within) / count);
        }
        reached = next;
    }
    return 1;
}

int EventProgress::NumEventProgressRewards() const
{
    auto event = EventInQuestion();
    return event ? event->GetNumProgressRewards() : 0;
}

void EventProgress::OnEnable()
{
    ShowEmpty(m_progress);
    Refresh();
}
void EventProgress::OnFrame() { Fill(m_progress, m_reached); }

void EventProgress::Refresh()
{
    auto event = EventInQuestion();
    if (!event) return;
    m_reached = RewardProgress(*event);
    ShowMarkers(event);
    Write(m_labelText, event->Info());
    ShowPercentage(*event);
    auto kind = event->EventClassification();
    SafeSetActive(m_dailyIcon, kind == Classification::Daily);
    SafeSetActive(m_progressIcon, kind == Classification::Progress);
    SafeSetActive(m_globalIcon, kind == Classification::Global);
}

void EventProgress::ShowPercentage(const Event& event)
{
    float percentage = event.PercentageComplete();
    bool isComplete = percentage >= 100;
    SafeSetActive(m_completed, isComplete);
    SafeSetActive(m_completedCircle, isComplete);
    SafeSetActive(m_percentage, !isComplete);
    SafeSetActive(m_inProgressCircle, !isComplete);
    Write(m_percentageText, TextOf(LanguageStringIdentifier::LABEL_PROGRESS_PERCENTAGE, int(percentage)));
}

void EventProgress::ShowMarkers(const std::shared_ptr<Event>& event)
{
    if (!m_rewardProgressMarkerTemplate || !m_rewardProgressMarkerParent) return;
    int count = event->GetNumProgressRewards();
    if (m_lastEventProcessed != event || int(m_rewardProgressMarkers.size()) != count) {
        for (auto& marker : m_rewardProgressMarkers) Destroy(marker);
        m_rewardProgressMarkers.clear();
        for (int i = 0; i < count; ++i) {
            auto& marker = Copy(m_rewardProgressMarkerTemplate, m_rewardProgressMarkerParent.Get());
            if (auto number = marker.Get<EventRewardProgressMarker>()) number->SetRewardIndex(i + 1);
            m_rewardProgressMarkers.push_back(&marker);
        }
        m_lastEventProcessed = event;
    }
    for (int i = 0; i < count; ++i) {
        auto& marker = *m_rewardProgressMarkers[size_t(i)];
        float place = float(i + 1) / float(count);
        auto& rect = *marker.GetRect();
        rect.SetAnchors({place, rect.AnchorMin().y}, {place, rect.AnchorMax().y});
        bool isAwarded = event->IsProgressRewardAwarded(i);
        SafeSetActive(marker.FindChild("Complete Fill"), isAwarded);
        SafeSetActive(marker.FindChild("In Progress Fill"), !isAwarded);
    }
}

// --- a prize ---------------------------------------------------------------------------------------------------------

void EventPrizebox::SetPrize(int index)
{
    m_prizeIdx = index;
    Setup();
}

void EventPrizebox::OnEnable()
{
    m_refreshed = false;
    ShowEmpty(m_fill);
}
void EventPrizebox::OnFrame()
{
    if (!std::exchange(m_refreshed, true)) Setup();
    Fill(m_fill, m_reached);
}

void EventPrizebox::Setup()
{
    auto event = EventInQuestion();
    int index = m_prizeIdx < 0 && event ? event->GetNumProgressRewards() - 1 : m_prizeIdx;
    auto* reward = event ? event->GetProgressReward(index) : nullptr;
    Owner().SetActive(reward != nullptr);
    if (!reward) return;

    bool isAwarded = event->IsProgressRewardAwarded(index);
    SafeSetActive(m_locked, !isAwarded);
    SafeSetActive(m_unlocked, isAwarded);
    int64_t threshold = reward->Threshold(), target = event->Target(),
            progress = std::clamp<int64_t>(event->Progress(), 0, threshold);
    if (m_percentage) m_percentage->FormatString(target > 0 ? int(threshold * 100 / target) : 0);
    Write(m_progress, NumberText(progress) + "/" + NumberText(threshold));
    m_reached = threshold > 0 ? float(double(progress) / double(threshold)) : 1;

    auto prize = reward->GetTopPrize();
    if (m_prizeImage.IsValid()) m_prizeImage.Set(EventPrize::Image(prize));
    if (m_prizeText.IsValid()) m_prizeText.Set(EventPrize::Name(prize));
    SafeSetActive(m_boxTag, prize.Quantity > 1);
    if (auto tag = m_boxTag && prize.Quantity > 1 ? m_boxTag->GetBelow<Text>(true) : nullptr)
        tag->text = EventPrize::HowMany(prize);
    for (auto* number : {&m_inProgressNumber, &m_completedNumber, &m_rewardNumber})
        Write(*number, ToText(m_prizeIdx + 1));
}

} // namespace Krell

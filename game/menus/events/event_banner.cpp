/*
 * Draws one event's banner from the event's present state and keeps it current frame by frame.
 * Refresh first works out the state; when that differs from the last one, the visible parts and
 * the theme's colours are set again, and afterwards title, ranking, progress and prize are
 * rewritten. That order matters, because the change of state hides both ranking and progress and
 * decides which time label is active. Resetting the remembered state to None is what forces a full
 * redraw, both for a new event and on enabling.
 */
#include "game/menus/events/event_banner.h"
#include "engine/app/time.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/localised_text.h"
#include "game/foundation/text_of.h"
#include "game/menus/events/event_info.h"
#include "game/menus/events/event_prize.h"
#include "game/profile/state/player_state.h"
#include "game/ui/parts.h"
#include "game/util/string_extensions.h"

namespace Krell {

using Classification = Event::Classification;

DESCRIBE(EventBanner, Component)
{
    MEMBERS(m_eventSpecialImage, m_prizeImage, m_bannerBackgroundImage, m_bannerImage, m_insertImage, m_fill,
            m_rankingPanel, m_dailyIcon, m_globalIcon, m_progressIcon, m_rankingIcon)
    MEMBERS(m_boxTagText, m_titleText, m_eventLabelText, m_timeLeftLabelText, m_timeStartLabelText, m_rankText,
            m_totalText, m_prizeTextLabel, m_prizeText)
    MEMBERS(m_boxTag, m_timeLeftLabel, m_timeStartLabel, m_progress, m_progressLabel, m_rankingProgressLabel, m_ranking,
            m_runButton, m_infoButton, m_calculatingRibbon, m_comingSoonRibbon, m_finishedRibbon,
            m_lockedUntilLevelRibbon, m_EventIconParant, m_prizeInfoParant)
    MEMBERS(m_runnerNeededRibbon, m_runnerNeeded, m_finishingSoonCurve, m_eventStateToThemeMapping,
            ShowEventInfo)
}
DESCRIBE(EventLevelLockedInfo, Component) { MEMBERS(UpdateRequiredLevel) }

static void Paint(const Ref<Text>& text, Colour colour)
{
    // The alpha stays as it is, because it belongs to the flashing time text: UpdateContent sets
    // it before the theme is applied, and a theme's alpha would undo that.
    if (text) text->colour = {colour.r, colour.g, colour.b, text->colour.a};
}
static void PaintText(const Ref<SceneObject>& object, Colour colour)
{
    if (object) Paint(object->Get<Text>(), colour);
}

// --- its state -------------------------------------------------------------------------------------------------------

EventBanner::EventBannerState EventBanner::StateOf(const Event* event)
{
    // The order decides between overlapping cases: an event the player isn't eligible for reads as
    // NotEligible even when it has finished or not begun. None and CalculatingRewards are never
    // returned from here.
    if (!event) return Active;
    if (!event->IsEligible()) return NotEligible;
    if (event->HasFinished()) return Finished;
    if (!event->HasStarted()) return NotStarted;
    // With 45 minutes left it is FinishingSoon, with exactly 60 still Active. A remaining time
    // below zero also lands in FinishingSoon as long as the event doesn't count as finished.
    return event->TimeRemaining().TotalMinutes() < 60 ? FinishingSoon : Active;
}

void EventBanner::Setup(std::shared_ptr<Event> event)
{
    m_myEvent = std::move(event);
    // Without this a new event in the same state as the old one would keep the old one's theme and
    // ribbons.
    m_previousState = None;
    Refresh();
    Owner().SetActive(bool(m_myEvent));
    if (!m_myEvent) return;
    auto kind = m_myEvent->EventClassification();
    SafeSetActive(m_dailyIcon, kind == Classification::Daily);
    SafeSetActive(m_globalIcon, kind == Classification::Global);
    SafeSetActive(m_progressIcon, kind == Classification::Progress);
    SafeSetActive(m_rankingIcon, kind == Classification::Ranking);
}

void EventBanner::OnFrame()
{
    m_flashTime += Time::Delta();
    // The flash time runs from 0 to 1 and keeps its remainder, so 1.02 goes on at 0.02 and a long
    // frame that reaches 2.3 goes on at 0.3.
    if (m_flashTime > 1) m_flashTime -= std::floor(m_flashTime);
    Refresh();
}

void EventBanner::Refresh()
{
    // This has to come first: it hides ranking and progress, one of which is shown again below,
    // and RefreshTitle looks at the time labels that it switches.
    UpdateContent(m_myEvent, StateOf(m_myEvent.get()));
    if (!m_myEvent) return;
    RefreshTitle();
    RefreshRanking();
    RefreshProgress();
    RefreshPrize();
}

void EventBanner::UpdateContent(const std::shared_ptr<Event>& event, EventBannerState state)
{
    // An unchanged state needs no new parts or colours; only the flashing goes on.
    if (state == m_previousState) return state == FinishingSoon ? Flash() : void();
    m_previousState = state;
    ShowParts(state);
    if (state == NotEligible && event) ShowWhatIsMissing(*event);
    // Flashing may have left the text half faded, so it becomes fully visible again before the
    // next state takes over.
    if (m_timeLeftLabelText) m_timeLeftLabelText->colour.a = 1;
    if (state == FinishingSoon) Flash();
    ApplyTheme(event.get(), state);
}

void EventBanner::ShowParts(EventBannerState state)
{
    // None counts as open too, so a caller that passes it gets the running event's parts.
    bool isOpen = state == Active || state == FinishingSoon || state == None;
    // Neither depends on the state: RefreshProgress and RefreshRanking show the one that suits the
    // event.
    SafeSetActive(m_progress, false);
    SafeSetActive(m_ranking, false);
    SafeSetActive(m_timeLeftLabel, isOpen || state == NotEligible);
    SafeSetActive(m_timeStartLabel, state == NotStarted);
    SafeSetActive(m_runButton, isOpen);
    SafeSetActive(m_infoButton, state == Finished);
    SafeSetActive(m_calculatingRibbon, state == CalculatingRewards);
    SafeSetActive(m_comingSoonRibbon, state == NotStarted);
    SafeSetActive(m_finishedRibbon, state == Finished);
    SafeSetActive(m_lockedUntilLevelRibbon, state == NotEligible);
    SafeSetActive(m_runnerNeededRibbon, false);
}

// The level, unless the player has reached it: then it is the runner in front.
void EventBanner::ShowWhatIsMissing(const Event& event)
{
    auto profile = PlayerState::Instance();
    int level = event.Def().RequiredXP();
    auto runner = CharacterDefines::Type(event.Def().RequiredCharacter());
    // The profile's level counts from 0 and the required one from 1: a stored 4 is level 5 and
    // meets a requirement of 5. Without a ribbon, a profile or a required runner the level text is
    // used instead.
    if (m_runnerNeededRibbon && profile && profile->GetXPLevel() + 1 >= level && runner != CharacterDefines::Type::None) {
        SafeSetActive(m_lockedUntilLevelRibbon, false);
        m_runnerNeededRibbon->SetActive(true);
        if (m_runnerNeeded) m_runnerNeeded->picture = CharacterDefines::GetIcon(runner);
        return;
    }
    // The message is sent by name to the objects below, where EventLevelLockedInfo writes the
    // number. It is a span of one value, which must live until the call returns.
    const Value argument(level);
    SendBelow(Owner(), "UpdateRequiredLevel", {&argument, 1});
}

void EventBanner::Flash()
{
    if (m_timeLeftLabelText && m_finishingSoonCurve)
        m_timeLeftLabelText->colour.a = m_finishingSoonCurve.Evaluate(m_flashTime);
}

void EventLevelLockedInfo::UpdateRequiredLevel(int level)
{
    if (auto text = Get<Text>()) text->text = TextOf(LanguageStringIdentifier::CHARACTER_UNLOCK_REQUIREMENTS, level);
}

// --- its colours -----------------------------------------------------------------------------------------------------

void EventBanner::ApplyTheme(const Event* event, EventBannerState state)
{
    auto themes = EventThemeController::Instance();
    // The first entry for the state wins; a state that isn't mapped uses the theme state "active".
    auto mapping = std::ranges::find(m_eventStateToThemeMapping, state, &StateToThemeMapping::m_eventState);
    auto* theme = themes ? themes->GetThemeSettings(mapping == m_eventStateToThemeMapping.end() ? "active"
                                                                                                : mapping->m_themeState,
                                                    event ? event->Def().SpecialTheme() : "default")
                         : nullptr;
    // Without a theme the colours and pictures stay as they were. The state is already remembered
    // by then, so the theme isn't tried again until the state changes or is reset.
    if (!theme) return;
    Paint(m_bannerBackgroundImage, theme->m_banner_background_StartColour, theme->m_banner_background_EndColour);
    Paint(m_bannerImage, theme->m_banner_startColour, theme->m_banner_endColour);
    Paint(m_rankingPanel, theme->m_banner_startColour, theme->m_banner_endColour);
    Paint(m_insertImage, theme->m_banner_insetColour);
    for (auto* icon : {&m_dailyIcon, &m_globalIcon, &m_progressIcon, &m_rankingIcon})
        Paint(*icon, theme->m_banner_typeColour);
    SafeSetActive(m_EventIconParant, theme->m_banner_typeImageActive);
    SafeSetActive(m_prizeInfoParant, theme->m_banner_prizeImageActive);
    SafeSetActive(m_eventSpecialImage, theme->m_banner_specialImageActive);
    if (m_eventSpecialImage) {
        // The theme's own picture needs both the switch and the picture; otherwise the event's
        // image is used, or none without an event.
        bool isThemes = theme->m_banner_specialImageActive && theme->m_banner_specialImage;
        m_eventSpecialImage->picture = isThemes ? theme->m_banner_specialImage : event ? event->Image() : nullptr;
    }
    Paint(m_titleText, theme->m_banner_textColour);
    if (auto outline = m_titleText ? m_titleText->Get<Ostrel::UI::BetterOutline>() : nullptr)
        outline->SetColour(theme->m_banner_textEffectColour);
    Paint(m_eventLabelText, theme->m_banner_textSecondaryColour);
    PaintText(m_progressLabel, theme->m_banner_textSecondaryColour);
    PaintText(m_rankingProgressLabel, theme->m_banner_textSecondaryColour);
    for (auto* text : {&m_prizeTextLabel, &m_timeLeftLabelText, &m_timeStartLabelText})
        Paint(*text, theme->m_banner_textTertiaryColour);
}

// --- its parts -------------------------------------------------------------------------------------------------------

void EventBanner::RefreshTitle()
{
    Write(m_titleText, StringExtensions::Shortened(m_myEvent->Title(), 56));
    Write(m_eventLabelText, StringExtensions::Shortened(m_myEvent->Info(), 110));
    // The time is written just to the label that the state has made active.
    if (m_timeLeftLabel && m_timeLeftLabel->IsActive()) Write(m_timeLeftLabelText, m_myEvent->TimeStatus());
    if (m_timeStartLabel && m_timeStartLabel->IsActive()) Write(m_timeStartLabelText, m_myEvent->TimeStatus());
}

void EventBanner::RefreshRanking()
{
    // RefreshProgress tests the opposite, so an event shows either its ranking or its progress,
    // never both.
    bool isRanking = m_myEvent->HasLeague();
    SafeSetActive(m_ranking, isRanking);
    if (!isRanking) return;
    auto [position, total] = m_myEvent->LocalPlayerRanking();
    // A position of 0 or less means no rank yet and reads "--"; place 12 of 340 reads "12" and
    // "/340".
    Write(m_rankText, position > 0 ? NumberText(position) : "--");
    Write(m_totalText, total > 0 ? "/" + NumberText(total) : ""); // nobody has run yet
}

void EventBanner::RefreshProgress()
{
    bool hasProgress = !m_myEvent->HasLeague();
    SafeSetActive(m_progress, hasProgress);
    if (!hasProgress) return;
    // The event gives 0 to 100, while the image fills from 0 to 1. At 45.8 the bar stands at 0.458
    // and the text reads 45; cutting off the fraction keeps 99.9 from reading as 100.
    float percentage = m_myEvent->PercentageComplete();
    if (m_fill) m_fill->fill = percentage / 100;
    if (auto text = m_progressLabel ? m_progressLabel->Get<QXLocalisedString>() : nullptr)
        text->FormatString(ToText(int(percentage)));
}

void EventBanner::RefreshPrize()
{
    // The image stands for the whole prize: without it the name and the quantity tag aren't
    // touched either.
    if (!m_prizeImage) return;
    auto prize = m_myEvent->TopPrize();
    m_prizeImage->picture = EventPrize::Image(prize);
    if (m_prizeText.IsValid()) m_prizeText.Set(EventPrize::Name(prize));
    // A single prize has no tag, so its text is written from two upwards.
    SafeSetActive(m_boxTag, prize.Quantity > 1);
    if (prize.Quantity > 1) Write(m_boxTagText, EventPrize::HowMany(prize));
}

void EventBanner::ShowEventInfo() { EventInfo::Open(m_myEvent); }

} // namespace Krell

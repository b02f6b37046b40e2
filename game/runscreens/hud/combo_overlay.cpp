#include "game/runscreens/hud/combo_overlay.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/run/boss/boss_loader.h"
#include "game/run/combo.h"
#include "game/runscreens/hud/banner_clip.h"
#include "game/runscreens/hud/hud_labels.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_registry.h"
#include "game/views/flow_view.h"

namespace Krell {

DESCRIBE(ComboOverlay, OverlayPage)
{
    MEMBERS(ComboScoreDescription, m_scoreLabels, m_onComboStart, m_onComboIncrease, m_onComboLevelIncrease,
            m_onComboEnd, m_onAside, m_onCentre)
    READONLY(CurrentComboCount, CurrentComboCount)
    READONLY(ComboTimer, ComboTimer)
    READONLY(ComboTimerNormalised, ComboTimerNormalised)
    PRIVATE_MEMBERS(Event_StartBankRings, Event_EndTeamSwap)
}

int ComboOverlay::CurrentComboCount() const { return Combo::NotNull() ? Combo::Instance()->ComboCount() : 0; }
float ComboOverlay::ComboTimer() const { return Combo::NotNull() ? Combo::Instance()->ComboTimer() : 0; }
float ComboOverlay::ComboTimerNormalised() const
{
    float whole = Combo::NotNull() ? Combo::Instance()->MaxComboTimer() : 0;
    return whole > 0 ? ComboTimer() / whole : 0;
}

void ComboOverlay::OnCreate()
{
    OverlayPage::OnCreate();
    for (auto* event : {"StartBankRings", "EndTeamSwap"}) QXEventDispatch::RegisterInterest(event, this);
    StartRoutine(ListenToCombo());
}

Routine ComboOverlay::ListenToCombo()
{
    co_await Combo::WaitOnInstance();
    auto combo = Combo::Instance();
    m_start = combo->OnComboStart.Add([this](ScoreCriteria criteria, int score) { ComboStarted(criteria, score); });
    m_increase =
        combo->OnComboIncrease.Add([this](ScoreCriteria criteria, int score) { ComboIncreased(criteria, score); });
    m_levelIncrease = combo->OnComboLevelIncrease.Add([this](int) { m_onComboLevelIncrease.Fire(); });
    m_end = combo->OnComboEnd.Add([this] { ComboEnded(); });
}

void ComboOverlay::ComboStarted(ScoreCriteria criteria, int score)
{
    OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::combo);
    m_onComboStart.Fire();
    ShowHit(criteria, score);
}
void ComboOverlay::ComboIncreased(ScoreCriteria criteria, int score)
{
    m_onComboIncrease.Fire();
    ShowHit(criteria, score);
}
void ComboOverlay::ComboEnded()
{
    m_onComboEnd.Fire();
    Close();
}

static LanguageStringIdentifier DescriptionOf(ScoreCriteria criteria)
{
    using enum LanguageStringIdentifier;
    switch (criteria) {
    case ScoreCriteria::EnemiesDestroyed: return HUD_COMBO_ATTACK;
    case ScoreCriteria::LungePadHit: return HUD_COMBO_LUNGEPAD;
    case ScoreCriteria::SpringHit: return HUD_COMBO_SPRING;
    case ScoreCriteria::NearMiss: return HUD_COMBO_DODGE;
    case ScoreCriteria::Hoop: return HUD_COMBO_HOOP;
    case ScoreCriteria::Touchdown: return HUD_COMBO_TOUCHDOWN;
    case ScoreCriteria::Smash: return HUD_COMBO_SMASH;
    case ScoreCriteria::Mine: return HUD_COMBO_MINE;
    default: return HUD_COMBO;
    }
}

void ComboOverlay::ShowHit(ScoreCriteria criteria, int score)
{
    auto strings = QXLanguage::Strings();
    ComboScoreDescription = strings ? strings->GetString(DescriptionOf(criteria)).value_or("") : "";
    m_scoreForLabel = "+" + NumberText(score);
    if (m_scoreLabels.empty()) return;
    auto label = m_scoreLabels[size_t(m_scoreLabelIndex)];
    m_scoreLabelIndex = (m_scoreLabelIndex + 1) % int(m_scoreLabels.size());
    if (!label) return;
    label->Score = m_scoreForLabel;
    label->Owner().SetActive(false); // one that is still seen begins anew
    label->Owner().SetActive(true);
}

// --- room for others -------------------------------------------------------------------------------------------------

// Their banners are active only while they are to be seen.
static bool IsBannerOn(OverlayPageIdentifier page)
{
    auto overlay = GuiPageRegistry::GetGuiPageIfLoaded(int32_t(page));
    return overlay && overlay->Owner().GetBelow<ClipPlayer>();
}

void ComboOverlay::OnFrame()
{
    if (IsHidden()) return;
    bool isTaken = CurrentBoss() || IsBannerOn(OverlayPageIdentifier::ingame_mission) ||
                   IsBannerOn(OverlayPageIdentifier::ingame_event);
    if (isTaken != std::exchange(m_isAside, isTaken)) (isTaken ? m_onAside : m_onCentre).Fire();
}

// --- the tunnel ------------------------------------------------------------------------------------------------------

void ComboOverlay::Event_StartBankRings()
{
    if (CurrentComboCount() > 0) StartRoutine(HideAfter(1));
}
void ComboOverlay::Event_EndTeamSwap()
{
    if (CurrentComboCount() > 0) StartRoutine(ShowAfter(2));
}
Routine ComboOverlay::HideAfter(float seconds)
{
    co_await Seconds(seconds);
    OverlaySystem::Instance().HidePage(OverlayPageIdentifier::combo);
}
// Combo or run may have ended meanwhile; then nobody would close the page.
Routine ComboOverlay::ShowAfter(float seconds)
{
    co_await Seconds(seconds);
    if (CurrentComboCount() > 0 && FlowView::Current().IsRunInProgress())
        OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::combo);
}

} // namespace Krell

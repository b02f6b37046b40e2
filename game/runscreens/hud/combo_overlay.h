// ComboOverlay: the page of a running combo: what was just done, what it brought, and how long the next hit may take.
#pragma once
#include "game/ui/gui_group.h"
#include "game/views/score_criteria.h"

namespace Krell {

class ComboScoreLabel;

class ComboOverlay : public OverlayPage {
    TYPE(ComboOverlay)
public:
    int CurrentComboCount() const;
    float ComboTimer() const;           // what is left of it, seconds
    float ComboTimerNormalised() const; // 1 to 0

    void OnCreate() override;
    void OnFrame() override;

private:
    Routine ListenToCombo();
    void ComboStarted(ScoreCriteria criteria, int score);
    void ComboIncreased(ScoreCriteria criteria, int score);
    void ComboEnded();
    void ShowHit(ScoreCriteria criteria, int score);
    Routine HideAfter(float seconds);
    Routine ShowAfter(float seconds);
    void Event_StartBankRings();
    void Event_EndTeamSwap();

    std::string ComboScoreDescription, m_scoreForLabel;
    std::vector<Ref<ComboScoreLabel>> m_scoreLabels; // they take turns
    int m_scoreLabelIndex = 0;
    CallbackList m_onComboStart, m_onComboIncrease, m_onComboLevelIncrease, m_onComboEnd;
    CallbackList m_onAside, m_onCentre; // the boss or a banner needs the place in the middle; it is free again
    bool m_isAside = false;
    Connection m_start, m_increase, m_levelIncrease, m_end;
};

} // namespace Krell

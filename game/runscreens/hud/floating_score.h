// Numbers that rise from the runner when he smashes an enemy. Hits in one lane within a moment add up in one label.
#pragma once
#include "engine/animation/animator.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "game/core/scene_singleton.h"
#include "game/track/track_piece.h"
#include "game/views/score_criteria.h"

namespace Krell {

class FloatingScoreLabel : public Component {
    TYPE(FloatingScoreLabel)
public:
    int Score = 0;
    std::string Description;
    Colour m_colour;
    ScoreCriteria Criteria = ScoreCriteria::DistanceCovered;

    void Start(int score, ScoreCriteria criteria, Colour colour);
    void AddScore(int score);
    void NewPowerUpLabel(const std::string& description, Colour colour);
    bool CanAccept(ScoreCriteria criteria) const;
    void Deactivate() { Owner().SetActive(false); } // by its animation
    void OnFrame() override;

private:
    void ShowScore();
    Ref<Text> m_text;
    Ref<Animator> m_animator;
    float m_acceptUpdateTime = 2, m_lifeTime = 0; // seconds
};

class FloatingScoreManager : public SceneSingleton<FloatingScoreManager> {
    TYPE(FloatingScoreManager)
public:
    void ShowScore(int score, ScoreCriteria criteria);

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnAfterFrame() override;

private:
    Routine ListenToScoring();
    void FindOrigin();
    void Event_StartRunning() { FindOrigin(); }
    void Event_ExitTunnel() { FindOrigin(); } // perhaps behind another runner

    Ref<Canvas> m_canvas;
    std::vector<Ref<FloatingScoreLabel>> m_floatingScoreLabels; // they take turns
    Colour m_ringColor{0, 0, 0}, m_orbColor{0, 0, 0}, m_enemyColor{0, 0, 0};
    int m_lastLabelScoreUsedIndex = 0;
    TrackPiece::Lane m_laneLastLabelShown{};
    Ref<SceneObject> m_ingameOrigin;
    Vector3 m_sourceOrigin;
    Connection m_scoreAdded;
};

} // namespace Krell

#include "game/runscreens/hud/floating_score.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/text_of.h"
#include "game/run/scoring.h"
#include "game/runner/cameras/camera_controller.h"
#include "game/runner/team/current_runner.h"
#include "game/runner/team/team.h"

namespace Krell {

DESCRIBE(FloatingScoreLabel, Component)
{
    MEMBERS(Score, Description, Criteria, m_text, m_animator, m_acceptUpdateTime, Deactivate)
    MEMBER_AS(Colour, m_colour)
}
DESCRIBE(FloatingScoreManager, SingletonComponent)
{
    MEMBERS(m_canvas, m_floatingScoreLabels, m_ringColor, m_orbColor, m_enemyColor)
    PRIVATE_MEMBERS(Event_StartRunning, Event_ExitTunnel)
}

// --- one label -------------------------------------------------------------------------------------------------------

void FloatingScoreLabel::Start(int score, ScoreCriteria criteria, Krell::Colour colour)
{
    Score = score;
    Criteria = criteria;
    m_colour = colour;
    Owner().SetActive(true);
    ShowScore();
    if (m_animator) m_animator->SetTrigger("Start");
    m_lifeTime = 0;
}
void FloatingScoreLabel::AddScore(int score)
{
    Score += score;
    ShowScore();
}
void FloatingScoreLabel::OnFrame() { m_lifeTime += Time::Delta(); }
void FloatingScoreLabel::ShowScore()
{
    if (!m_text) return;
    m_text->text = NumberText(Score);
    m_text->colour = m_colour;
}
void FloatingScoreLabel::NewPowerUpLabel(const std::string& description, Krell::Colour colour)
{
    Description = description;
    m_colour = colour;
    Owner().SetActive(true);
}
bool FloatingScoreLabel::CanAccept(ScoreCriteria criteria) const
{
    return Criteria == criteria && m_text && m_text->IsActiveAndEnabled() && m_lifeTime < m_acceptUpdateTime;
}

// --- all of them -----------------------------------------------------------------------------------------------------

void FloatingScoreManager::OnCreate()
{
    SceneSingleton::OnCreate();
    for (auto* event : {"StartRunning", "ExitTunnel"}) QXEventDispatch::RegisterInterest(event, this);
}
void FloatingScoreManager::OnStart() { StartRoutine(ListenToScoring()); }

Routine FloatingScoreManager::ListenToScoring()
{
    co_await Scoring::WaitOnInstance();
    m_scoreAdded = Scoring::Instance()->OnScoreAdded.Add(
        [this](ScoreCriteria criteria, float, int32_t score) { ShowScore(score, criteria); });
}

void FloatingScoreManager::ShowScore(int score, ScoreCriteria criteria)
{
    if (criteria != ScoreCriteria::EnemiesDestroyed || score == 0 || m_floatingScoreLabels.empty()) return;
    auto runner = CurrentRunner();
    auto lane = runner ? runner->CurrentLane().value_or(TrackPiece::Lane::Left) : TrackPiece::Lane::Left;
    auto last = m_floatingScoreLabels[size_t(m_lastLabelScoreUsedIndex)];
    if (last && lane == m_laneLastLabelShown && last->CanAccept(criteria)) return last->AddScore(score);

    m_lastLabelScoreUsedIndex = (m_lastLabelScoreUsedIndex + 1) % int(m_floatingScoreLabels.size());
    m_laneLastLabelShown = lane;
    auto next = m_floatingScoreLabels[size_t(m_lastLabelScoreUsedIndex)];
    if (!next) return;
    next->Owner().SetPosition(m_sourceOrigin);
    next->Start(score, criteria, m_enemyColor);
}

void FloatingScoreManager::FindOrigin()
{
    auto runner = CurrentRunner();
    m_ingameOrigin = runner ? &runner->Owner() : nullptr;
}
void FloatingScoreManager::OnFrame()
{
    if (!m_ingameOrigin) FindOrigin();
}

// After everybody has moved.
void FloatingScoreManager::OnAfterFrame()
{
    auto cameras = Velox::Cameras::CameraController::Instance();
    auto from = cameras ? cameras->MainCamera() : nullptr;
    auto to = m_canvas ? m_canvas->camera : nullptr;
    if (!m_ingameOrigin || !from || !to) return;
    Vector3 place = to->ViewportToWorld(from->WorldToViewport(m_ingameOrigin->Position()));
    m_sourceOrigin = {place.x, place.y, m_canvas->Owner().Position().z};
}

} // namespace Krell

/*
 * Keeps the game and pause factors outside the component, so they can be set before a scaler
 * exists; the scaler applies them when enabled.
 */
#include "game/foundation/time_scaler.h"
#include "engine/app/time.h"

namespace Krell {

DESCRIBE(TimeScaler, SingletonComponent) { MEMBERS(m_systemScale, FreezeGame, UnfreezeGame) }

static Session<float> s_gameScale([] { return 1.f; });
static Session<float> s_pauseScale([] { return 1.f; });
static Session<Ref<TimeScaler>> s_scaler;

float TimeScaler::Game() { return *s_gameScale; }
float TimeScaler::Pause() { return *s_pauseScale; }
float TimeScaler::System() { return *s_scaler ? (*s_scaler)->m_systemScale : 1; }

void TimeScaler::SetGame(float factor)
{
    s_gameScale = factor;
    if (*s_scaler) (*s_scaler)->SetTimeScale();
}
void TimeScaler::SetPause(float factor)
{
    s_pauseScale = factor;
    if (*s_scaler) (*s_scaler)->SetTimeScale();
}

void TimeScaler::OnEnable()
{
    s_scaler = Ref<TimeScaler>(this);
    SetTimeScale();
}

// Separate factors keep a pause from losing the others: with the rest at 1, Game 0.5 and Pause 0
// give 0, and Pause 1 gives 0.5 again.
void TimeScaler::SetTimeScale() { Time::SetScale(m_systemScale * Game() * Pause() * m_gamePlayScale); }

} // namespace Krell

#include "game/run/objects/enemy_attack.h"
#include "engine/app/time.h"
#include "game/run/presentation/common_audio.h"
#include "game/track/runner_view.h"

namespace Krell {

DESCRIBE(EnemyAttack, Component) { MEMBERS(m_attackPreLoadTime, m_attackDuration, m_attackRepresentation) }

void EnemyAttack::Show(bool visible)
{
    if (m_attackRepresentation) m_attackRepresentation->SetActive(visible);
}

void EnemyAttack::Spawn()
{
    Show(true);
    m_timer = m_attackDuration;
    CommonAudio::Play(CommonAudio::AudioType::MineFire);
}

bool EnemyAttack::Update(Vector3 enemy)
{
    auto runner = RunnerView::Current();
    if (!Owner().IsActiveSelf()) {
        float reach = runner ? m_attackPreLoadTime * runner->CurrentBaseSpeed() : 0;
        if (!runner || (enemy - runner->CurrentPosition()).SquaredLength() > reach * reach) return false;
        Owner().SetActive(true);
        Spawn();
        return true;
    }
    m_timer -= Time::Delta();
    if (m_timer < 0) {
        Owner().SetActive(false);
        Show(false);
    }
    return false;
}

} // namespace Krell

// BossVorbaldAnimationController: tells the boss's animator what happens. The animator decides when he fires: as soon
// as "CanFire" holds, and its state with an SMBMineFiring throws the mine as it ends.
#pragma once
#include "engine/animation/animator.h"
#include "game/namespaces.h"

namespace Krell {

class BossVorbaldAnimationController : public Component {
    TYPE(BossVorbaldAnimationController)
public:
    void TriggerIntro() { SetTrigger("OnIntro"); }
    void TriggerFire() { SetTrigger("OnFire"); }
    void TriggerOutro() { SetTrigger("OnOutroTaunt"); }
    void TriggerTakeHit(int randomValue) // which of the hits is shown
    {
        if (!m_animator) return;
        m_animator->SetInteger("OnTakeHitIndex",
                               m_maxTakeHitVariants ? randomValue % m_maxTakeHitVariants : randomValue);
        SetTrigger("OnTakeHit");
    }
    void SetCanFire(bool canFire) { SetBool("CanFire", canFire); }
    void SetCanFireMultiple(bool canFire) { SetBool("CanFireMultiple", canFire); }

private:
    void SetTrigger(std::string_view name)
    {
        if (m_animator) m_animator->SetTrigger(name);
    }
    void SetBool(std::string_view name, bool value)
    {
        if (m_animator) m_animator->SetBool(name, value);
    }
    Ref<Animator> m_animator;
    int m_maxTakeHitVariants = 4;
};

} // namespace Krell

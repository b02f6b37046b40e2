// BossVorbaldEffectsController: what is heard and seen of the boss at the moments of the fight.
#pragma once
#include "game/run/boss/boss_effects.h"

namespace Krell {

// Plays one group of effects for each moment of the fight, and single clips for the animation
// states. The named triggers all go through TriggerEffects, which plays the group at once and
// remembers nothing, so the caller alone decides when and how often a moment is heard and seen.
class BossVorbaldEffectsController : public Component {
    TYPE(BossVorbaldEffectsController)
public:
    using EffectsReferences = BossEffects;

    void TriggerFiringEffects() { TriggerEffects(m_mineFiringEffects); }
    void TriggerTakeHit() { TriggerEffects(m_bossTakesHitEffects); }
    void TriggerPlayerTakesHit() { TriggerEffects(m_playerTakesHitEffects); }
    void TriggerIntroStartEffects() { TriggerEffects(m_onIntroStartEffects); }
    void TriggerIntroEffects() { TriggerEffects(m_introEffects); }
    void TriggerOutroEffects() { TriggerEffects(m_outroEffects); }
    void TriggerEffects(const EffectsReferences& effects) const { effects.Play(); }
    void PlayAudioFromAnimationStateMachine(const Asset<AudioClip>& clip) const
    {
        // With no clip or no source set, the call is silently ignored.
        if (clip && m_animationDriveSFXSource) m_animationDriveSFXSource->PlayOneShot(clip);
    }

private:
    EffectsReferences m_mineFiringEffects, m_bossTakesHitEffects, m_playerTakesHitEffects, m_onIntroStartEffects,
        m_introEffects, m_outroEffects;
    Ref<AudioSource> m_animationDriveSFXSource;
};

} // namespace Krell

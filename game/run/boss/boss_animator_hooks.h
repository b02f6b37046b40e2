// What states of the boss's animator do to the game as they begin and end.
#pragma once
#include "engine/animation/animator.h"
#include "engine/audio/audio_clip.h"
#include "game/namespaces.h"

namespace Krell {

class SMBMineFiring : public StateHook { // throws the next mine
    TYPE(SMBMineFiring)
public:
    void OnStateExit(Animator&) override;
};

class SMBPlayBossAudio : public StateHook {
    TYPE(SMBPlayBossAudio)
public:
    void OnStateEnter(Animator&) override { Play(m_playOnEnterAudioClip); }
    void OnStateExit(Animator&) override { Play(m_playOnExitAudioClip); }

private:
    static void Play(const Asset<AudioClip>& clip);
    Asset<AudioClip> m_playOnEnterAudioClip, m_playOnExitAudioClip;
};

} // namespace Krell

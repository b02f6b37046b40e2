// AudioActivation: lets the source beside it sound while another object is active.
#pragma once
#include "engine/audio/audio_source.h"
#include "game/core/authoring_types.h"

namespace Krell {

class AudioActivation : public Component {
    TYPE(AudioActivation)
public:
    enum class ClipChoice { UseAudioSource, Random, Cycle };
    static constexpr float BaseSemitoneValue = 1.0594600439071655f;

    void PlayingAudio() { m_audioPlaying = false; } // another one on this object plays: this one may begin anew

    void OnCreate() override;
    void OnFrame() override;

private:
    void FollowPause();
    void Play();
    void ChooseClip();
    void Event_EndRunning(const Value& writer, const Value& reason);

    Ref<SceneObject> m_triggerObject;
    bool m_stopOnDeactivate = false; // a sound that loops always stops
    bool m_reactToPause = false;
    bool m_randomisePitch = false;
    RangeProperty m_semitoneOffsetRange{-12, 12};
    ClipChoice m_clipChoice = ClipChoice::UseAudioSource;
    std::vector<Asset<AudioClip>> m_clipsToChooseFrom;

    int m_clipIndex = 0;
    Ref<AudioSource> m_audioSource;
    std::optional<bool> m_audioPlaying; // for the present activation; unset before the first one
    bool m_audioPaused = false;         // by the game's pause
};
ENUM(AudioActivation::ClipChoice, UseAudioSource, Random, Cycle)

} // namespace Krell

// AudioSource: plays sounds. Whether anybody hears them or not, they last as long as the clip does at its pitch, by the
// clock of the frames; pausing the game (time scale 0) doesn't hold them. They stop when the source is switched off.
#pragma once
#include "engine/audio/voice_mixer.h"
#include "engine/objects/component.h"
#include "engine/objects/live_list.h"

namespace engine {

class AudioSource final : public Component, public LiveMember<AudioSource> {
    TYPE(AudioSource)
public:
    Asset<AudioClip> clip;
    float volume = 1;       // 0 to 1; may change while it plays, as may the pitch
    float pitch = 1;        // 2 plays twice as fast and an octave higher
    bool loop = false;      // one-shots never do
    bool stepsBack = false; // a little, while louder sounds play over it: for music
    std::string output;     // the mixer's number that scales it, "musicVolume" for example; empty: none

    void Play();                                               // from the start, or on from where it was paused
    void PlayOneShot(Asset<AudioClip> clip, float volume = 1); // over whatever else it plays
    void Pause();
    void Stop();
    bool IsPlaying() const; // one-shots count; false while paused

    void OnEnable() override;
    void OnDisable() override;
    void Advance(double seconds); // the animation phase

private:
    struct Sound {
        Asset<AudioClip> clip;
        float volume; // of a one-shot, times that of the source
        bool isOneShot;
        uint64_t startFrame; // whose length lies before the start
        double time = 0;     // in the clip, seconds
        std::shared_ptr<Voice> voice;
    };
    void Start(Asset<AudioClip> clip, float volume, bool isOneShot);
    void MakeHeard(Sound& sound) const;
    void Tune(Sound& sound) const;
    void End(Sound& sound);

    std::vector<Sound> m_sounds;
    bool m_isPaused = false;
};

} // namespace engine

// What animations, buttons and events call to change the music, with the values of the place where they stand.
#pragma once
#include "game/run/presentation/music_manager.h"

namespace Krell {

class MusicChangeController : public Component {
    TYPE(MusicChangeController)
public:
    void TransitionCurrentMusicToMenuMusic();
    void TransitionCurrentMusicToZoneMusic();
    void TransitionCurrentMusicToJunctionMusic();
    void TransitionCurrentMusicToClip(); // its own: a boss's, for example

private:
    float targetVolume = 1, fadeOutTime = 0, fadeInTime = 0;
    Asset<AudioClip> m_clip;
};

class MusicVolumeController : public Component {
    TYPE(MusicVolumeController)
public:
    static Ref<MusicVolumeController> LastActivatedMusicVolumeController();

    void ChangeVolumeOfMusic();
    void RestoreVolumeOfMusic();            // to that of the piece, over fadeTime
    Routine ChangeVolumeOfMusicInstantly(); // for the caller to run; lasts

private:
    float targetVolume = 1, fadeTime = 0;
    float changeDuration = 0, fadeTimeAfterDuration = 0; // 0: it lasts
};

} // namespace Krell

// MusicManager: plays one piece of music at a time, for ever: the menu's, the zone's, the junction's or any other.
//
//     MusicManager::Instance()->TransitionCurrentMusicToMenuMusic(1, 0.5f, 0.5f); // volume, seconds out, seconds in
//
// Volumes are shares of the player's music volume. They change by game time, at a full unit in the time given.
#pragma once
#include "engine/audio/audio_source.h"
#include "game/core/scene_singleton.h"
#include "game/run/presentation/namespaces.h"

namespace Velox::Audio {

class MusicManager : public SceneSingleton<MusicManager> {
    TYPE(MusicManager)
public:
    // A later one takes over from one that is still under way.
    void TransitionCurrentMusicToMenuMusic(float targetVolume, float outTime, float inTime);
    void TransitionCurrentMusicToZoneMusic(float targetVolume, float outTime, float inTime);
    void TransitionCurrentMusicToJunctionMusic(float targetVolume, float outTime, float inTime);
    void TransitionTo(Asset<AudioClip> clip, float targetVolume, float outTime, float inTime);
    void RestoreVolume(float fadeTime); // to that of the last transition: something else has changed it since

    void SetZoneClip(Asset<AudioClip> clip) { m_currentZoneClip = std::move(clip); } // heard with the next transition
    void UnSetZoneClips() { m_currentZoneClip = nullptr; }
    bool IsMusic(const AudioSource& source) const { return m_audioPlayer == &source; }

    // To be started on this component.
    Routine FadeOutInTo(Asset<AudioClip> clip, float targetVolume, float outTime, float inTime);
    // With a duration the old volume comes back after it.
    Routine ChangeVolumeOfCurrentMusic(float targetVolume, float fadeTime, float changeDuration,
                                       float fadeTimeAfterDuration);

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override { FollowPlayer(); }

private:
    void FollowPlayer();
    void Event_InitialGameLoadComplete() { TransitionCurrentMusicToMenuMusic(1, 0, 0); }

    Ref<AudioSource> m_audioPlayer;
    Asset<AudioClip> m_menuClip, m_junctionClip, m_currentZoneClip;
    Asset<AudioClip> m_wantedClip; // by the last transition
    float m_wantedVolume = 1;
    // Where the last change has left the volume: at this share of what the player had chosen then.
    float m_settledVolume = 0, m_share = 0, m_playerVolume = 1;
    RoutineHandle m_transition;
    Connection m_zoneLoaded;
};

} // namespace Velox::Audio

namespace Krell {
using Velox::Audio::MusicManager;
}

// GlobalSettings: the volumes of music and effects. They live in the profile and drive the mixer.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class GlobalSettings : public SceneSingleton<GlobalSettings> {
    TYPE(GlobalSettings)
public:
    float MusicVolume() const { return m_musicVolume; } // 0 to 1, also while muted
    float SfxVolume() const { return m_sfxVolume; }

    void ChangeMusicVolume(float volume);
    void ChangeSfxVolume(float volume);
    // Inside a scope that the caller holds: PlayerStateWriter or NonCriticalPlayerStateWriter.
    template<class Writer> void ChangeMusicVolume(float volume, Writer& writer)
    {
        writer.PlayerState().SetMusicVolume(m_musicVolume = volume);
        ApplySettings_MusicVolume();
    }
    template<class Writer> void ChangeSfxVolume(float volume, Writer& writer)
    {
        writer.PlayerState().SetSFXVolume(m_sfxVolume = volume);
        ApplySettings_sfxVolume();
    }

    void TemporarilyMuteAudio();
    void RestoreMutedAudio(); // the music comes back over a second
    void CancelChanges();
    void ApplySettings(); // once there is a music manager
    void ApplySettings_MusicVolume() { Apply("musicVolume", m_musicVolume); }
    void ApplySettings_sfxVolume() { Apply("sfxVolume", m_sfxVolume); }

    void OnStart() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
    void Event_PlayerStateLoadComplete(PlayerState* profile);
    void Apply(std::string_view parameter, float volume) const;
    Routine ApplyWhenReady();
    Routine FadeMusicIn();
    RoutineHandle m_fade;

    float m_musicVolume = 1, m_sfxVolume = 1;
    float m_minVolumeValue = -80, m_maxVolumeValue = 0; // the mixer's levels for volume 0 and 1
};

// The same for buttons and sliders; does nothing without the settings.
class GlobalSettingsHelper : public Component {
    TYPE(GlobalSettingsHelper)
public:
    void ApplySettings();
    void ChangeMusicVolume(float volume);
    void ChangeSfxVolume(float volume);
    void CancelChanges();
};

} // namespace Krell

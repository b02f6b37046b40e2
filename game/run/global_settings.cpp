#include "game/run/global_settings.h"
#include "engine/app/time.h"
#include "engine/audio/mixer.h"
#include "game/foundation/event_dispatch.h"
#include "game/run/presentation/music_manager.h"
#include "game/run/presentation/ring_audio.h"

namespace Krell {

DESCRIBE(GlobalSettings, SingletonComponent)
{
    MEMBERS(m_minVolumeValue, m_maxVolumeValue, Event_PlayerStateCreated, Event_PlayerStateLoadComplete)
}
DESCRIBE(GlobalSettingsHelper, Component)
{
    MEMBERS(ApplySettings, ChangeMusicVolume, ChangeSfxVolume, CancelChanges)
}

void GlobalSettings::OnStart()
{
    QXEventDispatch::RegisterInterest("PlayerStateCreated", this);
    QXEventDispatch::RegisterInterest("PlayerStateLoadComplete", this);
}

void GlobalSettings::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    writer->PlayerState().SetPlayersAge(-1);
    writer->PlayerState().SetPlayersAgeRange(-1, -1);
    ChangeMusicVolume(1, *writer);
    ChangeSfxVolume(1, *writer);
}
void GlobalSettings::Event_PlayerStateLoadComplete(PlayerState* profile)
{
    m_musicVolume = profile->Values().MusicVolume;
    m_sfxVolume = profile->Values().SFXVolume;
    ApplySettings();
}

void GlobalSettings::Apply(std::string_view parameter, float volume) const
{
    Mixer::Set(parameter, m_minVolumeValue + Clamp01(volume) * (m_maxVolumeValue - m_minVolumeValue));
}

void GlobalSettings::ApplySettings() { StartRoutine(ApplyWhenReady()); }
Routine GlobalSettings::ApplyWhenReady()
{
    co_await MusicManager::WaitOnInstance();
    ApplySettings_sfxVolume();
    ApplySettings_MusicVolume();
}

void GlobalSettings::ChangeMusicVolume(float volume)
{
    NonCriticalPlayerStateWriter writer;
    ChangeMusicVolume(volume, writer);
}
void GlobalSettings::ChangeSfxVolume(float volume)
{
    NonCriticalPlayerStateWriter writer;
    ChangeSfxVolume(volume, writer);
}

void GlobalSettings::TemporarilyMuteAudio()
{
    Routines::Stop(std::exchange(m_fade, {}));
    Apply("musicVolume", 0);
    Apply("sfxVolume", 0);
}
void GlobalSettings::RestoreMutedAudio()
{
    ApplySettings_sfxVolume();
    Routines::Stop(m_fade);
    m_fade = StartRoutine(FadeMusicIn());
}
Routine GlobalSettings::FadeMusicIn()
{
    float progress = 0;
    for (bool done = false; !done;) {
        done = progress >= 1;
        Apply("musicVolume", Clamp01(progress) * m_musicVolume);
        if (!done) co_await NextFrame();
        progress += Time::Delta();
    }
}

void GlobalSettings::CancelChanges()
{
    NonCriticalPlayerStateWriter writer;
    ChangeMusicVolume(m_musicVolume, writer);
    ChangeSfxVolume(m_sfxVolume, writer);
}

// --- for controls ----------------------------------------------------------------------------------------------------

template<class F> static void WithSettings(F&& use)
{
    if (auto settings = GlobalSettings::Instance()) use(*settings);
}
void GlobalSettingsHelper::ApplySettings()
{
    WithSettings([](auto& settings) { settings.ApplySettings(); });
}
void GlobalSettingsHelper::ChangeMusicVolume(float volume)
{
    WithSettings([&](auto& settings) { settings.ChangeMusicVolume(volume); });
}
void GlobalSettingsHelper::ChangeSfxVolume(float volume)
{
    WithSettings([&](auto& settings) {
        settings.ChangeSfxVolume(volume);
        Rings::Audio::RingCollected(); // lets the player hear the new volume
    });
}
void GlobalSettingsHelper::CancelChanges()
{
    WithSettings([](auto& settings) { settings.CancelChanges(); });
}

} // namespace Krell

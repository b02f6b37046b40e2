#include "game/run/presentation/music_manager.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/waiting.h"
#include "game/run/global_settings.h"
#include "game/run/presentation/music_controllers.h"
#include "game/track/track_resources_manager.h"

namespace Velox::Audio {

DESCRIBE(MusicManager, SingletonComponent)
{
    MEMBERS(m_audioPlayer, m_menuClip, m_junctionClip)
    PRIVATE_MEMBERS(Event_InitialGameLoadComplete)
}

static float PlayerVolume()
{
    auto settings = GlobalSettings::Instance();
    return settings ? settings->MusicVolume() : 1;
}

void MusicManager::OnCreate()
{
    SceneSingleton::OnCreate();
    QXEventDispatch::RegisterInterest("InitialGameLoadComplete", this);
    m_zoneLoaded = TrackResourcesManager::OnZoneLoaded([this](auto& zone) { SetZoneClip(zone.m_normalClip); });
}
void MusicManager::OnStart() { m_audioPlayer->loop = true; }

void MusicManager::TransitionCurrentMusicToMenuMusic(float targetVolume, float outTime, float inTime)
{
    TransitionTo(m_menuClip, targetVolume, outTime, inTime);
}
void MusicManager::TransitionCurrentMusicToZoneMusic(float targetVolume, float outTime, float inTime)
{
    TransitionTo(m_currentZoneClip, targetVolume, outTime, inTime);
}
void MusicManager::TransitionCurrentMusicToJunctionMusic(float targetVolume, float outTime, float inTime)
{
    TransitionTo(m_junctionClip, targetVolume, outTime, inTime);
}
void MusicManager::TransitionTo(Asset<AudioClip> clip, float targetVolume, float outTime, float inTime)
{
    // Two at once would pull at the volume in both directions, and the slower one would have the last word.
    Routines::Stop(m_transition);
    m_wantedClip = clip;
    m_wantedVolume = targetVolume;
    m_transition = StartRoutine(FadeOutInTo(std::move(clip), targetVolume, outTime, inTime));
}
void MusicManager::RestoreVolume(float fadeTime)
{
    if (m_audioPlayer->clip != m_wantedClip) return; // still to come, and with its own volume
    Routines::Stop(m_transition);
    m_transition = StartRoutine(ChangeVolumeOfCurrentMusic(m_wantedVolume, fadeTime, 0, 0));
}

Routine MusicManager::FadeOutInTo(Asset<AudioClip> clip, float targetVolume, float outTime, float inTime)
{
    co_await ChangeVolumeOfCurrentMusic(0, outTime, 0, 0);
    m_audioPlayer->Stop();
    m_audioPlayer->clip = clip;
    m_audioPlayer->Play();
    co_await ChangeVolumeOfCurrentMusic(targetVolume, inTime, 0, 0);
}

Routine MusicManager::ChangeVolumeOfCurrentMusic(float targetVolume, float fadeTime, float changeDuration,
                                                 float fadeTimeAfterDuration)
{
    FollowPlayer();
    auto& volume = m_audioPlayer->volume;
    float playerVolume = PlayerVolume(), target = targetVolume * playerVolume;
    float shareBefore = playerVolume > 0 ? volume / playerVolume : m_share;
    if (fadeTime <= 0)
        volume = target;
    else {
        float remaining = std::abs(target - volume), direction = target < volume ? -1.f : 1.f;
        while (remaining > 0) {
            co_await NextFrame();
            float part = std::min(remaining, Time::Delta() / fadeTime);
            volume = Clamp01(volume + part * direction);
            remaining -= part;
        }
        if (std::abs(volume - target) < 0.001f) volume = target; // the sum of the parts is not quite the whole
    }
    m_share = targetVolume;
    m_playerVolume = playerVolume;
    m_settledVolume = volume;
    if (fadeTime <= 0 || changeDuration <= 0) co_return;
    co_await Seconds(changeDuration);
    co_await ChangeVolumeOfCurrentMusic(shareBefore, fadeTimeAfterDuration, 0, 0);
}

// Who switches the music on wants to hear it now, not after the next change.
void MusicManager::FollowPlayer()
{
    if (m_playerVolume == PlayerVolume() || m_audioPlayer->volume != m_settledVolume) return;
    m_playerVolume = PlayerVolume();
    m_audioPlayer->volume = m_settledVolume = m_share * m_playerVolume;
}

} // namespace Velox::Audio

// --- for scenes ------------------------------------------------------------------------------------------------------

namespace Krell {

DESCRIBE(MusicChangeController, Component)
{
    MEMBERS(targetVolume, fadeOutTime, fadeInTime, m_clip, TransitionCurrentMusicToMenuMusic,
            TransitionCurrentMusicToZoneMusic, TransitionCurrentMusicToJunctionMusic, TransitionCurrentMusicToClip)
}
DESCRIBE(MusicVolumeController, Component)
{
    MEMBERS(targetVolume, fadeTime, changeDuration, fadeTimeAfterDuration, ChangeVolumeOfMusic, RestoreVolumeOfMusic)
}

void MusicChangeController::TransitionCurrentMusicToMenuMusic()
{
    if (auto music = MusicManager::Instance())
        music->TransitionCurrentMusicToMenuMusic(targetVolume, fadeOutTime, fadeInTime);
}
void MusicChangeController::TransitionCurrentMusicToZoneMusic()
{
    if (auto music = MusicManager::Instance())
        music->TransitionCurrentMusicToZoneMusic(targetVolume, fadeOutTime, fadeInTime);
}
void MusicChangeController::TransitionCurrentMusicToJunctionMusic()
{
    if (auto music = MusicManager::Instance())
        music->TransitionCurrentMusicToJunctionMusic(targetVolume, fadeOutTime, fadeInTime);
}
void MusicChangeController::TransitionCurrentMusicToClip()
{
    if (auto music = MusicManager::Instance()) music->TransitionTo(m_clip, targetVolume, fadeOutTime, fadeInTime);
}

static Session<Ref<MusicVolumeController>> s_lastActivated;
Ref<MusicVolumeController> MusicVolumeController::LastActivatedMusicVolumeController() { return *s_lastActivated; }

void MusicVolumeController::ChangeVolumeOfMusic()
{
    s_lastActivated = this;
    if (auto music = MusicManager::Instance())
        music->StartRoutine(
            music->ChangeVolumeOfCurrentMusic(targetVolume, fadeTime, changeDuration, fadeTimeAfterDuration));
}
void MusicVolumeController::RestoreVolumeOfMusic()
{
    s_lastActivated = this;
    if (auto music = MusicManager::Instance()) music->RestoreVolume(fadeTime);
}
Routine MusicVolumeController::ChangeVolumeOfMusicInstantly()
{
    s_lastActivated = this;
    auto music = MusicManager::Instance();
    if (music) co_await music->ChangeVolumeOfCurrentMusic(targetVolume, 0, 0, 0);
}

} // namespace Krell

#include "game/run/presentation/common_audio.h"
#include "engine/app/time.h"

namespace Krell {

DESCRIBE(CommonAudio, SingletonComponent) { MEMBERS(m_audio) }
DESCRIBE(ButtonAudio, Component) { MEMBERS(m_audioType, PlayAudio) }

void CommonAudio::OnCreate()
{
    SceneSingleton::OnCreate();
    for (auto& sound : m_audio) {
        m_clips.resize(std::max(m_clips.size(), size_t(sound.type) + 1));
        m_clips[size_t(sound.type)].clips = sound.clips;
    }
}

void CommonAudio::Play(AudioType type, float pitch)
{
    if (auto audio = Instance()) audio->PlayClip(type, pitch);
}
void CommonAudio::PlayClip(AudioType type, float pitch)
{
    constexpr double kMoment = 0.05; // seconds: two of a kind within it are heard as one that is too loud
    auto clip = GetClip(type);
    if (!clip) return;
    auto& turns = m_clips[size_t(type)];
    if (Time::Real() - turns.lastTime < kMoment) return; // a wave breaks a row of robots
    turns.lastTime = Time::Real();
    turns.next = (turns.next + 1) % turns.clips.size();
    m_activeSources.Play(clip, pitch);
}
Asset<AudioClip> CommonAudio::GetClip(AudioType type) const
{
    if (size_t(type) >= m_clips.size() || m_clips[size_t(type)].clips.empty()) return nullptr;
    return m_clips[size_t(type)].clips[m_clips[size_t(type)].next];
}

void ButtonAudio::OnEnable()
{
    if (!m_button) m_button = Get<Button>();
    if (m_button) m_button->onClick.Add(*this, &ButtonAudio::PlayAudio);
    if (!m_toggle) m_toggle = Get<Toggle>();
    if (m_toggle) m_toggle->onChanged.Add(*this, &ButtonAudio::PlayWhenOn);
}
void ButtonAudio::OnDisable()
{
    if (m_button) m_button->onClick.Remove(*this, &ButtonAudio::PlayAudio);
    if (m_toggle) m_toggle->onChanged.Remove(*this, &ButtonAudio::PlayWhenOn);
}

} // namespace Krell

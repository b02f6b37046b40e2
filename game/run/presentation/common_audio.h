// CommonAudio: the short sounds that anybody may play, over whatever else sounds.
//
//     CommonAudio::Play(CommonAudio::AudioType::NearMiss);
//
// Each type has one or more clips, which take turns. Content plays the same clips by their names, "sounds/near_miss_1".
// A sound that lasts as long as something goes on belongs to an AudioActivation.
#pragma once
#include "engine/ui/widget.h"
#include "game/core/scene_singleton.h"
#include "game/run/presentation/pooled_sounds.h"

namespace Krell {

class CommonAudio : public SceneSingleton<CommonAudio> {
    TYPE(CommonAudio)
public:
    // clang-format off
    enum class AudioType {
        None = -1, ButtonPositive, ButtonNegative,
        // menus
        PageOpen, PageClose, SwipeIn, Select, Toggle, Counter, Claim, BoxOpen, Prize, Purchase, LevelUp, MissionDone,
        Unlock, HighScore,
        // the course of a run
        Countdown, Go, Pause, Resume, RingsBanked, Tunnel, ComboUp, ComboLost, PowerUp, Death, Revive,
        // the runner
        Jump, Land, Step, LaneChange, Roll, Slam, Lunge, LungeReady, Spring, LungePad, Hoop, NearMiss, Stumble, Whip,
        RingLoss, Magnet, Shield, ShieldBreak, DoubleScore,
        // whom he meets
        Smash, Break, MineFire, Explosion, BossHit, BossLaugh
    };
    // clang-format on
    struct Sound {
        AudioType type{};
        std::vector<Asset<AudioClip>> clips;
    };

    static void Play(AudioType type, float pitch = 1); // nothing before its scene has loaded
    void PlayClip(AudioType type) { PlayClip(type, 1); }
    void PlayClip(AudioType type, float pitch);
    Asset<AudioClip> GetClip(AudioType type) const; // the one whose turn it is

    void OnCreate() override;
    void OnStart() override { m_activeSources.Initialise(*this); }
    void OnFrame() override { m_activeSources.Update(); }

private:
    struct Turns {
        std::vector<Asset<AudioClip>> clips;
        size_t next = 0;
        double lastTime = -1;
    };
    std::vector<Sound> m_audio;
    std::vector<Turns> m_clips; // by type
    PooledSounds m_activeSources;
};
ENUM(CommonAudio::AudioType, None, ButtonPositive, ButtonNegative, PageOpen, PageClose, SwipeIn, Select, Toggle,
     Counter, Claim, BoxOpen, Prize, Purchase, LevelUp, MissionDone, Unlock, HighScore, Countdown, Go, Pause, Resume,
     RingsBanked, Tunnel, ComboUp, ComboLost, PowerUp, Death, Revive, Jump, Land, Step, LaneChange, Roll, Slam, Lunge,
     LungeReady, Spring, LungePad, Hoop, NearMiss, Stumble, Whip, RingLoss, Magnet, Shield, ShieldBreak, DoubleScore,
     Smash, Break, MineFire, Explosion, BossHit, BossLaugh)
RECORD(CommonAudio::Sound, type, clips)

// Lets the button beside it sound, or the toggle when it is switched on.
class ButtonAudio : public Component {
    TYPE(ButtonAudio)
public:
    void PlayAudio() { CommonAudio::Play(m_audioType); }
    void OnEnable() override;
    void OnDisable() override;

private:
    void PlayWhenOn()
    {
        if (m_toggle->IsOn()) PlayAudio();
    }
    CommonAudio::AudioType m_audioType = CommonAudio::AudioType::ButtonPositive;
    Ref<Button> m_button;
    Ref<Toggle> m_toggle;
};

} // namespace Krell

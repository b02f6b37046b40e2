// ClipPlayer: plays clips by name, without a controller. For objects with a few motions that code starts and stops.
//
//     player.Play("open");                  // alone: what else plays is stopped
//     player.Blend("shake", 0, 0.5f);       // fades its influence away in half a second
//     player.Find("open")->speed = 2;
#pragma once
#include "engine/animation/clip_binding.h"
#include "engine/objects/live_list.h"

namespace engine {

// One clip of a player. Keep a Ref to it: it goes when the clip is removed.
class ClipState final : public Object {
    TYPE(ClipState)
public:
    float speed = 1;
    float weight = 1; // how far the clip's values replace the others
    double time = 0;  // seconds
    const std::string& Name() const { return m_name; }
    const Asset<Clip>& GetClip() const { return m_clip; }
    float Length() const { return m_clip ? m_clip->length : 0; }
    bool IsPlaying() const { return m_isPlaying; }

private:
    friend class ClipPlayer;
    std::string m_name;
    Asset<Clip> m_clip;
    bool m_isPlaying = false, m_isFresh = true;
    float m_target = 1, m_rate = 0; // of the weight; a second
    std::unique_ptr<ClipBinding> m_binding;
};

class ClipPlayer final : public Component, public LiveMember<ClipPlayer> {
    TYPE(ClipPlayer)
public:
    Asset<Clip> clip;               // what Play() means
    std::vector<Asset<Clip>> clips; // there from the start, under the last part of their paths
    bool unscaled = false;          // goes on while the game is paused

    void Add(Asset<Clip> clip, std::string name = {}); // in place of one with the same name
    void Remove(std::string_view name);
    Ref<ClipState> Find(std::string_view name);
    std::vector<Ref<ClipState>> States(); // in order of adding; also of a player that was never alive

    // Goes on from where the clip stands; a clip that ended or was stopped stands at its start. False: no such clip.
    bool Play();
    bool Play(std::string_view name);
    void Stop();
    void Stop(std::string_view name);
    void Rewind();
    void Rewind(std::string_view name);
    bool IsPlaying() const;
    bool IsPlaying(std::string_view name);
    void Blend(std::string_view name, float weight, float seconds); // starts the clip when it doesn't play

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void Advance(double seconds); // the animation phase

private:
    void Collect(); // clips that the fields name
    void Start(ClipState& state);
    void Bind(ClipState& state);

    std::vector<std::unique_ptr<ClipState>> m_states;
    std::vector<std::unique_ptr<ClipState>> m_removed; // kept to the next frame: they may be playing just now
    bool m_isCollected = false;
};

} // namespace engine

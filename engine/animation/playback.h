// What animators and clip players share: the events they tell, and who hears that values were written.
#pragma once
#include "engine/animation/clip.h"
#include "engine/objects/component.h"
#include "engine/objects/live_list.h"

namespace engine {

class Animator;
class ClipPlayer;
class StateHook;

class Playback {
public:
    static Playback& Get();
    LiveList<Animator> animators;
    LiveList<ClipPlayer> players;

    void Advance();                       // the animation phase
    void NoteWritten(SceneObject& owner); // an animation has changed a value on the object

    // Collected while a component advances, then told in order.
    void Add(const Asset<Clip>& clip, const ClipEvent& event) { m_due.push_back({clip, &event}); }
    void Add(const Asset<AssetObject>& controller, StateHook& hook, bool enters)
    {
        m_due.push_back({controller, nullptr, &hook, enters});
    }
    // Stops when the component is destroyed or its object switched off.
    void Tell(Component& component);

private:
    struct Due {
        Asset<AssetObject> keeper;
        const ClipEvent* event;
        StateHook* hook = nullptr;
        bool enters = false;
    };
    void Call(SceneObject& object, const Clip& clip, const ClipEvent& event);

    std::vector<Due> m_due;
    std::vector<Ref<Component>> m_called;
    std::vector<SceneObject*> m_written;
    std::vector<const ClipEvent*> m_unheard; // told once
    bool m_hasHearers = false;
};

} // namespace engine

// ClipBinding: a clip's tracks on the objects that they move.
#pragma once
#include "engine/animation/clip.h"
#include "engine/objects/component.h"

namespace engine {

class ClipBinding {
public:
    ClipBinding(SceneObject& root, Asset<Clip> clip);
    const Asset<Clip>& GetClip() const { return m_clip; }

    // Looks again for what is missing or has been destroyed. A target that isn't there is left out.
    void FindTargets();
    // Blends from the present values to the clip's: weight 1 sets them. `root` is the object given at first.
    void Write(double time, float weight);

private:
    struct Numbers {
        float at[4] = {};
        bool operator==(const Numbers&) const = default;
    };
    struct Channel;        // reads and writes one kind of member
    struct ObjectChannels; // position and the like
    struct ValueChannels;  // types of declared members
    struct Target {
        const ClipTrack* track;
        Ref<Object> object;
        SceneObject* owner = nullptr;
        const Field* field = nullptr; // none for the members of scene objects
        const Channel* channel = nullptr;
        bool isRefused = false; // the member doesn't exist or is of another kind: told once
    };
    void Find(Target& target);
    void Refuse(Target& target, const std::string& why);

    Ref<SceneObject> m_root;
    Asset<Clip> m_clip;
    std::vector<Target> m_targets;
};

} // namespace engine

// ClipBinding: a clip's tracks on the objects that they move.
#pragma once
#include "engine/animation/animated_member.h"
#include "engine/animation/clip.h"

namespace engine {

class ClipBinding {
public:
    struct Target {
        const ClipTrack* track;
        AnimatedMember member;
        bool isRefused = false; // the member doesn't exist or is of another kind: told once
    };

    ClipBinding(SceneObject& root, Asset<Clip> clip);
    const Asset<Clip>& GetClip() const { return m_clip; }
    const std::vector<Target>& Targets() const { return m_targets; }

    // Looks again for what is missing or has been destroyed: models and parts may come later than the clip begins. True
    // when something was found. A target that isn't there is left out.
    bool FindTargets();
    // Blends from the present values to the clip's: weight 1 sets them. `root` is the object given at first.
    void Write(double time, float weight);

    static AnimatedMember::Numbers Evaluate(const ClipTrack& track, double time);

private:
    void Find(Target& target);

    Ref<SceneObject> m_root;
    Asset<Clip> m_clip;
    std::vector<Target> m_targets;
};

} // namespace engine

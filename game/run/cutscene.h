// The short scene at the start of a run: the villain shows himself beside the track, then the camera follows the runner
// and "CutsceneFinished" begins what belongs to running. Runs with a boss have his own entrance instead.
#pragma once
#include "engine/animation/animator.h"
#include "engine/objects/template.h"
#include "game/core/scene_singleton.h"
#include "game/runner/cameras/camera_controller.h"

namespace Krell {

// On the villain's template: which part of it the scene borrows.
class CutsceneConfiguration : public Component {
    TYPE(CutsceneConfiguration)
public:
    Ref<SceneObject> CutscenePfxRoot() const { return m_cutscenePfxRoot; } // at or below the model's root
    Ref<SceneObject> ModelRoot() const { return m_modelRoot; }

private:
    Ref<SceneObject> m_cutscenePfxRoot, m_modelRoot;
};

class Cutscene : public Component {
    TYPE(Cutscene)
public:
    void Play(bool shortVersion); // the short one leaves out the opening shot
    void KillCutscene();          // without an end of its own: nobody is told
    const std::vector<Ref<CameraProxy>>& CameraProxies() const { return m_cameraProxies; }
    float Duration() const { return m_duration; }


private:
    Ref<SceneObject> AddVillain();
    Routine Playback(float seconds);
    void Event_EndRunning(const Value&, const Value&) { KillCutscene(); }

    std::vector<Ref<CameraProxy>> m_cameraProxies; // one of them is drawn
    std::vector<Ref<Animator>> m_cameraAnimators;
    Asset<AnimatorController> m_vorbaldAnimator;
    float m_duration = 3, m_initialShotDuration = 2; // seconds
    Asset<Template> m_introParticleEffect;
};

class IntroCutscene : public SceneSingleton<IntroCutscene> {
    TYPE(IntroCutscene)
public:
    void OnCreate() override;

private:
    void Event_StartRunning();
    Asset<Template> m_cutsceneTemplate;
    bool m_shortVersion = false; // from the second run on
};

} // namespace Krell

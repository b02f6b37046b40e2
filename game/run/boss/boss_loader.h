// BossLoader: brings the villain into a run and takes him away again.
//
// So far he is only there, with the speed that his run has: he does nothing yet.
#pragma once
#include "engine/objects/template.h"
#include "game/core/scene_singleton.h"
#include "game/track/speed_descriptor.h"

namespace Krell {

class BossLoader : public SceneSingleton<BossLoader> {
    TYPE(BossLoader)
public:
    static Asset<Template> Load();              // none when there is no such resource
    Routine LoadBoss(bool startBehaviour);      // without a template none is loaded
    void UnLoadBoss();
    bool IsBossLoaded() const { return bool(m_currentBoss); }
    Ref<SceneObject> CurrentBoss() const { return m_currentBoss; }
    Ref<Velox::Utils::SpeedDescriptor> GetSpeedDescriptor() const; // his own; none: the usual one holds

    static inline Session<bool> s_isForced; // every run has a boss: for those who build his track

private:
    Ref<SceneObject> m_currentBoss;
};

} // namespace Krell

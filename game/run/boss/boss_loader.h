// BossLoader: brings the villain into a run and takes him away again, with all that he has thrown.
//
//     co_await BossLoader::Instance()->LoadBoss(false); // he waits for "StartRunning"
#pragma once
#include "engine/objects/template.h"
#include "game/core/scene_singleton.h"
#include "game/run/boss/boss_controller.h"
#include "game/track/speed_descriptor.h"

namespace Krell {

class BossLoader : public SceneSingleton<BossLoader> {
    TYPE(BossLoader)
public:
    static Asset<Template> Load();         // as the present theme has him; none when there is no such resource
    Routine LoadBoss(bool startBehaviour); // without a template none is loaded
    void UnLoadBoss();
    bool IsBossLoaded() const { return bool(m_currentBoss); }
    Ref<BossController> CurrentBoss() const { return m_currentBoss; }
    Ref<SceneObject> ProjectilesHolder() const { return m_projectilesHolder; }
    Ref<Velox::Utils::SpeedDescriptor> GetSpeedDescriptor() const; // his own; none: the usual one holds

    static inline Session<bool> s_isForced; // every run has a boss: for those who build his track

    void OnStart() override;

private:
    Ref<BossController> m_currentBoss;
    Ref<SceneObject> m_projectilesHolder;
};

inline Ref<BossController> CurrentBoss() { return BossLoader::NotNull() ? BossLoader::Instance()->CurrentBoss() : nullptr; }

} // namespace Krell

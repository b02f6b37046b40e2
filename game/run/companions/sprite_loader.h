// SpriteLoader: brings the equipped companions to the runner's side before a run, and takes them away with the results.
// It also counts them, and shows or begins what a few abilities do by themselves.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/companions/sprite_inventory.h"

namespace Krell {

class SpriteLoader : public SceneSingleton<SpriteLoader> {
    TYPE(SpriteLoader)
public:
    Routine PerformSpriteLoading();
    Routine PerformSpriteUnloading();
    Routine LoadSprite(int slot, Ref<SpriteInstance> instance);
    Routine UnloadSprite(int slot);

    void OnStart() override;

private:
    struct LoadedSpriteData {
        Ref<SpriteInstance> m_spriteInstance;
        Ref<SceneObject> m_sceneObject;
    };
    template<class T> void ShowFirstWith() const;
    void Event_StartRunning();
    void Event_CutsceneFinished();
    void Event_OnLungeEnded();
    void Event_OnRevive();

    std::array<LoadedSpriteData, SpriteDefines::MaxLoadedSprites> m_currentSprites;
};

} // namespace Krell

// The boot screen: shown until the first pages are open.
#pragma once
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "game/core/scene_singleton.h"

namespace Krell {

class BootFlow : public SceneSingleton<BootFlow> {
    TYPE(BootFlow)
public:
    static void HideCanvas(); // for good
    static float LoadingProgress();
    const std::string& LoadingText() const { return m_loadingText; }
    void SetLoadingText(std::string text) { m_loadingText = std::move(text); }
    float TimeWhenLoaded() const { return m_timeWhenLoaded; } // real time at which the screen came up

    void OnCreate() override;
    void OnStart() override;

private:
    Routine ShowProgress();
    Ref<Canvas> m_canvas;
    std::vector<Ref<SceneObject>> m_objectsToDestroy; // only there for the boot
    Ref<SceneObject> m_progressAnimatedObject;
    std::string m_loadingText;
    float m_timeWhenLoaded = 0;
};

// The word for loading, with 0 to 4 full stops in turn.
class LoadingDots : public Component {
    TYPE(LoadingDots)
public:
    void UpdateLoadingText();
    void OnStart() override;
    void OnFrame() override;

private:
    Ref<Text> m_label;
    std::string m_loadingString;
    bool m_loaded = false;
    float m_timeAccum = 0;
    int m_currStep = 0;
};

// For the boot screen's animation, which may tell that it has shown the splash screen.
class LoadingCompleteHandler : public Component {
    TYPE(LoadingCompleteHandler)
public:
    void EnteredSplashScreen() {}
};

} // namespace Krell

// Small parts of pages that authored buttons and animations use.
#pragma once
#include "engine/audio/audio_source.h"
#include "engine/ui/canvas.h"
#include "engine/ui/widget.h"
#include "game/core/scene_singleton.h"
#include "game/ui/namespaces.h"

namespace Velox::UI {

class ToggleSceneObject : public Component {
    TYPE(ToggleSceneObject)
public:
    void Toggle() { Owner().SetActive(!Owner().IsActive()); }
};

// Links to the shop, shown only where it delivers.
class MerchandiseButtonsController : public SceneSingleton<MerchandiseButtonsController> {
    TYPE(MerchandiseButtonsController)
public:
    bool IsActiveInCurrentCountry() const; // never in the kids' edition

private:
    std::vector<std::string> m_countriesActive; // two-letter regions
};

class MerchandiseButton : public Component {
    TYPE(MerchandiseButton)
public:
    void Click();
    void OnEnable() override;

private:
    bool m_active = true;
    std::string m_url;
};

} // namespace Velox::UI

namespace Krell {

// On a button that is of no use without internet: it can't be pressed then.
class InternetConnectionButtonHelper : public Component {
    TYPE(InternetConnectionButtonHelper)
public:
    void OnCreate() override { m_button = Owner().Get<Button>(); }
    void OnFrame() override;

private:
    Ref<Button> m_button;
};

// On the button that plainly carries on: Enter presses it wherever a finger could. Never on one that costs anything,
// starts an advert or answers a question.
class PressedByEnter : public Component {
    TYPE(PressedByEnter)
public:
    void OnFrame() override;

private:
    Ref<SceneObject> m_otherAnswer; // while it is shown there is a question
};

// Fades a group to another visibility.
class CanvasGroupFader : public Component {
    TYPE(CanvasGroupFader)
public:
    void Trigger_Fade();
    void OnEnable() override
    {
        if (triggerOnActivation) Trigger_Fade();
    }
    void OnDisable() override; // an unfinished fade counts as complete

private:
    Routine Fade();
    Ref<CanvasGroup> target;
    float delay = 0, fadeSpeed = 0; // seconds; the second one is how long it takes
    float targetValue = 0;
    bool triggerOnActivation = true;
    CallbackList OnFadeStart, OnFadeComplete;
    bool fading = false;
};

class UISoundEffectManager : public SceneSingleton<UISoundEffectManager> {
    TYPE(UISoundEffectManager)
public:
    void PlayAudioClip(Asset<AudioClip> clip); // over whatever else plays

private:
    Ref<AudioSource> m_audioSource;
    Asset<AudioClip> m_lastClip;
    uint64_t m_lastFrame = 0;
};

class UISoundEffect : public Component {
    TYPE(UISoundEffect)
public:
    void Play();
    void OnEnable() override
    {
        if (m_playOnCreation) Play();
    }

private:
    Asset<AudioClip> m_audioClip;
    bool m_playOnCreation = false; // each time it is switched on
    bool m_playOnlyWhenActive = false;
};

} // namespace Krell

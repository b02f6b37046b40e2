#include "game/ui/widgets/page_widgets.h"
#include "engine/app/time.h"
#include "engine/base/text.h"
#include "engine/device/actions.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "engine/ui/event_system.h"
#include "game/foundation/platform.h"

namespace Velox::UI {

DESCRIBE(ToggleSceneObject, Component) { MEMBERS(Toggle) }
DESCRIBE(MerchandiseButtonsController, SingletonComponent) { MEMBERS(m_countriesActive) }
DESCRIBE(MerchandiseButton, Component) { MEMBERS(m_active, m_url, Click) }

bool MerchandiseButtonsController::IsActiveInCurrentCountry() const
{
    return !Platform::IsVuzuzeVadirivi() && std::ranges::any_of(m_countriesActive, [](auto& country) {
        return !IsBlank(country) && EqualIgnoringCase(country, Device().region);
    });
}

void MerchandiseButton::OnEnable()
{
    auto controller = MerchandiseButtonsController::Instance();
    Owner().SetActive(m_active && controller && controller->IsActiveInCurrentCountry());
}
void MerchandiseButton::Click() { OpenLink(m_url); }

} // namespace Velox::UI

namespace Krell {

DESCRIBE(InternetConnectionButtonHelper, Component) {}
DESCRIBE(PressedByEnter, Component) { MEMBERS(m_otherAnswer) }
DESCRIBE(CanvasGroupFader, Component)
{
    MEMBERS(target, delay, fadeSpeed, targetValue, triggerOnActivation, OnFadeStart, OnFadeComplete, Trigger_Fade)
}
DESCRIBE(UISoundEffectManager, SingletonComponent) { MEMBERS(m_audioSource) }
DESCRIBE(UISoundEffect, Component) { MEMBERS(m_audioClip, m_playOnCreation, m_playOnlyWhenActive, Play) }

void InternetConnectionButtonHelper::OnFrame()
{
    if (m_button) m_button->interactable = Device().reachability != Reachability::None;
}

void PressedByEnter::OnFrame()
{
    if (!Input::WentDown(Key::Enter) || (m_otherAnswer && m_otherAnswer->IsActive())) return;
    auto button = Get<Button>();
    auto centre = Pointers::CentreOf(Owner());
    if (!centre || !button->IsInteractable() || Pointers::WidgetAt(*centre) != button) return;
    Input::Consume(Key::Enter);
    button->Press();
}

// --- fading ----------------------------------------------------------------------------------------------------------

void CanvasGroupFader::Trigger_Fade()
{
    if (!fading && target) StartRoutine(Fade());
}

Routine CanvasGroupFader::Fade()
{
    fading = true;
    OnFadeStart.Fire();
    if (delay > 0) co_await Seconds(delay);
    float start = target ? target->alpha : targetValue;
    for (float t = 0; t < fadeSpeed && target; t += Time::Delta()) {
        target->alpha = start + t / fadeSpeed * (targetValue - start);
        co_await NextFrame();
    }
    if (target) target->alpha = targetValue;
    fading = false;
    OnFadeComplete.Fire();
}

void CanvasGroupFader::OnDisable()
{
    if (!std::exchange(fading, false)) return;
    StopRoutines();
    OnFadeComplete.Fire();
}

// --- sounds ----------------------------------------------------------------------------------------------------------

void UISoundEffectManager::PlayAudioClip(Asset<AudioClip> clip)
{
    // The prizes of a whole team come in one frame: together they would be too loud.
    if (!m_audioSource || (std::exchange(m_lastFrame, Time::Frame()) == Time::Frame() && m_lastClip == clip)) return;
    m_lastClip = clip;
    m_audioSource->PlayOneShot(std::move(clip));
}

void UISoundEffect::Play()
{
    auto manager = UISoundEffectManager::Instance();
    if (manager && m_audioClip && (!m_playOnlyWhenActive || IsActiveAndEnabled())) manager->PlayAudioClip(m_audioClip);
}

} // namespace Krell

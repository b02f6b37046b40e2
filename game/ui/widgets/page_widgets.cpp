#include "game/ui/widgets/page_widgets.h"
#include "engine/app/time.h"
#include "engine/base/text.h"
#include "engine/device/actions.h"
#include "engine/device/device.h"
#include "game/menus/dialogs/general_information_helper.h"
#include "game/store/platform.h"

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

DESCRIBE(CanvasGroupFader, Component)
{
    MEMBERS(target, delay, fadeSpeed, targetValue, triggerOnActivation, OnFadeStart, OnFadeComplete, Trigger_Fade)
}
DESCRIBE(ConfirmationButton, Component)
{
    MEMBERS(m_confirmRequired, m_specificDialogOverride, m_confirmationTitle, m_confirmationInfo, m_confirmationNegative,
            m_confirmationPositive)
}
DESCRIBE(UISoundEffectManager, SingletonComponent) { MEMBERS(m_audioSource) }
DESCRIBE(UISoundEffect, Component) { MEMBERS(m_audioClip, m_playOnCreation, m_playOnlyWhenActive, Play) }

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

// --- asking first ----------------------------------------------------------------------------------------------------

void ConfirmationButton::OnStart()
{
    auto button = GetBelow<Button>(true);
    if (!button) return;
    m_btnOnClick.Swap(button->onClick);
    button->onClick.Add(*this, &ConfirmationButton::ConfirmClick);
}

void ConfirmationButton::ConfirmClick()
{
    if (!m_confirmRequired) return Confirmed();
    std::function<void()> confirmed = [self = Ref(this)] {
        if (self) self->Confirmed();
    };
    if (m_specificDialogOverride != DialogPageIdentifier::None) {
        DialogSystem::Instance().ShowPage(DialogPageIdentifier::quit_event_confirmation, Value(std::move(confirmed)));
        return;
    }
    DialogGeneralInformation::DisplayProperties question;
    question.m_titleID = m_confirmationTitle;
    question.m_informationLabelID = m_confirmationInfo;
    question.m_negativeButtonLabelID = m_confirmationNegative;
    question.m_positiveButtonLabelID = m_confirmationPositive;
    question.m_closeButtonEnabled = false;
    question.m_confirmationCallback = std::move(confirmed);
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(std::move(question), false);
}

// --- sounds ----------------------------------------------------------------------------------------------------------

void UISoundEffectManager::PlayAudioClip(Asset<AudioClip> clip)
{
    if (m_audioSource) m_audioSource->PlayOneShot(std::move(clip));
}

void UISoundEffect::Play()
{
    auto manager = UISoundEffectManager::Instance();
    if (manager && m_audioClip && (!m_playOnlyWhenActive || IsActiveAndEnabled())) manager->PlayAudioClip(m_audioClip);
}

} // namespace Krell

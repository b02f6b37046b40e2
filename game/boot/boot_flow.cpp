#include "game/boot/boot_flow.h"
#include "engine/animation/clip_player.h"
#include "engine/app/time.h"
#include "engine/render/particles.h"
#include "game/boot/entry_point.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"

namespace Krell {

DESCRIBE(BootFlow, SingletonComponent)
{
    MEMBERS(m_canvas, m_objectsToDestroy, m_progressAnimatedObject)
    PROPERTY(LoadingText, LoadingText, SetLoadingText)
}
DESCRIBE(LoadingDots, Component) {}
DESCRIBE(LoadingCompleteHandler, Component) { MEMBERS(EnteredSplashScreen) }

float BootFlow::LoadingProgress() { return EntryPoint::LoadingProgress(); }

void BootFlow::OnCreate()
{
    SceneSingleton::OnCreate();
    StartRoutine(ShowProgress());
}
void BootFlow::OnStart() { m_timeWhenLoaded = float(Time::Real()); }

Routine BootFlow::ShowProgress()
{
    SetLoadingText("[Placeholder] Loading!");
    if (m_progressAnimatedObject) {
        if (auto animation = m_progressAnimatedObject->GetBelow<ClipPlayer>()) animation->Play();
        if (auto particles = m_progressAnimatedObject->GetBelow<ParticleSystem>()) particles->Play();
    }
    while (!EntryPoint::LoadingComplete()) co_await EndOfFrame();
    co_await NextFrame();
}

void BootFlow::HideCanvas()
{
    auto screen = Instance();
    if (!screen) return;
    if (screen->m_canvas) screen->m_canvas->SetEnabled(false);
    for (auto& object : screen->m_objectsToDestroy) {
        if (!object) continue;
        object->SetActive(false);
        Destroy(object);
    }
}

void LoadingDots::OnStart()
{
    m_label = Get<Text>();
    UpdateLoadingText();
}
void LoadingDots::OnFrame()
{
    constexpr float kTimeStep = 0.5f;
    constexpr int kNumSteps = 4;
    m_timeAccum += Time::Delta();
    if (m_timeAccum <= kTimeStep) return;
    m_timeAccum = 0;
    m_currStep = m_currStep == kNumSteps ? 0 : m_currStep + 1;
    UpdateLoadingText();
}
void LoadingDots::UpdateLoadingText()
{
    if (!QXLanguageStrings::IsLoaded() || !m_label) return;
    if (!std::exchange(m_loaded, true))
        m_loadingString = QXLanguage::Strings()->GetString(LanguageStringIdentifier::LOADING).value_or("");
    m_label->text = m_loadingString + std::string(size_t(m_currStep), '.');
}

} // namespace Krell

/*
 * Sets the frame rate to aim at, and switches between a menu and a game rate when the menu system
 * opens or closes.
 */
#include "game/foundation/frame_time.h"
#include "engine/app/time.h"
#include "game/foundation/device_classes.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/menu_state.h"

namespace Krell {

DESCRIBE(FrameTime, SingletonComponent)
{
    MEMBERS(ResetTargetFrameRates, DebugOverrideTargetFrameRates, Event_MenuSystemOpened, Event_MenuSystemClosed)
}

void FrameTime::OnCreate()
{
    SceneSingleton::OnCreate();
    ResetTargetFrameRates();
    QXEventDispatch::RegisterInterest("MenuSystemOpened", this);
    QXEventDispatch::RegisterInterest("MenuSystemClosed", this);
}

void FrameTime::ResetTargetFrameRates()
{
    // Gives a step of 1/60 or 1/30 s. Before the table of features is filled the answer is false,
    // hence 30.
    m_gameFrameRate = SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::Target60FPS) ? 60 : 30;
    Time::SetStep(1.f / float(m_gameFrameRate));
    m_menuFrameRate = 60;
    ApplyTargetFrameRate(IsMenuOpen() ? m_menuFrameRate : m_gameFrameRate);
}

void FrameTime::DebugOverrideTargetFrameRates(int frameRate)
{
    // With both rates equal, opening or closing a menu keeps the override until the next reset.
    m_gameFrameRate = m_menuFrameRate = frameRate;
    ApplyTargetFrameRate(frameRate);
}

void FrameTime::ApplyTargetFrameRate(int frameRate) { Time::SetTargetFrameRate(frameRate); }

} // namespace Krell

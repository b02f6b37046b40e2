// Switches that reach the run and the device.
#include "engine/base/number.h"
#include "engine/input/input.h"
#include "game/devtools/debugmenu/debug_button.h"
#include "game/foundation/frame_time.h"
#include "game/runner/character/character_parameters.h"
#include "game/track/tracks_manager.h"

namespace Velox::DebugMenu {

// Each press goes one step on through the rates and applies the new one at once. The text is made
// from the same entry, so label and override agree as long as there is a FrameTime.
class ToggleFPSDebug : public DebugToggle {
    TYPE(ToggleFPSDebug)
public:
    enum class FPSDebugType { Default, Lock_To_60, Lock_To_30, Lock_To_20, Noof };

private:
    // Indexed by FPSDebugType, so both lists must keep the same order and length. 0 stands for no
    // override and makes UpdateFPS reset the rates.
    static constexpr int kRates[] = {0, 60, 30, 20};
    int Rate() const { return kRates[int(m_fpsDebugType)]; }
    void Act() override
    {
        // Noof is the number of real choices, which closes the circle: from Lock_To_20, (3 + 1) %
        // 4 = 0 is Default again.
        m_fpsDebugType = FPSDebugType((int(m_fpsDebugType) + 1) % int(FPSDebugType::Noof));
        UpdateFPS();
    }
    void UpdateFPS() const
    {
        auto time = FrameTime::Instance();
        if (!time) return;
        if (Rate())
            time->DebugOverrideTargetFrameRates(Rate());
        else
            time->ResetTargetFrameRates();
    }
    std::string CurrentText() const override { return Rate() ? "FPS: " + ToText(Rate()) + "fps" : "FPS: Default"; }
    FPSDebugType m_fpsDebugType{};
};
DESCRIBE(ToggleFPSDebug, DebugToggle) {}

DEBUG_TOGGLE(ToggleGyroDebug, Input::IsGyroscopeEnabled() ? "Gyro: Enabled" : "Gyro: Disabled")
{
    // A device without a gyroscope is left as it is.
    if (Input::HasGyroscope()) Input::EnableGyroscope(!Input::IsGyroscopeEnabled());
}

// Points at the flag in the shared default parameters, so text and switch work on the same value.
// Null while there are no defaults; both users then treat it as off or do nothing.
static bool* Invincible()
{
    auto defaults = CharacterDefaultParameters::Instance();
    return defaults ? &defaults->m_characterParameters.m_debugInvincible : nullptr;
}
DEBUG_TOGGLE(ToggleInvincibilityHandler, Invincible() && *Invincible() ? "Invincibility: ON" : "Invincibility: OFF")
{
    if (auto* flag = Invincible()) *flag = !*flag;
}

// Null as long as there is no TracksManager; the text then says OFF and a press changes nothing.
static bool* ResetsDifficulty()
{
    auto tracks = TracksManager::Instance();
    return tracks ? &tracks->m_debugAutoRunResetDiffAndAutoSelectChar : nullptr;
}
DEBUG_TOGGLE(ToggleResetDifficultyHelper, ResetsDifficulty() && *ResetsDifficulty()
                                              ? "Auto Play Resetting Difficulty: ON"
                                              : "Auto Play Resetting Difficulty: OFF")
{
    if (auto* flag = ResetsDifficulty()) *flag = !*flag;
}

// Without effect: scenes may name them.
DEBUG_TOGGLE(ToggleHUDInvisibleHandler, "") {}
DEBUG_TOGGLE(ToggleTestGrapnel, "") {}

class DebugSmashMode : public Component {
    TYPE(DebugSmashMode)
public:
    void TriggerSmashMode() {}
};
DESCRIBE(DebugSmashMode, Component) { MEMBERS(TriggerSmashMode) }

} // namespace Velox::DebugMenu

// ScreenManager: keeps apart how the interface is laid out and how the device is held. It looks at the device four
// times a second, tells of changes, turns the screen when the game asks for it and respects the player's lock.
#pragma once
#include "engine/device/screen.h"
#include "game/core/fast_action.h"
#include "game/core/library_property_list.h"
#include "game/core/scene_singleton.h"

namespace Ostrel {

class ScreenManager : public SceneSingleton<ScreenManager> {
    TYPE(ScreenManager)
public:
    enum class UIOrientation { Uninitialised, Portrait, Landscape };

    static constexpr std::string_view DesiredOrientationsSaveKey = "desired_screen_orientation";
    static constexpr std::string_view AutoRotateSaveKey = "user_locked_auto_rotate";
    static constexpr float AutoRotationCheckTime = 0.25f; // seconds

    UIOrientation Orientation() const { return m_orientation; }
    ScreenOrientation DeviceOrientation() const { return m_deviceOrientation; }

    // Turns the screen; the device may then turn it between the two orientations of that kind, unless it is locked. The
    // present orientation is ignored, callback and all.
    void ChangeOrientation(UIOrientation newOrientation,
                           const std::function<void()>& onOrientationChangedCallback = {});
    void SetOrientationLock(bool setLock);    // the player's wish; saved
    void ToggleOrientationLock(bool setLock); // for a while, where the player has none
    bool IsOrientationLocked() const { return m_userLockedAutoRotate; }
    bool ScreenHasSafeArea() const;

    FastAction<> OnOrientationChange; // of the device
    Signal<bool> OnSafeAreaChange;    // nobody raises it

    void OnCreate() override;
    void OnDestroy() override;

private:
    void Initialise();
    void Shutdown();
    void OnPropertyStoreSave(QXPropertyList& list);
    void OnPropertyStoreLoad(QXPropertyList& list, bool isNewFile);

    ScreenOrientation GetScreenOrientation(bool skipScreenOrientationUpdate);
    void ControlOrientationLock(bool setLock);
    void ForceOrientation();
    Routine PollScreenRotate();
    Routine SetScreenToAutoRotate();

    UIOrientation m_orientation = UIOrientation::Uninitialised;
    ScreenOrientation m_deviceOrientation = ScreenOrientation::Unknown;
    std::optional<ScreenOrientation> m_lastScreenOrientation;
    RoutineHandle m_reapplyAutoRotation, m_pollScreenRotate;
    bool m_userLockedAutoRotate = false, m_initialised = false;
};
ENUM(ScreenManager::UIOrientation, Uninitialised, Portrait, Landscape)

} // namespace Ostrel

/*
 * Handles two orientations: m_deviceOrientation, which PollScreenRotate keeps up with the screen,
 * and m_orientation, the layout the game asked for, which ForceOrientation imposes on the screen.
 * The player's lock decides whether the device may turn by itself afterwards. Changes of layout or
 * lock are saved through the property store, whose handlers are in place between Initialise and
 * Shutdown.
 */
#include "game/core/screen_manager.h"
#include "game/core/library_property_store.h"
#include "game/core/qx_core.h"
#include "game/util/collections.h"
#include "game/util/coroutine_utils.h"
#include "game/util/transform_utils.h"

namespace Ostrel {

DESCRIBE(ScreenManager, SingletonComponent) {}

using ScreenOrientationExtensions::IsLandscape;

// A square screen counts as portrait.
static ScreenOrientation GetScreenOrientationFromScreenSize()
{
    // The size can't tell the two landscape sides apart, so 1920 × 1080 gives LandscapeLeft
    // whichever way the device is held.
    return Device().screenWidth > Device().screenHeight ? ScreenOrientation::LandscapeLeft
                                                        : ScreenOrientation::Portrait;
}
static ScreenManager::UIOrientation GetUIOrientationFromScreenSize()
{
    return IsLandscape(GetScreenOrientationFromScreenSize()) ? ScreenManager::UIOrientation::Landscape
                                                             : ScreenManager::UIOrientation::Portrait;
}
static void AllowAutoRotation(bool landscape, bool portrait)
{
    Screen::AllowAutoRotation(ScreenOrientation::LandscapeLeft, landscape);
    Screen::AllowAutoRotation(ScreenOrientation::LandscapeRight, landscape);
    Screen::AllowAutoRotation(ScreenOrientation::Portrait, portrait);
    Screen::AllowAutoRotation(ScreenOrientation::PortraitUpsideDown, portrait);
}

// --- start and end ---------------------------------------------------------------------------------------------------

void ScreenManager::OnCreate()
{
    SceneSingleton::OnCreate();
    // Read before the polling starts, so that the first poll reports only a real change.
    m_deviceOrientation = GetScreenOrientation(false);
    ControlOrientationLock(false);
    Initialise();
    m_pollScreenRotate = StartRoutine(PollScreenRotate());
    Ref<ISystem> self(this);
    ProcessManager::SubscribeToAction(self, SystemAction::Initialise, [this](Object*) { Initialise(); });
    ProcessManager::SubscribeToAction(self, SystemAction::Shutdown, [this](Object*) { Shutdown(); });
}
void ScreenManager::OnDestroy()
{
    // The store's handlers point to this object and must be gone before it is. After an earlier
    // Shutdown this does nothing.
    Shutdown();
    SceneBehaviourExtensions::SafeStopCoroutine(*this, m_pollScreenRotate);
    SceneBehaviourExtensions::SafeStopCoroutine(*this, m_reapplyAutoRotation);
    ProcessManager::UnsubscribeFromAllActions(Ref<ISystem>(this)); // a second manager was never registered
    SceneSingleton::OnDestroy();
}

void ScreenManager::Initialise()
{
    // OnCreate calls this directly and the system action may call it again; the flag keeps the
    // handlers from being added twice.
    if (std::exchange(m_initialised, true)) return;
    QXPropertyStore::AddLoadHandler({this, &ScreenManager::OnPropertyStoreLoad}, true);
    QXPropertyStore::AddSaveHandler({this, &ScreenManager::OnPropertyStoreSave});
}
void ScreenManager::Shutdown()
{
    if (!std::exchange(m_initialised, false)) return;
    QXPropertyStore::RemoveLoadHandler({this, &ScreenManager::OnPropertyStoreLoad});
    QXPropertyStore::RemoveSaveHandler({this, &ScreenManager::OnPropertyStoreSave});
}

void ScreenManager::OnPropertyStoreSave(QXPropertyList& list)
{
    list.AddProperty(DesiredOrientationsSaveKey, int(m_orientation));
    list.AddProperty(AutoRotateSaveKey, m_userLockedAutoRotate);
}
// What was saved is not read: the screen as it is now decides.
void ScreenManager::OnPropertyStoreLoad(QXPropertyList&, bool)
{
    m_orientation = GetUIOrientationFromScreenSize();
    ForceOrientation();
}
static void SaveStore()
{
    // Without a store the change stays in the members, where the next save picks it up.
    if (ProcessManager::IsSystemValid<QXPropertyStore>()) QXPropertyStore::Save(false);
}

// --- the device ------------------------------------------------------------------------------------------------------

ScreenOrientation ScreenManager::GetScreenOrientation(bool skipScreenOrientationUpdate)
{
    auto orientation = Screen::Orientation();
    // Obsolete values are replaced by one worked out from the screen size. The replacement is what
    // gets remembered, so a screen that goes on reporting an obsolete value differs again at the
    // next poll and is replaced again.
    if (m_lastScreenOrientation != orientation && Krell::GenericExtensions::IsObsolete(orientation)) {
        orientation = GetScreenOrientationFromScreenSize();
        if (!skipScreenOrientationUpdate) Screen::Order(orientation);
    }
    m_lastScreenOrientation = orientation;
    return orientation;
}

Routine ScreenManager::PollScreenRotate()
{
    for (;;) {
        co_await Seconds(AutoRotationCheckTime);
        auto orientation = GetScreenOrientation(false);
        if (orientation == m_deviceOrientation) continue;
        // Set before the listeners are called, so that DeviceOrientation already gives them the
        // new value.
        m_deviceOrientation = orientation;
        OnOrientationChange.Invoke();
    }
}
bool ScreenManager::ScreenHasSafeArea() const { return QXCore::DoesThisDeviceHaveASafeArea(); }

// --- turning it ------------------------------------------------------------------------------------------------------

void ScreenManager::ControlOrientationLock(bool setLock)
{
    bool landscape = IsLandscape(m_deviceOrientation);
    // Unlocked, both kinds are allowed. Locked while held in landscape, the arguments become true
    // and false: the device may still flip between the two landscape sides, but not turn to
    // portrait.
    AllowAutoRotation(!setLock || landscape, !setLock || !landscape);
}

void ScreenManager::ForceOrientation()
{
    if (m_orientation == UIOrientation::Uninitialised) return;
    bool landscape = m_orientation == UIOrientation::Landscape;
    // A fixed orientation is ordered first to make the screen turn now. Without the player's lock,
    // rotation is then limited to that kind and handed back to the device at the end of the frame;
    // with the lock the fixed order stands.
    Screen::Order(landscape ? ScreenOrientation::LandscapeLeft : ScreenOrientation::Portrait);
    SceneBehaviourExtensions::SafeStopCoroutine(*this, m_reapplyAutoRotation); // it would undo the lock
    if (m_userLockedAutoRotate) return;
    AllowAutoRotation(landscape, !landscape);
    m_reapplyAutoRotation = StartRoutine(SetScreenToAutoRotate());
}
Routine ScreenManager::SetScreenToAutoRotate()
{
    // Ordered without this wait, AutoRotation would replace the fixed orientation in the very step
    // that asked for it.
    co_await EndOfFrame();
    Screen::Order(ScreenOrientation::AutoRotation);
}

void ScreenManager::ChangeOrientation(UIOrientation newOrientation,
                                      const std::function<void()>& onOrientationChangedCallback)
{
    if (newOrientation == UIOrientation::Uninitialised || newOrientation == m_orientation) return;
    // Comes first, as both ForceOrientation and the save handler read it. The callback runs once
    // the turn is ordered, without waiting for the screen to have turned.
    m_orientation = newOrientation;
    ForceOrientation();
    SaveStore();
    if (onOrientationChangedCallback) onOrientationChangedCallback();
}
void ScreenManager::SetOrientationLock(bool setLock)
{
    // Lifting the lock allows all four orientations, also where ChangeOrientation had left only
    // one kind.
    ControlOrientationLock(setLock);
    // Must be set before the save, which writes this flag.
    m_userLockedAutoRotate = setLock;
    SaveStore();
}
void ScreenManager::ToggleOrientationLock(bool setLock)
{
    // Leaves the flag alone and saves nothing, so the player's own lock can't be lifted from here.
    if (!m_userLockedAutoRotate) ControlOrientationLock(setLock);
}

} // namespace Ostrel

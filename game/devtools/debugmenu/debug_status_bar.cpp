/*
 * Fills the developers' status bar. What holds for the whole run, such as version, device and
 * server address, is written once at the start; the server's status and the runner's section are
 * read anew each frame while their labels are active. A separate component shows the device's
 * identifiers once, when it is created.
 */
#include "game/devtools/debugmenu/debug_status_bar.h"
#include "engine/base/format.h"
#include "game/foundation/device_classes.h"
#include "game/foundation/time_display.h"
#include "game/platform/device_utils.h"
#include "game/runscreens/hud/gameplay_hud.h"
#include "game/ui/parts.h"
#include "game/vaz/request/vjvaz.h"
#include "game/vaz/server_dispatch.h"

namespace Krell {

DESCRIBE(DebugStatusBar, Component) { MEMBERS(m_versionText, m_bundleText, m_serverText, m_gameplaySectionText) }

void DebugStatusBar::OnStart()
{
    // The third part of the version line is the word Batched where batching is supported,
    // otherwise the memory in megabytes.
    auto memory = SupportedFeatures::IsBatchingAndCombiningSupported() ? "Batched" : ToText(Device().memoryMegabytes);
    Write(m_versionText, Format("Version: {0} - {1} {2}", VersionIdentifiers::Version(),
                                NameOf(SupportedDevices::getCurrentDeviceType()), memory));
    Write(m_bundleText, Format("{0} - {1} [{2}]", VersionIdentifiers::BundleIdentifier(),
                               VersionIdentifiers::BundleVersion(), ServerURLs::MainServer()));
}

void DebugStatusBar::OnFrame()
{
    if (m_serverText && m_serverText->IsActiveAndEnabled())
        if (auto status = ServerDispatch::GetDebugStatusString(); status != m_serverText->text)
            m_serverText->text = std::move(status);
    // The reference is empty until the HUD has entered itself, so it is tested before the section
    // is read.
    auto& hud = *s_gameplayHUD;
    if (m_gameplaySectionText && m_gameplaySectionText->IsActiveAndEnabled() && hud)
        m_gameplaySectionText->text = hud->Section;
}

// By which adverts and the server know this device.
class DisplayIDDebug : public Component {
    TYPE(DisplayIDDebug)
public:
    void OnCreate() override
    {
        Show(advertiserId, QXPlugin::Utils::GetDeviceAdId);
        Show(deviceID, QXPlugin::Utils::GetDeviceId);
        Show(backupID, QXPlugin::Utils::GetDeviceIdBackup);
    }

private:
    static void Show(const Ref<SceneObject>& object, std::string (*id)())
    {
        // A missing object or one without a Text is passed over, and its identifier is then not
        // asked for.
        if (auto text = object ? object->Get<Text>() : nullptr) text->text = id();
    }
    Ref<SceneObject> advertiserId, deviceID, backupID;
};
DESCRIBE(DisplayIDDebug, Component) { MEMBERS(advertiserId, deviceID, backupID) }

} // namespace Krell

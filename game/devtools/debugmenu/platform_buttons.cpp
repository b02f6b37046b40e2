// Buttons that provoke the device's services: crash reports, mails, adverts, notifications.
#include "engine/app/time.h"
#include "engine/base/format.h"
#include "engine/base/url.h"
#include "engine/device/actions.h"
#include "engine/ui/widget.h"
#include "game/core/qx_core.h"
#include "game/devtools/debugmenu/debug_button.h"
#include "game/foundation/property_store.h"
#include "game/platform/crash_report.h"
#include "game/platform/deep_linking.h"
#include "game/platform/device_utils.h"
#include "game/platform/notification_manager.h"
#include "game/settings.h"
#include "game/store/vendor.h"
#include "game/vaz/messages/friend_messages.h"
#include "game/vaz/request/vjvaz.h"
#include "game/vaz/server_dispatch.h"
#include "game/views/adverts_view.h"
#include "game/views/server_view.h"

namespace Velox::DebugMenu {

// --- crashes and errors ----------------------------------------------------------------------------------------------

class DebugCrash : public DebugButton {
    TYPE(DebugCrash)
    void Act() override
    {
        // The button itself only activates the object it is given; the crash comes from what wakes
        // up there, such as CrashWhenActive.
        if (m_crasher) m_crasher->SetActive(true);
    }
    Ref<SceneObject> m_crasher;
};
DESCRIBE(DebugCrash, DebugButton) { MEMBERS(m_crasher) }

// Ends the process as soon as it is enabled, so its object must stay inactive in the scene until a
// crash is wanted.
class CrashWhenActive : public Component {
    TYPE(CrashWhenActive)
    void OnEnable() override { std::abort(); }
};
DESCRIBE(CrashWhenActive, Component) {}

DEBUG_BUTTON(DebugTestCrashReport) { QXCrashReport::GenerateTestCrashReport(); }
DEBUG_BUTTON(DebugTestNativeLogError) { QXOutput::TestNativeLogError(); }
class DebugTriggerError : public DebugButton {
    TYPE(DebugTriggerError)
    void OnCreate() override {} // it listens to its button only while it is enabled
    // Takes the place of the hook in DebugButton::OnCreate, which is overridden with nothing; with
    // both in place one press would run Click twice. Adding here and removing in OnDisable must
    // name the same method, or repeated enabling would pile up listeners. It needs a Button on the
    // same object.
    void OnEnable() override { Get<Button>()->onClick.Add<DebugButton>(*this, &DebugButton::Click); }
    void OnDisable() override { Get<Button>()->onClick.Remove<DebugButton>(*this, &DebugButton::Click); }
    void Act() override
    {
        if (auto core = QXCore::Instance()) core->LogError("Test error", 0);
    }
};
DESCRIBE(DebugTriggerError, DebugButton) {}

// --- the player's state by mail --------------------------------------------------------------------------------------

class DebugEmailLogs : public DebugButton {
    TYPE(DebugEmailLogs)
public:
    static std::string MyEscapeURL(const std::string& text) { return EscapeUrlPart(text); } // blanks become %20
    void EmailLogs()
    {
        // Each piece of text is escaped on its own while the separators of the link stay plain. An
        // ampersand or a line break in the save or the log would otherwise cut the body short or
        // spoil the link.
        auto link = [&](const std::string& saved) {
            return "mailto:" + m_emailAddress + "?subject=" + MyEscapeURL("JorrinKrell IDs and Logs") + "&body=" +
                   MyEscapeURL(Format("Player ID: {0}\nDevice ID: {1}\n\n", ServerView::SafeLocalPlayerID(),
                                      QXPlugin::Utils::GetDeviceId())) +
                   MyEscapeURL("SAVE FILE: \n" + saved) +
                   MyEscapeURL("\nVJVaz LOG: \n" + VJVaz::GetLogFileAsWholeString());
        };
        auto address = link(SaveFile());
        // The size is measured after escaping, where a blank counts as three characters: 40,000
        // blanks alone make 120,000 and pass the limit. The link is then built again without the
        // save file, but the identifiers and the log stay in it.
        if (address.size() > kLongestLink) address = link("");
        if (!OpenLink(address)) QXOutput::LogError("The mail with the logs couldn't be opened");
    }

private:
    static constexpr size_t kLongestLink = 100'000; // a program's argument holds little more
    static std::string SaveFile()
    {
        // A save that can't be read gives an empty text instead of stopping the mail, so the log
        // can still be sent.
        try {
            return QXPropertyStore::GetSaveFileAsWholeString();
        } catch (const std::exception&) {
            return {}; // none yet
        }
    }
    void Act() override { EmailLogs(); }
    void OnCreate() override
    {
        // An address set in the scene comes first; the settings are asked only when it is empty.
        // The base's OnCreate must still be called, because it hooks the button to its click.
        if (m_emailAddress.empty()) m_emailAddress = Settings::Text("debugMailAddress");
        DebugButton::OnCreate();
    }
    std::string m_emailAddress;
};
DESCRIBE(DebugEmailLogs, DebugButton) { MEMBERS(m_emailAddress, EmailLogs) }

// --- adverts ---------------------------------------------------------------------------------------------------------

class DebugShowAdHandler : public DebugButton {
    TYPE(DebugShowAdHandler)
public:
    enum class AdType { Interstitial, RewardedVideo };

private:
    void Act() override
    {
        // An interstitial is requested directly and needs no purchase. A rewarded video goes
        // through the vendor as a purchase of 100 GarnetRing paid for by watching, so this path
        // also exercises the granting of the reward. Without a vendor nothing happens.
        if (m_adType == AdType::Interstitial) return AdvertsView::Current().RequestAd();
        PurchaseContext purchase("GarnetRing");
        purchase.Quantity = 100;
        purchase.PayWithIncentivisedAd = true;
        purchase.AdFullscreenPlacement = AdFullscreenPlacement::DebugShow;
        auto keepAll = [](bool, PlayerStateWriter*, VendorContext&) { return true; }; // without one he gets nothing
        if (auto vendor = Vendor::Instance()) vendor->AttemptPurchase(purchase, keepAll);
    }
    // Starts as Interstitial, the first value, unless the scene chooses the other.
    AdType m_adType{};
};
ENUM(DebugShowAdHandler::AdType, Interstitial, RewardedVideo)
DESCRIBE(DebugShowAdHandler, DebugButton) { MEMBERS(m_adType) }

} // namespace Velox::DebugMenu

// --- notifications ---------------------------------------------------------------------------------------------------

namespace Krell {

using Velox::DebugMenu::DebugButton;

class TriggerNotificationDebugHandler : public DebugButton {
    TYPE(TriggerNotificationDebugHandler)
    void Act() override
    {
        // Scheduling is switched on before the notification is handed over. The notification is
        // due ten seconds after the press by the device's UTC clock, and its two extra pairs name
        // the action and the page to go to.
        NotificationManager::TryEnableNotificationScheduling();
        NotificationManager::ScheduleNotification(
            "Test Notification!", Time::DeviceUtc() + TimeSpan::FromSeconds(10), m_notificationType, {},
            {{"action", DeepLinkingUtilities::GoToPageNotificationAction}, {"pageName", "sprite_drop"}});
    }
    NotificationType m_notificationType = NotificationType::TicketsRefilled;
};
DESCRIBE(TriggerNotificationDebugHandler, DebugButton) { MEMBERS(m_notificationType) }

class TriggerPushNotificationDebugHandler : public DebugButton {
    TYPE(TriggerPushNotificationDebugHandler)
    void Act() override
    {
        // Builds one message for a list of players; the identifiers are widened from int to the
        // 64-bit numbers the message holds.
        auto message = [&](const std::vector<int>& to) {
            return VJVazTypes::PostNotificationMessage{std::vector<int64_t>(to.begin(), to.end()), m_message};
        };
        // Both groups get the same text and travel in a single call, each as a message of its own.
        ServerDispatch::DoPostNotification({message(m_targetIds0), message(m_targetIds1)}, m_launch);
    }
    std::vector<int> m_targetIds0{10000002}, m_targetIds1{10000003};
    std::string m_message, m_launch;
};
DESCRIBE(TriggerPushNotificationDebugHandler, DebugButton) { MEMBERS(m_targetIds0, m_targetIds1, m_message, m_launch) }

} // namespace Krell

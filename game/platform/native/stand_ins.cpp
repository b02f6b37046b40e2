// What answers in place of the phone's plug-ins on the desktop: a phone without push messages and social networks,
// whose web view opens the browser.
#include "engine/app/session.h"
#include "engine/bridge/stand_in.h"
#include "engine/device/actions.h"
#include "engine/files/preferences.h"
#include "game/platform/native/native_classes.h"

namespace Krell {

using engine::NativeStandIn;
namespace Bridge = engine::Bridge;

// --- the device ------------------------------------------------------------------------------------------------------

static constexpr const char* kIdentifierKey = "KrellDeviceIdentifier"; // as stored: it has to survive restarts

// clang-format off
static const NativeStandIn s_identifier(kDeviceIdentifier, {
    {"GetKrellDeviceIdentifier", [] { return engine::Preferences::Get(kIdentifierKey).value_or(""); }},
    {"SetKrellDeviceIdentifier", [](std::string identifier) {
        engine::Preferences::Set(kIdentifierKey, identifier);
        return true;
    }},
});

static const NativeStandIn s_activity(kActivityGame, {
    {"GetGCMToken", [] { return std::string(); }},
    {"UpdateAgeGatedServiceStatus", [](std::string, bool) {}},
});

// --- install attribution: what it is told ends here --------------------------------------------------------------------

static const NativeStandIn s_attribution(kAttribution, {
    {"initSDK", [](std::string, std::string, std::string) {}},
    {"setIsDebug", [](bool) {}},
    {"startSDK", [] {}},
    {"anonymizeUser", [](bool) {}},
    {"sendEvent", [](std::string, engine::NativeValue::List) {}},
    {"log", [](std::string, std::string) {}},
});
static const NativeStandIn s_adRevenue(kAdRevenue, {
    {"setIsDebug", [](bool) {}},
    {"start", [] {}},
    {"logAdRevenue", [](std::string, int, float, std::string, engine::NativeValue) {}},
});

// --- the web view ----------------------------------------------------------------------------------------------------

// A browser can't say when its page was closed: the game is told at once, as after the close button.
static engine::Session<std::string> s_webViewOwner;
static void CloseWebView() { Bridge::Post(*s_webViewOwner, "Native_WebViewClosed"); }

static const NativeStandIn s_webView("ostrel.qxwebview.QXWebView", {
    {"Host_Initialise", [](std::string owner) { *s_webViewOwner = owner; }},
    {"Host_ConfigureWebView", [](float, float, float, bool) {}},
    {"Host_PrepareWebViewHeaderField", [](std::string, std::string) {}},
    {"Host_OpenWebView", [](std::string address, std::string, bool, std::string) {
        engine::OpenLink(address);
        CloseWebView();
    }},
    {"Host_OpenWebViewWithHTML", [](std::string, std::string, std::string, std::string) { CloseWebView(); }},
});

// --- social networks -------------------------------------------------------------------------------------------------

// Nobody can sign in. The plug-in says so, as on a phone, so that nobody waits for an answer.
static constexpr const char* kSocialReceiver = "WQPluginSocial"; // a scene object
static void RefuseLogin(const char* network) { Bridge::Post(kSocialReceiver, "OnLoginFail", network); }

static const NativeStandIn s_social(kSocialInterface, {
    {"CanSignIn", [] { return false; }},
    {"SocialInitialise", [] { RefuseLogin("gc"); }},
    {"SocialAuthenticate", [] { RefuseLogin("fb"); }},
    {"SocialLogout", [] {}},
    {"SocialRequestFriendsList", [](std::string network) { Bridge::Post(kSocialReceiver, "OnGetFriends", network + "\n0"); }},
    {"SocialRequestAvatarImage", [](std::string, std::string) {}},
    {"SocialReportAchievement", [](std::string, float) {}},
    {"SocialInviteFriend", [](std::string, std::string, std::string, std::string) {
        Bridge::Post(kSocialReceiver, "OnFriendInviteFailed");
    }},
    {"SocialShare", [](std::string, std::string) {}},
    {"DisplayAchievements", [] {}},
    {"SocialIsLoggedIn", [] { return 0; }},
    {"GooglePlaySignin", [] { RefuseLogin("gc"); }},
    {"GooglePlaySignout", [] { Bridge::Post(kSocialReceiver, "OnGPLogout"); }},
    {"IsGooglePlayLoggedIn", [] { return false; }},
    {"ShareScreenshot", [](std::string, std::string, std::string) {}},
});
// clang-format on

} // namespace Krell

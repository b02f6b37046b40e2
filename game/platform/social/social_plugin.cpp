#include "game/platform/social/social_plugin.h"
#include "engine/base/text.h"
#include "engine/bridge/bridge.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/platform/native/native_classes.h"

namespace Krell {

DESCRIBE(WQPluginSocial, SingletonComponent) { PRIVATE_MEMBERS(OnLoginSuccess, OnLoginFail) }

const WQSocialUser* WQPluginSocial::LocalUser(WQSocialNetworkType network)
{
    auto user = std::ranges::find(*LoggedIn, network, &WQSocialUser::network);
    return user == LoggedIn->end() ? nullptr : &*user;
}

const WQSocialUser* WQPluginSocial::Me()
{
    auto facebook = LocalUser(WQSocialNetworkType::Facebook);
    return facebook ? facebook : LocalUser(WQSocialNetworkType::GameCenter);
}

static bool Call(const char* method)
{
    try {
        Bridge::Class(kSocialInterface).Call(method);
        return true;
    } catch (const BridgeError& error) {
        QXOutput::LogError(std::string("The social plug-in can't ") + method + ": " + error.what());
        return false;
    }
}
void WQPluginSocial::Login()
{
    if (Call("SocialAuthenticate")) return;
    // Without an answer somebody would wait for ever.
    QXEventDispatch::GenerateEvent("OnSocialLoginFail", WQSocialNetworkType::Facebook);
}
void WQPluginSocial::Logout()
{
    Call("SocialLogout");
    std::erase_if(*LoggedIn, [](auto& user) { return user.network == WQSocialNetworkType::Facebook; });
}
void WQPluginSocial::DisplayAchievements() { Call("DisplayAchievements"); }

// --- what the plug-in answers ----------------------------------------------------------------------------------------

static WQSocialNetworkType NetworkOf(std::string_view name)
{
    return name == "gc" ? WQSocialNetworkType::GameCenter : WQSocialNetworkType::Facebook;
}

void WQPluginSocial::OnLoginSuccess(const std::string& answer)
{
    auto lines = Split(answer, "\n");
    lines.resize(3);
    WQSocialUser user{NetworkOf(lines[0]), std::string(lines[1]), std::string(lines[2]), {}};
    std::erase_if(*LoggedIn, [&](auto& other) { return other.network == user.network; });
    LoggedIn->push_back(user);
    QXEventDispatch::GenerateEvent("OnSocialLoginSuccess", LocalUser(user.network));
}

void WQPluginSocial::OnLoginFail(const std::string& network)
{
    std::erase_if(*LoggedIn, [&](auto& user) { return user.network == NetworkOf(network); });
    QXEventDispatch::GenerateEvent("OnSocialLoginFail", NetworkOf(network));
}

} // namespace Krell

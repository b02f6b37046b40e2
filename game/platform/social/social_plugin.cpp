#include "game/platform/social/social_plugin.h"
#include "engine/bridge/bridge.h"
#include "game/platform/native/native_classes.h"

namespace Krell {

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

static void Call(const char* method)
{
    if (Bridge::HasClass(kSocialInterface)) Bridge::Class(kSocialInterface).Call(method);
}
void WQPluginSocial::Login() { Call("SocialAuthenticate"); }
void WQPluginSocial::DisplayAchievements() { Call("DisplayAchievements"); }

} // namespace Krell

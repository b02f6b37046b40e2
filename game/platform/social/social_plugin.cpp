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

void WQPluginSocial::DisplayAchievements()
{
    if (Bridge::HasClass(kSocialInterface)) Bridge::Class(kSocialInterface).Call("DisplayAchievements");
}

} // namespace Krell

// WQPluginSocial: the player's accounts on social networks, and who his friends there are.
//
// There is no network to sign in to: `LoggedIn` and `Friends` stay empty, but in tests.
#pragma once
#include "engine/app/session.h"
#include "engine/render/picture.h"
#include "game/namespaces.h"

namespace Krell {

enum class WQSocialNetworkType { Facebook, GameCenter, Max }; // Max: neither
ENUM(WQSocialNetworkType, Facebook, GameCenter, Max)

struct WQSocialUser {
    WQSocialNetworkType network{};
    std::string id, name;
    Asset<Picture> avatarImage; // none until it has come
};

struct WQPluginSocial {
    static const WQSocialUser* LocalUser(WQSocialNetworkType network); // none: not signed in
    static const WQSocialUser* Me();                                   // of the first network that he is signed in to
    static bool IsSocialLoggedIn() { return LocalUser(WQSocialNetworkType::Facebook); }
    static void Login();               // to Facebook
    static void DisplayAchievements(); // the platform's own page

    static inline Session<std::vector<WQSocialUser>> LoggedIn, Friends;
};

} // namespace Krell

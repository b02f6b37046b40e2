// WQPluginSocial: the player's accounts on social networks, and who his friends there are. The phone's plug-in signs
// him in and answers with messages to the scene object "WQPluginSocial".
//
// The desktop has no network to sign in to: its answer is always that it failed.
#pragma once
#include "engine/render/picture.h"
#include "game/core/scene_singleton.h"

namespace Krell {

enum class WQSocialNetworkType { Facebook, GameCenter, Max }; // Max: neither
ENUM(WQSocialNetworkType, Facebook, GameCenter, Max)

struct WQSocialUser {
    WQSocialNetworkType network{};
    std::string id, name;
    Asset<Picture> avatarImage; // none until it has come
};

class WQPluginSocial : public SceneSingleton<WQPluginSocial> {
    TYPE(WQPluginSocial)
public:
    static const WQSocialUser* LocalUser(WQSocialNetworkType network); // none: not signed in
    static const WQSocialUser* Me();                                   // of the first network that he is signed in to
    static bool IsSocialLoggedIn() { return LocalUser(WQSocialNetworkType::Facebook); }
    static void Login();               // to Facebook; answered by "OnSocialLoginSuccess" or "OnSocialLoginFail"
    static void Logout();              // of Facebook
    static void InitialAutoLogin() {}  // nobody has signed in before
    static void DisplayAchievements(); // the platform's own page
    static void RequestFriendsList(WQSocialNetworkType) {} // the answer is "OnSocialGetFriends"
    static bool IsFriendsComplete() { return true; }       // those of each network that he is signed in to

    static inline Session<std::vector<WQSocialUser>> LoggedIn, Friends;

private:
    void OnLoginSuccess(const std::string& answer); // three lines: network, id, name
    void OnLoginFail(const std::string& network);
};

} // namespace Krell

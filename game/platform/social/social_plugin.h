// WQPluginSocial: the player's accounts on social networks, and who his friends there are. The phone's plug-in signs
// him in and answers with messages to the scene object "WQPluginSocial"; the rest of the game hears of it by events.
//
// The plug-in starts once legal access is granted, unless the player's age closes social features. Until then every
// call of it is skipped. The desktop has no network to sign in to: its answer is always that it failed.
#pragma once
#include "engine/bridge/bridge.h"
#include "engine/render/picture.h"
#include "game/core/scene_singleton.h"
#include <array>
#include <deque>

namespace Krell {

class QXPropertyList;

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
    static constexpr float MaxLoginTimeout = 25;
    static constexpr const char* SaveProperty_AutoLogin = "SocialAutoLogin";

    // --- accounts. Each network has one record, also while nobody is signed in; listeners may keep it.
    static bool LocalLoggedIn(WQSocialNetworkType network);
    static const WQSocialUser* LocalUser(WQSocialNetworkType network); // none for Max
    static const WQSocialUser* Me();                                   // of the first network that he is signed in to
    static bool IsLoggedIn() { return Me(); }
    static bool IsSocialLoggedIn() { return LocalLoggedIn(WQSocialNetworkType::Facebook); }
    static bool IsActive() { return Instance() && Instance()->m_plugin; }
    static bool OffersSignIn(); // to Facebook: he isn't signed in, his age allows it, and there is such a network here

    static void InitialAutoLogin(); // signs in whoever was signed in when he left
    static void Login();            // to Facebook; answered by "OnSocialLoginSuccess" or "OnSocialLoginFail"
    static void Logout();           // of Facebook
    static void GooglePlayLogin();
    static void GooglePlayLogout();
    static bool IsGooglePlayLoggedIn();
    static int SocialIsLoggedIn(); // what the plug-in itself says; 0: to no network
    static bool FullLogin();       // every network has answered, or none will
    static void SetFullLogin(bool isFull);

    // --- friends
    static inline Session<std::vector<WQSocialUser>> Friends;    // of all networks
    static void RequestFriendsList(WQSocialNetworkType network); // once a login; the answer is "OnSocialGetFriends"
    static bool IsFriendsComplete();                             // those of each network that he is signed in to
    static void RequestAvatarImage(const WQSocialUser* user);    // "OnSocialImageLoaded", some seconds later
    static void InviteUser(const WQSocialUser* user, const std::string& heading, const std::string& message);
    static void InviteSelect(const std::string& heading, const std::string& message); // the network asks whom

    // --- telling others
    static void Share(const std::string& message, const std::string& storeLink);
    static void ShareScreenshot(const std::string& uri, const std::string& subtitle, const std::string& dialogTitle);
    static void ReportAchievement(const std::string& id, float percentComplete);
    static void DisplayAchievements(); // the platform's own page; in every edition

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    struct Account {
        WQSocialUser user;
        bool loggedIn = false, logInComplete = false, friendsRequested = false, friendsComplete = false;
        void SignOut() { loggedIn = logInComplete = friendsRequested = friendsComplete = false; }
    };
    static Account* Find(WQSocialNetworkType network);
    template<class R = void, class... A> static R Call(const char* method, const A&... arguments);

    bool Activate();
    Routine ActivateOnceGranted();
    void CompleteLogin(Account& account);
    Routine RequestAvatars();
    Routine LoadAvatar(WQSocialNetworkType network, std::string id, std::string address);
    WQSocialUser* FindUser(WQSocialNetworkType network, const std::string& id);

    // --- messages of the plug-in; several fields stand on lines of their own
    void OnLoginSuccess(const std::string& answer); // network, id, name
    void OnLoginFail(const std::string& network);
    void OnGetFriends(const std::string& answer);         // network, count, then id and name of each
    void OnImageLoadedAndroid(const std::string& answer); // network, id, address
    void OnFriendInvited();
    void OnFriendInviteFailed() { OnFriendInvited(); }
    void OnGPLogout();

    void Event_OnPropertyStoreSave(QXPropertyList* list);
    void Event_OnPropertyStoreLoad(QXPropertyList* list);
    void Event_PlayerStateLoadComplete(const Value&);

    NativeClass m_plugin;                                             // none until it is active
    std::array<Account, size_t(WQSocialNetworkType::Max)> m_accounts; // the one that counts more comes first
    std::deque<std::pair<WQSocialNetworkType, std::string>> m_avatarImageQueue;
    RoutineHandle m_activation;
    bool m_loginStarted = false, m_fullLogin = false, m_autoLoginSocial = false;
    float m_elapsedLoginWaitTime = 0;
};

// A picture that the phone hands over as raw pixels: four bytes each, red first, rows from the top. The platform keeps
// the pixels under a key and tells the game the key.
namespace QXSociaIImageHelper { // spelt as the plug-in has it
inline constexpr int ImageWidth = 128, ImageHeight = 128;
void KeepImage(const std::string& key, Bytes pixels);
Asset<Picture> getImage(const std::string& key, Asset<Picture> otherwise);
} // namespace QXSociaIImageHelper

} // namespace Krell

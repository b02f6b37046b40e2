/*
 * Keeps the player's accounts and friends in step with the phone's plug-in. Requests go out
 * through Call, which does nothing while m_plugin is empty; Activate and OffersSignIn speak to the
 * plug-in directly, because they handle a BridgeError in their own way. Answers come back later as
 * messages, whose handlers first update m_accounts and Friends and then raise events. OnFrame and
 * CompleteLogin share m_loginStarted and m_fullLogin to decide when the wait for logins is over.
 * Pictures take a longer path: m_avatarImageQueue, RequestAvatars, OnImageLoadedAndroid, then
 * LoadAvatar. The property store has to be loaded before InitialAutoLogin, which reads
 * m_autoLoginSocial.
 */
#include "game/platform/social/social_plugin.h"
#include "engine/app/time.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/web/web.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/platform.h"
#include "game/foundation/property_list.h"
#include "game/platform/analytics/tracking_event.h"
#include "game/platform/compliance/age_limit_manager.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/platform/native/message_lines.h"
#include "game/platform/native/native_classes.h"

namespace Krell {

DESCRIBE(WQPluginSocial, SingletonComponent)
{
    PRIVATE_MEMBERS(OnLoginSuccess, OnLoginFail, OnGetFriends, OnImageLoadedAndroid, OnFriendInvited,
                    OnFriendInviteFailed, OnGPLogout, Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad,
                    Event_PlayerStateLoadComplete)
}

using enum WQSocialNetworkType;

static constexpr double kSecondsBetweenAvatars = 5;

// Any name but "gc" counts as Facebook, and NameFor likewise gives "fb" for Max.
static WQSocialNetworkType NetworkOf(std::string_view name) { return name == "gc" ? GameCenter : Facebook; }
static std::string NameFor(WQSocialNetworkType network) { return network == GameCenter ? "gc" : "fb"; }

// --- the plug-in -----------------------------------------------------------------------------------------------------

template<class R, class... A> R WQPluginSocial::Call(const char* method, const A&... arguments)
{
    try {
        // With no active plug-in, or after a BridgeError, the caller gets R(): false, 0 or
        // nothing. He can't tell that from a real answer of the same value.
        if (IsActive()) return Instance()->m_plugin.Call<R>(method, arguments...);
    } catch (const BridgeError& error) {
        QXOutput::LogError(std::string("The social plug-in can't ") + method + ": " + error.what());
    }
    return R();
}

void WQPluginSocial::OnCreate()
{
    SceneSingleton::OnCreate();
    // A second instance stops here, so that only one RequestAvatars loop ever empties a queue that
    // is in use.
    if (Instance() != this) return;
    for (auto network : {Facebook, GameCenter}) m_accounts[size_t(network)].user.network = network;
    StartRoutine(RequestAvatars());
}
void WQPluginSocial::OnStart()
{
    for (auto* event : {"OnPropertyStoreSave", "OnPropertyStoreLoad", "PlayerStateLoadComplete"})
        QXEventDispatch::RegisterInterest(event, this);
}

bool WQPluginSocial::Activate()
{
    if (m_plugin) return true;
    try {
        auto plugin = Bridge::Class(kSocialInterface);
        plugin.Call("SocialInitialise");
        // Stored only after SocialInitialise has returned. If it throws, m_plugin stays empty,
        // IsActive stays false and the next Activate tries again.
        m_plugin = plugin;
    } catch (const BridgeError& error) {
        QXOutput::LogError(std::string("SocialInitialise - unable to activate social plugin - ") + error.what());
    }
    return bool(m_plugin);
}

void WQPluginSocial::Event_PlayerStateLoadComplete(const Value&)
{
    // A state loaded again must not leave two routines waiting to activate.
    Routines::Stop(m_activation);
    m_activation = StartRoutine(ActivateOnceGranted());
}
Routine WQPluginSocial::ActivateOnceGranted()
{
    if (Platform::IsVuzuzeVadirivi()) co_return;
    while (!LungeLegalPlugin::AccessGranted() || !AgeLimitManager::AgeRangeSet()) co_await NextFrame();
    // The age limit is asked for only after the wait, when the age range is set. Activate stands
    // last, so that it doesn't run when social features are blocked.
    if (m_plugin || AgeLimitManager::IsFeatureBlocked(FeatureAgeRangeGated::Social) || !Activate()) co_return;
    // Both flags are needed: InitialAutoLogin sets m_loginStarted even when it signs nobody in.
    if (m_loginStarted && m_autoLoginSocial) Call("SocialAuthenticate"); // asked for before the plug-in was there
}

void WQPluginSocial::DisplayAchievements()
{
    // Activates the plug-in on demand, since ActivateOnceGranted leaves at once on one platform
    // and may still be waiting on the others. That is why legal access is checked here too.
    if (LungeLegalPlugin::AccessGranted() && Instance() && Instance()->Activate()) Call("DisplayAchievements");
}

void WQPluginSocial::Share(const std::string& message, const std::string& storeLink)
{
    Call("SocialShare", message, storeLink);
}
void WQPluginSocial::ShareScreenshot(const std::string& uri, const std::string& subtitle,
                                     const std::string& dialogTitle)
{
    Call("ShareScreenshot", uri, subtitle, dialogTitle);
}
void WQPluginSocial::ReportAchievement(const std::string& id, float percentComplete)
{
    Call("SocialReportAchievement", id, percentComplete);
}
void WQPluginSocial::GooglePlayLogin() { Call("GooglePlaySignin"); }
void WQPluginSocial::GooglePlayLogout() { Call("GooglePlaySignout"); }

// --- accounts --------------------------------------------------------------------------------------------------------

WQPluginSocial::Account* WQPluginSocial::Find(WQSocialNetworkType network)
{
    // Null without an instance, and for Max: its index is 2 and the array holds 2 accounts, 0 and
    // 1. The array never grows, so the pointer holds as long as the component does.
    auto social = Instance();
    return social && size_t(network) < social->m_accounts.size() ? &social->m_accounts[size_t(network)] : nullptr;
}
bool WQPluginSocial::LocalLoggedIn(WQSocialNetworkType network)
{
    auto* account = Find(network);
    return account && account->loggedIn;
}
const WQSocialUser* WQPluginSocial::LocalUser(WQSocialNetworkType network)
{
    // The record is returned whether or not he is signed in; LocalLoggedIn tells which.
    auto* account = Find(network);
    return account ? &account->user : nullptr;
}
const WQSocialUser* WQPluginSocial::Me()
{
    for (auto network : {Facebook, GameCenter})
        if (LocalLoggedIn(network)) return LocalUser(network);
    return nullptr;
}
// A plug-in that doesn't know the question has a network.
bool WQPluginSocial::OffersSignIn()
{
    if (!IsActive() || IsSocialLoggedIn() || AgeLimitManager::IsFeatureBlocked(FeatureAgeRangeGated::Social))
        return false;
    // Not through Call, which would swallow the BridgeError and answer false, where an unknown
    // question has to mean true.
    try {
        return Instance()->m_plugin.Call<bool>("CanSignIn");
    } catch (const BridgeError&) {
        return true;
    }
}
bool WQPluginSocial::FullLogin() { return Instance() && Instance()->m_fullLogin; }
void WQPluginSocial::SetFullLogin(bool isFull)
{
    // OnFrame stops counting towards the timeout while this is true.
    if (auto social = Instance()) social->m_fullLogin = isFull;
}
bool WQPluginSocial::IsGooglePlayLoggedIn() { return Call<bool>("IsGooglePlayLoggedIn"); }
int WQPluginSocial::SocialIsLoggedIn() { return Call<int>("SocialIsLoggedIn"); }

void WQPluginSocial::InitialAutoLogin()
{
    auto social = Instance();
    if (!social) return;
    if (social->m_autoLoginSocial) return Login();
    // Nobody is to be signed in to Facebook, so it counts as answered without being asked.
    // GameCenter may still be open; m_loginStarted lets OnFrame end that wait.
    social->m_loginStarted = true;
    social->CompleteLogin(*Find(Facebook));
}
void WQPluginSocial::Login()
{
    if (auto social = Instance()) {
        // Set even if the plug-in isn't there yet and the call below is skipped:
        // ActivateOnceGranted looks at it later. The wait starts again from zero.
        social->m_loginStarted = true;
        social->m_elapsedLoginWaitTime = 0;
    }
    Call("SocialAuthenticate");
}

// Notes that one network has answered, whether with success or failure. The event comes with each
// answer that finds all accounts complete, so listeners can hear it more than once: a login that
// succeeds after the timeout raises it again.
void WQPluginSocial::CompleteLogin(Account& account)
{
    account.logInComplete = true;
    m_fullLogin = std::ranges::all_of(m_accounts, &Account::logInComplete);
    if (m_fullLogin) QXEventDispatch::GenerateEvent("OnSocialLoginComplete");
}

// Nobody waits for ever for a network that doesn't answer.
void WQPluginSocial::OnFrame()
{
    // Time counts only between the start of a login and the last answer. At exactly 25 seconds it
    // still waits; the first frame beyond that ends it.
    if (!m_loginStarted || m_fullLogin) return;
    m_elapsedLoginWaitTime += Time::Delta();
    if (m_elapsedLoginWaitTime <= MaxLoginTimeout) return;
    m_elapsedLoginWaitTime = 0;
    // Only logInComplete changes, not loggedIn, so a network that answers late can still sign him
    // in through OnLoginSuccess.
    for (auto& account : m_accounts) account.logInComplete = true;
    m_fullLogin = true;
    QXEventDispatch::GenerateEvent("OnSocialLoginComplete");
}

void WQPluginSocial::Logout()
{
    auto* account = Find(Facebook);
    if (!account || !account->loggedIn) return QXEventDispatch::GenerateEvent("OnSocialLogoutFail", Facebook);
    // The flags are cleared before any event, so listeners who ask LocalLoggedIn already hear no.
    // SignOut leaves the id, name and picture in the record, and the success event still carries
    // them.
    account->SignOut();
    auto social = Instance();
    // With m_autoLoginSocial off, the next save keeps InitialAutoLogin from signing him in again.
    social->m_loginStarted = social->m_fullLogin = social->m_autoLoginSocial = false;
    Friends->clear();
    QXEventDispatch::GenerateEvent("OnSocialLogoutSuccess", LocalUser(Facebook));
    Call("SocialLogout");
    // Raised directly, because CompleteLogin would set logInComplete to true again.
    QXEventDispatch::GenerateEvent("OnSocialLoginComplete");
}

void WQPluginSocial::Event_OnPropertyStoreSave(QXPropertyList* list)
{
    list->AddProperty(SaveProperty_AutoLogin, m_autoLoginSocial);
}
void WQPluginSocial::Event_OnPropertyStoreLoad(QXPropertyList* list)
{
    // A store without this property leaves the flag as it was, which is false at first.
    if (list->PropertyValid(SaveProperty_AutoLogin)) m_autoLoginSocial = list->AsBool(SaveProperty_AutoLogin);
}

// --- friends ---------------------------------------------------------------------------------------------------------

void WQPluginSocial::RequestFriendsList(WQSocialNetworkType network)
{
    auto* account = Find(network);
    // The exchange tests the flag and sets it in one step, so repeated requests ask once. SignOut
    // clears it for the next login.
    if (account && !std::exchange(account->friendsRequested, true)) Call("SocialRequestFriendsList", NameFor(network));
}
bool WQPluginSocial::IsFriendsComplete()
{
    auto social = Instance();
    // A network that he isn't signed in to needs only its login answer. With Facebook's friends
    // here and GameCenter failed, the result is true; while GameCenter is still silent, it is
    // false.
    return social && std::ranges::all_of(social->m_accounts, [](auto& account) {
               return account.logInComplete && (!account.loggedIn || account.friendsComplete);
           });
}
void WQPluginSocial::InviteUser(const WQSocialUser* user, const std::string& heading, const std::string& message)
{
    if (user) Call("SocialInviteFriend", NameFor(user->network), user->id, heading, message);
}
void WQPluginSocial::InviteSelect(const std::string& heading, const std::string& message)
{
    Call("SocialInviteFriend", "fb", "", heading, message);
}

void WQPluginSocial::RequestAvatarImage(const WQSocialUser* user)
{
    auto social = Instance();
    if (!social || !user || user->avatarImage) return;
    // The queue holds copies of network and id, not the pointer: Friends may move its elements
    // when it grows, and OnGetFriends passes users from a local vector. The search below keeps an
    // id from being queued twice.
    std::pair wanted(user->network, user->id);
    auto& queue = social->m_avatarImageQueue;
    if (std::ranges::find(queue, wanted) == queue.end()) queue.push_back(std::move(wanted));
}
Routine WQPluginSocial::RequestAvatars()
{
    // The pause follows each entry, also one that needs no request. Three users queued together
    // are thus taken at about 0, 5 and 10 seconds.
    for (;; co_await Seconds(kSecondsBetweenAvatars)) {
        while (m_avatarImageQueue.empty()) co_await NextFrame();
        auto [network, id] = m_avatarImageQueue.front();
        m_avatarImageQueue.pop_front();
        // Looked up afresh, since the user may have gone or got his picture while he was queued.
        auto* user = FindUser(network, id);
        if (user && !user->avatarImage) Call("SocialRequestAvatarImage", NameFor(network), id);
    }
}

// The player himself, else a friend.
WQSocialUser* WQPluginSocial::FindUser(WQSocialNetworkType network, const std::string& id)
{
    // The account must match in network and id, but friends are matched by id alone. A pointer
    // into Friends holds only until that list changes, so don't keep it across a co_await.
    auto* account = Find(network);
    if (account && account->user.id == id) return &account->user;
    auto person = std::ranges::find(*Friends, id, &WQSocialUser::id);
    return person == Friends->end() ? nullptr : &*person;
}

// The strings are taken by value because the routine outlives the message they came from;
// references would dangle after the first wait.
Routine WQPluginSocial::LoadAvatar(WQSocialNetworkType network, std::string id, std::string address)
{
    Asset<Picture> picture;
    // An address of five characters or fewer counts as none. Then, as after a failed download, the
    // user is left without a picture, but the event still comes. The download is limited to 1 <<
    // 20, that is 1048576 bytes.
    if (address.size() > 5) {
        auto request = Web::Get(address, {.limit = 1 << 20});
        co_await request;
        if (!request.HasFailed()) picture = Picture::Decode(request.Data(), 256); // shown some 100 wide
    }
    // Searched for only after the download, during which Friends may have changed. If the user is
    // gone, the picture is dropped and no event follows.
    auto* user = FindUser(network, id);
    if (!user) co_return;
    user->avatarImage = picture;
    QXEventDispatch::GenerateEvent("OnSocialImageLoaded", id);
}

// --- what the plug-in answers ----------------------------------------------------------------------------------------

void WQPluginSocial::OnLoginSuccess(const std::string& answer)
{
    auto lines = MessageLines(answer, 3);
    auto network = NetworkOf(lines[0]);
    if (!Platform::IsVuzuzeVadirivi())
        TrackingEvent::Send("af_complete_registration", {{"af_registration_method", ToLower(NameOf(network))}});
    auto& account = *Find(network);
    // Compared before the new id is stored. The same player keeps his picture, and
    // RequestAvatarImage then has nothing to fetch.
    if (account.user.id != lines[1]) account.user.avatarImage = nullptr; // of somebody else
    account.user.id = lines[1];
    account.user.name = lines[2];
    account.loggedIn = true;
    QXEventDispatch::GenerateEvent("OnSocialLoginSuccess", LocalUser(network));
    // Only Facebook decides about signing in automatically next time. Me looks at Facebook first
    // and loggedIn is already set, so it gives this very account.
    if (network == Facebook) {
        m_autoLoginSocial = true;
        RequestAvatarImage(Me());
    }
    CompleteLogin(account);
}
void WQPluginSocial::OnLoginFail(const std::string& name)
{
    auto network = NetworkOf(name);
    // A failure counts as an answer, so the wait can end. m_autoLoginSocial stays as it was, and a
    // later start tries again.
    Find(network)->loggedIn = false;
    QXEventDispatch::GenerateEvent("OnSocialLoginFail", network);
    CompleteLogin(*Find(network));
}
void WQPluginSocial::OnGPLogout()
{
    auto& account = *Find(GameCenter);
    if (!account.loggedIn) return QXEventDispatch::GenerateEvent("OnSocialLogoutFail", GameCenter);
    // Narrower than Logout: only this network's friends go, while m_loginStarted, m_fullLogin and
    // m_autoLoginSocial stay.
    account.SignOut();
    account.user.id.clear();
    std::erase_if(*Friends, [](auto& person) { return person.network == GameCenter; });
    QXEventDispatch::GenerateEvent("OnSocialLogoutSuccess", LocalUser(GameCenter));
}

void WQPluginSocial::OnGetFriends(const std::string& answer)
{
    auto lines = MessageLines(answer, 2);
    auto network = NetworkOf(lines[0]);
    // The count is checked in full before anything changes, so a bad message throws and leaves
    // Friends as it was. Three friends need 2 + 2 * 3 = 8 lines. The sum is done in 64 bits
    // because doubling a large count would overflow 32.
    auto count = Parse<int32_t>(lines[1]);
    if (!count) throw std::invalid_argument("This is no number of friends: " + lines[1]);
    if (2 + 2 * int64_t(*count) > int64_t(lines.size()))
        throw std::invalid_argument("It lacks some of its " + lines[1] + " friends");
    // These views point into the ids in Friends and in lines. New friends therefore gather in a
    // vector of their own: growing Friends inside the loop could move the strings viewed.
    std::set<std::string_view> known;
    for (auto& person : *Friends) known.insert(person.id);
    std::vector<WQSocialUser> added;
    for (int i = 0; i < *count; ++i)
        if (known.insert(lines[2 + 2 * i]).second) added.push_back({network, lines[2 + 2 * i], lines[3 + 2 * i], {}});
    // Must come before the move, which takes the ids out of these entries.
    for (auto& person : added) RequestAvatarImage(&person);
    std::ranges::move(added, std::back_inserter(*Friends));
    // Set before the event, so that listeners who ask IsFriendsComplete find this network done.
    Find(network)->friendsComplete = true;
    QXEventDispatch::GenerateEvent("OnSocialGetFriends", &*Friends);
}
void WQPluginSocial::OnImageLoadedAndroid(const std::string& answer)
{
    auto lines = MessageLines(answer, 3);
    StartRoutine(LoadAvatar(NetworkOf(lines[0]), lines[1], lines[2]));
}
void WQPluginSocial::OnFriendInvited() { QXEventDispatch::GenerateEvent("InviteClosed"); }

// --- raw pictures ----------------------------------------------------------------------------------------------------

static Session<std::map<std::string, Bytes>> s_images;

// A later picture under the same key replaces the earlier one.
void QXSociaIImageHelper::KeepImage(const std::string& key, Bytes pixels) { (*s_images)[key] = std::move(pixels); }
Asset<Picture> QXSociaIImageHelper::getImage(const std::string& key, Asset<Picture> otherwise)
{
    auto image = s_images->find(key);
    // The picture is built anew at each call. An unknown key, or pixels that give no picture, lead
    // to the caller's substitute.
    auto picture = image == s_images->end() ? nullptr : Picture::FromRgba(image->second, ImageWidth, ImageHeight);
    return picture ? picture : otherwise;
}

} // namespace Krell

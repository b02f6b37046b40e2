/*
 * Keeps the one platform object that the game asks for achievements and users, and wraps its user
 * queries. The four queries of SocialUtils all end in LoadUsers: a query for names asks for
 * profiles and picks the names out, one for a single user asks for a list of one. Until another
 * platform is set, a default answers with empty results and failure.
 */
#include "game/gameservices/social_platform.h"
#include "engine/app/main_thread.h"
#include "engine/app/session.h"

namespace Ostrel::GameServices {

namespace {
class NobodySignedIn : public ISocialPlatform {
public:
    bool IsAuthenticated() const override { return false; }
    void LoadAchievementDescriptions(std::function<void(std::vector<std::string>)> callback) override
    {
        // Posted, so that the answer comes after the call has returned and callers meet the same
        // order as with a real platform.
        MainThread::Post([callback] { callback({}); });
    }
    void LoadAchievements(std::function<void(std::vector<AchievementState>)> callback) override
    {
        MainThread::Post([callback] { callback({}); });
    }
    void ReportProgress(const std::string&, double, std::function<void(bool)> callback) override
    {
        MainThread::Post([callback] { callback(false); });
    }
    void LoadUsers(const std::vector<std::string>&, std::function<void(UserProfiles)> callback) override
    {
        MainThread::Post([callback] { callback({}); });
    }
};

Session<std::shared_ptr<ISocialPlatform>> s_platform([]() -> std::shared_ptr<ISocialPlatform> {
    return std::make_shared<NobodySignedIn>();
});

SocialUtils::Name NameOfUser(const std::optional<UserProfile>& user)
{
    return user ? SocialUtils::Name(user->userName) : std::nullopt;
}
} // namespace

ISocialPlatform& SocialPlatform::Get() { return **s_platform; }
// platform must not be null, as Get dereferences it unchecked. A reference taken from Get before
// the change may no longer be valid after it.
void SocialPlatform::Use(std::shared_ptr<ISocialPlatform> platform) { s_platform = std::move(platform); }

void SocialUtils::GetUserProfile(std::string id, std::function<void(std::optional<UserProfile>)> userCallback)
{
    GetUserProfiles({id}, [userCallback](ISocialPlatform::UserProfiles users) {
        // The list may be empty, as with nobody signed in; users[0] may itself be an absent user.
        userCallback(users.empty() ? std::nullopt : users[0]);
    });
}
void SocialUtils::GetUsername(std::string id, std::function<void(Name)> nameCallback)
{
    GetUserProfile(id, [nameCallback](std::optional<UserProfile> user) { nameCallback(NameOfUser(user)); });
}
void SocialUtils::GetUserProfiles(std::vector<std::string> ids,
                                  std::function<void(ISocialPlatform::UserProfiles)> userCallback)
{
    SocialPlatform::Get().LoadUsers(ids, std::move(userCallback));
}
void SocialUtils::GetUsernames(std::vector<std::string> ids, std::function<void(std::vector<Name>)> namesCallback)
{
    GetUserProfiles(ids, [namesCallback](ISocialPlatform::UserProfiles users) {
        std::vector<Name> names;
        // An unknown user gives an absent name, so names has the length and order of users.
        for (auto& user : users) names.push_back(NameOfUser(user));
        namesCallback(names);
    });
}

} // namespace Ostrel::GameServices

// ISocialPlatform: the player's account with the device's platform, its achievements and its users. All answers come
// later, on the main thread.
//
// Nobody is signed in until a port or a test puts another one in place: SocialPlatform::Use(mine).
#pragma once
#include "game/gameservices/namespace.h"

namespace Ostrel::GameServices {

struct AchievementState {
    std::string id;
    double percentCompleted = 0;
    bool completed = false;
};
struct UserProfile {
    std::string id, userName;
};

class ISocialPlatform {
public:
    using UserProfiles = std::vector<std::optional<UserProfile>>; // one that the platform doesn't know may be absent
    virtual ~ISocialPlatform() = default;
    virtual bool IsAuthenticated() const = 0;
    virtual void LoadAchievementDescriptions(std::function<void(std::vector<std::string> ids)> callback) = 0;
    virtual void LoadAchievements(std::function<void(std::vector<AchievementState>)> callback) = 0;
    virtual void ReportProgress(const std::string& id, double percent, std::function<void(bool success)> callback) = 0;
    virtual void LoadUsers(const std::vector<std::string>& ids, std::function<void(UserProfiles)> callback) = 0;
};

namespace SocialPlatform {
ISocialPlatform& Get();
void Use(std::shared_ptr<ISocialPlatform> platform);
} // namespace SocialPlatform

class SocialUtils {
public:
    using Name = std::optional<std::string>;
    static void GetUserProfile(std::string id, std::function<void(std::optional<UserProfile>)> userCallback);
    static void GetUsername(std::string id, std::function<void(Name)> nameCallback);
    static void GetUserProfiles(std::vector<std::string> ids,
                                std::function<void(ISocialPlatform::UserProfiles)> userCallback);
    static void GetUsernames(std::vector<std::string> ids, std::function<void(std::vector<Name>)> namesCallback);
};

} // namespace Ostrel::GameServices

#include "app/standin/records.h"
#include "engine/json/json.h"
#include <fstream>
#include <sstream>

namespace Standin {

Json ReadJson(const std::filesystem::path& file)
{
    std::ostringstream text;
    text << std::ifstream(file).rdbuf();
    std::string reason;
    auto json = engine::ParseJson(text.str(), &reason);
    if (!json) throw std::runtime_error(file.string() + ": " + reason);
    return *json;
}

// "key:kind", "key?:kind" when it may be missing, "[kind]" for a list. A kind in capitals is another record;
// a name is a text that isn't empty.
static const std::map<std::string, std::string> s_records = {
    {"Login",
     "hshake:long deviceId:text deviceIdBackup:text facebookId?:name gamecenterId?:name oldDeviceId?:text "
     "oldFacebookId?:name oldGamecenterId?:name recoveryToken?:text oldPlayerId:long deviceOS:text platform:text "
     "locale:text version:int sessionsSince:int clientVersion:text clientBuild:text clientCode:text"},
    {"KeepAlive", "sessionsSince:int checkForEventRewards:bool"},
    {"PostPlayerState",
     "requestMarker:long baseStateVersion:int transactionList:[Transaction] lastFetchedMessageId:long"},
    {"Transaction",
     "transactionName:text additions:Pairs removals:Pairs updates:Pairs checksum:long "
     "garnetRingsFreeDelta:int garnetRingsPurchasedDelta:int goldRingsDelta:int conflictLocalBaseVersion:int "
     "iapInfo?:Purchase eventScore?:EventScore hiScore?:HiScore messageClaim?:MessageClaim"},
    {"Pairs", "playerStateData:[Pair]"},
    {"Pair", "k:text v:text"},
    {"Purchase", "iapPrice:text iapCurrency:text deviceId:text device:text purchaseTimestamp:long platform:text "
                 "transactionId:text productId:text receipt:text signature:text userData:text clientVersion:text "
                 "locale:text osVersion:text"},
    {"EventScore", "eventId:int score:long snapshot:Snapshot"},
    {"HiScore", "score:long snapshot:Snapshot"},
    {"Snapshot", "playerData1:long playerData2:long"},
    {"MessageClaim", "messageId:long"},
    {"EventEnter", "eventId:int"},
    {"EventData", "events:[int]"},
    {"UpdateFriends", "friendListsHash:long socialFriends:[SocialFriend]"},
    {"SocialFriend", "type:int friendId:text"},
    {"PostCustomFriend", "action:int friendCode:text friendId:long"},
    {"CheckName", "name:text"},
    {"PostPNSToken", "buildType?:text deviceId:text deviceToken:text appId:text os:int osVersion:text language:text"},
    {"PostMessage", "buildType?:text playerFullName:text marker:long message:Message"},
    {"Message", "messageId:long fromId:long toId:long messageType:int messageFlags:int giftProductId?:text "
                "giftQuantity:int messageCaption:text messageBody:text messageMarker:long"},
    {"PostNotification", "buildType?:text messages:[Notification] launch?:text"},
    {"Notification", "recipientIds:[long] message:text"},
    {"PostDOBCurrency", "dateOfBirth:long dateCurrencyStart:long dateCurrencyEnd:long"},
    {"PostException",
     "message:text callStack:text timestamp:long deviceId:text deviceType:text deviceOS:text buildVersion?:text"},
    {"PostInvite", "invitedId:text timestamp:long marker:long"},
};

static std::string CheckKind(const std::string& kind, const Json& value)
{
    if (kind[0] == '[') {
        if (!value.is_array()) return " is no list";
        for (size_t i = 0; i < value.size(); ++i)
            if (auto wrong = CheckKind(kind.substr(1, kind.size() - 2), value[i]); !wrong.empty())
                return "/" + std::to_string(i) + wrong;
        return "";
    }
    if (std::isupper(kind[0])) return CheckRecord(kind, value);
    bool fits = kind == "text"   ? value.is_string()
                : kind == "name" ? value.is_string() && value != ""
                : kind == "bool" ? value.is_boolean()
                : kind == "int"  ? value.is_number_integer() && value.get<int64_t>() == value.get<int32_t>()
                                 : value.is_number_integer();
    return fits ? "" : " is no " + kind;
}

std::string CheckRecord(const std::string& record, const Json& body)
{
    auto known = s_records.find(record);
    if (known == s_records.end()) return " is unknown";
    if (!body.is_object()) return " is no object";
    size_t count = 0;
    std::istringstream fields(known->second);
    for (std::string field; fields >> field;) {
        auto colon = field.find(':');
        bool isOptional = field[colon - 1] == '?';
        auto key = field.substr(0, colon - isOptional);
        auto value = body.find(key);
        if (value == body.end()) {
            if (isOptional) continue;
            return "/" + key + " is missing";
        }
        ++count;
        if (auto wrong = CheckKind(field.substr(colon + 1), *value); !wrong.empty()) return "/" + key + wrong;
    }
    return count == body.size() ? "" : " has unknown keys: " + body.dump();
}

} // namespace Standin

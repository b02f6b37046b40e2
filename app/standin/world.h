// What the game's server knows, and its rules: players, their profiles and friends, events, messages.
#pragma once
#include "app/standin/records.h"
#include <map>
#include <set>

namespace Standin {

struct Entry { // of a player in an event
    int64_t score = 0;
    Json snapshot;
};

struct Account {
    int64_t id = 0;
    std::string friendCode, name = "-", facebookId, gamecenterId; // "-": none chosen yet
    std::map<std::string, std::string> profile;
    int32_t version = 0;  // of the profile; 0 while there is none
    int64_t marker = 0;   // of the last post that was applied
    bool isNew = false;   // made by a login, and nothing was posted since
    int32_t league = 0;   // from 0
    bool hasPaid = false; // with money, for whatever it was
    int64_t bestScore = 0;
    Json snapshot;                                  // of the team that made it
    std::set<int64_t> friends;                      // added by their code
    std::map<int32_t, Entry> entries;               // by event
    std::vector<Json> messages;                     // unclaimed
    std::set<std::pair<int64_t, int64_t>> received; // sender and marker of messages: one may come twice
    std::set<int64_t> refused;                      // markers of posts: one may come again, late
    Json socialFriends = Json::array();             // as the game sent them
};

// Refuses a request with an HTTP status.
struct Refusal {
    int httpStatus;
};

class World {
public:
    using Query = std::map<std::string, std::string>; // decoded

    // Plain JSON in, plain JSON out. The token is that of the header.
    Json Answer(const std::string& endpoint, const std::string& token, const Query& query, const Json& body);

    void Fill(); // with app/standin/content.json; its events repeat for ever
    void AddEvent(Json event, double startsIn, double endsIn); // from now, in hours; absent keys have defaults
    void SendMessage(Account& to, Json message);               // as above; its id is the next one
    Account& NewAccount();
    Account* Find(int64_t player);
    std::string EventsHash() const;
    int64_t Now() const; // milliseconds since 1970

    Json ToJson() const; // all that outlives the server: no tokens
    void FromJson(const Json& json);

    std::map<int64_t, Account> accounts;
    std::map<std::string, int64_t> devices; // the player whom a device belongs to
    int64_t strangers = 0;                  // the player whom unknown devices belong to; 0: new ones
    std::vector<Json> events;
    std::vector<Json> plans;                        // of events, by their slot
    std::vector<Json> rivals;                       // rows that stand in every event's table
    std::vector<Json> welcome;                      // messages for each new player
    std::map<std::string, std::string> liveStrings; // by name
    std::map<std::string, Json> cohorts;            // what A/B tests change for each; players take turns
    std::string cohortsAddress;                     // of their files; empty: there are no tests
    std::set<std::string> refusedNames;
    Json login = Json::object();              // replaces keys of the login's answer
    int64_t divisor = 0, bound = 0, base = 0; // of the handshake
    int64_t time = 0;                         // as Now(), from who has a clock of his own; 0: the machine's

private:
    struct Token {
        std::string device;
        int64_t player, issued;
    };
    Json First(const Query& query);
    Json Login(const Json& body);
    bool FitsHandshake(int64_t challenge, int64_t answer) const;
    Account& AccountOf(const Json& login, int& options);
    int64_t OwnerOf(const Json& login) const;
    std::string CohortOf(const Account& account) const;
    std::string NewToken(const std::string& device, int64_t player);

    static Json Pairs(const std::map<std::string, std::string>& map);
    static Json Copy(const Account& account);
    Json PostPlayerState(Account& account, const Json& post);
    void BookAttachments(Account& account, const Json& transaction);

    void BookScore(Account& account, const Json* event, const Json& report);
    void TurnEvents();
    bool BeginNext(size_t slot); // false: what is there goes on
    void End(Json& event);
    void Pay(Account& account, const Json& event, const Json& tier, int32_t messageType);
    const Json* FindEvent(int32_t id) const;
    int32_t StateOf(const Json& event) const;
    Json CurrentEvents() const;
    std::string StringsHash() const;
    Json RowOf(const Account& account, int64_t score, const Json& snapshot) const;
    Json DataOf(const Account& account, const Json& event) const;
    Json EnterEvent(Account& account, int32_t id);

    Json FriendsOf(const Account& account) const;
    int32_t ChangeFriends(Account& account, const Json& body);
    int32_t ChangeName(Account& account, const std::string& name);
    static int64_t LatestMessage(const Account& account);
    bool Deliver(Account& from, Json message);

    std::map<std::string, Token> m_tokens;
    std::map<std::string, int64_t> m_challenges; // by device
    int64_t m_lastPlayer = 1000, m_lastMessage = 500, m_lastTrack = 0;
    int32_t m_lastEvent = 0;
};

} // namespace Standin

// InboxManager: prizes and notes that wait for the player. Those made on the device stand in the profile; the server's
// messages are kept as they were last fetched, and the profile remembers which of them were claimed.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"
#include "game/vaz/server_dispatch_messages.h"

namespace Krell {

class InboxManager : public SceneSingleton<InboxManager> {
    TYPE(InboxManager)
public:
    using InboxItem = Krell::InboxItem;
    using TextId = Localisation::LanguageStringIdentifier;
    static constexpr int MaxPositionIds = 16; // places of a league that have a word of their own

    bool IsUpdated = false; // the inbox's page should list it anew

    int NumItems() const;
    InboxItem GetItem(int index) const;                          // local ones first; an empty one beyond the last
    int FindItemLinkedToMenuPage(MenuPageIdentifier page) const; // among the local ones; -1: none
    int FindItemByTitleId(TextId title) const;

    // Boxes get an entry each. Without a writer the entry is added in one of its own. `numbers` fill the placeholders
    // of the description, which is read in the language of that day.
    void AddItem(TextId title, TextId description, MenuPageIdentifier page, AnalyticsReason reason);
    void AddItem(TextId title, TextId description, MenuPageIdentifier page, PlayerStateWriter& writer,
                 AnalyticsReason reason);
    void AddItem(TextId title, TextId description, const std::string& productId, int quantity, AnalyticsReason reason);
    void AddItem(TextId title, TextId description, const std::string& productId, int quantity,
                 PlayerStateWriter& writer, AnalyticsReason reason, std::initializer_list<int64_t> numbers = {});
    InboxItem AddItem(TextId title, const std::string& description, const std::string& productId, int quantity,
                      PlayerStateWriter& writer, AnalyticsReason reason);

    void ClaimPrize(const InboxItem& item);               // one that isn't there any more changes nothing
    static bool IsForLaterVersion(const InboxItem& item); // what it brings is unknown here, and can't be claimed
    void Refresh() { RefreshRemoteInboxItems(); }
    void AddTestRewards();

    // Of a server message; a default text for one that isn't there.
    std::string LookUpRemoteItemDescription(int64_t messageId) const;
    std::string LookUpRemoteItemCaption(int64_t messageId) const;

    void OnStart() override;

private:
    using MessageEntry = ServerDispatchMessages::MessageEntry;
    static InboxItem Add(InboxItem item, PlayerStateWriter& writer);
    void ClaimLocal(const InboxItem& item);
    void ClaimRemote(const InboxItem& item);
    void RefreshRemoteInboxItems();
    void AddRemote(const MessageEntry& message);
    void TakeNews();
    void Event_OnInboxMessagesFetched() { TakeNews(); }
    void Event_OnInboxMessagesHasNewMessage() { TakeNews(); }

    std::vector<InboxItem> m_remoteInboxItemCache; // unclaimed ones, in the server's order
    std::map<int64_t, std::string> m_remoteMessageStringCache, m_remoteMessageCaptionStringCache;
};

} // namespace Krell

// InboxManager: prizes and notes that wait for the player. Local entries stand in the profile.
//
// So far without the server's messages.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class InboxManager : public SceneSingleton<InboxManager> {
    TYPE(InboxManager)
public:
    using InboxItem = Krell::InboxItem;
    using TextId = Localisation::LanguageStringIdentifier;

    bool IsUpdated = false; // for the inbox's screens

    int NumItems() const;
    InboxItem GetItem(int index) const; // an empty one beyond the last
    int FindItemLinkedToMenuPage(MenuPageIdentifier page) const; // -1: none
    int FindItemByTitleId(TextId title) const;

    // Boxes get an entry each. Without a writer the entry is added in one of its own.
    void AddItem(TextId title, TextId description, MenuPageIdentifier page, AnalyticsReason reason);
    void AddItem(TextId title, TextId description, MenuPageIdentifier page, PlayerStateWriter& writer,
                 AnalyticsReason reason);
    void AddItem(TextId title, TextId description, const std::string& productId, int quantity, AnalyticsReason reason);
    void AddItem(TextId title, TextId description, const std::string& productId, int quantity, PlayerStateWriter& writer,
                 AnalyticsReason reason);
    InboxItem AddItem(TextId title, const std::string& description, const std::string& productId, int quantity,
                      PlayerStateWriter& writer, AnalyticsReason reason);

    void ClaimPrize(const InboxItem& item); // one that isn't there any more changes nothing
    void Refresh() {}                       // asks for the server's messages
    void AddTestRewards();

private:
    static InboxItem Add(InboxItem item, PlayerStateWriter& writer);
};

} // namespace Krell

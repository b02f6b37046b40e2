// LeaderboardUIEntry: one row of a leaderboard list: the player, a friend, a made-up one, or one who was asked.
#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "game/profile/events/event.h"

namespace Krell {

class LeaderboardUIEntry : public Component {
    TYPE(LeaderboardUIEntry)
public:
    using LeaderboardEntryType = EventLeaderboardScore::LeaderboardEntryType;

    // Without an event: the friends' table.
    void SetupEntry(std::shared_ptr<EventLeaderboard> leaderboard, int index, std::shared_ptr<Event> event);

    // --- for the row's buttons
    void ShowPlayerInfo();
    void RemoveRequest();

    const Asset<Picture>& NoPicture() const { return m_noPictureSprite; } // of players who have none
    void SetNoPicture(Asset<Picture> picture);

    LeaderboardEntryType EntryType() const { return m_type; }
    int NumEntry = -1;
    int64_t PlayerID = -1;

private:
    void ShowForEvent();
    void ShowForFriends();
    void ShowNextToBeat();
    void ShowRequest(FriendRequestStatus status);
    void ShowPicture(Asset<Picture> picture);

    LeaderboardEntryType m_type = LeaderboardEntryType::Friend;
    Ref<Text> m_position, m_name, m_score, m_prizeText, m_pendingText, m_errorText;
    Ref<Image> m_image, m_prizeImage;
    Ref<SceneObject> m_promotion; // this place rises to the next league
    Ref<SceneObject> m_prizeTag;  // how many there are, when it is more than one
    Ref<SceneObject> m_PrizeObject, m_imageObject, m_facebookButton, m_errorContent, m_pendingContent,
        m_changeNameButton;
    Asset<Picture> m_noPictureSprite;
    std::vector<Asset<Picture>> m_medals; // of the first places
    Ref<Image> m_medal;
    Ref<SceneObject> m_nextToBeat; // on the row right above the player's
    Ref<Text> m_pointsToBeat;
    std::shared_ptr<Event> m_rankingEvent;
    std::shared_ptr<EventLeaderboard> m_leaderboard;
};

} // namespace Krell

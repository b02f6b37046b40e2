// FriendInfoDialog: one player of a leaderboard: score, league, the team that ran it. A friend added by his code can be
// removed here.
#pragma once
#include "engine/app/session.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "game/menus/characters/character_content.h"
#include "game/profile/events/event_leaderboard.h"
#include "game/ui/gui_group.h"
#include "game/vaz/messages/friend_messages.h"

namespace Krell {

class FriendInfoDialog : public DialogPage {
    TYPE(FriendInfoDialog)
public:
    // Whom it shows next; before the dialog is opened.
    static void SetLeaderboardIndex(std::shared_ptr<EventLeaderboard> leaderboard, int index);
    void RemoveFriend();

    void Show(const Value& parameters = {}) override;
    void OnCreate() override;
    void OnFrame() override;

private:
    void ShowPlayer(const EventLeaderboard& board, int index);
    void ShowTeam(const EventLeaderboard& board, int index);
    void ShowFriendship(int64_t playerId);
    void TellOutcome();
    void Event_RemoveCustomFriendResponse(const VJVazTypes::CustomFriendResponse* response);

    static inline Session<std::shared_ptr<EventLeaderboard>> m_leaderboard;
    static inline Session<int64_t> m_playerId; // the table may be sorted anew meanwhile

    Ref<Text> m_userName, m_userScore;
    Ref<Image> m_userImage, m_userRank, m_sprite0, m_sprite1, m_sprite2;
    Ref<SceneObject> m_vipImage, m_team, m_facebookFriendButton, m_gamecenterFriendButton; // m_team: all of it
    std::vector<Ref<SceneObject>> m_places; // of the team; those without a runner are hidden
    Ref<CharacterSpecificContent> m_character0, m_character1, m_character2;
    Ref<Button> m_removeFriendButton;
    int m_status = 0, m_result = -1; // 1: a removal is under way; its result, -1: none yet
    float m_waitingTime = 0;
    Asset<Picture> m_defaultProfilePic;
};

} // namespace Krell

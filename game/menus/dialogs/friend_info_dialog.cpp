/*
 * Shows one player of a leaderboard with score, team and kind of friendship, and lets a custom
 * friend be removed. SetLeaderboardIndex must run before Show, which looks the player up again and
 * fills the page. A removal is a small state machine: RemoveFriend sends the request, the response
 * handler stores the result, and OnFrame waits for it or for the time limit before TellOutcome
 * closes the page and reports.
 */
#include "game/menus/dialogs/friend_info_dialog.h"
#include "engine/app/time.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/profile/companions/sprite_database.h"
#include "game/profile/friends/leaderboard_controller.h"
#include "game/profile/state/player_state.h"
#include "game/ui/general_information_helper.h"
#include "game/util/string_extensions.h"
#include "game/vaz/server_dispatch.h"
#include "game/vaz/server_dispatch_friends.h"

namespace Krell {

DESCRIBE(FriendInfoDialog, DialogPage)
{
    MEMBERS(m_userName, m_userScore, m_userImage, m_userRank, m_vipImage, m_team, m_places, m_character0, m_character1,
            m_character2, m_sprite0, m_sprite1, m_sprite2, m_removeFriendButton, m_facebookFriendButton,
            m_gamecenterFriendButton)
    MEMBERS(RemoveFriend)
    PRIVATE_MEMBERS(Event_RemoveCustomFriendResponse)
}

static constexpr float kLongestSearch = 8; // seconds

// Keeps the player's id rather than the index, since places on a board can shift before Show. The
// id must be read before the move, which empties the pointer. No leaderboard gives -1.
void FriendInfoDialog::SetLeaderboardIndex(std::shared_ptr<EventLeaderboard> leaderboard, int index)
{
    m_playerId = leaderboard ? leaderboard->GetPlayerId(index) : -1;
    m_leaderboard = std::move(leaderboard);
}

void FriendInfoDialog::OnCreate()
{
    DialogPage::OnCreate();
    // Saved before ShowPlayer first writes over it; players without a picture get this one back.
    if (m_userImage) m_defaultProfilePic = m_userImage->picture;
    QXEventDispatch::RegisterInterest("RemoveCustomFriendResponse", this);
}

// --- who it is -------------------------------------------------------------------------------------------------------

void FriendInfoDialog::Show(const Value& parameters)
{
    DialogPage::Show(parameters);
    // The ranking counts from 1 and the index from 0: third place becomes index 2. A ranking of 0
    // becomes -1, as does a missing board, and the widgets are then left alone.
    int index = *m_leaderboard ? (*m_leaderboard)->GetRanking(*m_playerId) - 1 : -1;
    if (index < 0) return;
    ShowPlayer(**m_leaderboard, index);
    ShowTeam(**m_leaderboard, index);
    ShowFriendship(*m_playerId);
}

void FriendInfoDialog::ShowPlayer(const EventLeaderboard& board, int index)
{
    auto language = QXLanguage::Utilities();
    auto score = board.GetUserScore(index);
    if (m_userName) m_userName->text = StringExtensions::Shortened(board.GetUserName(index), 24);
    if (m_userScore) m_userScore->text = language ? language->FormatNumber(score) : ToText(score);
    if (m_vipImage) m_vipImage->SetActive(board.IsUserVip(index));
    auto picture = board.GetUserImage(index);
    auto profile = PlayerState::Instance();
    bool isPlayer = board.GetPlayerId(index) == ServerDispatch::SafeLocalPlayerID();
    if (!picture && isPlayer && profile) picture = CharacterDefines::GetIcon(profile->GetCharacterSlot(1));
    // Written even when there is no picture, or the page would still show the previous player's
    // face.
    if (m_userImage) m_userImage->picture = picture ? picture : m_defaultProfilePic;
    LeaderboardController::LoadRankIcon(m_userRank, board.GetUserRank(index));
}

// Tells the two kinds of sprite apart by type: a durable one picks its picture by level, a
// consumable one ignores the level. An unknown id gives null, and ShowTeam then hides the slot's
// image.
static Asset<Picture> PictureOf(int companion, int level)
{
    auto database = SpriteDatabase::Instance();
    auto sprite = database ? database->GetSpriteByUniqueId(companion) : nullptr;
    if (!sprite) return nullptr;
    if (auto durable = sprite.As<DurableSprite>()) return durable->DisplayImage(level);
    auto consumable = sprite.As<ConsumableSprite>();
    return consumable ? consumable->DisplayImage() : nullptr;
}

void FriendInfoDialog::ShowTeam(const EventLeaderboard& board, int index)
{
    bool isKnown = false;
    const Ref<CharacterSpecificContent>* characters[] = {&m_character0, &m_character1, &m_character2};
    const Ref<Image>* sprites[] = {&m_sprite0, &m_sprite1, &m_sprite2};
    for (int slot = 0; slot < 3; ++slot) {
        auto character = board.GetCharacter(index, slot);
        // One filled slot is enough to show the team; None in all three hides it.
        isKnown |= character != CharacterDefines::Type::None;
        if (auto& content = *characters[slot]) content->SetCharacter(character);
        if (size_t(slot) < m_places.size())
            m_places[size_t(slot)]->SetActive(character != CharacterDefines::Type::None);
        auto picture = PictureOf(board.GetSprite(index, slot), board.GetSpriteLevel(index, slot));
        auto& image = *sprites[slot];
        if (!image) continue;
        image->picture = picture;
        image->Owner().SetActive(bool(picture));
    }
    if (m_team) m_team->SetActive(isKnown);
}

void FriendInfoDialog::ShowFriendship(int64_t playerId)
{
    auto friends = ServerDispatchFriends::Instance();
    // The local player is not looked up as his own friend: user stays null, and all three buttons
    // are hidden.
    auto* user = friends && playerId != ServerDispatch::SafeLocalPlayerID() ? friends->FindUser(playerId) : nullptr;
    bool isCustom = user && user->Type == 1;
    // Max means no network here; it equals neither value tested below, so both badges stay hidden
    // for custom friends and strangers.
    auto network = WQSocialNetworkType::Max; // through which he is a friend
    if (user && !isCustom) network = friends->GetPrimarySocialIDWithNetwork(playerId).second;
    if (m_removeFriendButton) m_removeFriendButton->Owner().SetActive(isCustom);
    if (m_facebookFriendButton) m_facebookFriendButton->SetActive(network == WQSocialNetworkType::Facebook);
    if (m_gamecenterFriendButton) m_gamecenterFriendButton->SetActive(network == WQSocialNetworkType::GameCenter);
}

// --- removing him ----------------------------------------------------------------------------------------------------

void FriendInfoDialog::RemoveFriend()
{
    if (m_status) return;
    m_status = 1;
    // Reset before the request goes out, so that an answer coming at once is not wiped. Without
    // ServerDispatchFriends nothing is sent, and the time limit ends the wait.
    m_result = -1;
    m_waitingTime = 0;
    if (auto friends = ServerDispatchFriends::Instance()) friends->RequestRemoveCustomFriend(*m_playerId);
}

void FriendInfoDialog::Event_RemoveCustomFriendResponse(const VJVazTypes::CustomFriendResponse* response)
{
    m_result = response->Result;
}

void FriendInfoDialog::OnFrame()
{
    if (!m_status) return;
    m_waitingTime += Time::Delta();
    // A negative result means no answer yet. If none comes, the wait ends in the first frame past
    // 8 seconds with m_result still -1, which TellOutcome reports as no internet.
    if (m_result < 0 && m_waitingTime <= kLongestSearch) return;
    m_status = 0;
    TellOutcome();
}

void FriendInfoDialog::TellOutcome()
{
    using enum LanguageStringIdentifier;
    using Code = VJVazTypes::CustomFriendResponse;
    auto leaderboards = LeaderboardController::Instance();
    if (m_result == Code::OK && leaderboards) {
        auto board = leaderboards->ScoreLeaderboard();
        board->RemoveEntry(board->GetRanking(*m_playerId) - 1);
        QXEventDispatch::GenerateEvent("LeaderboardFriendRequestChanged", std::string(), true); // the list shows it
    }
    DialogSystem::Instance().CloseCurrentPage();

    DialogGeneralInformationHelper::DisplayProperties message;
    message.m_titleID = ACTION_REMOVE_FRIEND;
    // The order matters: zero and below are sorted out first, then the two known codes, and a
    // positive code that is neither gets the general error.
    message.m_informationLabelID = m_result <= 0                ? IAP_ERROR_NO_INTERNET_INFO
                                   : m_result == Code::OK       ? LABEL_FRIEND_REMOVED
                                   : m_result == Code::NotFound ? LABEL_FRIEND_NOT_FOUND
                                                                : LABEL_FRIEND_ERROR;
    message.m_positiveButtonLabelID = ACTION_OK;
    message.m_negativeButtonEnabled = message.m_closeButtonEnabled = false;
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(message, m_result > 0);
}

} // namespace Krell

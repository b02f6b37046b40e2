/*
 * Fills one row of a leaderboard list, either from an event's ranking or from the friends' table.
 * SetupEntry stores the table, the event and the row's index first, because the Show methods take
 * no index and read these members instead. Whether there is an event decides the path:
 * ShowForEvent adds the prize of the place, ShowForFriends adds the state of a friend request and
 * the gap to the player. The button handlers later act on the same stored index, so a row has to
 * be set up again when the order of the table changes.
 */
#include "game/menus/leaderboards/leaderboard_ui_entry.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/menus/dialogs/friend_info_dialog.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/platform/social/social_plugin.h"
#include "game/profile/inventory/prize_manager.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/ui/parts.h"
#include "game/util/string_extensions.h"
#include "game/vaz/server_dispatch.h"

namespace Krell {

using LanguageText = LanguageStringIdentifier;
using StringExtensions::Shortened;
static constexpr int kLongestName = 22; // letters

DESCRIBE(LeaderboardUIEntry, Component)
{
    MEMBERS(m_type, m_position, m_name, m_score, m_prizeText, m_pendingText, m_errorText, m_image, m_prizeImage,
            m_PrizeObject, m_imageObject, m_facebookButton, m_errorContent, m_pendingContent, m_changeNameButton,
            m_noPictureSprite, m_medals, m_medal, m_nextToBeat, m_pointsToBeat, m_prizeTag, m_promotion)
    MEMBERS(ShowPlayerInfo, RemoveRequest)
    PROPERTY(NoPicture, NoPicture, SetNoPicture)
}

// The leaderboard must not be null, since the player's id is read from it even when an event
// supplies the rest. The event may be null.
void LeaderboardUIEntry::SetupEntry(std::shared_ptr<EventLeaderboard> leaderboard, int index,
                                    std::shared_ptr<Event> event)
{
    m_leaderboard = std::move(leaderboard);
    m_rankingEvent = std::move(event);
    NumEntry = index;
    PlayerID = m_leaderboard->GetPlayerId(index);
    // Rows are reused, and ShowForEvent returns early where a place has no reward, so a prize left
    // from the last use has to go first.
    SafeSetActive(m_PrizeObject, false);
    m_rankingEvent ? ShowForEvent() : ShowForFriends();
    if (!m_medal) return;
    // Places count from 1 and medals from 0: place 1 takes m_medals[0]. A place of 0 would wrap
    // round to the largest size_t and so fail the bounds check below.
    auto place = size_t(m_leaderboard->GetPlace(index)) - 1;
    bool hasMedal = !m_rankingEvent && place < m_medals.size();
    m_medal->Owner().SetActive(hasMedal);
    if (hasMedal) m_medal->picture = m_medals[place];
}

void LeaderboardUIEntry::ShowForEvent()
{
    auto& event = *m_rankingEvent;
    bool isGlobal = event.HasCommonTarget();
    Write(m_name, Shortened(event.GetUserName(NumEntry), kLongestName));
    Write(m_score, NumberText(event.GetUserScore(NumEntry)));
    ShowPicture(event.GetUserImage(NumEntry));
    // With a common target the rows are segments, so a percentage stands where the rank would be.
    // Otherwise a place without a reward shows a dash, unless the event rewards no places at all.
    if (isGlobal)
        Write(m_position, TextOf(LanguageText::LABEL_GLOBAL_PERCENTAGE, event.GetSegmentPercentage(NumEntry)));
    else
        Write(m_position, event.GetNumRankingRewards() == 0 || event.IsRankingPlaceRewarded(NumEntry + 1)
                              ? NumberText(NumEntry + 1)
                              : "-");

    // NumEntry starts at 0, so a promotion rank of 3 marks the rows 0, 1 and 2.
    SafeSetActive(m_promotion, NumEntry < event.GetPromotionRank());
    auto* reward = event.GetRankingReward(isGlobal ? NumEntry : event.CalcRewardIndexFromRank(NumEntry));
    if (!reward || !m_PrizeObject || !m_prizeImage) return;
    auto prize = reward->GetTopPrize();
    m_PrizeObject->SetActive(true);
    m_prizeImage->picture = PrizeManager::ProductIdToPrizeImage(prize.ProductId);
    Write(m_prizeText, PrizeManager::ProductIdToPrizeText(prize.ProductId));
    SafeSetActive(m_prizeTag, prize.Quantity > 1);
    auto number = m_prizeTag ? m_prizeTag->GetBelow<Text>(true) : nullptr;
    Write(number, TextOf(LanguageText::LABEL_PRIZE_MULTIPLIER, NumberText(prize.Quantity)));
}

void LeaderboardUIEntry::ShowForFriends()
{
    Write(m_position, NumberText(m_leaderboard->GetPlace(NumEntry)));
    Write(m_name, Shortened(m_leaderboard->GetUserName(NumEntry), kLongestName));
    Write(m_score, NumberText(m_leaderboard->GetUserScore(NumEntry)));
    ShowPicture(m_leaderboard->GetUserImage(NumEntry));
    SafeSetActive(m_changeNameButton, !LungeLegalPlugin::RestrictedAgeMode());
    if (auto status = m_leaderboard->GetEntryRequestStatus(NumEntry)) ShowRequest(*status);
    ShowNextToBeat();
}

void LeaderboardUIEntry::ShowNextToBeat()
{
    if (!m_nextToBeat) return;
    // The ranking counts from 1 and NumEntry from 0: a player ranked 5 is at index 4, and the row
    // above him, index 3, gives 3 + 2 == 5.
    bool isNext = NumEntry + 2 == m_leaderboard->GetRanking(ServerDispatch::SafeLocalPlayerID());
    m_nextToBeat->SetActive(isNext);
    if (!isNext) return;
    // The player is at NumEntry + 1. One point more than the gap is asked for, since an equal
    // score would not beat the rival: 1200 against 1150 gives +51.
    auto missing = m_leaderboard->GetUserScore(NumEntry) - m_leaderboard->GetUserScore(NumEntry + 1);
    Write(m_pointsToBeat, "+" + NumberText(missing + 1));
}

// One that is on its way looks like one that waits.
void LeaderboardUIEntry::ShowRequest(FriendRequestStatus status)
{
    using State = ServerDispatch::ConnectionState;
    bool isPending = status == FriendRequestStatus::Pending || status == FriendRequestStatus::Sent;
    SafeSetActive(m_pendingContent, isPending);
    SafeSetActive(m_errorContent, !isPending);
    if (status == FriendRequestStatus::Error_Limit)
        Write(m_errorText, TextOf(LanguageText::LABEL_FRIEND_LIMIT_REACHED));
    if (status == FriendRequestStatus::Error_NotFound) Write(m_errorText, TextOf(LanguageText::LABEL_FRIEND_NOT_FOUND));
    Write(m_pendingText,
          TextOf(ServerDispatch::GetConnectionState() == State::NoInternet ? LanguageText::NO_INTERNET_TITLE
                 : ServerDispatch::IsServerOnline()                        ? LanguageText::LABEL_LEADERBOARD_PENDING
                                                                           : LanguageText::SERVER_CONNECTING));
}

// Whoever has no picture may be asked to sign in.
void LeaderboardUIEntry::ShowPicture(Asset<Picture> picture)
{
    // The sign-in button takes the place of the picture, so the two objects are switched in
    // opposite ways.
    bool asksToSignIn = !picture && m_facebookButton && WQPluginSocial::OffersSignIn();
    SafeSetActive(m_facebookButton, asksToSignIn);
    SafeSetActive(m_imageObject, !asksToSignIn);
    if (m_image) m_image->picture = picture ? picture : m_noPictureSprite;
}

void LeaderboardUIEntry::SetNoPicture(Asset<Picture> picture)
{
    // This has to run before the member changes: the old placeholder is how a row without a
    // picture is recognised.
    if (m_image && m_image->picture == m_noPictureSprite) m_image->picture = picture;
    m_noPictureSprite = std::move(picture);
}

void LeaderboardUIEntry::ShowPlayerInfo()
{
    if (m_type == LeaderboardEntryType::Request || !m_leaderboard) return;
    FriendInfoDialog::SetLeaderboardIndex(m_leaderboard, NumEntry);
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::friend_info);
}

void LeaderboardUIEntry::RemoveRequest()
{
    if (m_type != LeaderboardEntryType::Request || !m_leaderboard) return;
    m_leaderboard->RemoveRequest(NumEntry);
    // Sent after the removal, so that listeners find the table without the request. The true is
    // passed on as noFocus.
    QXEventDispatch::GenerateEvent("LeaderboardFriendRequestChanged", std::string(), true);
}

} // namespace Krell

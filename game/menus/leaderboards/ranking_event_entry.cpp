/*
 * Shows one player's row in an event's ranking or a leaderboard, and the prize that a range of
 * places brings. The picker keeps the source, the index and the fake rank, turns on the layout
 * that fits and hands the data to the RankingEventEntry on it. OnFrame repeats this, so the row
 * follows changes in the table, while work meant for once per set-up hangs on isSetUp. Where both
 * sources are present, the leaderboard decides name, score, picture and whose row it is; the prize
 * still comes from the event.
 */
#include "game/menus/leaderboards/ranking_event_entry.h"
#include "engine/ui/text.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/menus/dialogs/friend_info_dialog.h"
#include "game/profile/friends/leaderboard_controller.h"
#include "game/profile/inventory/prize_manager.h"
#include "game/store/vendor.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/ui/parts.h"
#include "game/util/string_extensions.h"
#include "game/vaz/server_dispatch.h"

namespace Krell {

using LanguageText = LanguageStringIdentifier;

DESCRIBE(RankingEventEntry, Component)
{
    MEMBERS(m_userNameLabel, m_userScoreLabel, m_entryRankLabel, m_playerRankUpLabel, m_playerRankDownLabel,
            m_prizeText, m_profilePic, m_prizeImage, m_rankPic, m_boxTag)
    READONLY(PrizeImageSprite, PrizeImageSprite)
}
DESCRIBE(RankingEventEntryPicker, Component)
{
    MEMBERS(m_normalLayout, m_promotionLayout, m_normalPlayerLayout, m_promotionPlayerLayout, ShowPlayerInfo)
    READONLY(LeaderboardIndex, LeaderboardIndex)
}
DESCRIBE(RankingPrizeBoxEntry, Component)
{
    MEMBERS(m_garnetRingsIcon, m_goldRingsIcon, m_sprintIcon, m_otherIcon, m_amountText, m_placesText)
}

// --- which layout ----------------------------------------------------------------------------------------------------

void RankingEventEntryPicker::setup(std::shared_ptr<Event> event, int index)
{
    m_rankingEvent = std::move(event);
    m_leaderboardIndex = index;
    // A fake rank of 0 means that the place follows from the index.
    m_fakeRank = 0;
    RefreshLayout(true);
}
void RankingEventEntryPicker::setup(std::shared_ptr<EventLeaderboard> leaderboard, int index)
{
    m_leaderboard = std::move(leaderboard);
    m_leaderboardIndex = index;
    m_fakeRank = 0;
    RefreshLayout(true);
}
// The index still picks whose name, score and picture are shown. The rank, counted from 1, changes
// the place, the prize and whether the row counts as promoted in the event.
void RankingEventEntryPicker::FakeEntry(std::shared_ptr<Event> event, int rank, int index)
{
    m_rankingEvent = std::move(event);
    m_leaderboardIndex = index;
    m_fakeRank = rank;
    RefreshLayout(true);
}
void RankingEventEntryPicker::NewEntry(std::shared_ptr<Event> event, int index)
{
    setup(std::move(event), index);
    Owner().SetLocalScale({1, 0, 1});
    // Setting up has just turned the chosen layout on, so it can be hidden only now. The next
    // OnFrame turns it on again, and the zero height then keeps it flat until something scales it
    // up.
    if (m_activeLayout) m_activeLayout->SetActive(false);
}

// A negative index stands for the player himself, except in an event with a common target, where
// the event is asked which segment is his. The leaderboard, if there is one, is asked first.
bool RankingEventEntryPicker::IsOwnRow(const Event* event, const EventLeaderboard* leaderboard, int index)
{
    auto id = ServerDispatch::SafeLocalPlayerID();
    if (leaderboard) return index < 0 || leaderboard->GetPlayerId(index) == id;
    if (event && event->HasCommonTarget()) return event->IsPlayerSegment(index);
    return index < 0 || !event || event->GetPlayerId(index) == id;
}

void RankingEventEntryPicker::RefreshLayout(bool isSetUp)
{
    if (!m_rankingEvent && !m_leaderboard) return;
    // Fake rank 4 becomes place 3, and with a promotion rank of 3 that place is no longer
    // promoted, whatever the index says.
    int place = m_fakeRank > 0 ? m_fakeRank - 1 : m_leaderboardIndex; // from 0
    // A leaderboard has no promotion rank here; its VIP users get the promotion layouts instead.
    bool isPromotion =
        m_leaderboard ? m_leaderboard->IsUserVip(m_leaderboardIndex) : place < m_rankingEvent->GetPromotionRank();
    bool isOwn = IsOwnRow(m_rankingEvent.get(), m_leaderboard.get(), m_leaderboardIndex);
    auto& wanted = isPromotion ? (isOwn ? m_promotionPlayerLayout : m_promotionLayout)
                               : (isOwn ? m_normalPlayerLayout : m_normalLayout);
    for (auto* layout : {&m_normalLayout, &m_promotionLayout, &m_normalPlayerLayout, &m_promotionPlayerLayout})
        if (*layout) (*layout)->SetActive(*layout == wanted);
    // If the wanted layout is not assigned, m_activeLayout keeps the one before, which the loop
    // has turned off.
    if (wanted) m_activeLayout = wanted;
    if (auto entry = m_activeLayout ? m_activeLayout->Get<RankingEventEntry>() : nullptr)
        entry->RefreshLayout(m_rankingEvent.get(), m_leaderboard.get(), m_leaderboardIndex, m_fakeRank, isSetUp);
}

void RankingEventEntryPicker::ShowPlayerInfo()
{
    // The event hands out a plain pointer but the dialog takes a shared one, so it gets a copy:
    // the table as it was at the click. The index has to fit that same table.
    auto* board = m_rankingEvent ? m_rankingEvent->GetLeaderboard() : nullptr;
    FriendInfoDialog::SetLeaderboardIndex(board ? std::make_shared<EventLeaderboard>(*board) : m_leaderboard,
                                          m_leaderboardIndex);
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::friend_info);
}

// --- what it shows ---------------------------------------------------------------------------------------------------

static std::string NameInRow(const Event* event, const EventLeaderboard* leaderboard, int index)
{
    if (leaderboard) return leaderboard->GetUserName(index);
    if (!event) return "";
    // Rows of a common target are segments and not people, so just the player's own segment
    // carries a text.
    if (event->HasCommonTarget())
        return event->IsPlayerSegment(index) ? TextOf(LanguageText::LABEL_GLOBAL_PLAYER_POSITION) : "";
    return index < 0 ? TextOf(LanguageText::LABEL_YOUR_SCORE) : event->GetUserName(index);
}
static std::string ScoreOf(const Event* event, const EventLeaderboard* leaderboard, int index)
{
    if (leaderboard) return NumberText(leaderboard->GetUserScore(index));
    if (!event) return "";
    // A negative index has no row in the table, so the player's score is then his progress in the
    // event.
    if (!event->HasCommonTarget())
        return NumberText(index < 0 ? int64_t(event->Progress()) : event->GetUserScore(index));
    if (!event->IsPlayerSegment(index)) return "";
    // The cast drops the fraction: 37.8 is shown as 37.
    return TextOf(LanguageText::LABEL_GLOBAL_PROGRESS, int(event->CalcPlayerGlobalPercentage()));
}

void RankingEventEntry::RefreshLayout(Event* event, EventLeaderboard* leaderboard, int index, int fakeRank,
                                      bool isSetUp)
{
    ShowPlace(event, index, fakeRank);
    if (event) {
        // ShowChange stores the new position, so running it on the refresh of each frame would
        // wipe the arrows one frame after they appear.
        if (isSetUp) ShowChange(*event, RankingEventEntryPicker::IsOwnRow(event, leaderboard, index));
        ShowPrize(*event, index, fakeRank);
    }
    Write(m_userNameLabel, StringExtensions::Shortened(NameInRow(event, leaderboard, index), 20));
    Write(m_userScoreLabel, ScoreOf(event, leaderboard, index));
    ShowPicture(event, leaderboard, index);

    int league = leaderboard ? leaderboard->GetUserRank(index) : -1;
    // The refresh runs each frame, so the icon is loaded only when the league differs. Without a
    // leaderboard the league is -1, the same as the initial m_currentRank, and a fresh row loads
    // nothing.
    if (m_rankPic && league != m_currentRank) {
        LeaderboardController::LoadRankIcon(m_rankPic, league);
        m_currentRank = league;
    }
}

void RankingEventEntry::ShowPlace(Event* event, int index, int fakeRank)
{
    // A fake rank already counts from 1, an index from 0: fake rank 4 and index 3 both give place
    // 4.
    int place = fakeRank > 0 ? fakeRank : index + 1;
    if (event && event->HasCommonTarget())
        Write(m_entryRankLabel, TextOf(LanguageText::LABEL_GLOBAL_PERCENTAGE, event->GetSegmentPercentage(index)));
    else
        Write(m_entryRankLabel, !event || event->IsRankingPlaceRewarded(place) ? NumberText(place) : std::string("-"));
}

void RankingEventEntry::ShowChange(Event& event, bool isOwn)
{
    int change = isOwn ? event.RankingChange() : 0;
    Write(m_playerRankUpLabel, change > 0);
    Write(m_playerRankDownLabel, change < 0);
    // The change has to be read before this, because the next one is counted from the position
    // stored here. Rows of others leave it alone.
    if (isOwn) event.StoreLeaderboardPosition();
}

void RankingEventEntry::ShowPrize(Event& event, int index, int fakeRank)
{
    int reward = fakeRank > 0 ? fakeRank - 1 : index;
    // With a common target the segment's index is the reward's index. Otherwise several places can
    // share one reward, so the place, from 0, is mapped to its reward first.
    auto* prizes = event.GetRankingReward(event.HasCommonTarget() ? reward : event.CalcRewardIndexFromRank(reward));
    auto prize = prizes ? prizes->GetTopPrize() : EventReward::Prize();
    if (m_prizeImage) {
        m_prizeImage->Owner().SetActive(prizes);
        m_prizeImage->picture = prizes ? PrizeManager::ProductIdToPrizeImage(prize.ProductId) : nullptr;
    }
    Write(m_prizeText, prizes ? PrizeManager::ProductIdToPrizeText(prize.ProductId) : std::string());
    if (!m_boxTag) return;
    m_boxTag->SetActive(prizes && prize.Quantity > 1);
    auto labels = m_boxTag->GetAllBelow<Text>(true);
    if (!labels.empty()) labels.front()->text = TextOf(LanguageText::LABEL_PRIZE_MULTIPLIER, prize.Quantity);
}

void RankingEventEntry::ShowPicture(Event* event, EventLeaderboard* leaderboard, int index)
{
    auto object = m_profilePic.TargetObject();
    if (!object) return;
    // Stays empty for a common target, whose segments belong to no single player, and the object
    // is then hidden.
    Asset<Picture> picture;
    if (leaderboard)
        picture = leaderboard->GetUserImage(index);
    else if (event && !event->HasCommonTarget())
        picture = event->GetUserImage(index);
    if (picture) m_profilePic.Set(picture);
    object->SetActive(bool(picture));
}

// --- what a place brings ---------------------------------------------------------------------------------------------

void RankingPrizeBoxEntry::Setup(Event& event, int rewardIndex)
{
    auto* reward = event.GetRankingReward(rewardIndex);
    // Without a reward the box shows an amount of 0.
    auto prize = reward ? reward->GetTopPrize() : EventReward::Prize{"GoldRing", 0};
    auto vendor = Vendor::Instance();
    auto product = vendor ? vendor->GetProduct(prize.ProductId) : nullptr;
    using enum VendorProduct::ProductCategory;
    // A product that the vendor doesn't know counts as a PrizeBox, which leads to m_otherIcon and
    // a picture looked up by the id.
    auto category = product ? product->Category() : PrizeBox;
    if (m_goldRingsIcon) m_goldRingsIcon->SetActive(category == GoldRing);
    if (m_garnetRingsIcon) m_garnetRingsIcon->SetActive(category == GarnetRing);
    if (m_sprintIcon) m_sprintIcon->SetActive(category == Sprite);
    if (m_otherIcon) {
        m_otherIcon->picture = PrizeManager::ProductIdToPrizeImage(prize.ProductId);
        m_otherIcon->Owner().SetActive(category != GoldRing && category != GarnetRing && category != Sprite);
    }
    // A threshold is the last place that a reward covers, so this one starts right after the
    // threshold before it. Thresholds 1 and 5 give "2-5"; thresholds 1 and 2 give just "2". With
    // no reward before, the range starts at 1.
    auto* before = event.GetRankingReward(rewardIndex - 1);
    int first = before ? before->Threshold() + 1 : 1, last = reward ? reward->Threshold() : first;
    Write(m_placesText, (first < last ? NumberText(first) + "-" : "") + NumberText(last));
    Write(m_amountText, NumberText(prize.Quantity));
}

} // namespace Krell

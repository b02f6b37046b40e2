// RankingEventEntry: how one player stands in an event's ranking or a leaderboard: place, name, score, picture, league,
// and the prize of his place. RankingEventEntryPicker shows one of four such layouts, whichever fits the row; a third
// component shows what a place brings.
#pragma once
#include "engine/ui/image.h"
#include "game/profile/events/event.h"
#include "game/ui/property_reference.h"

namespace Krell {

class RankingEventEntry : public Component {
    TYPE(RankingEventEntry)
public:
    // Either of event and leaderboard may be none. A negative index means the player; with a fake rank above 0 the row
    // claims to stand there. Arrows show how far the player has moved since his row was last set up: `isSetUp`.
    void RefreshLayout(Event* event, EventLeaderboard* leaderboard, int index, int fakeRank, bool isSetUp = true);
    Asset<Picture> PrizeImageSprite() const { return m_prizeImage ? m_prizeImage->picture : nullptr; }

private:
    void ShowPlace(Event* event, int index, int fakeRank);
    void ShowChange(Event& event, bool isOwn);
    void ShowPrize(Event& event, int index, int fakeRank);
    void ShowPicture(Event* event, EventLeaderboard* leaderboard, int index);

    PropertyReference m_userNameLabel, m_userScoreLabel, m_entryRankLabel, m_playerRankUpLabel, m_playerRankDownLabel,
        m_prizeText, m_profilePic;
    Ref<Image> m_prizeImage, m_rankPic;
    Ref<SceneObject> m_boxTag; // its first child tells how many
    int m_currentRank = -1;    // the league whose picture is shown
};

class RankingEventEntryPicker : public Component {
    TYPE(RankingEventEntryPicker)
public:
    void setup(std::shared_ptr<Event> event, int index);
    void setup(std::shared_ptr<EventLeaderboard> leaderboard, int index);
    void FakeEntry(std::shared_ptr<Event> event, int rank, int index); // stands elsewhere than the table says
    void NewEntry(std::shared_ptr<Event> event, int index);            // starts flat and hidden
    void ShowPlayerInfo();
    int LeaderboardIndex() const { return m_leaderboardIndex; }

    void OnFrame() override { RefreshLayout(false); }

    static bool IsOwnRow(const Event* event, const EventLeaderboard* leaderboard, int index);

private:
    void RefreshLayout(bool isSetUp);
    int m_leaderboardIndex = -1, m_fakeRank = -1;
    std::shared_ptr<Event> m_rankingEvent;
    std::shared_ptr<EventLeaderboard> m_leaderboard;
    Ref<SceneObject> m_activeLayout, m_normalLayout, m_promotionLayout, m_normalPlayerLayout, m_promotionPlayerLayout;
};

// What the places of one reward bring.
class RankingPrizeBoxEntry : public Component {
    TYPE(RankingPrizeBoxEntry)
public:
    void Setup(Event& event, int rewardIndex);

private:
    Ref<SceneObject> m_garnetRingsIcon, m_goldRingsIcon, m_sprintIcon; // the last one of companions
    Ref<Image> m_otherIcon;                                            // for boxes and all the rest
    PropertyReference m_amountText, m_placesText;                      // "2-5"
};

} // namespace Krell

// LeaderboardUIController: a list of the player's friends by score, or the leaderboard of an event. It has only as many
// rows as can be seen: they go round while the player scrolls. Pulled down, it asks for news.
#pragma once
#include "engine/animation/clip_player.h"
#include "engine/ui/scroll_view.h"
#include "game/menus/leaderboards/leaderboard_ui_entry.h"
#include "game/platform/social/social_plugin.h"
#include "game/ui/widgets/scroll_helpers.h"
#include "game/vaz/messages/friend_messages.h"

namespace Krell {

class LeaderboardUIController : public Component {
    TYPE(LeaderboardUIController)
public:
    // Without an event: the friends' table. A refresh keeps the rows; otherwise it scrolls to whom it is about.
    void SetupLeaderboard(bool isRefresh, std::shared_ptr<Event> event, bool noFocus);

    // --- for the scene
    void Rebuild() { SetupLeaderboard(false, m_eventToUse, false); }
    void ShowNews();           // at once, or after the motion that a pull has started
    void RefreshLeaderbaord(); // the list was pulled down
    void RefreshAnimationGoingUp();
    void RefreshAnimationFinihed();

    const std::string& FriendCode() const; // the player's own
    bool StartedRefreshScroll() const;
    float RefreshScrollProgress() const;
    bool RefreshReady() const;
    bool IsRefreshing() const { return m_refreshing; }

    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnAfterFrame() override;
    void OnDisable() override;

private:
    struct Used {
        int place; // in m_entries
        Ref<LeaderboardUIEntry> row;
    };
    using Pool = std::vector<Ref<LeaderboardUIEntry>>;

    std::shared_ptr<EventLeaderboard> ChooseLeaderboard();
    void SetupSpecificLeaderboard();
    void TakeBackRows();
    void TakeBack(LeaderboardUIEntry& row);
    void PlaceRows();
    void ShowRow(int place);
    Pool& PoolOf(EventLeaderboardScore::LeaderboardEntryType type);
    Ref<LeaderboardUIEntry> RowFor(EventLeaderboardScore::LeaderboardEntryType type);
    float TopOf(int place) const { return float(m_topPadding) + float(place) * (m_rowHeight + m_spacing); }
    void FitContent();
    void Focus(bool noFocus);
    Routine FocusAtEndOfFrame(int place);
    Routine LerpPadding(int from, int to);

    void Event_FriendLeaderboardResponse(const VJVazTypes::GetFriendLeaderboardResponse* response);
    void Event_LeaderboardRequest();
    void Event_AddCustomFriendResponse(const VJVazTypes::CustomFriendResponse* response, const std::string& friendCode);
    void Event_LeaderboardFriendRequestChanged(const std::string& friendCode, bool noFocus);
    void Event_OnSocialLogoutSuccess(const WQSocialUser* user);
    void Event_OnSocialLoginSuccess(const WQSocialUser* user);

    bool m_isAlwaysFriendsLeaderboard = false; // else after an event's run that event's
    Ref<SceneObject> m_playerLeaderboardEntry;
    Asset<Template> m_friendLeaderboardEntry, m_fakeFriendLeaderboardEntry, m_friendRequestLeaderboardEntry;
    Ref<SceneObject> m_leaderboardObject; // the scroll view's content
    Ref<SceneObject> m_focus;             // stands where the row is that the list scrolls to
    Ref<UIScrollRectFocus> m_rectFocus;
    Ref<PullDownRefresh> m_pullDownRefresh;
    Ref<ClipPlayer> m_refreshAnimation; // calls the two RefreshAnimation...
    Ref<Image> m_leagueRankIcon;
    float m_rowHeight = 150, m_spacing = 14;
    int m_topPadding = 0, m_bottomPadding = 0;
    int m_upperMarginIncrease = 0; // while it refreshes
    float m_leaderboardFetchFrequencyInSeconds = 512, m_marginLerpTime = 0.3f;
    CallbackList m_onReloadingLeaderboard, m_onFinishedReloadingLeaderboard;

    std::shared_ptr<Event> m_eventToUse, m_shownEvent;
    std::shared_ptr<EventLeaderboard> m_leaderboard;
    std::vector<int> m_entries; // rows of the leaderboard that the list shows, in order
    std::vector<Used> m_usedEntries;
    Pool m_unusedFriendEntries, m_unusedRequestEntries, m_unusedFakeFriendEntries;
    std::vector<int64_t> m_existingFriendIds; // those shown before the last rebuild
    int m_originalPadding = 0;
    std::string m_lastRequestedFriendCode; // his row is looked for
    float m_friendRequestTimer = 0;
    bool m_forceNoFocusNext = false, m_refreshing = false;
};

} // namespace Krell

// EventDefinition: what the server says of a timed event. All of it comes from outside: names may be unknown, numbers
// beyond reason, texts no formats.
#pragma once
#include "engine/base/date_time.h"
#include "game/foundation/character_defines.h"
#include "game/profile/events/event_reward.h"
#include "game/profile/progression/mission_criteria.h"
#include <array>
#include <map>

namespace VJVazTypes {
struct EventDef;
}

namespace Krell {

class EventDefinition {
public:
    enum class Classification {
        Progress, // towards a target of one's own
        Ranking,  // in a league; begins anew with each run
        Daily,    // 24 hours, or until the target is reached
        Global    // everybody towards one target
    };
    enum class State { Inactive, Open, Closed };

    Classification EventClassification() const { return m_classification; }
    // What the kinds do in their own way. Whoever asks for more than an icon asks here.
    bool HasLeague() const { return m_classification == Classification::Ranking; }      // places; each run begins anew
    bool HasCommonTarget() const { return m_classification == Classification::Global; } // what all players bring counts
    bool IsDaily() const { return m_classification == Classification::Daily; }          // everybody's own day
    int EventId() const { return m_eventId; }
    bool IsValid() const { return m_eventId > 0; }
    bool IsOpen() const { return m_state == State::Open; }
    bool IsClosed() const { return m_state == State::Closed; }
    void CloseEvent() { m_state = State::Closed; }
    int DisplaySlot() const { return m_displaySlot; }
    int Cost() const { return m_cost; }                                                            // in tickets
    int RequiredXP() const { return m_requiredXP; }                                                // a level, from 1
    CharacterDefines::Type RequiredCharacter() const { return m_requiredCharacter; }               // who has to run
    const std::array<CharacterDefines::Type, 3>& SpecialLineUp() const { return m_specialLineUp; } // by team slot
    bool HasSpecialLineUp() const { return m_specialLineUp[1] != CharacterDefines::Type::None; }

    const MissionCriteria* Criteria() const; // what its runs count; none: nothing
    std::string Goal() const;
    std::string Title() const;
    const std::string& Info() const { return m_info; } // as the server sent it; Event::Info is for players
    const std::string& BannerImage() const { return m_bannerImage; }

    const EventRewards& ProgressRewards() const { return m_progressRewards; }
    const EventRewards& RankingRewards() const { return m_rankingRewards; }
    int64_t Target() const { return m_progressRewards.empty() ? 0 : m_progressRewards.back().Threshold(); }

    DateTime StartTime() const { return m_startTime; } // both in UTC
    DateTime Expiry() const { return m_expiry; }
    TimeSpan Duration() const;
    TimeSpan TimeUntilStart() const;
    bool IsMiniProgress() const; // a progress event of a few hours

    // --- parameters, by which the server switches what only some events do. Empty: not there.
    static constexpr std::string_view ZonesKey = "zones", BossKey = "boss", TrackKey = "track", ThemeKey = "theme",
                                      TimeLimitKey = "timelimit", ShowInterstitialKey = "showinterstitial",
                                      HiddenKey = "hidden", ContentIdKey = "contentid", PriorityKey = "priority",
                                      TutorialStringTopKey = "tutorialstringtop",
                                      TutorialStringBottomKey = "tutorialstringbottom",
                                      UpdateScoreNotAddKey = "updatescorenotadd";
    std::string GetRawParameter(std::string_view key) const;
    std::string GetTheme(std::string_view key) const;
    std::string SpecialZones() const { return GetRawParameter(ZonesKey); } // names, separated by commas
    std::string SpecialBoss() const { return GetRawParameter(BossKey); }   // any text: its runs meet the boss
    std::string Track() const { return GetRawParameter(TrackKey); }        // a list of track templates
    std::string SpecialTheme() const { return GetRawParameter(ThemeKey); } // of its pages
    std::string TimeLimit() const { return GetRawParameter(TimeLimitKey); }
    std::string ContentId() const { return GetRawParameter(ContentIdKey); } // of the dialog that announces it
    std::string TutorialStringTop() const { return GetRawParameter(TutorialStringTopKey); } // names of texts
    std::string TutorialStringBottom() const { return GetRawParameter(TutorialStringBottomKey); }
    int Priority() const { return StringToInt(GetRawParameter(PriorityKey)); } // among those that are announced
    bool ShowInterstitial() const { return StringToBool(GetRawParameter(ShowInterstitialKey)); }
    bool IsHiddenEvent() const;
    // The best run counts, not their sum.
    bool UpdateScoreNotAdd() const { return StringToBool(GetRawParameter(UpdateScoreNotAddKey)); }
    static bool StringToBool(std::string_view text) { return text.find("true") != text.npos; }
    static int StringToInt(std::string_view text); // -1: no number

    // Plans the notifications for a player who takes part.
    void SetupNotifications(bool hasStarted, bool entered) const;

    static EventDefinition CreateFromServerData(const VJVazTypes::EventDef& from);
    void OnPropertyStoreSave(QXPropertyList& list, const std::string& prefix) const;
    static EventDefinition OnPropertyStoreLoad(const QXPropertyList& list, const std::string& prefix);
    static void SortRewards(EventRewards& rewards);
    static bool SpritesIncludedInRewards(const EventRewards& rewards);

    Classification m_classification = Classification::Progress;
    CharacterDefines::Type m_requiredCharacter = CharacterDefines::Type::None;
    std::array<CharacterDefines::Type, 3> m_specialLineUp{};
    std::string m_title = "Event", m_info = "Objective"; // a text, or the name of one
    std::string m_bannerImage, m_criteria;               // the criterion by its key
    int m_cost = 1, m_eventId = -1, m_displaySlot = 0, m_requiredXP = 0;
    State m_state = State::Inactive;
    EventRewards m_progressRewards, m_rankingRewards;
    DateTime m_startTime, m_expiry;
    std::map<std::string, std::string, std::less<>> m_parameters;
};
ENUM(EventDefinition::Classification, Progress, Ranking, Daily, Global)
ENUM(EventDefinition::State, Inactive, Open, Closed)

} // namespace Krell

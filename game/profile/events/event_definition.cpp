#include "game/profile/events/event_definition.h"
#include "engine/app/time.h"
#include "engine/base/format.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/property_list.h"
#include "game/profile/events/event_limits.h"
#include "game/profile/events/event_texts.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/progression/feature_unlock_manager.h"
#include "game/profile/progression/mission_manager.h"
#include "game/vaz/messages/event_messages.h"

namespace Krell {

using Character = CharacterDefines::Type;

// --- reading ---------------------------------------------------------------------------------------------------------

const MissionCriteria* EventDefinition::Criteria() const
{
    auto missions = m_criteria.empty() ? nullptr : MissionManager::Instance();
    return missions ? missions->FindMissionCriteria(m_criteria) : nullptr;
}
// Of what only a later version can count, a run would bring nothing.
bool EventDefinition::IsHiddenEvent() const
{
    return StringToBool(GetRawParameter(HiddenKey)) || (!m_criteria.empty() && !Criteria());
}
std::string EventDefinition::Goal() const
{
    auto* criterion = Criteria();
    return criterion ? criterion->GoalText() : "";
}

std::string EventDefinition::Title() const
{
    if (!m_title.empty()) return EventTexts::Resolve(m_title, Target());
    static constexpr LanguageStringIdentifier names[] = {
        LanguageStringIdentifier::LABEL_PROGRESS_EVENT, LanguageStringIdentifier::LABEL_RANKING_EVENT,
        LanguageStringIdentifier::LABEL_DAILY_EVENT, LanguageStringIdentifier::LABEL_GLOBAL_EVENT};
    return TextOf(names[size_t(m_classification)]);
}

TimeSpan EventDefinition::Duration() const { return IsDaily() ? TimeSpan(24, 0, 0) : m_expiry - m_startTime; }
TimeSpan EventDefinition::TimeUntilStart() const { return m_startTime - QXTime::GetCurrentTime().CurrentTime; }
bool EventDefinition::IsMiniProgress() const
{
    auto controller = EventsController::Instance();
    return m_classification == Classification::Progress && controller &&
           float(Duration().TotalHours()) < controller->MiniProgressEventThresholdTimeInHours();
}

std::string EventDefinition::GetRawParameter(std::string_view key) const
{
    auto parameter = m_parameters.find(key);
    return parameter == m_parameters.end() ? "" : parameter->second;
}
std::string EventDefinition::GetTheme(std::string_view key) const
{
    auto theme = GetRawParameter(key);
    return IsBlank(theme) ? "" : theme;
}
int EventDefinition::StringToInt(std::string_view text)
{
    auto number = Parse<double>(ReplaceAll(text, ",", ""));
    bool fits = number && *number == std::trunc(*number) && std::abs(*number) <= std::numeric_limits<int>::max();
    return fits ? int(*number) : -1;
}

// --- from the server -------------------------------------------------------------------------------------------------

static Character CharacterNamed(std::string_view name)
{
    auto* member = EnumOf<Character>().Find(name);
    return member ? Character(member->value) : Character::None;
}

static std::array<Character, 3> LineUpFrom(const std::optional<std::string>& text)
{
    if (!text) return {};
    auto names = Split(*text, ",");
    auto at = [&](size_t index) { return CharacterNamed(names[index]); };
    if (names.size() == 1) return {Character::None, at(0), Character::None};
    if (names.size() == 2) return {at(1), at(0), Character::None};
    return {at(0), at(1), at(2)};
}

static EventRewards RewardsFrom(const std::optional<std::vector<VJVazTypes::EventRewardDef>>& tiers)
{
    EventRewards rewards;
    for (auto& tier : EventLimits::First(tiers, EventLimits::Tiers))
        rewards.push_back(EventReward::CreateFromServerData(tier));
    EventDefinition::SortRewards(rewards);
    return rewards;
}

void EventDefinition::SortRewards(EventRewards& rewards)
{
    std::ranges::stable_sort(rewards, {}, &EventReward::Threshold);
}
bool EventDefinition::SpritesIncludedInRewards(const EventRewards& rewards)
{
    return std::ranges::any_of(rewards, [](auto& tier) {
        for (int i = 0; i < tier.NumRewards(); ++i)
            if (tier.GetReward(i) == "SpriteBox") return true;
        return false;
    });
}

// Who can win companions has to know them.
static int LevelForRewards(const EventDefinition& definition)
{
    auto features = FeatureUnlockManager::Instance();
    bool hasCompanions = EventDefinition::SpritesIncludedInRewards(definition.m_progressRewards) ||
                         EventDefinition::SpritesIncludedInRewards(definition.m_rankingRewards);
    if (!features || !hasCompanions) return 0;
    int level = features->FeatureUnlockedLevel(LanguageStringIdentifier::FEATURE_UNLOCK_SPRITES);
    return level == std::numeric_limits<int>::max() ? 0 : level + 1;
}

EventDefinition EventDefinition::CreateFromServerData(const VJVazTypes::EventDef& from)
{
    EventDefinition event;
    event.m_criteria = EventLimits::Short(from.ScoringStat);
    if (from.Type >= 0 && from.Type <= int(Classification::Global)) event.m_classification = Classification(from.Type);
    event.m_requiredCharacter = CharacterNamed(from.RequiredCharacter.value_or(""));
    event.m_specialLineUp = LineUpFrom(from.SpecialLineUp);
    event.m_title = EventLimits::Short(from.Title);
    event.m_info = EventLimits::Short(from.Info);
    event.m_cost = std::max(from.Cost, 0); // an event never pays tickets
    event.m_eventId = from.EventId;
    event.m_displaySlot = from.DisplaySlot;
    event.m_startTime = EventLimits::DateOfUnixTime(from.StartTimeUTC);
    event.m_expiry = EventLimits::DateOfUnixTime(from.EndTimeUTC);
    if (event.IsDaily()) { // everybody's own day: midnight is that of the device
        event.m_startTime = EventLimits::Date(event.m_startTime - Time::UtcOffset(event.m_startTime));
        event.m_expiry = event.m_startTime.AddDays(1);
    }
    if (from.State >= 0 && from.State <= int(State::Closed)) event.m_state = State(from.State);
    event.m_progressRewards = RewardsFrom(from.ProgressRewards);
    event.m_rankingRewards = RewardsFrom(from.Rewards);
    event.m_requiredXP = std::max(from.RequiredXP, LevelForRewards(event));
    event.m_bannerImage = EventLimits::Short(from.BannerImage);
    for (auto& parameter : EventLimits::First(from.Params, EventLimits::Parameters))
        event.m_parameters[EventLimits::Short(parameter.Key)] = EventLimits::Short(parameter.Value);
    return event;
}

// --- the saved form --------------------------------------------------------------------------------------------------

static void Save(const EventRewards& rewards, QXPropertyList& list, const std::string& count, const std::string& prefix)
{
    list.AddProperty(count, int(rewards.size()));
    for (size_t i = 0; i < rewards.size(); ++i) rewards[i].OnPropertyStoreSave(list, prefix + ToText(i));
}
static EventRewards LoadRewards(const QXPropertyList& list, const std::string& count, const std::string& prefix)
{
    EventRewards rewards;
    int number = std::clamp(list.AsInt(count), 0, EventLimits::Tiers);
    for (int i = 0; i < number; ++i) rewards.push_back(EventReward::OnPropertyStoreLoad(list, prefix + ToText(i)));
    return rewards;
}

void EventDefinition::OnPropertyStoreSave(QXPropertyList& list, const std::string& prefix) const
{
    list.AddProperty(prefix + "Event_Id", m_eventId);
    if (!m_criteria.empty()) list.AddProperty(prefix + "Event_Criteria", m_criteria);
    list.AddProperty(prefix + "Event_DisplaySlot", m_displaySlot);
    list.AddProperty(prefix + "Event_Classification", m_classification);
    list.AddProperty(prefix + "Event_RequiredXP", m_requiredXP);
    list.AddProperty(prefix + "Event_Character", m_requiredCharacter);
    for (size_t i = 0; i < m_specialLineUp.size(); ++i)
        list.AddProperty(prefix + "Event_SpecialLineUp[" + ToText(i) + "]", m_specialLineUp[i]);
    list.AddProperty(prefix + "Event_Title", m_title);
    list.AddProperty(prefix + "Event_Info", m_info);
    list.AddProperty(prefix + "Event_BannerImage", m_bannerImage);
    list.AddProperty(prefix + "Event_Cost", m_cost);
    list.AddProperty(prefix + "Event_Start", m_startTime.ToText());
    list.AddProperty(prefix + "Event_Expiry", m_expiry.ToText());
    list.AddProperty(prefix + "Event_State", m_state);
    int index = 0;
    for (auto& [key, value] : m_parameters) {
        list.AddProperty(prefix + "EventParamKey_" + ToText(index), key);
        list.AddProperty(prefix + "EventParamVal_" + ToText(index++), value);
    }
    Save(m_progressRewards, list, prefix + "Event_NumProgressRewards", prefix + "ProgressReward_");
    Save(m_rankingRewards, list, prefix + "Event_NumRankingRewards", prefix + "RankingReward_");
}

EventDefinition EventDefinition::OnPropertyStoreLoad(const QXPropertyList& list, const std::string& prefix)
{
    EventDefinition event;
    auto take = [&](const char* name, auto& to) {
        using T = std::decay_t<decltype(to)>;
        auto text = list.AsString(prefix + name);
        if (!text) return;
        if constexpr (std::is_enum_v<T>) {
            auto* member = EnumOf<T>().Find(*text);
            to = member ? T(member->value) : T();
        } else if constexpr (std::is_same_v<T, DateTime>)
            to = EventLimits::Date(DateTime::ParseExact(*text, "G").value_or(DateTime()));
        else if constexpr (std::is_same_v<T, std::string>)
            to = *text;
        else
            to = list.AsInt(prefix + name);
    };
    take("Event_Id", event.m_eventId);
    take("Event_Criteria", event.m_criteria);
    take("Event_DisplaySlot", event.m_displaySlot);
    take("Event_Classification", event.m_classification);
    take("Event_RequiredXP", event.m_requiredXP);
    take("Event_Character", event.m_requiredCharacter);
    take("Event_SpecialLineUp[0]", event.m_specialLineUp[0]);
    take("Event_SpecialLineUp[1]", event.m_specialLineUp[1]);
    take("Event_SpecialLineUp[2]", event.m_specialLineUp[2]);
    take("Event_Title", event.m_title);
    take("Event_Info", event.m_info);
    take("Event_BannerImage", event.m_bannerImage);
    take("Event_Cost", event.m_cost);
    event.m_cost = std::max(event.m_cost, 0);
    take("Event_Start", event.m_startTime);
    take("Event_Expiry", event.m_expiry);
    take("Event_State", event.m_state);
    for (int i = 0; i < EventLimits::Parameters; ++i) {
        auto key = list.AsString(prefix + "EventParamKey_" + ToText(i));
        if (!key) break;
        event.m_parameters[*key] = list.AsString(prefix + "EventParamVal_" + ToText(i)).value_or("");
    }
    event.m_progressRewards = LoadRewards(list, prefix + "Event_NumProgressRewards", prefix + "ProgressReward_");
    event.m_rankingRewards = LoadRewards(list, prefix + "Event_NumRankingRewards", prefix + "RankingReward_");
    return event;
}

} // namespace Krell

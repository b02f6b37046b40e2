/*
 * Turns a profile into a sorted map of text pairs and back, and compares and patches such maps.
 * ToPlayerState finds the member for each pair in the Members() table and skips names the table
 * lacks. FromPlayerState can't write those, so TakeStrangersOf must carry them over from the
 * earlier map, or the new one lacks them. The GetDifference methods yield the removals, additions
 * and edits that turn one map into another, and ApplyTransaction carries out such changes.
 */
#include "game/profile/state/player_state_dictionary.h"
#include "game/core/output.h"

namespace Krell {

using namespace VJVazTypes;

PlayerStateDictionary PlayerStateDictionary::FromPlayerState(const PlayerState& profile)
{
    PlayerStateDictionary flat;
    FlatWriter writer(flat.m_pairs);
#define WRITE_(type, name) writer.Write(#name, profile.m_values.name);
// Retired members expand to nothing, so they are gone from the flat form once a profile is written
// again.
#define LEAVE_OUT_(type, name)
    PLAYER_STATE_MEMBERS(WRITE_, LEAVE_OUT_)
#undef WRITE_
#undef LEAVE_OUT_
    return flat;
}

namespace {
using ReadMember = bool (*)(ProfileValues&, const Flat::Step&, const Flat::Source&);

const std::unordered_map<std::string_view, ReadMember>& Members()
{
    // Built once, on first use. The keys are views of the string literals made by #name, which
    // last as long as the program.
    static const std::unordered_map<std::string_view, ReadMember> members{
#define READ_(type, name)                                                                                              \
    {#name, [](ProfileValues& values, const Flat::Step& step, const Flat::Source& from) {                              \
         return Flat::Read(values.name, step.rest, step.index, from);                                                  \
     }},
        PLAYER_STATE_MEMBERS(READ_, READ_)
#undef READ_
    };
    return members;
}
} // namespace

void PlayerStateDictionary::ToPlayerState(PlayerState& profile) const
{
    // On these two hangs whether the profile is wiped or made anew: one missing or bad number must not cost the player
    // all that stands beside it.
    if (HasContents()) {
        // Presets only: a stored number that can be read replaces its preset below.
        profile.m_values.ProfileAPIVersion = PlayerState::PriceAdjustmentAPIVersion;
        profile.m_values.ProfileDevelopmentVersion = 1;
    }
    size_t unfit = 0;
    std::string example;
    std::unordered_map<std::string_view, int> pairsOf; // by member
    // Counted in a pass of its own, since reading a member's first pair already needs the total of
    // its pairs.
    for (auto& [key, text] : m_pairs) ++pairsOf[Flat::Step::Take(key).name];
    for (auto& [key, text] : m_pairs) {
        auto step = Flat::Step::Take(key);
        auto member = Members().find(step.name);
        if (member == Members().end()) continue; // of a later version: see TakeStrangersOf
        if (member->second(profile.m_values, step, {text, std::max(pairsOf[step.name], Flat::kMostGaps)})) continue;
        if (unfit++ == 0) example = key;
    }
    if (unfit)
        QXOutput::LogError("The stored profile holds " + ToText(unfit) + " values that don't fit; the first is \"" +
                           example.substr(0, 80) + "\"");
}

static bool IsOfStranger(const std::pair<const std::string, std::string>& pair)
{
    return !Members().contains(Flat::Step::Take(pair.first).name);
}

void PlayerStateDictionary::TakeStrangersOf(const PlayerStateDictionary& other)
{
    constexpr size_t kMost = 10'000; // more can only be a broken copy
    Pairs strangers;
    std::ranges::copy_if(other.m_pairs, std::inserter(strangers, strangers.end()), IsOfStranger);
    // The old strangers go first, so none survives that the other map lacks. With more than kMost
    // to take over, this map ends up with none at all.
    std::erase_if(m_pairs, IsOfStranger);
    if (strangers.size() <= kMost) m_pairs.merge(strangers);
}

PlayerStateDictionary PlayerStateDictionary::GetDifference_Additions(const PlayerStateDictionary& from,
                                                                     const PlayerStateDictionary& to)
{
    PlayerStateDictionary difference;
    // Both maps are sorted by key, so one walk through each is enough. From {A, C} to {A, B, C},
    // old already stands at C when B comes up, so B is an addition.
    auto old = from.m_pairs.begin();
    for (auto& pair : to.m_pairs) {
        while (old != from.m_pairs.end() && old->first < pair.first) ++old;
        if (old == from.m_pairs.end() || old->first != pair.first)
            difference.m_pairs.emplace_hint(difference.m_pairs.end(), pair);
    }
    return difference;
}
PlayerStateDictionary PlayerStateDictionary::GetDifference_Removals(const PlayerStateDictionary& from,
                                                                    const PlayerStateDictionary& to)
{
    return GetDifference_Additions(to, from);
}
PlayerStateDictionary PlayerStateDictionary::GetDifference_Edits(const PlayerStateDictionary& from,
                                                                 const PlayerStateDictionary& to)
{
    PlayerStateDictionary difference;
    auto old = from.m_pairs.begin();
    for (auto& pair : to.m_pairs) {
        while (old != from.m_pairs.end() && old->first < pair.first) ++old;
        // Takes the pair from the newer map, so the difference holds the new value.
        if (old != from.m_pairs.end() && old->first == pair.first && old->second != pair.second)
            difference.m_pairs.emplace_hint(difference.m_pairs.end(), pair);
    }
    return difference;
}

template<class F> static void ForEachPair(const std::optional<PlayerStateDataPairArray>& pairs, F&& visit)
{
    if (!pairs || !pairs->PlayerStateData) return;
    // A pair without a key is skipped; one without a value counts as empty text.
    for (auto& pair : *pairs->PlayerStateData)
        if (pair.K) visit(*pair.K, pair.V.value_or(""));
}

void PlayerStateDictionary::ApplyTransaction(const PlayerStateDataTransaction& transaction)
{
    // Removals run first, so a key that is both removed and added ends with the added value. An
    // addition leaves a key that is present as it is, and an update never creates one.
    ForEachPair(transaction.Removals, [&](auto& key, auto&&) { m_pairs.erase(key); });
    ForEachPair(transaction.Additions, [&](auto& key, auto&& value) { m_pairs.emplace(key, value); });
    ForEachPair(transaction.Updates, [&](auto& key, auto&& value) {
        if (auto pair = m_pairs.find(key); pair != m_pairs.end()) pair->second = value;
    });
}

PlayerStateDataPairArray PlayerStateDictionary::ToPlayerStateDataDictionary() const
{
    PlayerStateDataPairArray array;
    // Makes an empty map give an empty array instead of a missing one.
    array.PlayerStateData.emplace();
    array.PlayerStateData->reserve(m_pairs.size());
    for (auto& [key, value] : m_pairs) array.PlayerStateData->push_back({key, value});
    return array;
}
PlayerStateDictionary
PlayerStateDictionary::FromPlayerStateDataDictionary(const std::optional<PlayerStateDataPairArray>& pairs)
{
    PlayerStateDictionary flat;
    // Of several pairs with the same key, the last one wins.
    ForEachPair(pairs, [&](auto& key, auto&& value) { flat.m_pairs.insert_or_assign(key, value); });
    return flat;
}

std::string PlayerStateDictionary::ExtractData(std::string_view key) const
{
    auto pair = m_pairs.find(std::string(key));
    // The caller can't tell a missing key from an empty value.
    return pair == m_pairs.end() ? std::string() : pair->second;
}

} // namespace Krell

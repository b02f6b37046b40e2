/*
 * Sorts the abilities found on or below the owner into one entry for each character except None,
 * and answers every later question from these entries. The table is filled when
 * PlayerStateLoadComplete arrives; until then DataOf hands out an empty entry, which the queries
 * turn into factor 1, level 0 or empty text. The level itself isn't kept here but read from
 * PlayerState on each call. The first multiplier of a character has a special part: it sets the
 * number of levels and supplies what screens show, while the questions asked in a run go through
 * all his abilities.
 */
#include "game/profile/characters/character_ability_levels.h"
#include "engine/base/format.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/characters/ability_texts.h"
#include "game/views/run_view.h"

namespace Krell {

DESCRIBE(CharacterAbilityLevels, SingletonComponent)
{
    MEMBERS(firstAbilityLockedLevel, secondAbilityLockedLevel, m_characterUpgradeProductIDs,
            Event_PlayerStateLoadComplete)
}

using Type = CharacterDefines::Type;

float CharacterAbilityLevels::CharacterAbilityLevelData::GetScoreMultiplierAtLevel(int level) const
{
    // Only the first multiplier is asked, and the level is passed on without a range check, so the
    // caller keeps it between 0 and GetNumUpgradeLevels - 1.
    return m_scoreMultipliers.empty() ? 1 : m_scoreMultipliers[0]->GetMultiplierAtLevel(level);
}

void CharacterAbilityLevels::OnStart() { QXEventDispatch::RegisterInterest("PlayerStateLoadComplete", this); }

// Builds the table anew on each profile load. Entries are appended in the order of the enum
// without None, and DataOf looks them up by GetCharacterID, so the ids have to count from 0 in
// that same order.
void CharacterAbilityLevels::Initialise()
{
    // The list comes in by value: each character strikes the others' abilities from his own copy,
    // and the full list remains for the next one.
    auto own = [](auto all, Type type) {
        std::erase_if(all, [=](auto& ability) { return ability->m_affectsCharacterType != type; });
        return all;
    };
    auto multipliers = Owner().GetAllBelow<ScoreMultiplier>();
    auto bonuses = Owner().GetAllBelow<BonusAbilityObject>();
    // Without this a second load would append a second set behind the first, and the ids would go
    // on finding the old entries.
    m_CharacterAbilityLevelsAmounts.clear();
    for (auto& member : EnumOf<Type>().Members())
        if (auto type = Type(member.value); type != Type::None)
            m_CharacterAbilityLevelsAmounts.push_back({type, own(multipliers, type), own(bonuses, type)});
}

// The reference points into the table or to the shared empty entry. Initialise clears the table,
// so don't hold it across a profile load.
const CharacterAbilityLevels::CharacterAbilityLevelData& CharacterAbilityLevels::DataOf(Type character) const
{
    static const CharacterAbilityLevelData none;
    // A negative id turns into a huge size_t and so fails the same range test as one that is too
    // large.
    auto id = size_t(CharacterDefines::GetCharacterID(character));
    return id < m_CharacterAbilityLevelsAmounts.size() ? m_CharacterAbilityLevelsAmounts[id] : none;
}
// Null if the character has no multiplier or the table is still empty; each caller tests for it.
Ref<ScoreMultiplier> CharacterAbilityLevels::FirstMultiplier(Type character) const
{
    auto& all = DataOf(character).m_scoreMultipliers;
    return all.empty() ? nullptr : all[0];
}

// --- levels ----------------------------------------------------------------------------------------------------------

int CharacterAbilityLevels::GetUpgradableLevel(Type character) const
{
    // With 10 multipliers a stored 12 becomes 9 and a stored -3 becomes 0. The inner max keeps the
    // upper bound at 0 when there are no multipliers, because std::clamp is undefined if its upper
    // bound lies below the lower one.
    auto profile = PlayerState::Instance();
    if (!profile || character == Type::None) return 0;
    // A stored profile may hold any number.
    return std::clamp(profile->GetCharacterState(character).UpgradableLevel, 0,
                      std::max(GetNumUpgradeLevels(character) - 1, 0));
}
int CharacterAbilityLevels::GetNumUpgradeLevels(Type character) const
{
    auto multiplier = FirstMultiplier(character);
    return multiplier ? multiplier->GetNumMultipliers() : 0;
}
bool CharacterAbilityLevels::CanUpgrade(Type character) const
{
    // With 10 multipliers, level 8 can be upgraded (9 < 10) and level 9 can't (10 < 10). Without
    // multipliers 1 < 0 fails as well.
    return character != Type::None && GetUpgradableLevel(character) + 1 < GetNumUpgradeLevels(character);
}
bool CharacterAbilityLevels::IsNextLevelLocked(Type character) const
{
    // With the default levels 4 and 9 this is true for a character standing at 3 or 8. Whether a
    // next level exists is a separate question, answered by CanUpgrade.
    int next = GetUpgradableLevel(character) + 1;
    return character != Type::None && (next == firstAbilityLockedLevel || next == secondAbilityLockedLevel);
}

// --- in a run --------------------------------------------------------------------------------------------------------

bool CharacterAbilityLevels::ThisCriteriaAffectsScore(Type character, ScoreCriteria criteria) const
{
    // Abilities that work only during a lunge count here too: the answer is whether one can matter
    // for this criteria, not whether it does at the moment.
    return std::ranges::any_of(DataOf(character).m_scoreMultipliers,
                               [=](auto& ability) { return ability->m_affectsScoreModifier == criteria; });
}

float CharacterAbilityLevels::GetUpgradableMultiplier(Type character, ScoreCriteria criteria) const
{
    // Factors of several abilities are added, not multiplied: 1.5 and 1.25 give 2.75. A sum of 0
    // means that none applied and becomes the neutral 1.
    float sum = 0;
    for (auto& ability : DataOf(character).m_scoreMultipliers)
        if (ability->m_affectsScoreModifier == criteria &&
            (!ability->m_onlyActiveDuringLunge || RunView::Current().IsLungeing()))
            sum += ability->GetMultiplier();
    return sum == 0 ? 1 : sum;
}

// The bonus if it is exactly of that class, switched on and unlocked.
template<class T> static const T* Working(const Ref<BonusAbilityObject>& bonus)
{
    // A class derived from T fails the comparison of types. That comparison is also what makes the
    // unchecked static_cast below valid.
    bool works = bonus->IsEnabled() && bonus->m_unlocked && &bonus->GetType() == &T::StaticType();
    return works ? static_cast<const T*>(bonus.Get()) : nullptr;
}

int CharacterAbilityLevels::GetBonusAbilityMultiplier(ScoreCriteria criteria, Type character) const
{
    // Added up as in GetUpgradableMultiplier, but in whole numbers: two working bonuses of 2 and 3
    // give 5, none gives 1.
    int sum = 0;
    for (auto& bonus : DataOf(character).m_bonusAbilityObjects)
        if (auto* multiplier = Working<ComboCountMultiplier>(bonus);
            multiplier && multiplier->m_affectsScoreModifier == criteria)
            sum += multiplier->Multiplier();
    return sum == 0 ? 1 : sum;
}
bool CharacterAbilityLevels::GetBonusAbilityProtectedAgainst(ProtectionAbility::ThreatType threat, Type character) const
{
    return std::ranges::any_of(DataOf(character).m_bonusAbilityObjects, [=](auto& bonus) {
        auto* protection = Working<ProtectionAbility>(bonus);
        return protection && protection->ProtectsAgainst() == threat;
    });
}

// --- what screens show -----------------------------------------------------------------------------------------------

static std::string TextOf(const std::string& name)
{
    auto strings = QXLanguage::Strings();
    return strings ? TextNamed(name, *strings, true) : "";
}

void CharacterAbilityLevels::GetScoreMultiplierPercentage(Type character, std::string& text) const
{
    auto multiplier = FirstMultiplier(character);
    // The half rounds to the nearest percent before int cuts off the fraction. A factor of 1.15 is
    // stored as slightly less, so it would come out as 14 without it; 1.25 gives 25.
    text = multiplier ? Format(TextOf(multiplier->m_abilityMultiplierStringID),
                               int((multiplier->GetMultiplier() - 1) * 100 + 0.5f))
                      : "";
}
void CharacterAbilityLevels::GetUpgradableMultiplierName(Type character, std::string& name) const
{
    auto multiplier = FirstMultiplier(character);
    name = multiplier ? TextOf(multiplier->m_abilityNameStringID) : "";
}
void CharacterAbilityLevels::GetUpgradableMultiplierNameShort(Type character, std::string& name) const
{
    auto multiplier = FirstMultiplier(character);
    name = multiplier ? TextOf(multiplier->m_abilityNameShortStringID) : "";
}
LanguageStringIdentifier CharacterAbilityLevels::GetUpgradableMultiplierNameShortStringId(Type character) const
{
    auto multiplier = FirstMultiplier(character);
    if (!multiplier) return {};
    // The ability holds its string id as text, which has to match a name of the enum. One that
    // doesn't is logged and answered with the default id.
    auto text = ValueOf<LanguageStringIdentifier>(multiplier->m_abilityNameShortStringID);
    if (!text)
        Log::Error("Could not parse " + multiplier->m_abilityNameShortStringID + " as Enum: LanguageStringIdentifier");
    return text.value_or(LanguageStringIdentifier());
}

void CharacterAbilityLevels::GetUpgradableMultiplierValue(Type character, float& value) const
{
    // For None the caller's variable stays as it was, so it needs a value beforehand. The other
    // overloads that return a value or prefix do the same.
    if (character == Type::None) return;
    auto multiplier = FirstMultiplier(character);
    value = multiplier ? multiplier->GetMultiplier() : -1;
}
void CharacterAbilityLevels::GetNextUpgradableMultiplierValue(Type character, float& value) const
{
    if (character == Type::None) return;
    auto multiplier = FirstMultiplier(character);
    value = multiplier ? multiplier->GetNextMultiplier() : -1;
}
void CharacterAbilityLevels::GetUpgradableMultiplierValue(Type character, std::string& value) const
{
    auto multiplier = FirstMultiplier(character);
    if (character != Type::None) value = multiplier ? ToText(multiplier->GetMultiplier()) : "";
}
void CharacterAbilityLevels::GetNextUpgradableMultiplierValue(Type character, std::string& value) const
{
    auto multiplier = FirstMultiplier(character);
    // A character without a multiplier gets an empty text here, where the float overload gives -1.
    if (character != Type::None) value = multiplier ? ToText(multiplier->GetNextMultiplier()) : "";
}
void CharacterAbilityLevels::GetUpgradableMultiplierValuePrefix(Type character, std::string& prefix) const
{
    auto multiplier = FirstMultiplier(character);
    if (character != Type::None) prefix = multiplier ? multiplier->m_abilityValuePrefix : "";
}
bool CharacterAbilityLevels::GetSignatureAbilityName(Type character, std::string& name) const
{
    auto strings = QXLanguage::Strings();
    // Without loaded strings the name keeps what the caller put in it, and the result is true all
    // the same. The two false flags pick the plain description, neither short nor long.
    if (strings)
        name = strings->GetString(CharacterDefines::GetLocalisedSignatureAbility(character, false, false)).value_or("");
    return true;
}

} // namespace Krell

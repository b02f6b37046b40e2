// CharacterAbilityLevels: how far the player has brought each character, what his abilities are worth there, and buying
// the next level. The abilities (ScoreMultiplier, BonusAbilityObject) stand on the same object or below.
//
// Everything answers neutrally for None: level 0, factor 1, no text.
#pragma once
#include "engine/base/signal.h"
#include "game/core/scene_singleton.h"
#include "game/profile/characters/bonus_ability_object.h"
#include "game/profile/characters/score_multiplier.h"
#include "game/profile/state/player_state_writer.h"
#include "game/store/vendor_context.h"

namespace Krell {

class CharacterAbilityLevels : public SceneSingleton<CharacterAbilityLevels> {
    TYPE(CharacterAbilityLevels)
public:
    using Type = CharacterDefines::Type;
    using ConfirmOperation = std::function<void()>;
    struct CharacterAbilityLevelData {
        Type m_characterType{};
        std::vector<Ref<ScoreMultiplier>> m_scoreMultipliers; // the first one tells how many levels there are
        std::vector<Ref<BonusAbilityObject>> m_bonusAbilityObjects;
        float GetScoreMultiplierAtLevel(int level) const;
    };

    // --- levels, from 0
    int GetUpgradableLevel(Type character) const;
    int GetNumUpgradeLevels(Type character) const;
    bool CanUpgrade(Type character) const;
    bool IsNextLevelLocked(Type character) const; // it is one at which he evolves
    int FirstAbilityLockedLevel() const { return firstAbilityLockedLevel; }
    int SecondAbilityLockedLevel() const { return secondAbilityLockedLevel; }
    bool IsPrimaryAbilityAvailable(Type) const { return true; }
    Signal<Type, const CharacterAbilityLevelData&> OnCharacterAbilityLevelsChange;

    const CharacterAbilityLevelData& DataOf(Type character) const; // empty before the first profile

    // --- buying the next one
    void CalcNextAbilityProductID(Type character, std::string& productID, int& index) const;
    int CalcNextAbilityLevelCost(Type character) const; // -1: not for sale
    // Sells the level that `character` reaches next to `characterContent`; callers pass the same one.
    void UpgradeAbility(Type character, Type characterContent, ConfirmOperation confirmCallback);
    bool CompleteLevelUpgrade(bool success, PlayerStateWriter* writer, VendorContext& context);
    void DoUpgradeLevel(PlayerStateWriter& writer, Type character);
    static void UpgradableLevel_Increase(PlayerStateWriter& writer, Type character); // for developers: no bounds
    static void UpgradableLevel_Decrease(PlayerStateWriter& writer, Type character);

    // --- what abilities are worth in a run
    bool ThisCriteriaAffectsScore(Type character, ScoreCriteria criteria) const;
    float GetUpgradableMultiplier(Type character, ScoreCriteria criteria) const;
    int GetBonusAbilityMultiplier(ScoreCriteria criteria, Type character) const;
    bool GetBonusAbilityProtectedAgainst(ProtectionAbility::ThreatType threat, Type character) const;

    // --- what screens show of the first multiplier
    void GetScoreMultiplierPercentage(Type character, std::string& text) const; // "+25% distance score"
    void GetUpgradableMultiplierName(Type character, std::string& name) const;
    void GetUpgradableMultiplierNameShort(Type character, std::string& name) const;
    LanguageStringIdentifier GetUpgradableMultiplierNameShortStringId(Type character) const;
    void GetUpgradableMultiplierValue(Type character, std::string& value) const;
    void GetNextUpgradableMultiplierValue(Type character, std::string& value) const;
    void GetUpgradableMultiplierValue(Type character, float& value) const; // -1 without one
    void GetNextUpgradableMultiplierValue(Type character, float& value) const;
    void GetUpgradableMultiplierValuePrefix(Type character, std::string& prefix) const;
    bool GetSignatureAbilityName(Type character, std::string& name) const;

    void OnStart() override;

private:
    Ref<ScoreMultiplier> FirstMultiplier(Type character) const;
    void Initialise();
    void Announce(PlayerStateWriter& writer, Type character);
    void Event_PlayerStateLoadComplete(PlayerState*) { Initialise(); }

    int firstAbilityLockedLevel = 4, secondAbilityLockedLevel = 9;
    std::string m_characterUpgradeProductIDs; // one product; its prices are those of the levels
    ConfirmOperation m_upgradeConfirmedCallback;
    std::vector<CharacterAbilityLevelData> m_CharacterAbilityLevelsAmounts; // by character id
};

} // namespace Krell

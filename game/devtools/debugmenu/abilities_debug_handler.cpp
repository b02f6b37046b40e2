// The page debug_abilities: raises and lowers a runner's level without paying.
#include "game/devtools/debugmenu/debug_button.h"
#include "game/profile/characters/character_ability_levels.h"

namespace Krell {

class AbilitiesDebugHandler : public Component {
    TYPE(AbilitiesDebugHandler)
public:
    using Type = CharacterDefines::Type;

    // Buttons the scene leaves out are skipped by HookButtons, so a page may carry only some of
    // them. The closing refresh fills the labels before the first press.
    void OnCreate() override;
    void RefreshTextFields();
    // Round through all names of the enumeration.
    template<class E> static E AdjustValue(E value, int adjustBy)
    {
        // The wrap relies on the enumeration's values running from 0 to count - 1 without gaps. In
        // C++ the remainder of a negative number is negative, hence the added count and the second
        // remainder: with 4 members, going back from 0 gives -1 % 4 = -1, then -1 + 4 = 3, the
        // last member.
        int count = int(EnumOf<E>().Members().size());
        return E(((int(value) + adjustBy) % count + count) % count);
    }
    template<class E> static void AdjustValue(E* value, int adjustBy) { *value = AdjustValue(*value, adjustBy); }
    void OnIncreaseCharClicked()
    {
        AdjustValue(&m_selectedCharacter, 1);
        RefreshTextFields();
    }
    void OnDecreaseCharClicked()
    {
        // Steps at least once and once more if it lands on None, so going down passes over the
        // value that stands for no runner.
        do AdjustValue(&m_selectedCharacter, -1);
        while (m_selectedCharacter == Type::None);
        RefreshTextFields();
    }
    void OnIncreaseUpgradableClicked() { ChangeLevel("Increase Upgrade", 1); }
    void OnDecreaseUpgradableClicked() { ChangeLevel("Decrease Upgrade", -1); }
    void OnToggleSlot1Clicked() {}
    void OnToggleSlot2Clicked() {}

private:
    // The step is 1 or -1; its sign alone chooses between raising and lowering, and the
    // description is handed on to the state writer.
    void ChangeLevel(const char* description, int step);

    Ref<Button> m_decreaseAbility, m_increaseAbility, m_toggleSlot1, m_toggleSlot2, m_decreaseChar, m_increaseChar;
    Ref<Text> m_selectedCharacterText, m_UpgradableLevelText, m_BonusSlot1StatusText, m_BonusSlot2StatusText;
    Type m_selectedCharacter = Type::Jorrin;
};
DESCRIBE(AbilitiesDebugHandler, Component)
{
    MEMBERS(m_decreaseAbility, m_increaseAbility, m_toggleSlot1, m_toggleSlot2, m_decreaseChar, m_increaseChar)
    MEMBERS(m_selectedCharacterText, m_UpgradableLevelText, m_BonusSlot1StatusText, m_BonusSlot2StatusText)
    MEMBERS(RefreshTextFields, OnIncreaseCharClicked, OnDecreaseCharClicked, OnIncreaseUpgradableClicked,
            OnDecreaseUpgradableClicked, OnToggleSlot1Clicked, OnToggleSlot2Clicked)
    STATES(m_selectedCharacter)
}

void AbilitiesDebugHandler::OnCreate()
{
    using Self = AbilitiesDebugHandler;
    Velox::DebugMenu::HookButtons(*this, {{m_decreaseAbility, &Self::OnDecreaseUpgradableClicked},
                                          {m_increaseAbility, &Self::OnIncreaseUpgradableClicked},
                                          {m_toggleSlot1, &Self::OnToggleSlot1Clicked},
                                          {m_toggleSlot2, &Self::OnToggleSlot2Clicked},
                                          {m_decreaseChar, &Self::OnDecreaseCharClicked},
                                          {m_increaseChar, &Self::OnIncreaseCharClicked}});
    RefreshTextFields();
}

void AbilitiesDebugHandler::RefreshTextFields()
{
    auto abilities = CharacterAbilityLevels::Instance();
    // Without the ability levels there is nothing to read, so the labels keep their former text.
    if (!abilities) return;
    Write(m_selectedCharacterText, std::string(NameOf(m_selectedCharacter)));
    Write(m_UpgradableLevelText, ToText(abilities->GetUpgradableLevel(m_selectedCharacter)));
    Write(m_BonusSlot1StatusText, "No bonus ability found");
    Write(m_BonusSlot2StatusText, "No bonus ability found");
}

void AbilitiesDebugHandler::ChangeLevel(const char* description, int step)
{
    auto abilities = CharacterAbilityLevels::Instance();
    if (!abilities) return;
    // The level that would result is checked before anything is written. With 5 upgrade levels the
    // valid ones are 0 to 4: a step up from 4 gives 5 and a step down from 0 gives -1, and both
    // return with the profile untouched.
    int level = abilities->GetUpgradableLevel(m_selectedCharacter) + step;
    if (level < 0 || level >= abilities->GetNumUpgradeLevels(m_selectedCharacter)) return; // runs read by this index
    WithPlayerStateWriter(description, [&](PlayerStateWriter& writer) {
        if (step > 0)
            CharacterAbilityLevels::UpgradableLevel_Increase(writer, m_selectedCharacter);
        else
            CharacterAbilityLevels::UpgradableLevel_Decrease(writer, m_selectedCharacter);
    });
    RefreshTextFields();
}

} // namespace Krell

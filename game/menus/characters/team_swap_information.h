// TeamSwapInformation: the team's three slots and the selected one, for widgets below it. All copies show the same:
// whoever changes the team fills the entries and sends "OnCharacterChange".
#pragma once
#include "game/foundation/language_string_identifier.h"
#include "game/profile/characters/character_information.h"

namespace Krell {

class TeamSwapInformation : public Component {
    TYPE(TeamSwapInformation)
public:
    using Record = Velox::Player::TeamSwapCharacterInformation;
    using Type = CharacterDefines::Type;
    using Text = Localisation::LanguageStringIdentifier;

    static void UpdateTeam(int slot, Type character); // nothing before the characters' records are there
    static void UpdateTeam(int slot, Ref<Record> record);
    static void SelectedSlot(int slot);
    static bool IsInitialised(); // every slot has an entry, if only that of nobody

    Type Slot0_Character() const { return Character<0>(); }
    Type Slot1_Character() const { return Character<1>(); }
    Type Slot2_Character() const { return Character<2>(); }
    Type Selected_Character() const { return Character<Selected>(); }

    void OnStart() override;

private:
    static constexpr int Selected = -1;
    static Ref<Record> Entry(int slot);
    template<class T> static T Read(int slot, T Record::*member, std::type_identity_t<T> otherwise)
    {
        auto entry = Entry(slot);
        return entry ? (*entry).*member : otherwise;
    }

    // What each slot shows, bound as "Slot0_Name" or "Selected_Name".
    template<int S> Text Name() const { return Read(S, &Record::m_name, Text::NAME_JORRIN); }
    template<int S> Text AbilityShortDescription() const
    {
        return Read(S, &Record::m_abilityShortDescription, Text::SIGNATURE_ABILITY_JORRIN_SHORT);
    }
    template<int S> Text AbilityLongDescription() const
    {
        return Read(S, &Record::m_abilityLongDescription, Text::SIGNATURE_ABILITY_JORRIN_LONG);
    }
    template<int S> Text ScoreBonusShortDescription() const
    {
        return Read(S, &Record::m_scoreBonusShortDescription, Text::SCORE_MULTIPLIER_JORRIN_SHORT);
    }
    template<int S> Text ScoreBonusLongDescription() const
    {
        return Read(S, &Record::m_scoreBonusLongDescription, Text::SCORE_MULTIPLIER_JORRIN_LONG);
    }
    template<int S> bool Active() const { return Character<S>() != Type::None; }
    template<int S> Colour GradientStart() const { return Read(S, &Record::m_gradientStart, Colour(0, 0, 0)); }
    template<int S> Colour GradientEndColor() const { return Read(S, &Record::m_gradientEnd, Colour(0, 0, 0)); }
    template<int S> Colour CharacterAccentColor() const
    {
        return Read(S, &Record::m_characterAccentColor, Colour(0, 0, 0));
    }
    template<int S> Asset<Picture> Image() const { return Read(S, &Record::m_junctionImage, {}); }
    template<int S> Asset<Picture> CharacterImage() const { return Read(S, &Record::m_themedCharacterImage, {}); }
    template<int S> Asset<Picture> Background() const { return Read(S, &Record::m_backgroundImage, {}); }
    template<int S> Type Character() const { return Read(S, &Record::m_character, Type::None); }
    template<int S> int Level() const
    {
        auto entry = Entry(S);
        return entry ? entry->GetLevel() : 0;
    }
    template<int S> Text MultiplierType() const { return Read(S, &Record::m_scoreMultiplierType, Text::LABEL_MULTIPLIER); }
    template<int S> std::string MultiplierValue() const { return MultiplierOf(S); }
    template<int S> int64_t ScoreContribution() const { return ScoreOf(S); }
    static std::string MultiplierOf(int slot);
    static int64_t ScoreOf(int slot);
    Text StageScoreMultiplierName() const;
    float StageScoreMultiplierValue() const;

    Routine WaitOnTeam();
    void Event_EnterTunnel();
};

} // namespace Krell

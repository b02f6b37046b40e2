/*
 * Loads a record for each character type when the controller is created and keeps them in a vector
 * indexed by the type's number. Each new character theme replaces the themed picture in all of
 * them. A component on a screen copies the record of its character in OnEnable and then tells
 * everything below it, while the static functions of CharacterDefines read single fields straight
 * from the kept records. A missing controller or record shows up as null or a default text id, not
 * as a failure.
 */
#include "game/profile/characters/character_information.h"
#include "engine/content/resources.h"
#include "engine/objects/template_builder.h"
#include "game/profile/state/player_state.h"
#include "game/profile/themes/theme_controller.h"
#include "game/views/run_view.h"

namespace Velox::Player {
namespace Components {

DESCRIBE(TeamSwapCharacterInformation, Component)
{
    MEMBERS(m_gradientStart, m_gradientEnd, m_characterAccentColor, m_panelBaseColour, m_junctionImage,
            m_backgroundImage, m_themedImageType, m_characterButtonImage, m_unlocksAtLevel, m_character, m_name,
            m_abilityDescription, m_abilityShortDescription, m_abilityLongDescription, m_abilityUpgradeDescription,
            m_scoreBonusDescription, m_scoreBonusShortDescription, m_scoreBonusLongDescription, m_scoreMultiplierType,
            m_usedInGame, m_themedCharacterImage, m_progressLaddderPanelColours, m_progressLaddderRewardColours)
    MEMBERS(UpdateCharacter, UpdateLocalisedStrings)
    READONLY(Level, GetLevel)
    MEMBER_AS(Character, m_character)
}

// Until SetSelectedInMenus is called this answers None, and OnEnable then leaves a menu screen's
// record as it is.
static CharacterDefines::Type (*s_selectedInMenus)() = [] { return CharacterDefines::Type::None; };
// The pointer is called without a test, so it must not be null. Being a plain function pointer, it
// takes no lambda with captures.
void TeamSwapCharacterInformation::SetSelectedInMenus(Type (*selected)()) { s_selectedInMenus = selected; }

int TeamSwapCharacterInformation::GetLevel() const
{
    auto profile = PlayerState::Instance();
    // The profile counts levels from 0 and screens from 1: a stored 3 is shown as 4. Without a
    // profile the character is at level 1.
    return profile ? profile->GetCharacterState(m_character).UpgradableLevel + 1 : 1;
}

void TeamSwapCharacterInformation::UpdateValues(const TeamSwapCharacterInformation& other)
{
    TemplateBuilder::CopyFields(other, *this);
}

static Ref<TeamSwapCharacterInformation> RecordOf(CharacterDefines::Type type)
{
    auto records = CharacterInformationController::Instance();
    return records ? records->GetTeamSwapCharacterInformation(type) : nullptr;
}

void TeamSwapCharacterInformation::UpdateCharacter(Type type)
{
    // If there is no record, the component goes on showing what it had.
    if (auto record = RecordOf(type)) UpdateValues(*record);
}

void TeamSwapCharacterInformation::UpdateLocalisedStrings(Type type)
{
    // None is left out here, although it has a record of its own that UpdateCharacter would copy.
    auto record = type == Type::None ? nullptr : RecordOf(type);
    if (!record) return;
    // The fields are named by pointers to members so that one assignment serves all. A text that
    // isn't in this list keeps its old value.
    for (auto text :
         {&Self::m_name, &Self::m_abilityDescription, &Self::m_abilityShortDescription, &Self::m_abilityLongDescription,
          &Self::m_scoreBonusShortDescription, &Self::m_scoreBonusLongDescription, &Self::m_scoreMultiplierType})
        this->*text = (*record).*text;
}

void TeamSwapCharacterInformation::OnEnable()
{
    auto type = m_usedInGame ? RunView::Current().GetCurrentCharacter() : s_selectedInMenus();
    if (type != Type::None) UpdateCharacter(type);
    // Read after the update, so that listeners get the type this component ended up with. The
    // message goes out even if the type was None and nothing was copied.
    const Value character(m_character);
    SendBelow(Owner(), "OnCharacterChange", {&character, 1});
}

} // namespace Components

// --- the records -----------------------------------------------------------------------------------------------------

DESCRIBE(CharacterInformationController, SingletonComponent) { MEMBERS(m_noneCharacterImage) }

using Type = CharacterDefines::Type;

void CharacterInformationController::OnCreate()
{
    SceneSingleton::OnCreate();
    // If another controller already is the instance, this one neither loads records nor listens to
    // themes.
    if (Instance() != this) return;
    // None is loaded too, and a failed load still takes its place as null. Both keep position
    // equal to type number, which the lookup relies on; the enum therefore has to run from 0
    // without gaps.
    for (auto& member : EnumOf<Type>().Members()) m_characterInfoDictionary.push_back(Load(Type(member.value)));
    m_newTheme = ThemeController::Instance().OnNewTheme.Add([this](ThemeType kind, const UITheme& theme) {
        if (kind != ThemeType::Character) return;
        for (auto& record : m_characterInfoDictionary)
            if (record) SetCharacterImage(*record, theme);
    });
}

Ref<TeamSwapCharacterInformation> CharacterInformationController::GetTeamSwapCharacterInformation(Type type) const
{
    // The cast makes a negative type too large, so one comparison covers both ends.
    return size_t(type) < m_characterInfoDictionary.size() ? m_characterInfoDictionary[size_t(type)] : nullptr;
}

Ref<TeamSwapCharacterInformation> CharacterInformationController::Load(Type type)
{
    std::string path = "Characters/None_info", name(NameOf(type));
    // The product name is part of the path here and also the key under which CharacterUnLocks
    // looks up the price, so changing it affects both.
    if (type != Type::None)
        path = "Characters/" + CharacterDefines::GetProductName(type) + "/" + CharacterDefines::GetSceneName(type) +
               "_info";
    auto source = Resources::Load<Template>(path);
    if (!source) {
        Log::Error("There is no information about the character " + name + ": " + path + " is missing");
        return nullptr;
    }
    // Themed pictures are written into this copy, which belongs to the owner, and not into the
    // loaded template.
    auto record = Copy(source, &Owner()).Get<TeamSwapCharacterInformation>();
    if (!record) {
        Log::Error("The information about the character " + name + " has no TeamSwapCharacterInformation");
        return nullptr;
    }
    // A theme chosen before this moment won't be announced again for this record, so it is applied
    // at once. Without one, the picture waits for OnNewTheme.
    if (auto* theme = ThemeController::Instance().GetCurrentTheme(ThemeType::Character))
        SetCharacterImage(*record, *theme);
    return record;
}

void CharacterInformationController::SetCharacterImage(TeamSwapCharacterInformation& record, const UITheme& theme) const
{
    // The empty slot takes its picture from the controller whatever the theme. If no picture is
    // found, the record keeps its previous one.
    auto picture = record.m_character == Type::None ? m_noneCharacterImage : theme.GetImage(record.m_themedImageType);
    if (picture)
        record.m_themedCharacterImage = picture;
    else
        Log::Error("Missing a themed character configuration for " + std::string(NameOf(record.m_character)) + ".");
}

} // namespace Velox::Player

namespace Krell {

using Record = Velox::Player::TeamSwapCharacterInformation;
using TextId = Localisation::LanguageStringIdentifier;

Ref<Record> CharacterDefines::GetCharacterInfo(Type type)
{
    auto records = Velox::Player::CharacterInformationController::Instance();
    return records ? records->GetTeamSwapCharacterInformation(type) : nullptr;
}

static TextId TextOf(CharacterDefines::Type type, TextId Record::*text)
{
    auto record = CharacterDefines::GetCharacterInfo(type);
    return record ? (*record).*text : TextId();
}
static TextId TextOf(CharacterDefines::Type type, bool shortDesc, bool longDesc, TextId Record::*shortText,
                   TextId Record::*longText, TextId Record::*text)
{
    // Short wins if both flags are set; with neither, the plain text is taken.
    return TextOf(type, shortDesc ? shortText : longDesc ? longText : text);
}

TextId CharacterDefines::GetLocalisedName(Type type) { return TextOf(type, &Record::m_name); }
TextId CharacterDefines::GetLocalisedSignatureAbility(Type type, bool shortDesc, bool longDesc)
{
    return TextOf(type, shortDesc, longDesc, &Record::m_abilityShortDescription, &Record::m_abilityLongDescription,
                  &Record::m_abilityDescription);
}
TextId CharacterDefines::GetLocalisedUpgradeAbility(Type type)
{
    return TextOf(type, &Record::m_abilityUpgradeDescription);
}
TextId CharacterDefines::GetLocalisedScoreBonusDescription(Type type, bool shortDesc, bool longDesc)
{
    return TextOf(type, shortDesc, longDesc, &Record::m_scoreBonusShortDescription,
                  &Record::m_scoreBonusLongDescription, &Record::m_scoreBonusDescription);
}
TextId CharacterDefines::GetLocalisedScoreMultiplierType(Type type)
{
    return TextOf(type, &Record::m_scoreMultiplierType);
}
Asset<Picture> CharacterDefines::GetIcon(Type type)
{
    auto record = GetCharacterInfo(type);
    return record ? record->m_characterButtonImage : nullptr;
}

} // namespace Krell

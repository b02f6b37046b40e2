// LevelUpInterstitialDialog: tells what a new level has brought. Each time that it opens it takes the next record of
// the ladder and shows the layout for its kind.
#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "game/core/scene_singleton.h"
#include "game/profile/progression/level_up_info.h"

namespace Krell {

// Leads from the dialog to what has opened.
class LevelUpInterstitialDialogLinker : public Component {
    TYPE(LevelUpInterstitialDialogLinker)
public:
    void OnFeatureShowMe(MenuPageIdentifier targetPage);
    void OnCharacterShowMe(CharacterDefines::Type characterToSelect);
};

class LevelUpInterstitialDialog : public SceneSingleton<LevelUpInterstitialDialog> {
    TYPE(LevelUpInterstitialDialog)
public:
    using InterstitialRewardType = Krell::InterstitialRewardType;
    using IntersititialRewardDisplayInfo = Krell::IntersititialRewardDisplayInfo;
    using InterstitialListInfo = Krell::InterstitialListInfo;

    void OnShow(const Value&); // from the page stack
    void OnClosed();
    void SetInterstitialData(const std::optional<IntersititialRewardDisplayInfo>& info); // none: stays as it is

    // Added to the OK button for as long as it leads somewhere.
    void OnCharacterShowMe();
    void OnFeatureShowMe();

private:
    void ShowOnly(const Ref<SceneObject>& layout);
    void ShowFeature(const IntersititialRewardDisplayInfo& info);
    void ShowCharacter(const IntersititialRewardDisplayInfo& info);
    void SetOkLabel(Localisation::LanguageStringIdentifier text);

    Ref<SceneObject> characterTemplate, spriteTemplate, eventTemplate, prizeboxTemplate, multiplierTemplate,
        comboTemplate;
    Ref<Button> okButton;
    Ref<Text> levelText, characterName, mainTextForCharacters, secondTextForCharacters, prizeTypeText, multiplierText,
        prizeTypeComboText, multiplierComboText;
    Ref<Image> imageForCharacters, prizeTypeImage, prizeTypeComboImage;
    Ref<LevelUpInterstitialDialogLinker> interstitialActionTrigger;
    CharacterDefines::Type characterToSelect{};
    MenuPageIdentifier showMeTargetPage{};
    std::optional<IntersititialRewardDisplayInfo> m_currentInfo;
};

} // namespace Krell

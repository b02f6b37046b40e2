// What colours a row of the ladder by its state. The row calls them each time that its content is refreshed.
#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/profile/characters/character_information.h"
#include "game/profile/progression/progress_ladder_manager.h"

namespace Krell {

// The row's panel: the corner with the level's number, the ground, the borders, the picture of what opens.
class ProgressLadderColours : public Component {
    TYPE(ProgressLadderColours)
public:
    void SetDefaultColours();
    void SetColoursFromCharacter(Ref<Velox::Player::TeamSwapCharacterInformation> character); // or the default ones
    void SetColoursFromFeature(const UnlockableFeature& feature); // as long as it isn't reached it is a silhouette
    void SetColourMode(ProgressLadderState state, const Ref<Image>& characterImage, const Ref<Image>& featureImage);

private:
    Ref<Image> m_cornerEdgeSprite, m_cornerInnerSprite, m_cornerFillSprite, m_backgroundSprite, m_BorderTopSprite,
        m_BorderBottomSprite;
    Ref<Image> m_cornerFillShadowGradient, m_backgroundGradient;  // shapes, which run from one colour to another
    Ref<Velox::Player::TeamSwapCharacterInformation> m_character; // whose colours it has
    std::optional<Colour> m_silhouette;
};

// The panel of one reward.
class RewardColours : public Component {
    TYPE(RewardColours)
public:
    void SetDefaultColours();
    void SetColoursFromCharacter(Ref<Velox::Player::TeamSwapCharacterInformation> character);
    void SetColourMode(ProgressLadderState state);

private:
    Ref<Image> m_edgeSprite, m_innerSprite, m_dropShadowSprite, m_prizeBoxImage;
    Ref<Velox::Player::TeamSwapCharacterInformation> m_character;
};

// Beside a text.
class ProgressLadderTextStyle : public Component {
    TYPE(ProgressLadderTextStyle)
public:
    struct FontSettings {
        std::string name;
        ProgressLadderState state = ProgressLadderState::NotStarted;
        bool allowBorder = true, forcedBlack = false;
    };

    void UpdateFontSettings(ProgressLadderState state);
    const FontSettings* GetFontSettingsForState(ProgressLadderState state) const; // none: the text stays as it is

private:
    std::vector<FontSettings> fontSettingsList;
};
RECORD(ProgressLadderTextStyle::FontSettings, name, state, allowBorder, forcedBlack)

} // namespace Krell

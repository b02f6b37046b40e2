/*
 * Paints a ladder row's panel, its rewards and its texts to match the row's state. For panels and
 * rewards the caller first chooses whose colours apply, a character's or the default ones, and
 * then calls SetColourMode; the choice alone changes nothing on screen. The three components share
 * one lookup, Find, which falls back on the ladder manager's master colours. Where it finds
 * nothing for a state, the images keep what they had.
 */
#include "game/menus/ladder/ladder_colours.h"
#include "game/ui/parts.h"

namespace Krell {

using Velox::Player::TeamSwapCharacterInformation;

DESCRIBE(ProgressLadderColours, Component)
{
    MEMBERS(m_cornerEdgeSprite, m_cornerInnerSprite, m_cornerFillSprite, m_backgroundSprite, m_BorderTopSprite,
            m_BorderBottomSprite, m_cornerFillShadowGradient, m_backgroundGradient)
}
DESCRIBE(RewardColours, Component) { MEMBERS(m_edgeSprite, m_innerSprite, m_dropShadowSprite, m_prizeBoxImage) }
DESCRIBE(ProgressLadderTextStyle, Component) { MEMBERS(fontSettingsList) }

template<class Set> using Sets = std::vector<ProgressLadderStateColours<Set>>;

// Those of the character, if he has any, else those of the whole ladder. None for a state without colours.
template<class Set>
static const Set* Find(ProgressLadderState state, const Sets<Set>* own,
                       const Sets<Set>& (ProgressLadderMasterColours::*defaults)() const)
{
    // The list is chosen first and searched afterwards. A character whose list has entries, but
    // none for this state, therefore gets no colours at all instead of the default ones.
    auto ladder = ProgressLadderManager::Instance();
    auto master = ladder ? ladder->GetMasterColours() : nullptr;
    auto* all = own && !own->empty() ? own : master ? &((*master).*defaults)() : nullptr;
    if (!all) return nullptr;
    // The first entry for the state wins. The result points into the list itself, so it must not
    // be kept beyond a change of that list.
    auto found = std::ranges::find(*all, state, &ProgressLadderStateColours<Set>::state);
    return found == all->end() ? nullptr : &found->colours;
}

static void Paint(const Ref<Image>& image, Colour top, Colour bottom)
{
    if (!image) return;
    image->colour = top;
    image->bottomColour = bottom;
}
static void PaintKey(const Ref<Image>& image, Colour colour, const Asset<Material>& material)
{
    if (!image) return;
    image->colour = colour;
    image->material = material;
}

// --- the panel -------------------------------------------------------------------------------------------------------

void ProgressLadderColours::SetDefaultColours()
{
    m_character = nullptr;
    m_silhouette.reset();
}
void ProgressLadderColours::SetColoursFromCharacter(Ref<TeamSwapCharacterInformation> character)
{
    // The tint of an earlier feature has to go, else SetColourMode would use it in place of the
    // character's own.
    m_character = character;
    m_silhouette.reset();
}
void ProgressLadderColours::SetColoursFromFeature(const UnlockableFeature& feature)
{
    // Without a character the panel takes the default set; the feature itself gives nothing but
    // the silhouette's tint.
    m_character = nullptr;
    m_silhouette = feature.m_keyImageSilhouetteTint;
}

void ProgressLadderColours::SetColourMode(ProgressLadderState state, const Ref<Image>& characterImage,
                                          const Ref<Image>& featureImage)
{
    auto* set = Find(state, m_character ? &m_character->m_progressLaddderPanelColours : nullptr,
                     &ProgressLadderMasterColours::GetDefaultPanelColours);
    if (!set) return;
    Paint(m_cornerEdgeSprite, set->m_cornerEdgeColour);
    Paint(m_cornerInnerSprite, set->m_cornerInnerColour);
    // Fill and inner part share one colour, and the gradient below ends in it: a change of
    // m_cornerInnerColour shows in three images.
    Paint(m_cornerFillSprite, set->m_cornerInnerColour);
    Paint(m_cornerFillShadowGradient, set->m_cornerEdgeColour, set->m_cornerInnerColour);
    Paint(m_backgroundGradient, set->m_backgroundFadeStart, set->m_backgroundFadeEnd);
    if (m_backgroundSprite) m_backgroundSprite->picture = set->m_backgroundTexture;
    Paint(m_BorderTopSprite, set->m_borderColour);
    Paint(m_BorderBottomSprite, set->m_borderColour);
    Colour tint = set->m_keyImageTint;
    // For a feature the set's tint doesn't count: in NotStarted the picture gets the silhouette's
    // colour, in any other state a default Colour.
    if (m_silhouette) tint = state == ProgressLadderState::NotStarted ? *m_silhouette : Colour();
    PaintKey(characterImage, tint, set->m_keyImageShader);
    PaintKey(featureImage, tint, set->m_keyImageShader);
}

// --- a reward --------------------------------------------------------------------------------------------------------

void RewardColours::SetDefaultColours() { m_character = nullptr; }
void RewardColours::SetColoursFromCharacter(Ref<TeamSwapCharacterInformation> character) { m_character = character; }

void RewardColours::SetColourMode(ProgressLadderState state)
{
    auto* set = Find(state, m_character ? &m_character->m_progressLaddderRewardColours : nullptr,
                     &ProgressLadderMasterColours::GeDefaultRewardColours);
    if (!set) return;
    Paint(m_edgeSprite, set->m_edgeColour);
    Paint(m_innerSprite, set->m_innerColour);
    Paint(m_dropShadowSprite, set->m_dropShadowColour);
    PaintKey(m_prizeBoxImage, set->m_prizeBoxTint, set->m_prizeBoxMaterial);
}

// --- texts -----------------------------------------------------------------------------------------------------------

const ProgressLadderTextStyle::FontSettings*
ProgressLadderTextStyle::GetFontSettingsForState(ProgressLadderState state) const
{
    auto found = std::ranges::find(fontSettingsList, state, &FontSettings::state);
    return found == fontSettingsList.end() ? nullptr : &*found;
}

void ProgressLadderTextStyle::UpdateFontSettings(ProgressLadderState state)
{
    // Settings for the state and a Text on the same object are both needed; if one is missing, the
    // outlines stay untouched, too.
    auto* settings = GetFontSettingsForState(state);
    auto text = Get<Text>();
    if (!settings || !text) return;
    // No own list is passed, so a text follows the master colours even in a character's row.
    auto* colours = Find<ProgressLadderTextColours>(state, nullptr, &ProgressLadderMasterColours::GeDefaultTextColours);
    // Black goes before the master colour. With neither, the text keeps its colour, but its
    // outlines are still switched below.
    if (settings->forcedBlack)
        text->colour = Colour(0, 0, 0);
    else if (colours)
        text->colour = colours->m_TextColour;
    for (auto& effect : Owner().GetAll<Shadow>())
        effect->SetEnabled(settings->allowBorder); // outlines are shadows, too
}

} // namespace Krell

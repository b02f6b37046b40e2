// The colours of the ladder's rows, by how far the player has come. The master colours hold for all rows; a character
// may bring colours of his own for the level at which he joins.
#pragma once
#include "engine/render/material.h"
#include "engine/render/picture.h"
#include "game/namespaces.h"

namespace Krell {

enum class ProgressLadderState { Complete, Active, NotStarted }; // passed, being filled, still ahead
ENUM(ProgressLadderState, Complete, Active, NotStarted)

struct ProgressLadderPanelColours {
    // Opaque black unless the data brings something else, so a colour that was not set shows up as
    // black and not as transparent.
    Colour m_cornerEdgeColour{0, 0, 0, 1}, m_cornerInnerColour{0, 0, 0, 1};
    Asset<Picture> m_backgroundTexture;
    Colour m_backgroundFadeStart{0, 0, 0, 1}, m_backgroundFadeEnd{0, 0, 0, 1}, m_borderColour{0, 0, 0, 1};
    Asset<Material> m_keyImageShader;
    Colour m_keyImageTint{0, 0, 0, 1};
};
RECORD(ProgressLadderPanelColours, m_cornerEdgeColour, m_cornerInnerColour, m_backgroundTexture, m_backgroundFadeStart,
       m_backgroundFadeEnd, m_borderColour, m_keyImageShader, m_keyImageTint)

struct ProgressLadderRewardColours {
    Colour m_edgeColour{0, 0, 0, 1}, m_innerColour{0, 0, 0, 1}, m_dropShadowColour{0, 0, 0, 1};
    Asset<Material> m_prizeBoxMaterial;
    Colour m_prizeBoxTint{0, 0, 0, 1};
};
RECORD(ProgressLadderRewardColours, m_edgeColour, m_innerColour, m_dropShadowColour, m_prizeBoxMaterial, m_prizeBoxTint)

struct ProgressLadderTextColours {
    // Text starts from opaque white, unlike the panel and reward colours, and so stays readable on
    // their black defaults.
    Colour m_TextColour{1, 1, 1, 1};
};
RECORD(ProgressLadderTextColours, m_TextColour)

template<class Set> struct ProgressLadderStateColours {
    // One entry ties a set of colours to a state. Panels, rewards and texts share this shape, so
    // the same search by state works for all three.
    std::string m_name;
    // Value initialisation gives the first enumerator, Complete; putting another one first would
    // change the default of entries without a state.
    ProgressLadderState state{};
    Set colours;
};
using ProgressLadderPanelSet = ProgressLadderStateColours<ProgressLadderPanelColours>;
using ProgressLadderRewardSet = ProgressLadderStateColours<ProgressLadderRewardColours>;
using ProgressLadderTextSet = ProgressLadderStateColours<ProgressLadderTextColours>;
RECORD(ProgressLadderPanelSet, m_name, state, colours)
RECORD(ProgressLadderRewardSet, m_name, state, colours)
RECORD(ProgressLadderTextSet, m_name, state, colours)

class ProgressLadderMasterColours : public Component {
    // Three separate lists, which may differ in length and order. Nothing here ensures one entry
    // for each state, so look an entry up by its state and don't use the enum value as an index.
    TYPE(ProgressLadderMasterColours)
public:
    // A reference into the component: copy what has to outlive it.
    const std::vector<ProgressLadderPanelSet>& GetDefaultPanelColours() const { return m_defaultPanelColours; }
    const std::vector<ProgressLadderRewardSet>& GeDefaultRewardColours() const { return m_defaultRewardColours; }
    const std::vector<ProgressLadderTextSet>& GeDefaultTextColours() const { return m_defaultTextColours; }

private:
    std::vector<ProgressLadderPanelSet> m_defaultPanelColours;
    std::vector<ProgressLadderRewardSet> m_defaultRewardColours;
    std::vector<ProgressLadderTextSet> m_defaultTextColours;
};

} // namespace Krell

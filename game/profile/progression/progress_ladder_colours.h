// The colours of the ladder's rows, by how far the player has come.
#pragma once
#include "engine/render/material.h"
#include "engine/render/picture.h"
#include "game/namespaces.h"

namespace Krell {

struct ProgressLadderPanelColours {
    Colour m_edgeTopLeft{0, 0, 0, 1}, m_edgeTopRight{0, 0, 0, 1}, m_edgeBottomLeft{0, 0, 0, 1},
        m_edgeBottomRight{0, 0, 0, 1};
    Colour m_innerTopLeft{0, 0, 0, 1}, m_innerTopRight{0, 0, 0, 1}, m_innerBottomLeft{0, 0, 0, 1},
        m_innerBottomRight{0, 0, 0, 1};
    Asset<Picture> m_backgroundTexture;
    Colour m_backgroundFadeStart{0, 0, 0, 1}, m_backgroundFadeEnd{0, 0, 0, 1}, m_border{0, 0, 0, 1};
    Asset<Material> m_keyImageMaterial;
    Colour m_keyImageTint{0, 0, 0, 1};
};
RECORD(ProgressLadderPanelColours, m_edgeTopLeft, m_edgeTopRight, m_edgeBottomLeft, m_edgeBottomRight, m_innerTopLeft,
       m_innerTopRight, m_innerBottomLeft, m_innerBottomRight, m_backgroundTexture, m_backgroundFadeStart,
       m_backgroundFadeEnd, m_border, m_keyImageMaterial, m_keyImageTint)

struct ProgressLadderRewardColours {
    Colour m_edge{0, 0, 0, 1}, m_inner{0, 0, 0, 1}, m_dropShade{0, 0, 0, 1};
    Asset<Material> m_prizeBoxMaterial;
    Colour m_prizeBoxTint{0, 0, 0, 1};
};
RECORD(ProgressLadderRewardColours, m_edge, m_inner, m_dropShade, m_prizeBoxMaterial, m_prizeBoxTint)

struct ProgressLadderTextColours {
    Colour m_text{1, 1, 1, 1};
};
RECORD(ProgressLadderTextColours, m_text)

class ProgressLadderMasterColours : public Component {
    TYPE(ProgressLadderMasterColours)
public:
    enum class ElementState { Complete, Active, NotStarted };
    template<class Set> struct Named {
        std::string m_name;
        ElementState m_state{};
        Set m_colours;
    };
    using Panel = Named<ProgressLadderPanelColours>;
    using Reward = Named<ProgressLadderRewardColours>;
    using Text = Named<ProgressLadderTextColours>;

    const std::vector<Panel>& GetDefaultPanelColours() const { return m_panelColours; }
    const std::vector<Reward>& GeDefaultRewardColours() const { return m_rewardColours; }
    const std::vector<Text>& GeDefaultTextColours() const { return m_textColours; }

private:
    std::vector<Panel> m_panelColours;
    std::vector<Reward> m_rewardColours;
    std::vector<Text> m_textColours;
};
ENUM(ProgressLadderMasterColours::ElementState, Complete, Active, NotStarted)
RECORD(ProgressLadderMasterColours::Panel, m_name, m_state, m_colours)
RECORD(ProgressLadderMasterColours::Reward, m_name, m_state, m_colours)
RECORD(ProgressLadderMasterColours::Text, m_name, m_state, m_colours)

} // namespace Krell

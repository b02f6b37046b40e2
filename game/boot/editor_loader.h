// EditorLoader: starts the game from a scene of track sections instead of the usual track. They are built in the order
// of their names, over and over. The entry object of that scene is in the mode Editor.
#pragma once
#include "game/track/template_section.h"

namespace Krell {

class EditorLoader : public Component {
    TYPE(EditorLoader)
public:
    static constexpr std::string_view EditorSceneNameStart = "s_editor", TracksSegmentExportSuffix = "_Exported";

    Routine LoadScene(); // the game's scene and the tracks

    void OnCreate() override;
    void OnDestroy() override;

private:
    bool m_forceBoss = false; // while this loader exists, every run has a boss
    std::string m_gameSceneName;
    bool m_falseEditor = false;   // the game's scene is there already
    Asset<Template> m_fillSection; // follows the others, so many times
    int m_amountToFill = 0;
};

} // namespace Krell

// EditorLoader: starts the game from a scene of track sections instead of the usual track.
#pragma once
#include "game/namespaces.h"

namespace Krell {

class EditorLoader : public Component {
    TYPE(EditorLoader)
public:
    static void SetGeneratingFromEditor(bool generating);
    Routine LoadScene();

private:
    std::string m_gameSceneName;
    bool m_falseEditor = false, m_forceBoss = false; // the latter: every run has a boss
    int m_amountToFill = 0;
};

} // namespace Krell

/*
 * Loads the configured game scene, unless m_falseEditor is set, and then s_tracks, waiting a frame
 * after each load.
 */
#include "game/foundation/editor_loader.h"

namespace Krell {

DESCRIBE(EditorLoader, Component) { MEMBERS(m_gameSceneName, m_falseEditor, m_forceBoss, m_amountToFill) }

void EditorLoader::SetGeneratingFromEditor(bool) {}

Routine EditorLoader::LoadScene()
{
    if (!m_falseEditor) {
        Scenes::Load(m_gameSceneName);
        co_await NextFrame();
    }
    Scenes::Load("s_tracks");
    co_await NextFrame();
}

} // namespace Krell

// Keeps fingers that touch the log's window from reaching the game behind it.
#pragma once
#include "game/devtools/log_console.h"

namespace Krell {

class LogInputBlocker : public Component {
    TYPE(LogInputBlocker)
public:
    void OnAfterFrame() override { m_area->SetActive(m_console->IsOnScreen()); }

private:
    Ref<QXLogConsole> m_console;
    Ref<SceneObject> m_area;
};

} // namespace Krell

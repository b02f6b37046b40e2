// The developers' status bar: which program this is, how the session with the server stands, where on the track the
// runner is. The HUD enters itself as soon as it is there. Players' builds hold no more than this declaration.
#pragma once
#include "engine/app/session.h"
#include "engine/ui/text.h"
#include "game/namespaces.h"

namespace Krell {

class GameplayHud;

class DebugStatusBar : public Component {
    TYPE(DebugStatusBar)
public:
    inline static Session<Ref<GameplayHud>> s_gameplayHUD;
    void OnStart() override;
    void OnFrame() override;

private:
    Ref<Text> m_versionText, m_bundleText, m_serverText, m_gameplaySectionText;
};

} // namespace Krell

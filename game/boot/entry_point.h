// EntryPoint: takes the game from its first scene to a running front end. docs/boot.md tells the road.
#pragma once
#include "game/namespaces.h"

namespace Krell {

class EntryPoint : public Component {
    TYPE(EntryPoint)
public:
    // The scene that the game is started from, which is not loaded a second time. Players start in Boot.
    enum class Mode { Common, Game, UI, Dev_Character, Dev_Zone, GuiPage, Boot, Editor };

    static Ref<EntryPoint> Instance();
    static float LoadingProgress() { return LoadingComplete() ? 1.f : 0.f; }
    static bool LoadingComplete();

    void OnCreate() override;
    void OnStart() override;

private:
    Routine LoadGameScenes(Mode mode);
    void NotifyGame(Mode mode);
    Routine PermissionsAndLegalsAsync();
    Mode m_entryMode = Mode::Boot;
    std::string m_replacementUIShader, m_replacementFontShader; // for the first image and text below; empty: none
};
ENUM(EntryPoint::Mode, Common, Game, UI, Dev_Character, Dev_Zone, GuiPage, Boot, Editor)

} // namespace Krell

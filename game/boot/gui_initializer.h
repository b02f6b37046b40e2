// GuiInitializer: brings the front end up once the game has booted, with the first menu page, dialog and overlay.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/foundation/long_enumerations.h"

namespace Krell {

class GuiInitializer : public SceneSingleton<GuiInitializer> {
    TYPE(GuiInitializer)
public:
    // In place of the authored page, before the pages are opened: a link that the game was started with. None changes
    // nothing.
    static void OverrideDefaultPage(MenuPageIdentifier page);
    static void OverrideDefaultPage(DialogPageIdentifier page);
    static void OverrideDefaultPage(OverlayPageIdentifier page);
    static void OpenPages(); // once in each run of the program

    // For those who build a page that no button leads to yet. False when there is none of that name.
    static bool OpenPage(const std::string& name);
    static bool IsOpen(); // the front end is there

    void ResetToInitialMenuPage();
    void OnStart() override;

private:
    Routine Open();
    MenuPageIdentifier m_defaultMenuPageIdentifier{};
    DialogPageIdentifier m_defaultDialogPageIdentifier{};
    OverlayPageIdentifier m_defaultOverlayPageIdentifier{};
    std::vector<MenuPageIdentifier> m_alwaysLoadedMenuPages;
    std::vector<DialogPageIdentifier> m_alwaysLoadedDialogs;
    std::vector<OverlayPageIdentifier> m_alwaysLoadedOverlays;
    float defaultPixelDragThreshold = 8, defaultPixelDragDPI = 100; // the threshold grows with the screen's density
};

// For buttons that lead back to where the front end began.
class ReturnToStartUIHelper : public Component {
    TYPE(ReturnToStartUIHelper)
public:
    void ReturnToStart();
};

} // namespace Krell

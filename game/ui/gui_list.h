// GuiList: from a page's identifier text to its number and its scene, and back.
#pragma once
#include "game/ui/page_identifiers.h"

namespace Krell {

struct GuiList {
    // The value of the page's member in its enumeration; letter case does not matter.
    static constexpr int32_t IdentifierToCRC(std::string_view identifier) { return QXCRC32::GenerateInt(identifier); }

    // "s_menu_landing" for "landing" among the menu pages.
    static std::string IdentifierToSceneName(std::string_view identifier, PageType type);
    // On request with the folder of the scene files before it and their extension behind.
    static std::string IdentifierToSceneName(std::string_view identifier, PageType type, bool folder, bool extension);
    // Takes a scene's name or the path of its file.
    static std::string SceneNameToIdentifier(std::string_view scene, PageType type);

    // Overlay for all that is neither a MenuPage nor a DialogPage, none included.
    static PageType GetPageType(const Object* page);
    // For checks and tools: the pages of this type that have a scene file, by name without regard to case.
    static std::vector<std::string> GetPageIdentifiersFromScenes(PageType type);
};

} // namespace Krell

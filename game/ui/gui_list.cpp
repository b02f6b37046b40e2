#include "game/ui/gui_list.h"
#include "engine/base/text.h"
#include "engine/files/files.h"

namespace Krell {

namespace {

constexpr std::string_view kSceneFolder = "content/scenes/", kSceneExtension = ".json";

std::string Prefix(PageType type)
{
    switch (type) {
    case PageType::Menu: return "s_menu_";
    case PageType::Dialog: return "s_dialog_";
    case PageType::Overlay: break;
    }
    return "s_overlay_";
}

void RemoveAll(std::string& text, std::string_view part)
{
    for (size_t at; (at = text.find(part)) != text.npos;) text.erase(at, part.size());
}

} // namespace

std::string GuiList::IdentifierToSceneName(std::string_view identifier, PageType type)
{
    return Prefix(type).append(identifier);
}

std::string GuiList::IdentifierToSceneName(std::string_view identifier, PageType type, bool folder, bool extension)
{
    std::string name = IdentifierToSceneName(identifier, type);
    if (folder) name.insert(0, kSceneFolder);
    if (extension) name += kSceneExtension;
    return name;
}

std::string GuiList::SceneNameToIdentifier(std::string_view scene, PageType type)
{
    std::string identifier(scene);
    RemoveAll(identifier, kSceneFolder);
    RemoveAll(identifier, Prefix(type));
    RemoveAll(identifier, kSceneExtension);
    return identifier;
}

PageType GuiList::GetPageType(const Object* page)
{
    auto isA = [page](std::string_view name) {
        auto* type = Types::Find(name);
        return page && type && page->GetType().Is(*type);
    };
    return isA("MenuPage") ? PageType::Menu : isA("DialogPage") ? PageType::Dialog : PageType::Overlay;
}

std::vector<std::string> GuiList::GetPageIdentifiersFromScenes(PageType type)
{
    std::vector<std::string> identifiers;
    for (auto& file : Files::List(Files::Content() / "scenes", Prefix(type) + "*" + std::string(kSceneExtension)))
        identifiers.push_back(SceneNameToIdentifier(file.filename().string(), type));
    std::ranges::sort(identifiers, {}, [](const std::string& identifier) { return ToLower(identifier); });
    return identifiers;
}

} // namespace Krell

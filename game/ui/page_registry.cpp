#include "game/ui/page_registry.h"
#include "engine/app/session.h"
#include "game/core/output.h"
#include "game/ui/gui_list.h"
#include <set>

namespace Krell {

namespace {
struct Pages {
    std::unordered_map<int32_t, std::string> scenes; // by identifier
    std::set<int32_t> permanent, loading;
    std::map<int32_t, Ref<GuiPage>> registered;
    std::vector<std::pair<int32_t, GuiPageRegistry::Callback>> pending; // in order of request
};
Session<Pages> s_pages;
} // namespace

// --- scenes ----------------------------------------------------------------------------------------------------------

namespace GuiPageLoader {
void InitialiseGUIPageLoader()
{
    auto add = [](const EnumInfo& pages, PageType type) {
        for (auto& page : pages.Members())
            if (page.value != 0)
                s_pages->scenes[int32_t(page.value)] = GuiList::IdentifierToSceneName(page.name, type);
    };
    add(EnumOf<OverlayPageIdentifier>(), PageType::Overlay);
    add(EnumOf<MenuPageIdentifier>(), PageType::Menu);
    add(EnumOf<DialogPageIdentifier>(), PageType::Dialog);
}

std::string GetSceneFromID(int32_t identifier)
{
    auto scene = s_pages->scenes.find(identifier);
    return scene == s_pages->scenes.end() ? "" : scene->second;
}
bool HasScene(int32_t identifier) { return Scenes::Exists(GetSceneFromID(identifier)); }
bool IsPermanentScene(int32_t identifier) { return s_pages->permanent.count(identifier); }

Ref<Scene> LoadSceneFromValue(int32_t identifier)
{
    std::string scene = GetSceneFromID(identifier);
    return scene.empty() ? Ref<Scene>() : Scenes::Load(scene);
}

void LoadPermanently(int32_t identifier)
{
    s_pages->permanent.insert(identifier);
    GuiPageRegistry::PrimePage(identifier);
}

void UnloadSceneFromValue(int32_t identifier)
{
    if (IsPermanentScene(identifier)) return;
    // By the instance: the same page may be on its way in again.
    if (auto page = GuiPageRegistry::GetGuiPageIfLoaded(identifier)) Scenes::Unload(page->Owner().GetScene());
}
} // namespace GuiPageLoader

// --- pages -----------------------------------------------------------------------------------------------------------

namespace GuiPageRegistry {
void RegisterGuiPage(GuiPage& page)
{
    int32_t identifier = page.IdentifierValue();
    s_pages->registered[identifier] = &page;
    s_pages->loading.erase(identifier);
    std::vector<Callback> callbacks;
    std::erase_if(s_pages->pending, [&](auto& request) {
        if (request.first != identifier) return false;
        callbacks.push_back(std::move(request.second));
        return true;
    });
    for (auto& callback : callbacks) callback(page);
}

void UnregisterGuiPage(GuiPage& page)
{
    auto entry = s_pages->registered.find(page.IdentifierValue());
    if (entry != s_pages->registered.end() && entry->second == &page) s_pages->registered.erase(entry);
}

bool LoadGuiPage(int32_t identifier, Callback callback)
{
    if (auto page = GetGuiPageIfLoaded(identifier)) {
        if (callback) callback(*page);
        return true;
    }
    if (!GuiPageLoader::HasScene(identifier)) {
        QXOutput::LogError("There is no scene for the page " + ToText(identifier) + " (\"" +
                           GuiPageLoader::GetSceneFromID(identifier) + "\")");
        return false;
    }
    if (callback) s_pages->pending.emplace_back(identifier, std::move(callback));
    PrimePage(identifier);
    return true;
}

void PrimePage(int32_t identifier)
{
    if (identifier == 0 || IsLoaded(identifier) || IsLoading(identifier)) return;
    if (GuiPageLoader::LoadSceneFromValue(identifier)) s_pages->loading.insert(identifier);
}

bool IsLoaded(int32_t identifier) { return bool(GetGuiPageIfLoaded(identifier)); }
bool IsLoading(int32_t identifier) { return s_pages->loading.count(identifier); }

// The page leaves the registry now, not when its scene has gone: whoever asks for it in between gets a fresh one.
void UnloadGuiPage(int32_t identifier)
{
    if (GuiPageLoader::IsPermanentScene(identifier)) return;
    GuiPageLoader::UnloadSceneFromValue(identifier);
    s_pages->registered.erase(identifier);
}

Ref<GuiPage> GetGuiPageIfLoaded(int32_t identifier)
{
    auto entry = s_pages->registered.find(identifier);
    return entry == s_pages->registered.end() ? Ref<GuiPage>() : entry->second;
}
std::vector<Ref<GuiPage>> All()
{
    std::vector<Ref<GuiPage>> pages;
    for (auto& [identifier, page] : s_pages->registered)
        if (page) pages.push_back(page);
    return pages;
}
} // namespace GuiPageRegistry

} // namespace Krell

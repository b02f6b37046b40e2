#include "game/ui/page_registry.h"
#include "engine/app/frame.h"
#include "engine/app/session.h"
#include "engine/log/guard.h"
#include "game/core/output.h"
#include "game/ui/gui_list.h"
#include <set>

namespace Krell {

namespace {
struct Request {
    int32_t page;
    GuiPageRegistry::Callback available;
    std::function<void()> missing;
};
struct Pages {
    std::unordered_map<int32_t, std::string> scenes; // by identifier
    std::set<int32_t> permanent, damaged;
    std::map<int32_t, Ref<Scene>> loading;
    std::map<int32_t, Ref<GuiPage>> registered;
    std::vector<Request> pending; // in order
};
Session<Pages> s_pages;
} // namespace

// --- scenes ----------------------------------------------------------------------------------------------------------

namespace GuiPageLoader {
void InitialiseGUIPageLoader()
{
    auto add = [](const EnumInfo& pages, PageType type) {
        for (auto& page : pages.Members())
            if (page.value != 0) s_pages->scenes[int32_t(page.value)] = GuiList::IdentifierToSceneName(page.name, type);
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

static std::vector<Request> TakeRequests(int32_t page)
{
    std::vector<Request> requests;
    std::erase_if(s_pages->pending, [&](auto& request) {
        if (request.page != page) return false;
        requests.push_back(std::move(request));
        return true;
    });
    return requests;
}

// A damaged scene brings no page. Whoever waits for it has to be told.
static const FramePart s_part(Phase::AfterFrame, "pages", [] {
    std::vector<int32_t> missing;
    for (auto& [page, scene] : s_pages->loading)
        if (!scene || scene->IsLoaded()) missing.push_back(page);
    for (int32_t page : missing) {
        s_pages->loading.erase(page);
        s_pages->damaged.insert(page);
        QXOutput::LogError("The scene " + GuiPageLoader::GetSceneFromID(page) + " came without its page");
        for (auto& request : TakeRequests(page))
            if (request.missing) Guard("who waits for a page", request.missing);
    }
});

namespace GuiPageRegistry {
void RegisterGuiPage(GuiPage& page)
{
    int32_t identifier = page.IdentifierValue();
    s_pages->registered[identifier] = &page;
    s_pages->loading.erase(identifier);
    for (auto& request : TakeRequests(identifier)) Guard("who waits for a page", [&] { request.available(page); });
}

void UnregisterGuiPage(GuiPage& page)
{
    auto entry = s_pages->registered.find(page.IdentifierValue());
    if (entry != s_pages->registered.end() && entry->second == &page) s_pages->registered.erase(entry);
}

bool LoadGuiPage(int32_t identifier, Callback callback, std::function<void()> missing)
{
    if (auto page = GetGuiPageIfLoaded(identifier)) {
        if (callback) callback(*page);
        return true;
    }
    if (s_pages->damaged.contains(identifier)) { // told of when it was loaded ahead of need
        if (missing) missing();
        return false;
    }
    if (!GuiPageLoader::HasScene(identifier)) {
        QXOutput::LogError("There is no scene for the page " + ToText(identifier) + " (\"" +
                           GuiPageLoader::GetSceneFromID(identifier) + "\")");
        return false;
    }
    if (callback) s_pages->pending.push_back({identifier, std::move(callback), std::move(missing)});
    PrimePage(identifier);
    return true;
}

void PrimePage(int32_t identifier)
{
    if (identifier == 0 || IsLoaded(identifier) || IsLoading(identifier) || s_pages->damaged.contains(identifier))
        return;
    if (auto scene = GuiPageLoader::LoadSceneFromValue(identifier)) s_pages->loading[identifier] = scene;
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

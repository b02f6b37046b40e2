// Where pages come from. Each stands in a scene of its own; GuiPageLoader loads and unloads these, GuiPageRegistry knows
// the pages that are there and calls back whoever waits for one.
//
// An identifier is the value of a member of one of the three page enumerations.
#pragma once
#include "game/ui/gui_group.h"

namespace Krell {

namespace GuiPageLoader {
void InitialiseGUIPageLoader(); // once, before any page is asked for
bool HasScene(int32_t identifier);
std::string GetSceneFromID(int32_t identifier); // "" when there is none
void LoadPermanently(int32_t identifier);       // loaded once, never unloaded
bool IsPermanentScene(int32_t identifier);
Ref<Scene> LoadSceneFromValue(int32_t identifier);
template<class E> Ref<Scene> LoadSceneFromEnum(E identifier) { return LoadSceneFromValue(int32_t(identifier)); }
inline Ref<Scene> LoadSceneFromString(std::string_view scene) { return Scenes::Load(scene); }
inline void UnloadSceneFromString(std::string_view scene) { Scenes::Unload(scene); }
void UnloadSceneFromValue(int32_t identifier); // unless it is permanent
} // namespace GuiPageLoader

namespace GuiPageRegistry {
using Callback = std::function<void(GuiPage&)>;

void RegisterGuiPage(GuiPage& page);
void UnregisterGuiPage(GuiPage& page);

// At once when the page is there, else when its scene has come alive; requests for one page share one load. False, with an
// error in the log, when there is no scene for it. `missing` is called in place of the callback when the scene turns out to
// hold no such page.
bool LoadGuiPage(int32_t identifier, Callback callback, std::function<void()> missing = nullptr);
void PrimePage(int32_t identifier); // loads ahead of need
bool IsLoaded(int32_t identifier);
bool IsLoading(int32_t identifier);
void UnloadGuiPage(int32_t identifier); // permanent pages stay

Ref<GuiPage> GetGuiPageIfLoaded(int32_t identifier);
std::vector<Ref<GuiPage>> All(); // sorted by identifier
template<class T> Ref<T> GetGuiPageIfLoaded(int32_t identifier) { return GetGuiPageIfLoaded(identifier).template As<T>(); }
template<class T> std::vector<Ref<T>> GetGuiPages()
{
    std::vector<Ref<T>> pages;
    for (auto& page : All())
        if (auto found = page.As<T>()) pages.push_back(found);
    return pages;
}
template<class T> Ref<T> GetGuiPageIfLoaded()
{
    auto pages = GetGuiPages<T>();
    return pages.empty() ? Ref<T>() : pages[0];
}
} // namespace GuiPageRegistry

} // namespace Krell

// The names by which subsystems meet: raisers, listeners and loaders spell them through these constants.
//
// An object that listens to an event answers it in its method "Event_" + name. A new event is a line in event_names.inc.
#pragma once
#include <string_view>

namespace Krell {

namespace EventNames {
// Each line EVENT(x) of the included list becomes a constant x with the text "x", so identifier
// and text can't drift apart. The macro has to exist before the include and is removed after it,
// to keep so short a name from reaching other headers.
#define EVENT(name) inline constexpr std::string_view name = #name;
#include "game/util/event_names.inc"
#undef EVENT
} // namespace EventNames

namespace LayerNames {
// Layers are looked up by these texts, for instance by SetLayerRecursively through
// App::LayerByName, so the text has to match the layer's name while the identifier is free.
// Several differ by a space: IgnoreRaycast stands for "Ignore Raycast".
inline constexpr std::string_view Default = "Default";
inline constexpr std::string_view TransparentFX = "TransparentFX";
inline constexpr std::string_view IgnoreRaycast = "Ignore Raycast";
inline constexpr std::string_view Water = "Water";
inline constexpr std::string_view UI = "UI";
inline constexpr std::string_view Track = "Track";
inline constexpr std::string_view DebugUI = "Debug UI";
inline constexpr std::string_view MenuUI = "Menu UI";
inline constexpr std::string_view Player = "Player";
inline constexpr std::string_view BackgroundUI = "Background UI";
inline constexpr std::string_view ParticlesUI = "Particles UI";
inline constexpr std::string_view DialogUI = "Dialog UI";
inline constexpr std::string_view Boot = "Boot";
inline constexpr std::string_view Character = "Character";
inline constexpr std::string_view Powerup = "Powerup";
inline constexpr std::string_view ScenicFloor = "ScenicFloor";
inline constexpr std::string_view JunctionTrack = "JunctionTrack";
inline constexpr std::string_view skybox = "skybox";
inline constexpr std::string_view ObjectIgnoreLight = "Object Ignore Light";

// Kept by hand in the order of the declarations above: a new layer needs an entry here too, or
// code that walks the array misses it. A position in the array is not a layer number; that comes
// from the lookup by name.
inline constexpr std::string_view All[] = {
    Default,       TransparentFX, IgnoreRaycast,    Water,    UI,   Track,     DebugUI, MenuUI,
    Player,        BackgroundUI,  ParticlesUI,      DialogUI, Boot, Character, Powerup, ScenicFloor,
    JunctionTrack, skybox,        ObjectIgnoreLight};
} // namespace LayerNames

namespace TagNames {
// FindTagInChildren compares tags with ==, so case and spaces count. As with the layers, a new tag
// also has to be entered in the array All below, which nothing fills by itself.
inline constexpr std::string_view Untagged = "Untagged";
inline constexpr std::string_view Respawn = "Respawn";
inline constexpr std::string_view Finish = "Finish";
inline constexpr std::string_view EditorOnly = "EditorOnly";
inline constexpr std::string_view MainCamera = "MainCamera";
// LayerNames has a Player and an All as well. The namespaces keep them apart, so qualify the name
// where both are in use: a layer and a tag are looked up in different ways, even with the same
// text.
inline constexpr std::string_view Player = "Player";
inline constexpr std::string_view GameController = "GameController";
inline constexpr std::string_view MenuCamera = "Menu Camera";
inline constexpr std::string_view MenuRoot = "Menu Root";
inline constexpr std::string_view DialogRoot = "Dialog Root";
inline constexpr std::string_view OverlayRoot = "Overlay Root";
inline constexpr std::string_view BackgroundCamera = "Background Camera";
inline constexpr std::string_view DialogCamera = "Dialog Camera";
// Written without a space, unlike "Menu Root" and "Dialog Root" above; the text can't be derived
// from the pattern of its neighbours.
inline constexpr std::string_view CharacterRoot = "CharacterRoot";
inline constexpr std::string_view SpriteRoot = "SpriteRoot";
inline constexpr std::string_view RankingLeaderboardEntry = "Ranking Leaderboard Entry";
inline constexpr std::string_view RankingPrizeBoxEntry = "Ranking Prize Box Entry";
inline constexpr std::string_view EventBanner = "Event Banner";
inline constexpr std::string_view InboxBanner = "InboxBanner";
inline constexpr std::string_view SpriteDatabase = "SpriteDatabase";
inline constexpr std::string_view SpritePacks = "SpritePacks";
inline constexpr std::string_view AchievementMenuEntry = "Achievement Menu Entry";
inline constexpr std::string_view SpriteInventory = "SpriteInventory";
inline constexpr std::string_view Boss = "Boss";

// clang-format off
inline constexpr std::string_view All[] = {
    Untagged, Respawn, Finish, EditorOnly, MainCamera, Player, GameController, MenuCamera, MenuRoot, DialogRoot,
    OverlayRoot, BackgroundCamera, DialogCamera, CharacterRoot, SpriteRoot, RankingLeaderboardEntry,
    RankingPrizeBoxEntry, EventBanner, InboxBanner, SpriteDatabase, SpritePacks, AchievementMenuEntry,
    SpriteInventory, Boss};
// clang-format on
} // namespace TagNames

} // namespace Krell

// The names by which subsystems meet: raisers, listeners and loaders spell them through these constants.
//
// An object that listens to an event answers it in its method "Event_" + name. A new event is a line in event_names.inc.
#pragma once
#include "engine/reflect/expand.h"
#include <string_view>

namespace Krell {

#define NAME_(name) inline constexpr std::string_view name = #name;

namespace EventNames {
#define EVENT(name) NAME_(name)
#include "game/util/event_names.inc"
#undef EVENT
} // namespace EventNames

// The scenes loaded at start, and one for each page: "s_menu_", "s_dialog_" or "s_overlay_" and the page's name.
namespace SceneNames {
// clang-format off
#define SCENE_NAMES \
    s_boot, s_common, s_daily_login_bonuses, s_dialog_account_changed, s_dialog_account_found, \
    s_dialog_age_gate, s_dialog_age_range_gate, s_dialog_bundle_upsell, s_dialog_change_name, \
    s_dialog_character_locked_info, s_dialog_character_select_info, s_dialog_cloud_conflict, \
    s_dialog_country_selection, s_dialog_currency_shortfall, s_dialog_daily_login_bonus, \
    s_dialog_email_registration_error, s_dialog_email_registration_reward, s_dialog_event_advert, \
    s_dialog_event_enter, s_dialog_event_teaser, s_dialog_facebook_login_advert, \
    s_dialog_facebook_login_confirm, s_dialog_friend_info, s_dialog_general_information, s_dialog_inbox_message, \
    s_dialog_language_prompt, s_dialog_league_ranking, s_dialog_level_up_interstitial, s_dialog_new_features, \
    s_dialog_notification_prompt, s_dialog_offerwall_store_backout, s_dialog_phone_permission_required, \
    s_dialog_player_code, s_dialog_player_consent, s_dialog_player_consent_optout, s_dialog_preferred_platform, \
    s_dialog_purchase_confirmed, s_dialog_purchaseconfirmation, s_dialog_quit_event_confirmation, \
    s_dialog_rate_us, s_dialog_revive, s_dialog_sprite_drop_dialog, s_dialog_sprite_evolve_results, \
    s_dialog_sprite_inventory_popups, s_dialog_sprite_slot, s_dialog_targetted_offer, s_dialog_tickets, \
    s_dialog_ticketsconfirm, s_dialog_turbo_charger, s_dialog_update_game, s_dialog_upgrade_confirm, \
    s_dialog_vip_main, s_dialog_won_VIP, s_game, s_gui, s_menu_achievements, s_menu_additional_licenses, \
    s_menu_characterselect, s_menu_credits, s_menu_debug, s_menu_debug_abilities, s_menu_debug_popups, \
    s_menu_email_registration, s_menu_eula, s_menu_events, s_menu_Events_Info, s_menu_inbox, s_menu_landing, \
    s_menu_leaderboards, s_menu_mission_prize, s_menu_multiplierup, s_menu_pause, s_menu_privacy, \
    s_menu_progressLadder, s_menu_results, s_menu_ringstore, s_menu_settings, s_menu_splash, s_menu_sprite_drop, \
    s_menu_sprite_select, s_missions, s_overlay_banner, s_overlay_combo, s_overlay_debug_display, \
    s_overlay_debug_status, s_overlay_dialog_background, s_overlay_vorbald_ftue_01, s_overlay_vorbald_ftue_02, \
    s_overlay_vorbald_ftue_03, s_overlay_vorbald_ftue_04, s_overlay_event_pop_up, s_overlay_ftue_lunge_bar, \
    s_overlay_ftue_grapnel, s_overlay_ftue_text_box, s_overlay_game_swipe, s_overlay_gesture_down, \
    s_overlay_gesture_left, s_overlay_gesture_right, s_overlay_gesture_success, s_overlay_gesture_taps, \
    s_overlay_gesture_up, s_overlay_info, s_overlay_info_results, s_overlay_ingame_combo_protected, \
    s_overlay_ingame_countdown, s_overlay_ingame_lungechargedprompt, s_overlay_ingame_event, \
    s_overlay_ingame_floating_score, s_overlay_ingame_freerevive, s_overlay_ingame_friend_score, \
    s_overlay_ingame_mission, s_overlay_ingame_ringsbanked, s_overlay_ingame_switch, s_overlay_ingameHUD, \
    s_overlay_brund_slam, s_overlay_menu_background, s_overlay_purchase_blocker, s_overlay_ossik_ftue_01, \
    s_overlay_ossik_ftue_02, s_overlay_ossik_ftue_03, s_overlay_sprite_ingame_feedback, s_prizes, s_sprites, \
    s_tracks, s_vendor
// clang-format on
FOR_EACH(NAME_, SCENE_NAMES)
inline constexpr std::string_view All[] = {SCENE_NAMES};
#undef SCENE_NAMES
} // namespace SceneNames

#undef NAME_

namespace LayerNames {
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

inline constexpr std::string_view All[] = {
    Default,       TransparentFX, IgnoreRaycast,    Water,    UI,   Track,     DebugUI, MenuUI,
    Player,        BackgroundUI,  ParticlesUI,      DialogUI, Boot, Character, Powerup, ScenicFloor,
    JunctionTrack, skybox,        ObjectIgnoreLight};
} // namespace LayerNames

namespace TagNames {
inline constexpr std::string_view Untagged = "Untagged";
inline constexpr std::string_view Respawn = "Respawn";
inline constexpr std::string_view Finish = "Finish";
inline constexpr std::string_view EditorOnly = "EditorOnly";
inline constexpr std::string_view MainCamera = "MainCamera";
inline constexpr std::string_view Player = "Player";
inline constexpr std::string_view GameController = "GameController";
inline constexpr std::string_view MenuCamera = "Menu Camera";
inline constexpr std::string_view MenuRoot = "Menu Root";
inline constexpr std::string_view DialogRoot = "Dialog Root";
inline constexpr std::string_view OverlayRoot = "Overlay Root";
inline constexpr std::string_view BackgroundCamera = "Background Camera";
inline constexpr std::string_view DialogCamera = "Dialog Camera";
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

// Every page of the front end by name: a menu page, a dialog or an overlay, each in a scene of its own.
//
// A member's value is the hash of its name, which a page computes from the identifier text that it carries
// (GuiList::IdentifierToCRC). No value occurs twice in the three enumerations: one table can hold all pages. The names
// are also part of the scenes' names, so their odd spellings stay. Headers include game/foundation/long_enumerations.h.
#pragma once
#include "game/foundation/long_enumerations.h"
#include "game/util/enum_text.h"

namespace Krell {

enum class PageType : int32_t { Menu, Dialog, Overlay };
ENUM(PageType, Menu, Dialog, Overlay)

// clang-format off
#define MENU_PAGES \
    achievements, additional_licenses, characterselect, credits, debug, debug_abilities, debug_popups, \
    email_registration, eula, events, Events_Info, inbox, landing, leaderboards, mission_prize, multiplierup, \
    pause, privacy, progressLadder, results, ringstore, settings, splash, sprite_drop, sprite_select

#define DIALOG_PAGES \
    account_changed, account_found, age_gate, age_range_gate, bundle_upsell, change_name, \
    character_locked_info, character_select_info, cloud_conflict, country_selection, currency_shortfall, \
    daily_login_bonus, email_registration_error, email_registration_reward, event_advert, event_enter, \
    event_teaser, facebook_login_advert, facebook_login_confirm, friend_info, general_information, \
    inbox_message, language_prompt, league_ranking, level_up_interstitial, new_features, notification_prompt, \
    offerwall_store_backout, phone_permission_required, player_code, player_consent, player_consent_optout, \
    preferred_platform, purchase_confirmed, purchaseconfirmation, quit_event_confirmation, rate_us, revive, \
    sprite_drop_dialog, sprite_evolve_results, sprite_inventory_popups, sprite_slot, targetted_offer, tickets, \
    ticketsconfirm, turbo_charger, update_game, upgrade_confirm, vip_main, won_VIP

#define OVERLAY_PAGES \
    banner, combo, debug_display, debug_status, dialog_background, vorbald_ftue_01, vorbald_ftue_02, \
    vorbald_ftue_03, vorbald_ftue_04, event_pop_up, ftue_lunge_bar, ftue_grapnel, ftue_text_box, game_swipe, \
    gesture_down, gesture_left, gesture_right, gesture_success, gesture_taps, gesture_up, info, info_results, \
    ingame_combo_protected, ingame_countdown, ingame_lungechargedprompt, ingame_event, ingame_floating_score, \
    ingame_freerevive, ingame_friend_score, ingame_mission, ingame_ringsbanked, ingame_switch, ingameHUD, \
    brund_slam, menu_background, purchase_blocker, ossik_ftue_01, ossik_ftue_02, ossik_ftue_03, \
    sprite_ingame_feedback
// clang-format on

enum class MenuPageIdentifier : int32_t { None = 0, FOR_EACH(HASHED_MEMBER, MENU_PAGES) };
enum class DialogPageIdentifier : int32_t { None = 0, FOR_EACH(HASHED_MEMBER, DIALOG_PAGES) };
enum class OverlayPageIdentifier : int32_t { None = 0, FOR_EACH(HASHED_MEMBER, OVERLAY_PAGES) };

// The scenes loaded at start, and one for each page.
namespace SceneNames {
#define NAME_(name) inline constexpr std::string_view name = #name;
#define MENU_(name) NAME_(s_menu_##name)
#define DIALOG_(name) NAME_(s_dialog_##name)
#define OVERLAY_(name) NAME_(s_overlay_##name)
FOR_EACH(NAME_, s_boot, s_common, s_daily_login_bonuses, s_game, s_gui, s_missions, s_prizes, s_sprites, s_tracks,
         s_vendor)
FOR_EACH(MENU_, MENU_PAGES)
FOR_EACH(DIALOG_, DIALOG_PAGES)
FOR_EACH(OVERLAY_, OVERLAY_PAGES)
#undef NAME_
#undef MENU_
#undef DIALOG_
#undef OVERLAY_
} // namespace SceneNames

using MenuPageIdentifierEqualityComparer = EnumEqualityComparer<MenuPageIdentifier>;
using DialogPageIdentifierEqualityComparer = EnumEqualityComparer<DialogPageIdentifier>;
using OverlayPageIdentifierEqualityComparer = EnumEqualityComparer<OverlayPageIdentifier>;

struct OstrelEnumComparers {
    static constexpr MenuPageIdentifierEqualityComparer MenuPageIdentifierComparer{};
    static constexpr DialogPageIdentifierEqualityComparer DialogPageIdentifierComparer{};
    static constexpr OverlayPageIdentifierEqualityComparer OverlayPageIdentifierComparer{};
};

struct OstrelEnumExtensions {
    // The member's name; "0x" and hexadecimal digits for a value that is no member.
    static std::string_view GetString(MenuPageIdentifier value) { return EnumToString(value); }
    static std::string_view GetString(DialogPageIdentifier value) { return EnumToString(value); }
    static std::string_view GetString(OverlayPageIdentifier value) { return EnumToString(value); }
};

} // namespace Krell

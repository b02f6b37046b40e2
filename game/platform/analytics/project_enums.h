// The game's own enumerations that travel as texts: to analysts, and in the names of remembered choices.
#pragma once
#include "game/platform/advert_types.h"
#include "game/platform/analytics/analytics_reason.h"

namespace OstrelProject {
using Krell::AdBannerPlacement, Krell::AdFullscreenPlacement, Krell::AnalyticsReason;
using Ostrel::EnumEqualityComparer, Ostrel::EnumToString;

#define BUTTONS                                                                                                        \
    EmailRegistrationLandingMenu, OfferwallLandingMenu, OfferwallStoreBackoutDialog, OfferwallStoreMenu,               \
        StoreInfoOverlay, StoreLandingMenu
enum class ButtonAnalyticsID : int32_t { None = 0, FOR_EACH(HASHED_MEMBER, BUTTONS) };
ENUM(ButtonAnalyticsID, None, BUTTONS)

#define THEME_TYPES Background, Boss, Character
enum class ThemeType : int32_t { FOR_EACH(HASHED_MEMBER, THEME_TYPES) };
ENUM(ThemeType, THEME_TYPES)

#define THEMED_IMAGE_TYPES                                                                                             \
    BackgroundCloud, BackgroundJungle, CharacterPoseLira, CharacterPoseBrund, CharacterPoseOssik, CharacterPoseJorrin, \
        CharacterPoseWrenna, CharacterPoseKorvo, CharacterPoseGraff, ForegroundJungle, Honeycomb
enum class ThemedImageType : int32_t { None = 0, FOR_EACH(HASHED_MEMBER, THEMED_IMAGE_TYPES) };
ENUM(ThemedImageType, None, THEMED_IMAGE_TYPES)

#undef BUTTONS
#undef THEME_TYPES
#undef THEMED_IMAGE_TYPES

using AdBannerPlacementEqualityComparer = EnumEqualityComparer<AdBannerPlacement>;
using AdFullscreenPlacementEqualityComparer = EnumEqualityComparer<AdFullscreenPlacement>;
using AnalyticsReasonEqualityComparer = EnumEqualityComparer<AnalyticsReason>;
using ButtonAnalyticsIDEqualityComparer = EnumEqualityComparer<ButtonAnalyticsID>;
using ThemedImageTypeEqualityComparer = EnumEqualityComparer<ThemedImageType>;
using ThemeTypeEqualityComparer = EnumEqualityComparer<ThemeType>;

struct OstrelEnumComparers {
    static constexpr AdBannerPlacementEqualityComparer AdBannerPlacementComparer{};
    static constexpr AdFullscreenPlacementEqualityComparer AdFullscreenPlacementComparer{};
    static constexpr AnalyticsReasonEqualityComparer AnalyticsReasonComparer{};
    static constexpr ButtonAnalyticsIDEqualityComparer ButtonAnalyticsIDComparer{};
    static constexpr ThemedImageTypeEqualityComparer ThemedImageTypeComparer{};
    static constexpr ThemeTypeEqualityComparer ThemeTypeComparer{};
};

struct OstrelEnumExtensions {
    // The member's name. A placement that is no member gives the empty text, another value "0x" and eight digits.
    static std::string_view GetString(AdBannerPlacement value) { return engine::NameOf(value); }
    static std::string_view GetString(AdFullscreenPlacement value) { return engine::NameOf(value); }
    static std::string_view GetString(AnalyticsReason value) { return EnumToString(value, 8); }
    static std::string_view GetString(ButtonAnalyticsID value) { return EnumToString(value, 8); }
    static std::string_view GetString(ThemedImageType value) { return EnumToString(value, 8); }
    static std::string_view GetString(ThemeType value) { return EnumToString(value, 8); }
};

} // namespace OstrelProject

// The words in which adverts are spoken of, for those who only name one. The names of formats and kinds also travel to
// and from the native side.
#pragma once
#include "game/namespaces.h"

namespace Krell {

enum class AdProviderType { MoPub_Removed, IronSource, AppLovinMax };
ENUM(AdProviderType, MoPub_Removed, IronSource, AppLovinMax)
enum class AdFormatType { Interstitial, Banner, RewardedVideo };
ENUM(AdFormatType, Interstitial, Banner, RewardedVideo)
enum class InterstitialType { Standard, CrossPromotion };
ENUM(InterstitialType, Standard, CrossPromotion)
enum class BannerType { Standard, MediumRectangle };
ENUM(BannerType, Standard, MediumRectangle)

// Where an advert is shown from; reported with its revenue.
enum class AdBannerPlacement { None, InboxMenu, EventsMenu, ReviveDialog, PauseMenu };
ENUM(AdBannerPlacement, None, InboxMenu, EventsMenu, ReviveDialog, PauseMenu)
enum class AdFullscreenPlacement {
    None,
    BeforeResultsMenu,
    TurboChargerDialog,
    DebugShow,
    ResultsMenu,
    ReviveDialog,
    TicketsDialog
};
ENUM(AdFullscreenPlacement, None, BeforeResultsMenu, TurboChargerDialog, DebugShow, ResultsMenu, ReviveDialog,
     TicketsDialog)

} // namespace Krell

// What the studio's server says about its other games: which to show, in which order, with which pictures. Any key can
// be given a second time with "-android" behind it, which then counts here.
//
//     { "krell_router": { "2.0": "spring" }, "spring": { "SystemEnabled": 1, "FirstAd": "kites", "Ads": [ "kites" ] },
//       "PressToPlayString": { "default": "PLAY FOR FREE", "fr": "JOUER" },
//       "kites": { "enabled": 1, "storelink": "market://...", "iconimage": { "url": ..., "width": 256, "height": 256 },
//                  "mainimages": [ { "url": ..., "width": 1080, "height": 1920 } ] } }
#pragma once
#include "engine/json/json.h"
#include "game/namespaces.h"

namespace Ostrel {

struct KQXPromoTexture { // a picture to be fetched, and the file that keeps it
    KQXPromoTexture() = default;
    KQXPromoTexture(std::string url, Vector2 resolution);
    std::string URL;
    Vector2 Resolution;
    std::string LocalFileName; // follows from the address
};

struct KQXPromoAd { // one game
    std::string Name;
    KQXPromoTexture IconTexture, FullScreenTexture;
    std::string StoreURL;
};

struct KQXPromoIconConfig {
    std::string FirstAd;
};

struct KQXPromoMetaData {
    bool IsSystemEnabled = false;
    std::optional<std::string> PressToPlayString; // on the buttons that lead to the store
    KQXPromoIconConfig launchButtonMeta;
    std::vector<KQXPromoAd> allAds;
};

namespace KQXPromoDataParser {
struct Reader { // who asks
    std::string router, version, language;
    Vector2 screen; // in pixels
};
// None when the document is no such thing; why is told to the log. Games that lack something are left out.
std::optional<KQXPromoMetaData> ParseMetadata(std::string_view text, const Reader& reader);
// The key of the newest version that isn't newer than the game.
std::optional<std::string> ParseVersionRouter(const Json& router, std::string_view version);
std::optional<KQXPromoTexture> ParseMainImage(const Json& list, Vector2 screen); // the one that fits the screen best
} // namespace KQXPromoDataParser

} // namespace Ostrel

/*
 * Turns the server's JSON document into the list of ads that fit this game version, language and
 * screen. ParseMetadata parses the text and hands it to Read, which goes from the router to a
 * version key, from there to a meta root, and from the names in its "Ads" to objects at the top of
 * the document. Small lookup helpers serve all of these steps and prefer the "-android" form of a
 * key. An ad that lacks something is logged and skipped, while a malformed number or version
 * throws and costs the whole document. Nothing is kept between calls.
 */
#include "game/crosspromo/promo_metadata.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/crosspromo/promo.h"
#include <nlohmann/json.hpp>

namespace Ostrel {

// Kept by the cache of earlier versions: the same address has to give the same name for ever.
static std::string FileNameFor(const std::string& url)
{
    // Two running hashes take the UTF-16 units in turn, the first, third and so on going to
    // halves[0]. For "ab" halves[0] becomes 5381 * 33 ^ 97 = 177604, and 'b' goes into halves[1].
    // Unsigned arithmetic wraps at 32 bits, which is part of the result.
    uint32_t halves[] = {5381, 5381};
    int turn = 0;
    for (char16_t unit : ToUtf16(url)) {
        if (!unit) break;
        auto& half = halves[turn++ % 2];
        half = half * 33 ^ unit;
    }
    // With any other constant or order the names change, and VerifyAdResources would delete the
    // stored pictures and fetch them again.
    return ToHex(uint32_t(halves[0] + halves[1] * 1566083941u));
}
// LocalFileName is computed from the member URL, as the parameter has been moved from by then.
// This relies on URL being declared before LocalFileName.
KQXPromoTexture::KQXPromoTexture(std::string url, Vector2 resolution)
    : URL(std::move(url)), Resolution(resolution), LocalFileName(FileNameFor(URL))
{}

namespace KQXPromoDataParser {

// --- properties ------------------------------------------------------------------------------------------------------

static const Json* FindProperty(const Json& object, const std::string& name)
{
    // The "-android" key is tried first and wins even when its value is null, so a null there
    // hides the plain key.
    for (auto& key : {name + "-android", name})
        if (auto found = object.find(key); found != object.end()) return &*found;
    return nullptr;
}
// Numbers come back as their JSON text, so 1 and "1" read the same to the callers.
static std::string TextOf(const Json& value) { return value.is_string() ? value.get<std::string>() : value.dump(); }
static std::string GetPropertyAsString(const Json& object, const std::string& name) // empty when there is none
{
    auto* value = FindProperty(object, name);
    return value && !value->is_null() ? TextOf(*value) : "";
}
// A missing property counts as 0. One that is there but doesn't parse throws, which ParseMetadata
// turns into a refusal of the whole document.
static int GetPropertyAsInt(const Json& object, const std::string& name)
{
    auto* value = FindProperty(object, name);
    if (!value) return 0;
    if (auto number = Parse<int32_t>(TextOf(*value))) return *number;
    throw std::invalid_argument(name + " is no whole number");
}
static bool GetPropertyAsBool(const Json& object, const std::string& name) { return GetPropertyAsInt(object, name); }
static const Json* GetPropertyAsDic(const Json& object, const std::string& name)
{
    auto* value = FindProperty(object, name);
    return value && value->is_object() ? value : nullptr;
}
static const Json* GetPropertyAsObjList(const Json& object, const std::string& name)
{
    auto* value = FindProperty(object, name);
    return value && value->is_array() ? value : nullptr;
}

static void Tell(const std::string& what) { KQXPromo::DebugLog("KQXPromoDataParser : " + what); }
// Returns nullopt so that a function with any optional result can log and leave in one statement.
static std::nullopt_t Fail(const std::string& what)
{
    Tell(what);
    return std::nullopt;
}

// --- versions --------------------------------------------------------------------------------------------------------

// Two to four numbers. A part that is missing is less than 0: 2.5 comes before 2.5.0.
static std::vector<int32_t> ReadVersion(std::string_view text)
{
    std::vector<int32_t> parts;
    // A part that is no number becomes -1 and is refused by the check below.
    for (auto part : Split(text, ".")) parts.push_back(Parse<int32_t>(part).value_or(-1));
    // The count is tested first, since the minimum of an empty list is undefined.
    if (parts.size() < 2 || parts.size() > 4 || std::ranges::min(parts) < 0)
        throw std::invalid_argument("This is no version: " + std::string(text));
    return parts;
}

std::optional<std::string> ParseVersionRouter(const Json& router, std::string_view version)
{
    auto own = ReadVersion(version);
    std::vector<int32_t> best;
    std::optional<std::string> chosen;
    for (auto& [key, value] : router.items()) {
        auto known = ReadVersion(key);
        if (known > own || (chosen && known <= best)) continue;
        best = known;
        chosen = key;
        if (known == own) break; // whatever stands behind it
    }
    if (chosen)
        KQXPromo::DebugLog("KQXPromoDataParser.ParseVersionRouter decided on: " + *chosen +
                           " which equates to : " + TextOf(router[*chosen]));
    return chosen;
}

// --- pictures --------------------------------------------------------------------------------------------------------

static std::optional<KQXPromoTexture> ParseTexture(const Json& object)
{
    Vector2 size(float(GetPropertyAsInt(object, "width")), float(GetPropertyAsInt(object, "height")));
    // A missing width or height reads as 0 and ends here, which also keeps Ratio from dividing by
    // a zero width.
    if (size.x == 0 || size.y == 0) return Fail("ad is missing width and height information");
    auto url = GetPropertyAsString(object, "url");
    if (url.empty()) return Fail("ad is missing url");
    return KQXPromoTexture(url, size);
}

// Height by width to two places: 1080 x 1920 gives 1.78. Rounding lets pictures of nearly the same
// shape count as equal below.
static double Ratio(Vector2 size) { return std::nearbyint(100.0 * size.y / size.x) / 100; } // halves to the even one

// An exact size wins at once, otherwise the nearest shape, and among equal shapes the nearest
// height. For a screen of 1080 x 2340 (2.17), 1440 x 2960 and 720 x 1480 (both 2.06) beat 1080 x
// 1920 (1.78), and 2960 is then nearer to 2340 than 1480 is.
std::optional<KQXPromoTexture> ParseMainImage(const Json& list, Vector2 screen)
{
    std::optional<KQXPromoTexture> best;
    for (auto& entry : list) {
        auto texture = entry.is_object() ? ParseTexture(entry) : std::nullopt;
        if (!texture) continue;
        if (texture->Resolution == screen) return texture;
        auto distance = [&](const KQXPromoTexture& one) { return std::abs(Ratio(screen) - Ratio(one.Resolution)); };
        // Pictures that are equally far from the screen's shape but on opposite sides of it aren't
        // compared by height: the earlier one stays.
        bool isBetter = !best || distance(*texture) < distance(*best) ||
                        (Ratio(texture->Resolution) == Ratio(best->Resolution) &&
                         std::abs(screen.y - texture->Resolution.y) < std::abs(screen.y - best->Resolution.y));
        if (isBetter) best = texture;
    }
    return best;
}

// --- the document ----------------------------------------------------------------------------------------------------

static std::optional<std::string> FindPressToPlayString(const Json& root, const std::string& language)
{
    auto* texts = GetPropertyAsDic(root, "PressToPlayString");
    if (!texts) return Fail("missing PressToPlayString localised strings");
    // An empty text counts as missing. If "default" gives nothing either, the result is none and
    // the full-screen view falls back on its own wording.
    for (auto& key : {language, std::string("default")})
        if (auto text = GetPropertyAsString(*texts, key); !text.empty()) return text;
    return {};
}

static std::optional<KQXPromoAd> ParseAdData(const std::string& name, const Json& object, Vector2 screen)
{
    // An ad without "enabled" reads as 0 and is left out.
    if (!GetPropertyAsBool(object, "enabled")) return Fail("ad not enabled: " + name);
    auto store = GetPropertyAsString(object, "storelink");
    if (store.empty()) return Fail("missing storelink property in ad " + name);
    auto* icon = GetPropertyAsDic(object, "iconimage");
    if (!icon) return Fail("missing iconimage in ad " + name);
    auto iconTexture = ParseTexture(*icon);
    if (!iconTexture) return Fail("no iconimage found in ad " + name);
    auto* images = GetPropertyAsObjList(object, "mainimages");
    if (!images) return Fail("missing mainimages in ad " + name);
    auto mainTexture = ParseMainImage(*images, screen);
    if (!mainTexture) return Fail("no mainimages found in ad " + name);
    return KQXPromoAd{name, *iconTexture, *mainTexture, store};
}

// In the example of promo_metadata.h a game at version 2.3 goes from "krell_router" to the key
// "2.0", to "spring", and from its "Ads" to the object "kites".
static std::optional<KQXPromoMetaData> Read(const Json& root, const Reader& reader)
{
    auto* router = GetPropertyAsDic(root, reader.router);
    if (!router) return Fail("missing " + reader.router);
    auto key = ParseVersionRouter(*router, reader.version);
    if (!key) return Fail("missing metaRoot specified from " + reader.router);
    // The key was just taken from this router, so the direct access finds it.
    auto* meta = GetPropertyAsDic(root, TextOf((*router)[*key]));
    if (!meta) return Fail("missing metaRoot: " + *key);

    KQXPromoMetaData data;
    data.IsSystemEnabled = GetPropertyAsBool(*meta, "SystemEnabled");
    data.launchButtonMeta.FirstAd = GetPropertyAsString(*meta, "FirstAd");
    data.PressToPlayString = FindPressToPlayString(root, reader.language);
    auto* ads = GetPropertyAsObjList(*meta, "Ads");
    if (!ads) return Fail("missing Ads array in metaRoot " + *key);
    // The order of "Ads" becomes the order of allAds. The list may end up empty, and the document
    // still counts as valid.
    for (auto& entry : *ads) {
        auto name = TextOf(entry);
        auto* object = GetPropertyAsDic(root, name);
        if (!object)
            Tell("missing ad " + name + " in metaRoot " + *key);
        else if (auto ad = ParseAdData(name, *object, reader.screen))
            data.allAds.push_back(*ad);
    }
    return data;
}

std::optional<KQXPromoMetaData> ParseMetadata(std::string_view text, const Reader& reader)
{
    auto root = ParseJson(text);
    if (!root || !root->is_object()) return Fail("Invalid JSON");
    // Exceptions from the number and version readers end here as a logged reason and no result.
    try {
        return Read(*root, reader);
    } catch (const std::exception& error) {
        return Fail(error.what());
    }
}

} // namespace KQXPromoDataParser
} // namespace Ostrel

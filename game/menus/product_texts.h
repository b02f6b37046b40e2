// What is written about a product: "With 500 gold rings".
#pragma once
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/store/vendor.h"

namespace Krell {

// In the given words for one kind of rings; a pack of both, and one of other things, has words of its own.
inline std::string ContentsText(const VendorProduct& product, LanguageStringIdentifier withGold,
                                LanguageStringIdentifier withGarnet)
{
    int gold = product.GetQuantityOfItem(Vendor::ProductItems::GoldRingsItemName);
    int garnet = product.GetQuantityOfItem(Vendor::ProductItems::GarnetRingsItemName);
    if (gold > 0 && garnet > 0)
        return TextOf(LanguageStringIdentifier::STORE_BUNDLE_DESCRIPTION_MIXED, NumberText(garnet), NumberText(gold));
    if (gold > 0) return TextOf(withGold, NumberText(gold));
    if (garnet > 0) return TextOf(withGarnet, NumberText(garnet));
    return TextOf(LanguageStringIdentifier::STORE_BUNDLE_DESCRIPTION_GENERIC);
}

} // namespace Krell

// VendorProduct: something that the shop sells.
//
// So far only the currencies of its prices.
#pragma once
#include "game/namespaces.h"

namespace Krell {

struct VendorProduct {
    struct ProductCost {
        enum class Type { GoldRings, GarnetRings };
    };
};
ENUM(VendorProduct::ProductCost::Type, GoldRings, GarnetRings)

} // namespace Krell

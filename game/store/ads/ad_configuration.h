// AdConfiguration: which advert provider serves which format, and its keys. An asset that the controller of the
// plug-ins hands to the advert system.
#pragma once
#include "game/namespaces.h"

namespace Krell {

class AdConfiguration : public AssetObject {
    TYPE(AdConfiguration)
};

} // namespace Krell

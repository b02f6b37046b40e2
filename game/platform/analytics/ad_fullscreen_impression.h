// AdFullscreenImpression: an advert that filled the screen, as analytics are told of it.
#pragma once
#include <string>

namespace Krell {

struct AdFullscreenImpression {
    std::string AdReward; // the product that it paid for; empty when it wasn't watched to its end
};

} // namespace Krell

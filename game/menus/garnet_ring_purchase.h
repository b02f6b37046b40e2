// GarnetRingPurchase: a button that sells a full lunge meter within a run.
#pragma once
#include "game/namespaces.h"

namespace Krell {

class GarnetRingPurchase : public Component {
    TYPE(GarnetRingPurchase)
public:
    void InitGarnetRingPurchase(); // asks the player first
    bool IsOnSale() const;         // there is room in the meter, and rings enough
    int Price() const;
};

} // namespace Krell

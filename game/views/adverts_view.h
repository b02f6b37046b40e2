// AdvertsView: what the run asks of adverts. Whoever shows them provides it.
#pragma once
#include "engine/app/session.h"
#include "game/namespaces.h"

namespace Krell {

class AdvertsView {
public:
    static AdvertsView& Current();                    // one without any adverts while there is no other
    static void SetCurrent(Ref<AdvertsView> adverts); // of a class derived from Object

    virtual void RequestAd() {} // one that fills the screen, before the results

protected:
    ~AdvertsView() = default;
};

} // namespace Krell

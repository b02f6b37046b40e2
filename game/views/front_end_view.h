// FrontEndView: what a run asks of the screens around it. The front end provides it.
#pragma once
#include "engine/app/session.h"
#include "game/namespaces.h"

namespace Krell {

class FrontEndView {
public:
    static FrontEndView& Current();                     // one that does nothing while there is no other
    static void SetCurrent(Ref<FrontEndView> frontEnd); // of a class derived from Object

    // A dialog; its other buttons only close it.
    virtual void AskToReconnect(std::function<void()> /*tryAgain*/) {}
    virtual void RequestAd() {} // before the results

protected:
    ~FrontEndView() = default;
};

} // namespace Krell

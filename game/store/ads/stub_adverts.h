// An advert SDK that is played by the game itself, with adverts that nobody has paid for. It goes the same ways as a
// real one, and shows a page that counts down where an advert would fill the screen.
#pragma once
#include "game/store/ads/ad_provider.h"

namespace Krell {

class StubMediatedAdNetwork : public MediatedAdNetwork { // has nothing to do
public:
    using MediatedAdNetwork::MediatedAdNetwork;
};

class StubAdMediator : public AdMediator {
public:
    using AdMediator::AdMediator;

protected:
    AdFormatClasses AdFormatClassTypes() const override;
    MediatedAdNetworkClasses MediatedAdNetworkClassTypes() const override;
    Routine InternalAdMediatorInitialise(PreConfig preConfig) override;
};

// The same without networks.
class StubAdProvider : public AdProvider {
public:
    using AdProvider::AdProvider;

protected:
    AdFormatClasses AdFormatClassTypes() const override;
    Routine InternalInitialise(PreConfig preConfig) override;
};

// On the page that stands in for an advert.
class AdvertCountdown : public Component {
    TYPE(AdvertCountdown)
public:
    void OnFrame() override;

private:
    float m_seconds = 1;
    float m_passed = 0;
    Ref<Component> m_bar; // an Image
};

} // namespace Krell

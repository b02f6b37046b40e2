// AdSettings: what the advert library asks the game. Whoever derives from it fires the signals when an answer may have
// changed; the library then asks again.
#pragma once
#include "engine/base/signal.h"
#include "game/platform/advert_types.h"

namespace Krell {

using AdFormatProviderEvent = Signal<AdFormatType>;
using InterstitialProviderEvent = Signal<InterstitialType>;
using AdProviderEvent = Signal<>;

class AdSettings : public Object {
    TYPE(AdSettings)
public:
    bool IsAdFormatEnabled(AdFormatType format) const;
    virtual bool IsInterstitialEnabled(InterstitialType type) const = 0;
    virtual bool IsConsented() const = 0; // to personal adverts
    bool IsRestrictedAge() const { return !IsConsented(); }
    void Shutdown() { InternalShutdown(); }

    AdFormatProviderEvent OnAdFormatEnableUpdated;
    InterstitialProviderEvent OnInterstitialTypeEnableUpdated;
    AdProviderEvent OnConsentUpdated;

protected:
    virtual bool InternalIsAdFormatEnabled(AdFormatType format) const = 0; // banners and rewarded videos
    virtual void InternalShutdown() = 0;
};

} // namespace Krell

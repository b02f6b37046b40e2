// AdSettings: what the advert library asks the game. Whoever derives from it fires the signals when an answer may have
// changed; the library then asks again.
#pragma once
#include "engine/base/signal.h"
#include "game/platform/advert_types.h"

namespace Krell {

class AdSettings : public Object {
    TYPE(AdSettings)
public:
    bool IsAdFormatEnabled(AdFormatType format) const;
    virtual bool IsInterstitialEnabled(InterstitialType type) const = 0;
    virtual bool IsConsented() const = 0; // to personal adverts
    bool IsRestrictedAge() const { return !IsConsented(); }
    virtual void Shutdown() {}

    Signal<AdFormatType> OnAdFormatEnableUpdated;
    Signal<InterstitialType> OnInterstitialTypeEnableUpdated;
    Signal<> OnConsentUpdated;

protected:
    virtual bool InternalIsAdFormatEnabled(AdFormatType format) const = 0; // banners and rewarded videos
};

} // namespace Krell

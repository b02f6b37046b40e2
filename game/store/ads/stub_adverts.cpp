/*
 * Plays adverts with timed routines that report loading, showing, revenue and hiding through calls
 * inherited from the format providers. Banners reload while they are shown, an interstitial is
 * used up by one showing, and a rewarded video starts its next load itself once the reward is
 * given. The provider and the mediator at the end hand out the same table of format classes and
 * finish initialising a frame after they start.
 */
#include "game/store/ads/stub_adverts.h"
#include "engine/app/time.h"
#include "engine/content/resources.h"
#include "engine/ui/image.h"
#include "game/store/ads/ad_format_provider.h"

namespace Krell {

DESCRIBE(AdvertCountdown, Component) { MEMBERS(m_seconds, m_bar) }

void AdvertCountdown::OnFrame()
{
    // The cap at m_seconds stops the bar at empty: with 2 seconds, 0.5 passed gives a fill of
    // 0.75, and anything past 2 gives 0. m_seconds must be above zero, since it divides.
    m_passed = std::min(m_passed + float(Time::UnscaledDelta()), m_seconds);
    if (auto bar = m_bar.As<Image>()) bar->fill = 1 - m_passed / m_seconds;
}

namespace {

// There as long as the routine that shows the advert stands here.
class AdvertPage {
public:
    AdvertPage()
    {
        // If the template can't be loaded there is no page, but the routine holding this object
        // runs through its reports all the same.
        if (auto page = Resources::Load<Template>("UI/StandInAdvert")) m_page = &Copy(page);
    }
    // A copy would destroy the same page a second time.
    AdvertPage(const AdvertPage&) = delete;
    ~AdvertPage() { Close(); }
    // m_page is emptied as it is handed over, so the destructor finds nothing left after an early
    // Close.
    void Close() { Destroy(std::exchange(m_page, nullptr)); }

private:
    Ref<SceneObject> m_page;
};

class StubBannerProvider : public BannerProvider {
public:
    using BannerProvider::BannerProvider;

protected:
    std::vector<BannerType> BannerTypes() const override { return {BannerType::Standard, BannerType::MediumRectangle}; }
    void InternalShutdown() override { InternalDisable(); }
    void InternalEnable() override
    {
        // Loads ahead: a banner that isn't shown by the time it has loaded ends its routine there,
        // and InternalShow starts a new one.
        for (auto type : BannerTypes()) m_banners[type].routine = StartRoutine(LoadAndRefresh(type));
    }
    void InternalDisable() override
    {
        BannerProvider::InternalDisable();
        for (auto& [type, banner] : m_banners) Routines::Stop(banner.routine);
    }
    bool InternalIsShown(BannerType type) const override
    {
        auto banner = m_banners.find(type);
        return banner != m_banners.end() && banner->second.isShown;
    }
    void InternalShow(BannerType type) override
    {
        m_banners[type].isShown = true;
        Shown();
        // A routine still in its first load is left alone, because it looks at isShown when the
        // load is done. Starting another would run two countdowns on one banner.
        if (!m_banners[type].routine) m_banners[type].routine = StartRoutine(LoadAndRefresh(type));
    }
    void InternalHide(BannerType type) override
    {
        // Only a loaded banner's routine is stopped, which halts its refresh countdown. One still
        // loading carries on and ends by itself at the isShown check.
        if (m_banners[type].isLoaded) Routines::Stop(m_banners[type].routine);
        m_banners[type].isShown = false;
        Hidden();
    }

private:
    struct Banner {
        bool isShown = false, isLoaded = false;
        // Outlives the routine: a banner hidden with 18 seconds left goes on from 18 when it is
        // shown again.
        double refreshSecondsLeft = 0;
        RoutineHandle routine;
    };
    Routine LoadAndRefresh(BannerType type)
    {
        // The reference holds across the waits, because a std::map doesn't move its entries when
        // others are added.
        auto& banner = m_banners[type];
        while (true) {
            // Skipped for a banner loaded before it was shown, or shown again after hiding. Loaded
            // and Revenue are still reported then.
            if (!banner.isLoaded) co_await Seconds(2);
            banner.isLoaded = true;
            Loaded("stub");
            Revenue(0.1, "banner_stub", "banner_network_stub");
            if (!banner.isShown) co_return;
            // Adding instead of setting carries the overshoot of the last frame over: -0.02
            // becomes 29.98, so refreshes don't drift.
            if (banner.refreshSecondsLeft <= 0) banner.refreshSecondsLeft += 30;
            while (banner.refreshSecondsLeft > 0) {
                co_await NextFrame();
                banner.refreshSecondsLeft -= Time::UnscaledDelta();
            }
            banner.isLoaded = false;
        }
    }
    std::map<BannerType, Banner> m_banners;
};

class StubInterstitialProvider : public InterstitialProvider {
public:
    using InterstitialProvider::InterstitialProvider;

protected:
    std::vector<InterstitialType> InterstitialTypes() const override
    {
        return {InterstitialType::Standard, InterstitialType::CrossPromotion};
    }
    bool InternalIsLoaded(InterstitialType type) const override { return m_loaded.contains(type); }
    void InternalLoad(InterstitialType type) override
    {
        // Entered before Loaded is reported, so a listener that asks at once finds it loaded.
        m_loaded.insert(type);
        Loaded("stub", type);
    }
    void InternalShow(InterstitialType type) override
    {
        // One load is good for one showing; the next needs another InternalLoad.
        m_loaded.erase(type);
        Routines::Stop(m_shows[type]);
        m_shows[type] = StartRoutine(Play(type));
    }
    void InternalInterstitialTypeDisable(InterstitialType type) override { Routines::Stop(m_shows[type]); }
    void InternalDisable() override
    {
        InterstitialProvider::InternalDisable();
        for (auto& [type, show] : m_shows) Routines::Stop(show);
    }

private:
    Routine Play(InterstitialType type)
    {
        // Shown is thus reported a frame after the request at the earliest, not from within
        // InternalShow.
        co_await NextFrame();
        AdvertPage page;
        Shown(type);
        co_await RealSeconds(0.5);
        Revenue(0.2, "interstitial_stub", "interstitial_network_stub", type);
        co_await RealSeconds(0.5);
        Hidden(type);
    }
    std::set<InterstitialType> m_loaded;
    std::map<InterstitialType, RoutineHandle> m_shows;
};

class StubRewardedVideoProvider : public RewardedVideoProvider {
public:
    using RewardedVideoProvider::RewardedVideoProvider;

protected:
    void InternalEnable() override { m_load = StartRoutine(LoadNext()); }
    void InternalDisable() override
    {
        Routines::Stop(m_load);
        Routines::Stop(m_show);
    }
    bool InternalIsAvailable() const override { return m_isAvailable; }
    void InternalShow(const std::optional<std::string>&) override
    {
        m_isAvailable = false;
        Routines::Stop(m_show);
        m_show = StartRoutine(Play());
    }

private:
    Routine LoadNext()
    {
        co_await Seconds(3);
        m_isAvailable = true;
        Loaded("stub");
    }
    // Counted from Shown, revenue comes at 0.5 seconds, Hidden at 1 and the reward at 1.5. The
    // next video is available 3 seconds after that.
    Routine Play()
    {
        co_await NextFrame();
        AdvertPage page;
        Shown();
        co_await RealSeconds(0.5);
        Revenue(0.3, "rewarded_video_stub", "rewarded_video_network_stub");
        co_await RealSeconds(0.5);
        Hidden();
        // Closed by hand, as the page would otherwise cover the screen until the routine ends,
        // past the reward.
        page.Close();
        co_await RealSeconds(0.5);
        ReceivedReward(true);
        // Ends a load still under way, so that no more than one can set m_isAvailable.
        Routines::Stop(m_load);
        m_load = StartRoutine(LoadNext());
    }
    bool m_isAvailable = false;
    RoutineHandle m_load, m_show;
};

const std::map<AdFormatType, AdFormatClass*> kFormatClasses = {
    {AdFormatType::Banner, &Make<StubBannerProvider>},
    {AdFormatType::Interstitial, &Make<StubInterstitialProvider>},
    {AdFormatType::RewardedVideo, &Make<StubRewardedVideoProvider>}};

} // namespace

AdProvider::AdFormatClasses StubAdProvider::AdFormatClassTypes() const { return kFormatClasses; }
Routine StubAdProvider::InternalInitialise(PreConfig)
{
    co_await NextFrame();
    InitialisationFinished();
}

AdProvider::AdFormatClasses StubAdMediator::AdFormatClassTypes() const { return kFormatClasses; }
AdMediator::MediatedAdNetworkClasses StubAdMediator::MediatedAdNetworkClassTypes() const
{
    using enum MediatedAdNetworkType;
    MediatedAdNetworkClasses classes;
    // The seven networks share one class that does nothing.
    for (auto type : {Verizon, Vungle, AdColony, IronSource, EngineVendorAds, FacebookAudienceNetwork, GoogleAdMob})
        classes[type] = &Make<StubMediatedAdNetwork>;
    return classes;
}
Routine StubAdMediator::InternalAdMediatorInitialise(PreConfig)
{
    co_await NextFrame();
    InitialisationFinished();
}

} // namespace Krell

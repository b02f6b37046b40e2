// Adverts from the player's consent to his reward: with the phone's plug-in, and with the stand-in of the desktop.
#include "engine/app/main_thread.h"
#include "engine/base/format.h"
#include "game/core/qx_core.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/progression/end_run.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state_manager.h"
#include "game/run/game_flow.h"
#include "game/runscreens/results/results_page.h"
#include "game/store/ads/ironsource_networks.h"
#include "game/store/ads/krell_ad_settings.h"
#include "game/store/ads/reload_timer.h"
#include "game/store/ads/stub_adverts.h"
#include "game/store/vendor.h"
#include "game/ui/page_identifiers.h"
#include "game/views/adverts_view.h"
#include "tests/game/game_start.h"
#include "tests/game/store/advert_plugin.h"

namespace Krell {
namespace {

struct Adverts : GameStart {
    explicit Adverts(const char* consented = "yes", const char* edition = "store")
        : GameStart({}, [=](EngineOptions& options) {
              options.settings["edition"] = edition;
              options.settings["consented"] = consented;
          })
    {}
    void BuyATicket()
    {
        Until([] { return Vendor::Instance()->CanPurchaseWithIncentivisedVideoAd(); });
        PurchaseContext ticket(Vendor::ProductNames::TicketProductName);
        ticket.PayWithIncentivisedAd = true;
        Vendor::Instance()->AttemptPurchase(ticket, [this](bool success, PlayerStateWriter*, VendorContext&) {
            answers += success ? '+' : '-';
            return true;
        });
        loop.Frames(2);
    }
    void Video(std::initializer_list<std::pair<const char*, const char*>> messages)
    {
        for (auto& [method, text] : messages) Bridge::Post("IronSourceRewardedVideoProviderListener", method, text);
        loop.Frames(3);
    }
    std::string answers;
};

TEST(AdvertsTest, APhonesNetworksAreToldOfTheConsentFirst)
{
    Adverts game("no personal adverts");
    PlayAdvertPlugin();
    game.Until([] { return Vendor::Instance() && Vendor::Instance()->CanPurchaseWithIncentivisedVideoAd(); });
    std::string calls;
    for (auto& call : Bridge::Calls()) {
        auto text = call.ToText();
        if (!text.starts_with("com.")) continue;
        calls += text.substr(call.className.rfind('.') + 1) + "\n";
        if (call.method == "Host_Initialise") break;
    }
    EXPECT_EQ(calls, R"(IronSource.setMetaData("AdMob_TFCD", "true")
IronSource.setMetaData("AdMob_TFUA", "true")
IronSource.setMetaData("AdMob_MaxContentRating", "MAX_AD_CONTENT_RATING_G")
IronSource.setMetaData("DT_IsChild", "true")
IronSource.setMetaData("DT_COPPA", "true")
QXAdvertisement.RegisterAdProviderActivity("com.ostrel.qxadvertisement.ironsource.IronSourceAdMediatorActivity")
IronSourceAdMediator.Host_SetListenerName("IronSourceListener")
IronSourceAdMediator.Host_SetConsent(false)
IronSource.setMetaData("is_child_directed", "true")
IronSource.setMetaData("do_not_sell", "true")
IronSource.setMetaData("is_deviceid_optout", "true")
IronSourceAdMediator.Host_Initialise("not-yet-a-restricted-key", true, true, true)
)");
}

TEST(AdvertsTest, AudienceNetworkHasThreeLimits)
{
    GameLoop loop;
    using Network = IronSourceAndroidMediatedNetwork;
    Bridge::Reply("com.facebook.ads.AdSettings", "setDataProcessingOptions", nullptr);
    std::string calls;
    for (int limit = 0; limit < 3; ++limit) {
        Network::SetLimitedDataUse(Network::LimitedDataUse(limit));
        auto call = Bridge::Calls().back().ToText();
        calls += call.substr(call.find('(')) + " ";
    }
    EXPECT_EQ(calls, "([]) ([\"LDU\"], 1, 1000) ([\"LDU\"], 0, 0) ");
    EXPECT_THROW(Network::SetLimitedDataUse(Network::LimitedDataUse(3)), std::invalid_argument);
}

TEST(AdvertsTest, AVideoPaysOnce)
{
    Adverts game;
    PlayAdvertPlugin();
    game.UntilMenu("landing");
    auto tickets = [] { return (*PlayerState::Instance())->Tickets; };
    int before = tickets();
    game.BuyATicket();
    game.Video({{"OnShown", ""}, {"OnReceivedReward", "true"}, {"OnHidden", ""}});
    EXPECT_EQ(game.answers, "+");
    EXPECT_EQ(tickets(), before + 1);
    EXPECT_EQ(PlayerStateManager::Instance()->PlayerStateDataTransactions().back().TransactionName,
              "IncentiviseAdPurchase: Ticket");

    // Closed early: the plug-in never speaks of a reward.
    game.BuyATicket();
    game.Video({{"OnShown", ""}, {"OnHidden", ""}});
    game.loop.Frames(110);
    EXPECT_EQ(game.answers, "+");
    game.loop.Frames(20);
    EXPECT_EQ(game.answers, "+-");

    // What is left of such a wait says nothing about the next video.
    game.BuyATicket();
    game.Video({{"OnShown", ""}, {"OnHidden", ""}});
    game.BuyATicket();
    game.Video({{"OnShown", ""}});
    game.loop.Frames(150);
    game.Video({{"OnReceivedReward", " TRUE "}, {"OnHidden", ""}});
    EXPECT_EQ(game.answers, "+-+");
    EXPECT_EQ(tickets(), before + 2);

    // It can't be shown after all, or the plug-in has nothing to say: whoever lies on the track waits for an answer.
    game.BuyATicket();
    game.Video({{"OnError", "509|no adverts to show"}});
    EXPECT_EQ(game.answers, "+-+-");
    game.BuyATicket();
    game.Until([&] { return game.answers == "+-+--"; }, 12);

    // But it comes after all, and he sees it to its end.
    for (int i = 0; i < 2; ++i) game.Video({{"OnShown", ""}, {"OnReceivedReward", "true"}, {"OnHidden", ""}});
    EXPECT_EQ(game.answers, "+-+--+");
    EXPECT_EQ(tickets(), before + 3);
}

TEST(AdvertsTest, ALateVideoDoublesTheRingsOfItsOwnRun)
{
    Adverts game;
    PlayAdvertPlugin();
    game.UntilMenu("landing");
    auto run = [&] {
        GameFlow::Instance()->StartFreeRun();
        game.Until([] { return GameFlow::Instance()->RunInProgress(); }, 30);
        PlayerStats::Instance()->IncreaseStatBy(PlayerStats::GenericStat::RingsBanked, 10);
        EndRun("Test", "Completed");
        game.UntilMenu("results");
        return MenuSystem::Instance().CurrentPage().As<ResultsPage>();
    };
    run()->WatchAdvertToDoubleRings();
    game.Video({{"OnError", "509|no adverts to show"}});
    auto page = run();
    int rings = (*PlayerState::Instance())->Rings;
    game.Video({{"OnShown", ""}, {"OnReceivedReward", "true"}, {"OnHidden", ""}});
    EXPECT_EQ((*PlayerState::Instance())->Rings, rings + 10);
    EXPECT_EQ(page->RingsBankedValue(), 10);
    EXPECT_TRUE(page->CanWatchAdvertToDoubleRings());
}

TEST(AdvertsTest, BrokenMessagesAreDropped)
{
    Adverts game;
    PlayAdvertPlugin();
    game.UntilMenu("landing");
    game.Until([] { return ProcessManager::GetSystem<QXAdvertisement>()->IsInitialised(); });
    auto& hub = ProcessManager::GetSystem<QXAdvertisement>()->AdCallback();
    std::string heard;
    auto revenue = hub.OnInterstitialTypeRevenue.Add(
        [&](AdProviderType, AdFormatType, InterstitialType type, double amount, auto& precision, auto& network) {
            heard += Format("{0} {1} {2} {3}\n", NameOf(type), amount, precision, network);
        });
    auto impression = hub.OnImpressionSuccess.Add([&](auto& network, double amount, auto& currency) {
        heard += Format("{0} {1} {2}\n", network, amount, currency);
    });
    const struct {
        const char *object, *method, *text;
    } messages[] = {{"IronSourceInterstitialProviderListener", "OnInterstitialRevenue", "Standard|0.5||Fyber"},
                    {"IronSourceInterstitialProviderListener", "OnInterstitialRevenue", "Standard|0,5|exact|Fyber"},
                    {"IronSourceInterstitialProviderListener", "OnInterstitialRevenue", "Standard|0.5|exact"},
                    {"IronSourceInterstitialProviderListener", "OnShown", "Huge"},
                    {"IronSourceInterstitialProviderListener", "OnShown", "CrossPromotion"}, // of other SDKs
                    {"IronSourceListener", "OnImpressionSuccess", "0.25|Fyber|USD"},
                    {"IronSourceListener", "OnImpressionSuccess", "much|Fyber|USD"},
                    {"IronSourceRewardedVideoProviderListener", "OnReceivedReward", "perhaps"}};
    for (auto& [object, method, text] : messages) Bridge::Post(object, method, text);
    game.loop.Frames(2);
    EXPECT_EQ(heard, "Standard 0.5  Fyber\nFyber 0.25 USD\n");
    game.loop.ExpectError("Interstitial type not found for name Huge");
    game.loop.ExpectError("Interstitial type not found for name CrossPromotion");
    game.loop.ExpectError("The isSuccessString perhaps can't be parsed into a boolean.");
}

// Loaded while the player runs, and shown by a page that goes by itself.
TEST(AdvertsTest, TheDesktopShowsAStandInBetweenTwoPages)
{
    Adverts game;
    game.UntilMenu("landing");
    game.Until([] { return ProcessManager::GetSystem<QXAdvertisement>()->IsInitialised(); });
    auto isShown = [] { return Objects::FindFirst<AdvertCountdown>() != nullptr; };
    AdvertsView::Current().RequestAd();
    game.loop.Frames(10);
    EXPECT_FALSE(isShown()) << "nothing was loaded";

    QXEventDispatch::GenerateEvent("StartRunning");
    game.loop.Frames(2);
    AdvertsView::Current().RequestAd();
    game.loop.Frames(10);
    EXPECT_TRUE(isShown());
    game.loop.Frames(60);
    EXPECT_FALSE(isShown());

    auto type = InterstitialType::Standard;
    auto provider = ProcessManager::GetSystem<QXAdvertisement>()->GetEnabledInterstitialProvider(type);
    provider->Load(type);
    provider->Show(type);
    game.loop.Frames(70);
    game.loop.ExpectError("An Interstitial was shown without using the InterstitialAdsManager.");

    KrellAdSettings::HasUserPaid = true;
    QXEventDispatch::GenerateEvent("OnRemoveAdsUpdated");
    QXEventDispatch::GenerateEvent("StartRunning");
    AdvertsView::Current().RequestAd();
    game.loop.Frames(10);
    EXPECT_FALSE(isShown()) << "whoever has paid is spared";
    game.BuyATicket();
    game.Until([&] { return game.answers == "+"; });
}

TEST(AdvertsTest, ABannerGoesWithItsPage)
{
    using enum MenuPageIdentifier;
    Adverts game;
    game.UntilMenu("landing");
    auto adverts = ProcessManager::GetSystem<QXAdvertisement>();
    game.Until([&] { return adverts->GetEnabledBannerProvider() != nullptr; });
    const std::pair<MenuPageIdentifier, BannerType> pages[] = {
        {inbox, BannerType::Standard}, {events, BannerType::Standard}, {pause, BannerType::MediumRectangle}};
    for (auto& [page, type] : pages) {
        MenuSystem::Instance().MoveToPage(page);
        game.UntilMenu(NameOf(page));
        adverts->GetEnabledBannerProvider()->Show(type);
        MenuSystem::Instance().MoveToPage(landing, true);
        game.UntilMenu("landing");
        EXPECT_FALSE(adverts->GetEnabledBannerProvider()->IsShown(type)) << NameOf(page);
    }
}

TEST(AdvertsTest, TheKidsEditionHasNoAdvertSystem)
{
    Adverts game("yes", "kids");
    game.UntilMenu("landing");
    EXPECT_TRUE(ProcessManager::IsSystemNull<QXAdvertisement>());
    EXPECT_FALSE(QXAdvertisement::IsRewardedVideoAvailable());
}

TEST(BannerTest, ItsStripReachesIntoTheBandAboveTheSafeArea)
{
    const struct {
        float band, dpi; // a banner is 50 / 160 of an inch high
        int pixels;
    } phones[] = {{0, 320, 100}, {100, 420, 201}, {5, 632, 200}, {5, 634, 202}}; // 200.5 and 201.5: to the even one
    for (auto& phone : phones) {
        EngineOptions options;
        options.device.dpi = phone.dpi;
        options.device.safeTop = phone.band;
        GameLoop loop(std::move(options));
        SceneObject::Create("QXCore").Add<QXCore>();
        EXPECT_EQ(KrellBannerProviderGameData::GetBottomHeightInPixels(), phone.pixels) << phone.dpi;
    }
}

TEST(ReloadTimerTest, WaitsLongerAfterEachFailure)
{
    GameLoop loop;
    ReloadTimer timer;
    std::string seconds;
    double last = Time::Elapsed();
    auto listener = timer.Load.Add([&] {
        seconds += ToFixed(Time::Elapsed() - last, 0) + " ";
        last = Time::Elapsed();
        MainThread::Post([&] { timer.Reload(false); }); // it fails
    });
    timer.Enable();
    loop.Frames(2000, 0.1);
    EXPECT_EQ(seconds, "4 8 16 32 64 64 ");
    seconds.clear();
    timer.Reload(true);
    loop.Frames(200, 0.1);
    EXPECT_TRUE(seconds.ends_with(" 0 4 8 ")) << seconds;
    timer.Disable();
    timer.Reload(false);
    loop.Frames(1000, 0.1);
    EXPECT_TRUE(seconds.ends_with(" 0 4 8 ")) << seconds;
}

} // namespace
} // namespace Krell

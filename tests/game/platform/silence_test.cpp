// Consent comes first: until the player has answered, nothing leaves the device but the questions to the legal host.
//
// A recorder listens on every way out: web requests, links, calls of native classes, and connections to the game's
// server. Whoever has something to tell the outside adds a line to kTalkers.
#include "engine/driver/loopback_server.h"
#include "game/platform/analytics/game_analytics_collector.h"
#include "game/platform/analytics/tracking_event.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/vaz/server_dispatch.h"
#include "tests/game/game_start.h"
#include "tests/game/store/advert_plugin.h"
#include <atomic>

namespace Krell {
namespace {

// What would like to speak, and the trace that proves that it does so once it may. It is tempted before the player has
// answered; who speaks by himself needs no temptation.
const struct {
    const char* who;
    void (*tempt)();
    const char* trace;
} kTalkers[] = {
    {"install attribution",
     [] {
         TrackingEvent::Send("af_test", {{"key", "value"}});
     },
     "AppsFlyer.sendEvent(\"af_test\""},
    {"analytics", [] { GameAnalyticsCollector::ButtonPressedEvent("bell"); }, "POST localhost/receiver"},
    {"the app store's catalogue", [] {}, "QXStoreInterface.Host_GetProductInfo("},
    {"promotions of other games", [] {}, "GET localhost/info"},
    {"adverts", [] { ProcessManager::GetSystem<QXAdvertisement>()->AdSettings().OnConsentUpdated.Fire(); },
     "IronSourceAdMediator.Host_Initialise("},
};

// Native classes that answer questions about the device, or get ready. They tell nobody.
constexpr const char* kSilent[] = {"krell.plugin.QXUtils.",
                                   "krell.plugin.KrellDeviceIdentifier.",
                                   "krell.plugin.ActivityGame.UpdateAgeGatedServiceStatus(",
                                   "ostrel.qxcore.",
                                   "ostrel.qxwebview.QXWebView.Host_Initialise(",
                                   "krell.plugin.QXStoreInterface.Host_Update("};

std::vector<std::string> Said() // since the trace was started
{
    std::vector<std::string> said;
    for (auto& [frame, kind, text] : Trace::Entries()) {
        bool isSilent = std::ranges::any_of(kSilent, [&](auto* silent) { return text.starts_with(silent); });
        bool isLegal = text.starts_with("GET localhost/wp-admin/admin-ajax.php");
        if ((kind == "native" && !isSilent) || (kind == "web" && !isLegal) || kind == "link") said.push_back(text);
    }
    return said;
}

TEST(SilenceTest, NobodySpeaksBeforeThePlayerHasAnswered)
{
    std::atomic<int> calls = 0;
    LoopbackServer game([&](const std::string&) { return ++calls, std::string(); });
    LoopbackServer legal([](const std::string&) { return std::string(); });
    Trace::Start();
    GameStart start({}, [&](EngineOptions& options) {
        options.settings["consented"] = "no";
        options.settings["edition"] = "store";
        options.settings["legalHost"] = options.settings["analyticsHost"] = options.settings["promoHost"] =
            legal.Address("");
        options.settings["serverHost"] = "127.0.0.1";
        options.settings["serverPort"] = std::to_string(game.port);
    });
    PlayAdvertPlugin();
    start.UntilDialog("age_gate");
    ServerDispatch::LastUsedPlayerID = 7; // analytics wait for an account
    for (auto& talker : kTalkers) talker.tempt();
    start.loop.Frames(600);
    EXPECT_EQ(Join(Said(), "\n"), "");
    EXPECT_EQ(calls, 0) << "connections to the game's server";

    for (auto* button : {"1", "2", "Confirm"}) {
        start.PressInDialog(button);
        start.loop.Frames(2);
    }
    start.UntilDialog("player_consent");
    start.loop.Frames(30);
    start.PressInDialog("Agree");
    start.Until([] { return LungeLegalPlugin::AccessGranted(); });
    start.loop.Frames(600);
    auto said = Join(Said(), "\n");
    for (auto& talker : kTalkers) EXPECT_NE(said.find(talker.trace), said.npos) << talker.who;
}

} // namespace
} // namespace Krell

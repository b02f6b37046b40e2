// Consent comes first: until the player has answered, nothing leaves the device but the questions to the legal host.
//
// A recorder listens on every way out: web requests, links, calls of native classes, and connections to the game's
// server. Whoever has something to tell the outside adds a line to kTalkers.
#include "engine/driver/loopback_server.h"
#include "game/newsletter/email_registration_plugin.h"
#include "game/platform/analytics/game_analytics_collector.h"
#include "game/platform/analytics/tracking_event.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/platform/plugin_controller.h"
#include "game/platform/social/social_plugin.h"
#include "game/profile/progression/achievement.h"
#include "game/profile/state/player_state_writer.h"
#include "game/store/ads/offerwall.h"
#include "game/ui/page_identifiers.h"
#include "game/vaz/server_dispatch.h"
#include "tests/game/game_start.h"
#include "tests/game/store/advert_plugin.h"
#include <atomic>

namespace Krell {
namespace {

// Who has signed up is asked for by the newsletter's page, which a button opens.
void OpenNewsletter()
{
    auto& newsletter = **QXPluginController::EmailRegistrationPlugin;
    WithPlayerStateWriter("test", [](PlayerStateWriter& writer) { writer.PlayerState().SetActiveFTUEPhases(0); });
    newsletter.Email = "a@b.co";
    newsletter.SubscribePlayer({true, EmailRegistrationErrorCode::None, false});
    if (newsletter.IsButtonVisible()) MenuSystem::Instance().MoveToPage(MenuPageIdentifier::email_registration);
}

// What would like to speak, and the trace that proves that it does so once it may. It is tempted before and after the
// player has answered; who speaks by himself needs no temptation.
const struct {
    const char* who;
    void (*tempt)();
    const char* trace;
    bool isForChildren = true;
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
    {"the offerwall", [] { ProcessManager::GetSystem<TapjoyOfferwallManager>()->InitialiseFromGameData(); },
     "krell.plugin.Tapjoy.SetUserConsent(", false},
    {"social networks", &WQPluginSocial::Login, "QXSocialInterface.SocialAuthenticate(", false},
    {"achievements", [] { AchievementsManager::Instance()->GetAchievement(0)->AwardAchievement(50); },
     "QXSocialInterface.SocialReportAchievement(", false},
    {"the newsletter", &OpenNewsletter, "POST localhost/mparticle/", false},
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

struct SilenceTest : testing::TestWithParam<const char*> {}; // the player's age

TEST_P(SilenceTest, NobodySpeaksBeforeThePlayerHasAnswered)
{
    std::string age = GetParam();
    std::atomic<int> calls = 0;
    LoopbackServer game([&](const std::string&) { return ++calls, std::string(); });
    LoopbackServer others([](const std::string&) { return std::string(); });
    Trace::Start();
    GameStart start({}, [&](EngineOptions& options) {
        options.settings["consented"] = "no";
        options.settings["edition"] = "store";
        options.device.region = "GB";
        for (auto* host : {"legalHost", "analyticsHost", "promoHost", "newsletterHost"})
            options.settings[host] = others.Address("");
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

    for (auto& button : {age.substr(0, 1), std::string("2"), std::string("Confirm")}) {
        start.PressInDialog(button);
        start.loop.Frames(2);
    }
    bool isChild = age == "12";
    start.UntilDialog("player_consent");
    start.loop.Frames(30);
    start.PressInDialog("Agree");
    if (!isChild) {
        start.loop.Frames(60);
        start.PressInDialog("Yes");
    }
    start.Until([] { return LungeLegalPlugin::AccessGranted(); });
    start.loop.Frames(60);
    for (auto& talker : kTalkers) talker.tempt();
    start.loop.Frames(600);
    auto said = Join(Said(), "\n");
    for (auto& talker : kTalkers)
        EXPECT_EQ(Contains(said, talker.trace), talker.isForChildren || !isChild) << talker.who;
}
INSTANTIATE_TEST_SUITE_P(Ages, SilenceTest, testing::Values("12", "32"),
                         [](auto& test) { return std::string(test.param); });

} // namespace
} // namespace Krell

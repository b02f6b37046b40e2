// The phone's plug-ins send texts; the controller makes events of them, and reports for adverts and purchases.
#include "game/platform/crash_report.h"
#include "game/platform/plugin_controller.h"
#include "game/platform/web_view.h"
#include "game/profile/state/player_state_manager.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/game_start.h"
#include "tests/game/store/app_store_answers.h"

namespace Krell {
namespace {

std::string Events() // since the trace was started, those of the app store alone
{
    std::string events;
    for (auto& [frame, kind, text] : Trace::Entries())
        if (kind == "event" && (text.find("Restore") != text.npos || text.find("Payment") != text.npos ||
                                text.find("Offer") != text.npos || text.starts_with("ProvideContent")))
            events += text + "\n";
    return events;
}

TEST(PluginControllerTest, MakesEventsOfMessagesAndDropsBrokenOnes)
{
    GameStart start({}, [](EngineOptions& options) { options.settings["edition"] = "store"; });
    start.UntilMenu("landing");
    struct {
        const char *message, *text, *event, *error;
    } const cases[] = {
        {"StoreRestoreComplete", "1\n5", "RestorePurchasesComplete 5\n", ""},
        {"StoreRestoreComplete", "0\n5", "RestorePurchasesFailed\n", ""},
        {"StoreTransactionFailed", "pack\n2", "PaymentFailed \"pack\", \"PaymentCancelled\"\n", ""},
        {"StoreTransactionFailed", "pack", "", "1 lines, not 2"},
        {"OfferDisplayed", "slot", "OfferDisplayed \"slot\"\n", ""},
        {"ProvideContent", "pack\n1\n0\nid\nT\nreceipt\n1\nUSD\n0", "", "9 lines, not 10"},
        {"ProvideContent", "pack\n99999999999\n0\nid\nT\nreceipt\n1\nUSD\n0\nsigned", "", "no such number"},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(std::string(c.message) + " " + c.text);
        Trace::Start();
        Bridge::Post("Plugins", c.message, c.text);
        start.loop.Frames(2);
        if (*c.error) start.loop.ExpectError(c.error);
        EXPECT_EQ(Events(), c.event);
    }
}

// From the price to the rings, by the ten lines of the phone's plug-in.
TEST(PluginControllerTest, SellsAPackOfTheAppStore)
{
    GameStart start({}, [](EngineOptions& options) { options.settings["edition"] = "store"; });
    start.UntilMenu("landing");
    Store::Products = {{"garnetpacks", {"$1.99", "USD"}}};
    std::string answers;
    auto buy = [&] {
        Vendor::Instance()->AttemptPurchase(PurchaseContext("GarnetPackS"),
                                            [&](bool success, PlayerStateWriter*, auto&) {
                                                answers += success ? '+' : '-';
                                                return true;
                                            });
        Store::Requests->clear();
        start.Until([] { return Store::Requests->size() == 1; });
        return Store::Requests->front().Identifier;
    };
    auto deliver = [&](const std::string& identifier, const char* transaction) {
        Bridge::Post("Plugins", "ProvideContent",
                     "garnetpacks\n1\n0\n" + identifier + "\n" + transaction +
                         "\nreceipt\n1.99\nUSD\n1700000000\nsigned");
        start.loop.Frames(5);
    };
    int garnets = PlayerState::Instance()->GetGarnetRings();
    auto identifier = buy();
    EXPECT_TRUE(OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::purchase_blocker));
    deliver(identifier, "T1");
    EXPECT_EQ(answers, "+");
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), garnets + 25);
    auto sale = PlayerStateManager::Instance()->PlayerStateDataTransactions().back();
    EXPECT_EQ(sale.TransactionName, "IAPPurchase: GarnetPackS");
    ASSERT_TRUE(sale.IapInfo) << "the server checks the receipt";
    EXPECT_EQ(sale.IapInfo->Receipt, "receipt");
    EXPECT_EQ(sale.IapInfo->Signature, "signed");
    start.UntilDialog("purchase_confirmed");
    DialogSystem::Instance().CloseCurrentPage();

    identifier = buy();
    start.Until([] { return DialogSystem::Instance().IsOpen(); }, 12); // nobody waits longer than 10 s
    DialogSystem::Instance().CloseAllPages();
    start.Until([&] { return answers == "+-"; });
    deliver(identifier, "T2");
    EXPECT_EQ(answers, "+-");
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), garnets + 50) << "what was paid comes all the same";
}

// The kids' edition starts nothing, asks nobody and leaves nothing behind.
TEST(PluginControllerTest, TheKidsEditionIsSilent)
{
    TemporaryFolder folder;
    Trace::Start();
    {
        GameStart start(folder.Path());
        start.UntilMenu("landing");
        start.loop.Frames(120);
        EXPECT_EQ(TimesRaised("OstrelPlugIns_InitialisedOnBoot"), 1);
        EXPECT_EQ(TimesRaised("OstrelPlugIns_InitialisedOnGame"), 1);
        EXPECT_EQ(TimesRaised("LegalAccessGranted"), 0);
        for (auto& entry : Trace::Entries()) EXPECT_TRUE(entry.kind != "web" && entry.kind != "link") << entry.text;
    }
    for (auto* file : {"legalCache.json", "LegalPluginData.json", "pending_events.log", "grid"})
        EXPECT_FALSE(std::filesystem::exists(folder.Path() / file)) << file;
}

TEST(WebViewTest, ReadsTheTimesOfAPageWhoseAddressHoldsCommas)
{
    GameStart start;
    start.UntilMenu("landing");
    std::string viewed;
    auto listener = QXWebView::OnPageViewedAnalytics().Add(
        [&](auto& address, auto& from, auto& to) { viewed = address + " " + from + " " + to; });
    auto send = [&](const char* text) {
        Bridge::Post("Web View", "Native_PageViewedAnalytics", text);
        start.loop.Frames(2);
    };
    send("https://a.example/1,2,10,20");
    EXPECT_EQ(viewed, "https://a.example/1,2 10 20");
    send("1,2");
    start.loop.ExpectError("at least 3 items");
    send("https://a.example,10,x");
    start.loop.ExpectError("timestamp invalid: x");
}

TEST(CrashReportTest, LeavesTheLogsOwnFunctionsOut)
{
    EXPECT_EQ(QXCrashReport::TrimStackTrace("Ostrel.QXOutput:A()\nostrel.qxcrashreport:B()\nKrell.Door:Open()\nC"),
              "Krell.Door:Open()\nC");
    EXPECT_EQ(QXCrashReport::TrimStackTrace("ostrel.qxcrashreport:B()"), "");
}

} // namespace
} // namespace Krell

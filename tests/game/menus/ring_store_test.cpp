#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "game/profile/state/player_state_writer.h"
#include "game/store/app_store.h"
#include "game/store/vendor.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/game_start.h"
#include "tests/game/store/app_store_answers.h"

namespace Krell {
namespace {

// The plus signs beside the currencies lead here.
TEST(RingStoreTest, SellsWhatTheEditionCanSell)
{
    struct Case {
        const char* edition;
        size_t banners;
        bool tabs;
    } cases[] = {{"kids", 4, false}, {"store", 5, true}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.edition);
        GameStart start({}, [&](EngineOptions& options) { options.settings["edition"] = c.edition; });
        start.UntilMenu("landing");
        WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) { writer.PlayerState().AddFreeGarnetRings(25); });
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::ringstore);
        start.UntilMenu("ringstore");
        start.loop.Frames(2);
        auto& page = MenuSystem::Instance().CurrentPage()->Owner();
        auto buttons = [&] {
            std::vector<Ref<Button>> found;
            for (auto& button : page.GetAllBelow<Button>())
                if (button->Owner().Name() == "Button_buy") found.push_back(button);
            return found;
        };
        EXPECT_EQ(buttons().size(), c.banners);
        auto tabs = page.FindChild("Content/Tabs");
        ASSERT_TRUE(tabs);
        EXPECT_EQ(tabs->IsActive(), c.tabs);
        if (c.tabs) {
            tabs->FindChild("Gold")->Get<Button>()->Press();
            start.loop.Frames(2);
            EXPECT_EQ(buttons().size(), 4u);
        }
        int gold = (*PlayerState::Instance())->Rings, garnets = PlayerState::Instance()->GetGarnetRings();
        buttons().front()->Press();
        start.loop.Frames(3);
        EXPECT_EQ((*PlayerState::Instance())->Rings, gold + 1000);
        EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), garnets - 5);
    }
}

// The first Krell Boost is cheaper, wherever it is bought; and the app store tells its prices when it likes.
TEST(RingStoreTest, TheShelvesFollowPricesAndPurchases)
{
    GameStart start({}, [](EngineOptions& options) { options.settings["edition"] = "store"; });
    start.UntilMenu("landing");
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::ringstore);
    start.UntilMenu("ringstore");
    auto boost = [&] {
        start.loop.Frames(20);
        auto& page = MenuSystem::Instance().CurrentPage()->Owner();
        return page.FindChild("Content/Panel/View/List")->Children()[1].get();
    };
    auto price = [&] { return boost()->FindChild("Button_buy/Cost/Amount")->Get<engine::Text>()->text; };
    EXPECT_EQ(price(), "??");
    Store::Products = {{"vipmodepaidfirsttime", {"1,99 €", "EUR"}}, {"vipmodepaid", {"4,99 €", "EUR"}}};
    EXPECT_EQ(price(), "1,99 €");
    boost()->FindChild("Button_buy")->Get<Button>()->Press();
    start.Until([] { return !Store::Requests->empty(); });
    ProvideContent(Store::Requests->front().AppStoreID, "who?");
    EXPECT_EQ(price(), "4,99 €");
}

// A banner or an offer that praises its value tells the truth, and both mean the same.
TEST(RingStoreTest, LargerPacksGiveWhatTheyPromise)
{
    GameStart start({}, [](EngineOptions& options) { options.settings["edition"] = "store"; });
    start.UntilMenu("landing");
    auto ringsForOne = [](const VendorProduct& product) {
        bool money = product.IsAppStoreProduct();
        return product.GetQuantityOfItem(money ? "GarnetRings" : "GoldRings") /
               (money ? double(product.GetFixedUSDCost()) : product.CalculateCost(0).amount);
    };
    auto check = [&](const std::string& id, int promised) {
        auto product = Vendor::Instance()->GetProduct(id);
        if (product->Category() == VendorProduct::ProductCategory::VIP) return;
        auto smallest = Vendor::Instance()->GetProduct(product->IsAppStoreProduct() ? "GarnetPackS" : "RingPackS");
        EXPECT_EQ(promised, int((ringsForOne(*product) / ringsForOne(*smallest) - 1) * 100 + 0.01)) << id;
    };
    auto store = nlohmann::json::parse(std::ifstream("content/scenes/s_menu_ringstore.json"));
    for (auto* list : {"m_storeItems", "m_storeItemsGarnetRing", "m_storeItemsVadirivi"})
        for (auto& item : store["objects"][0]["components"][1][list])
            check(item["m_productId"], item.value("m_discount", 0));
    auto vendor = nlohmann::json::parse(std::ifstream("content/scenes/s_vendor.json"));
    for (auto& component : vendor["objects"][0]["components"])
        if (component["type"] == "TargettedOfferManager")
            for (auto& offer : component["m_availableOffers"]) check(offer["ProductId"], offer["Discount"]);
}

} // namespace
} // namespace Krell

// The dialogs that sell something of their own: tickets, special offers, VIP time; and one place for buying a runner.
#include "app/played_server.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "game/menus/companions/sprite_dialogs.h"
#include "game/menus/dialogs/tickets_dialog.h"
#include "game/menus/menu_hud.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/profile/events/event.h"
#include "game/profile/inventory/ticket_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/store/ads/offerwall.h"
#include "game/store/app_store.h"
#include "game/store/targetted_offer_manager.h"
#include "game/store/vendor.h"
#include "game/store/vip_manager.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/game_start.h"
#include "tests/game/store/app_store_answers.h"

namespace Krell {
namespace {

struct Counter : GameStart {
    explicit Counter(const char* edition = "kids")
        : GameStart({}, [=](EngineOptions& options) { options.settings["edition"] = edition; })
    {
        UntilMenu("landing");
    }
    static void Own(int garnetRings, int tickets)
    {
        WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) {
            auto& profile = writer.PlayerState();
            profile.AddFreeGarnetRings(garnetRings - profile.GetGarnetRingsFree());
            profile.SetTickets(tickets);
        });
    }
    SceneObject& Dialog(std::string_view page)
    {
        UntilDialog(page);
        loop.Frames(2);
        return DialogSystem::Instance().CurrentPage()->Owner();
    }
    // Twice in one frame, as two thumbs do it.
    void PressTwice(SceneObject& page, std::string_view name)
    {
        for (auto& button : page.GetAllBelow<Button>())
            if (button->Owner().Name() == name) {
                ASSERT_TRUE(button->IsInteractable()) << name;
                for (int i = 0; i < 2; ++i)
                    if (button && button->IsInteractable()) button->Press();
                return;
            }
        ADD_FAILURE() << "There is no button " << name;
    }
    // The app store delivers what was asked for.
    void Deliver()
    {
        Until([] { return !Store::Requests->empty(); });
        loop.Frames(3);
        ASSERT_EQ(Store::Requests->size(), 1u);
        auto request = Store::Requests->front();
        ProvideContent(request.AppStoreID, request.Identifier);
        Store::Requests->clear();
    }
    static const auto& Profile() { return PlayerState::Instance()->Values(); }
};

TEST(SellingDialogsTest, TicketsAreFilledUpOnce)
{
    Counter game;
    game.Own(20, 5);
    EventDefinition definition;
    definition.m_cost = 7;
    TicketsDialog::SetCurrentEvent(std::make_shared<Event>(definition));
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::tickets);
    auto& page = game.Dialog("tickets");
    auto several = page.FindChild("Content/Panel/Several");
    EXPECT_TRUE(several->IsActive());
    EXPECT_EQ(several->Get<engine::Text>()->text, "You need 2 more tickets");
    game.PressTwice(page, "Button_one");
    EXPECT_EQ(Counter::Profile().Tickets, 6);
    game.loop.Frames(2);
    EXPECT_TRUE(page.FindChild("Content/Panel/One")->IsActive());
    game.PressTwice(page, "Button_buy");
    game.Dialog("ticketsconfirm");
    EXPECT_EQ(Counter::Profile().Tickets, 8);
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), 17);

    // Tickets that come back by themselves end the dialog, too; and nobody sells what can't be paid.
    DialogSystem::Instance().CloseAllPages();
    game.Until([] { return DialogSystem::Instance().Empty(); });
    game.Own(2, 5);
    OverlaySystem::Instance().ShowPage(OverlayPageIdentifier::info);
    Objects::FindFirst<Velox::UI::Content::MenuHud>()->BuyTickets();
    auto& again = game.Dialog("tickets");
    EXPECT_FALSE(again.FindChild("Content/Panel/Button_buy")->Get<Button>()->IsInteractable());
    game.Own(2, 8);
    game.Dialog("ticketsconfirm");
    DialogSystem::Instance().CloseCurrentPage();
    EXPECT_TRUE(game.Until([] { return DialogSystem::Instance().Empty(); }));
}

TEST(SellingDialogsTest, TicketsThatCameMeanwhileArentPaid)
{
    Counter game("store");
    game.Own(0, 3);
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::tickets);
    game.Dialog("tickets");
    dynamic_cast<TicketsDialog&>(*DialogSystem::Instance().CurrentPage()).RefillTickets();
    game.Dialog("currency_shortfall");
    auto offer = *DialogSystem::Instance().CurrentPagePair()->m_data.As<Vendor::ShortfallOffer>();
    game.Own(30, 8);
    offer.answer(true);
    game.loop.Frames(3);
    EXPECT_EQ(Counter::Profile().Tickets, 8);
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), 30);
}

TEST(SellingDialogsTest, OnlyOffersThatCanBePaidAreMade)
{
    {
        Counter game;
        auto offers = TargettedOfferManager::Instance();
        game.Own(19, 0);
        EXPECT_FALSE(offers->DetermineCurrentOffer()); // the cheapest costs 20, and money isn't taken
        game.Own(20, 0);
        auto* offer = offers->DetermineCurrentOffer();
        ASSERT_TRUE(offer);
        EXPECT_EQ(offer->ProductId, "GoldOfferM");
        int gold = Counter::Profile().Rings;
        DialogSystem::Instance().ShowPage(DialogPageIdentifier::targetted_offer);
        auto& page = game.Dialog("targetted_offer");
        game.Own(200, 0); // the next one is chosen while this one is looked at
        for (int i = 0; i < 3; ++i) offers->DetermineCurrentOffer();
        EXPECT_EQ(offers->CurrentOffer()->ProductId, "GoldOfferL");
        game.PressTwice(page, "Button_buy");
        game.Until([] { return DialogSystem::Instance().Empty(); });
        EXPECT_EQ(Counter::Profile().Rings, gold + 6000);
        game.Own(200, 0);
        WithPlayerStateWriter("test", [](PlayerStateWriter& writer) { // by a later version on his other device
            writer.PlayerState().SetTargettedOfferPurchaseID(99);
        });
        EXPECT_EQ(offers->DetermineCurrentOffer()->ProductId, "GoldOfferL"); // none is made again once it was taken
        EXPECT_TRUE(Counter::Profile().TargettedOfferPurchaseHistory.contains("GoldOfferM"));
    }
    Counter game("store");
    std::set<std::string> made;
    auto make = [&](int times) {
        for (int i = 0; i < times; ++i)
            if (auto* offer = TargettedOfferManager::Instance()->DetermineCurrentOffer()) made.insert(offer->ProductId);
        return made.size();
    };
    EXPECT_EQ(make(6), 2u); // the app store hasn't told its prices
    Store::Products = {{"garnetofferm", {"$4.99", "USD"}}, {"garnetofferl", {"$12.99", "USD"}}};
    EXPECT_EQ(make(6), 4u);
}

TEST(SellingDialogsTest, VipTimeIsPaidOnceAndThenCostsMore)
{
    Counter game("store");
    Store::Products = {{"vipmodepaidfirsttime", {"$1.99", "USD"}}, {"vipmodepaid", {"$4.99", "USD"}}};
    auto& dialogs = DialogSystem::Instance();
    dialogs.ShowPage(DialogPageIdentifier::vip_main);
    auto& page = game.Dialog("vip_main");
    auto price = page.FindChild("Content/Panel/Offer/Button_buy/Cost/Amount")->Get<engine::Text>();
    EXPECT_EQ(price->text, "$1.99");
    game.PressTwice(page, "Button_buy");
    game.Deliver();
    game.Dialog("purchase_confirmed");
    EXPECT_TRUE(VipManager::Instance()->IsVip());
    EXPECT_EQ(Counter::Profile().VipPurchases, 1);
    dialogs.CloseCurrentPage();
    auto& back = game.Dialog("vip_main");
    EXPECT_FALSE(back.FindChild("Content/Panel/Offer")->IsActive());
    EXPECT_TRUE(back.FindChild("Content/Panel/Running")->IsActive());
}

TEST(SellingDialogsTest, WhoCantPayIsToldSoAndMayTryAgain)
{
    using enum DialogPageIdentifier;
    const std::tuple<const char*, DialogPageIdentifier, const char*> dialogs[] = {
        {"store", tickets, "Button_one"}, {"store", sprite_slot, "Buy"}, {"kids", sprite_slot, "Buy"}};
    for (auto& [edition, page, button] : dialogs) {
        SCOPED_TRACE(edition + std::string(NameOf(page)));
        Counter game(edition);
        game.Own(0, 0);
        DialogSystem::Instance().ShowPage(page, {}, [](GuiPage& dialog) {
            if (auto place = dialog.Owner().Get<SpriteSlot>()) place->PrepareDialog(2, nullptr);
        });
        game.Dialog(NameOf(page));
        game.PressInDialog(button);
        game.Dialog("currency_shortfall");
    }

    Counter game("store");
    Store::Products = {{"vipmodepaidfirsttime", {"$1.99", "USD"}}};
    DialogSystem::Instance().ShowPage(vip_main);
    for (size_t attempt = 1; attempt <= 2; ++attempt) {
        game.Dialog("vip_main");
        game.PressInDialog("Button_buy");
        ASSERT_TRUE(game.Until([&] { return Store::Requests->size() == attempt; }));
        QXEventDispatch::GenerateEvent("PaymentFailed", Store::Requests->back().AppStoreID,
                                       PaymentErrorCode::PaymentCancelled);
        game.Dialog("general_information");
        game.PressInDialog("Button_okay");
    }
}

// By itself the game offers only what has a price, and a day without one isn't lost.
TEST(SellingDialogsTest, KrellBoostIsOfferedOnceItHasAPrice)
{
    Counter game("store");
    WithPlayerStateWriter("Test",
                          [](PlayerStateWriter& writer) { writer.PlayerState().SetCompletedFTUEPhases(0x3ff); });
    PlayerStats::Instance()->IncreaseStatBy(PlayerStats::GenericStat::NumberOfRuns, 7);
    auto isOffered = [] {
        auto upsell = DailyVipUpsellManager::Instance();
        return upsell->TryShowVipUpsell() || upsell->TryShowVipUpsell(); // the second chance of a day counts
    };
    EXPECT_FALSE(isOffered());
    Store::Products = {{"vipmodepaidfirsttime", {"$1.99", "USD"}}};
    EXPECT_TRUE(isOffered());
}

TEST(SellingDialogsTest, EveryThirdTimeTheStoreNamesTheOfferwall)
{
    Counter game("store");
    PlayedServer server;
    WithPlayerStateWriter("Test",
                          [](PlayerStateWriter& writer) { writer.PlayerState().SetCompletedFTUEPhases(0x3ff); });
    game.Until(
        [] { return TapjoyOfferwallManager::OfferwallContentReadyToDisplay(OfferwallPlacementLocation::StoreBackout); },
        60);
    auto& menus = MenuSystem::Instance();
    for (int leave = 1; leave <= 4; ++leave) {
        menus.MoveToPage(MenuPageIdentifier::ringstore);
        game.UntilMenu("ringstore");
        menus.MoveToPreviousPage();
        game.UntilMenu("landing");
        game.loop.Frames(10);
        ASSERT_EQ(DialogSystem::Instance().IsPageOpen(DialogPageIdentifier::offerwall_store_backout), leave == 3)
            << leave;
        if (leave != 3) {
            DialogSystem::Instance().CloseAllPages(); // the landing page has something to say, too
            game.loop.Frames(60);
            continue;
        }
        game.PressTwice(game.Dialog("offerwall_store_backout"), "Button_earn");
        game.Until([] { return DialogSystem::Instance().Empty(); });
        EXPECT_EQ(std::ranges::count(Bridge::Calls(), "ShowContent", &Bridge::Record::method), 1);
    }
}

// He is asked for twice while there are too few rings: one offer comes, and he is paid once.
TEST(SellingDialogsTest, ACharacterTwiceShortOfAPackIsOfferedOnce)
{
    Counter game("store");
    Store::Products = {{"garnetpacks", {"$1.99", "USD"}}};
    game.Own(10, 0);
    for (int i = 0; i < 2; ++i) CharacterUnLocks::Instance()->PurchaseCharacter(CharacterDefines::Type::Korvo, true);
    game.PressTwice(game.Dialog("currency_shortfall"), "Button_buy");
    game.Deliver();
    game.Until([] { return CharacterUnLocks::GetIsUnlocked(CharacterDefines::Type::Korvo); });
    EXPECT_EQ(PlayerState::Instance()->GetGarnetRings(), 5);
    game.loop.Frames(60);
    EXPECT_FALSE(DialogSystem::Instance().IsPageOpen(DialogPageIdentifier::currency_shortfall));
}

TEST(SellingDialogsTest, WhoNeededAPackIsThankedForWhatHeWanted)
{
    Counter game("store");
    Store::Products = {{"garnetpacks", {"$1.99", "USD"}}};
    game.Own(0, 0);
    PurchaseContext gold("RingPackS");
    gold.ShowConfirmDialogForNonIAP = true;
    Vendor::Instance()->AttemptPurchase(gold, nullptr);
    game.PressTwice(game.Dialog("currency_shortfall"), "Button_buy");
    game.Deliver();
    EXPECT_EQ(game.Dialog("purchase_confirmed").FindChild("Content/Panel/Contents")->Get<Text>()->text, "1,000 gold rings");
}

} // namespace
} // namespace Krell

#include "engine/ui/widget.h"
#include "game/foundation/game_clock.h"
#include "game/profile/characters/character_ability_levels.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/profile/state/player_state_manager.h"
#include "game/store/app_store.h"
#include "game/store/vendor.h"
#include "game/store/vip_manager.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/vaz/server_dispatch.h"
#include "tests/game/game_start.h"
#include "tests/game/store/app_store_answers.h"
#include <fstream>
#include <regex>

namespace Krell {
namespace {

struct Shop : GameStart {
    explicit Shop(const char* edition = "kids", const std::filesystem::path& folder = {})
        : GameStart(folder, [=](EngineOptions& options) { options.settings["edition"] = edition; })
    {
        UntilMenu("landing");
    }
    void Own(int gold, int garnetsFree, int garnetsBought = 0)
    {
        WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) {
            auto& profile = writer.PlayerState();
            profile.AddRings(gold - profile.GetGoldRings());
            profile.AddFreeGarnetRings(garnetsFree - profile.GetGarnetRingsFree());
            profile.AddPurchasedGarnetRings(garnetsBought - profile.GetGarnetRingsPurchased());
        });
    }
    // Notes each answer: '+' bought, '-' failed.
    OnPurchaseComplete Note()
    {
        return [this](bool success, PlayerStateWriter*, VendorContext&) {
            answers += success ? '+' : '-';
            return true;
        };
    }
    void Buy(PurchaseContext context)
    {
        Vendor::Instance()->AttemptPurchase(context, Note());
        loop.Frames(3);
    }
    std::string Wealth() const
    {
        auto& profile = *PlayerState::Instance();
        return ToText(profile->Rings) + " " + ToText(profile->GarnetRingsFree) + " " +
               ToText(profile->GarnetRingsPurchased);
    }
    std::string answers;
};

PurchaseContext Of(const char* id, int index = 0, int quantity = 1, float multiplier = 1)
{
    PurchaseContext context(id);
    context.PurchaseIndex = index;
    context.Quantity = quantity;
    context.PriceMultiplier = multiplier;
    return context;
}

TEST(PurchasesTest, PricesAndBalancesAreExact)
{
    Shop shop;
    struct Case {
        const char* what;
        PurchaseContext context;
        const char *answers, *wealth, *error;
    } cases[] = {
        {"enough, from both pools", Of("SkipMission1", 2), "+", "100 0 7", ""},
        {"rounded up", Of("Revive", 2, 1, 1.3f), "+", "100 0 9", ""},
        {"several", Of("Ticket", 0, 3), "+", "100 2 10", ""},
        {"an option that isn't for sale costs the first price and never pays", Of("Revive", 3), "+", "100 4 10",
         "purchase index Revive out of range. is 3"},
        {"an option that isn't there", Of("Revive", -1), "+", "100 4 10", "purchase index Revive out of range. is -1"},
        {"more than fits a number", Of("SkipMission1", 2, 500'000'000), "-", "100 5 10", ""},
        {"fewer than none", Of("SkipMission1", 0, -3), "-", "100 5 10", ""},
        {"nobody sells it", Of("Moon"), "", "100 5 10", "There is no product \"Moon\" to buy"},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        shop.Own(100, 5, 10);
        shop.answers.clear();
        shop.Buy(c.context);
        if (*c.error) shop.loop.ExpectError(c.error);
        EXPECT_EQ(shop.answers, c.answers);
        EXPECT_EQ(shop.Wealth(), c.wealth);
    }
    shop.Own(std::numeric_limits<int>::max() - 10, 5); // nobody pays for gold that he has no room for
    shop.Buy(Of("RingPackS"));
    EXPECT_EQ(shop.Wealth(), "2147483637 5 0");
}

TEST(PurchasesTest, TwoThatWaitForOneWriterNeverSpendMoreThanThereIs)
{
    Shop shop;
    shop.Own(0, 9);
    WithPlayerStateWriter("Somebody else", [&](PlayerStateWriter&) {
        auto character = Of("SkipMission1", 2); // 8 each
        character.PromptWhenShortOfFunds = false;
        shop.Buy(character);
        shop.Buy(character);
        EXPECT_EQ(shop.answers, "");
    });
    shop.loop.Frames(3);
    EXPECT_EQ(shop.answers, "+"); // the second one ends in silence, as without means and prompt
    EXPECT_EQ(shop.Wealth(), "0 1 0");
}

TEST(PurchasesTest, ACharacterIsPaidOnce)
{
    Shop shop;
    EXPECT_EQ(CharacterUnLocks::GetCharacterCost(CharacterDefines::Type::Korvo), 30);
    EXPECT_EQ(CharacterUnLocks::GetCharacterCost(CharacterDefines::Type::None), -1);
    shop.Own(0, 90);
    WithPlayerStateWriter("Somebody else", [&](PlayerStateWriter&) {
        shop.Buy(Of("CharacterKorvo"));
        shop.Buy(Of("CharacterKorvo"));
    });
    shop.loop.Frames(3);
    EXPECT_EQ(shop.answers, "+-");
    EXPECT_EQ(shop.Wealth(), "0 60 0");
    EXPECT_TRUE(CharacterUnLocks::GetIsUnlocked(CharacterDefines::Type::Korvo));
}

TEST(PurchasesTest, TheCallersAnswerDecidesOverThePriceAndHisFailureDoesNot)
{
    Shop shop;
    shop.Own(0, 20);
    Vendor::Instance()->AttemptPurchase(Of("Ticket"), [](bool, PlayerStateWriter*, VendorContext&) { return false; });
    shop.loop.Frames(2);
    EXPECT_EQ(shop.Wealth(), "0 20 0");
    Vendor::Instance()->AttemptPurchase(Of("Ticket"), [](bool, PlayerStateWriter*, VendorContext&) -> bool {
        throw std::runtime_error("the page has gone");
    });
    shop.loop.Frames(2);
    shop.loop.ExpectError("the page has gone");
    EXPECT_EQ(shop.Wealth(), "0 19 0");
    EXPECT_FALSE(PlayerStateWriter::TransationActive());
}

// 'Short' and 'short twice': the smallest pack that suffices is offered, and may itself be too dear.
TEST(PurchasesTest, APackIsOfferedWhenMoneyIsShort)
{
    Shop shop;
    shop.Own(100, 200);
    shop.Buy(Of("CharacterUpgrade", 8));
    auto& dialogs = DialogSystem::Instance();
    auto waiting = [&] {
        return dialogs.CurrentPagePair() ? dialogs.CurrentPagePair()->m_data.As<Vendor::ShortfallOffer>() : nullptr;
    };
    ASSERT_TRUE(waiting());
    EXPECT_EQ(waiting()->packId, "RingPackM");
    auto offer = *waiting();
    Vendor::Instance()->AttemptPurchase(Of(offer.packId.c_str()),
                                        [=](bool success, PlayerStateWriter*, VendorContext&) { return success; });
    offer.answer(true);
    shop.loop.Frames(3);
    EXPECT_EQ(shop.answers, "+");
    offer.answer(false); // counts no more
    EXPECT_EQ(shop.answers, "+");
}

// The same by the dialog's own buttons, as a player does it.
TEST(PurchasesTest, TheShortfallDialogBuysOrCancels)
{
    Shop shop;
    auto& dialogs = DialogSystem::Instance();
    auto press = [&](const char* name) {
        Ref<Button> button;
        shop.Until([&] {
            auto page = dialogs.CurrentPage();
            if (!page || page->Identifier() != "currency_shortfall") return false;
            for (auto& other : page->Owner().GetAllBelow<Button>())
                if (other->Owner().Name() == name && other->IsInteractable()) button = other;
            return bool(button);
        });
        shop.loop.Frames(30); // the dialog has come in
        if (button) button->Press();
        shop.Until([&] { return dialogs.Empty(); });
        shop.loop.Frames(3);
    };
    shop.Own(100, 200);
    for (auto* way : {"Button_cancel", "Button_close"}) {
        shop.answers.clear();
        shop.Buy(Of("CharacterUpgrade"));
        press(way);
        EXPECT_EQ(shop.answers, "-") << way;
        EXPECT_EQ(shop.Wealth(), "100 200 0") << way;
    }
    shop.answers.clear();
    shop.Buy(Of("CharacterUpgrade")); // 400: a pack of 1000 for 5 garnet rings
    press("Button_buy");
    EXPECT_EQ(shop.answers, "+");
    EXPECT_EQ(shop.Wealth(), "700 195 0");
}

TEST(PurchasesTest, AnOfferThatGoesWithoutAnAnswerIsRefused)
{
    Shop shop;
    auto& dialogs = DialogSystem::Instance();
    shop.Own(100, 200);
    for (bool below : {false, true}) { // another dialog: the offer waits for its turn and never gets one
        SCOPED_TRACE(below);
        shop.answers.clear();
        if (below) dialogs.ShowPage(DialogPageIdentifier::purchase_confirmed);
        shop.Until([&] { return below == dialogs.IsOpen(); });
        shop.Buy(Of("CharacterUpgrade"));
        shop.Until([&] { return dialogs.IsOpen(); });
        dialogs.CloseAllPages();
        shop.Until([&] { return dialogs.Empty(); });
        shop.loop.Frames(3);
        EXPECT_EQ(shop.answers, "-");
    }
    shop.answers.clear();
    shop.Buy(Of("CharacterUpgrade"));
    shop.Until([&] { return dialogs.IsOpen(); });
    shop.loop.engine.reset(); // a game that ends asks nobody any more
    EXPECT_EQ(shop.answers, "");
}

// Content and price are saved together: whenever the game is killed, both are there or neither.
TEST(PurchasesTest, AKilledGameKeepsContentAndPriceTogether)
{
    TemporaryFolder folder, killed;
    {
        Shop shop("kids", folder.Path());
        shop.Own(0, 50);
        auto transactions = [] { return PlayerStateManager::Instance()->PlayerStateDataTransactions(); };
        size_t before = transactions().size();
        shop.Buy(Of("CharacterKorvo"));
        EXPECT_EQ(transactions().size(), before + 1);
        EXPECT_EQ(transactions().back().TransactionName, "GRNVendorPurchase: CharacterKorvo");
        std::filesystem::copy(folder.Path(), killed.Path(),
                              std::filesystem::copy_options::recursive |
                                  std::filesystem::copy_options::overwrite_existing);
    }
    Shop shop("kids", killed.Path());
    EXPECT_TRUE(CharacterUnLocks::GetIsUnlocked(CharacterDefines::Type::Korvo));
    EXPECT_EQ(shop.Wealth(), "0 20 0");
}

TEST(PurchasesTest, NeitherRewardsNorPurchasesWithRingsWaitForConsent)
{
    GameStart game({}, [](EngineOptions& options) {
        options.settings["edition"] = "store";
        options.settings["consented"] = "no";
    });
    game.UntilMenu("landing");
    ASSERT_FALSE(LungeLegalPlugin::AccessGranted());
    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
        EXPECT_TRUE(Vendor::Instance()->RewardContent(RewardContext("GarnetRing", 50), writer));
    });
    int gold = (*PlayerState::Instance())->Rings;
    Vendor::Instance()->AttemptPurchase("RingPackS", 0, true, nullptr);
    game.loop.Frames(3);
    EXPECT_GT((*PlayerState::Instance())->Rings, gold);
    EXPECT_EQ(*Store::Asked, "") << "the app store hears of nobody before that";
}

TEST(PurchasesTest, TheShippedEditionSellsNothingForMoney)
{
    Shop shop;
    shop.Buy(Of("GarnetPackS"));
    shop.Until([&] { return DialogSystem::Instance().IsOpen(); });
    EXPECT_EQ(DialogSystem::Instance().CurrentPageID(), int32_t(DialogPageIdentifier::general_information));
    EXPECT_TRUE(Store::Requests->empty());
    DialogSystem::Instance().CloseAllPages(); // without a look at the message
    shop.Until([&] { return std::exchange(shop.answers, "") == "-"; });
    PurchaseContext advert("TurboCharge");
    advert.PayWithIncentivisedAd = true;
    shop.Buy(advert);
    EXPECT_EQ(shop.answers, "-");
}

TEST(PurchasesTest, TheAppStoreAnswersLateTwiceOrNever)
{
    Shop shop("store");
    Store::Products = {{"garnetpacks", {"$1.99", "USD"}}};
    shop.Own(0, 0);
    shop.Buy(Of("GarnetPackS"));
    ASSERT_TRUE(shop.Until([] { return Store::Requests->size() == 1; }));
    shop.Buy(Of("GarnetPackS")); // a second tap
    EXPECT_EQ(std::exchange(shop.answers, ""), "-");
    shop.loop.Frames(30);
    EXPECT_EQ(Store::Requests->size(), 1u);
    auto provide = [&](ProvideContentSource source, const std::string& identifier) {
        ProvideContent("garnetpacks", identifier, source);
        shop.loop.Frames(3);
    };
    provide(ProvideContentSource::Restored, "another one"); // granted, but not what the caller waits for
    provide(ProvideContentSource::Refunded, "one that was given back");
    EXPECT_EQ(shop.answers, "");
    EXPECT_EQ(shop.Wealth(), "0 0 25");
    for (int i = 0; i < 2; ++i) provide(ProvideContentSource::Purchase, Store::Requests->front().Identifier);
    EXPECT_EQ(shop.answers, "+");
    EXPECT_EQ(shop.Wealth(), "0 0 50");

    // A store that stays silent doesn't block the screen for ever, even while time stands still.
    DialogSystem::Instance().CloseAllPages();
    shop.loop.Frames(60);
    shop.Buy(Of("GarnetPackS"));
    ASSERT_TRUE(shop.Until([] { return Store::Requests->size() == 2; }));
    Time::SetScale(0);
    shop.Until([&] { return DialogSystem::Instance().IsOpen(); }, 12);
    EXPECT_FALSE(OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::purchase_blocker));
    EXPECT_EQ(shop.answers, "+") << "who goes on, as a run does, would hide behind the message";
    provide(ProvideContentSource::Purchase, Store::Requests->back().Identifier);
    EXPECT_EQ(shop.Wealth(), "0 0 75");
    DialogSystem::Instance().CloseCurrentPage();
    shop.UntilDialog("purchase_confirmed");
    EXPECT_EQ(shop.answers, "+-");
    DialogSystem::Instance().CloseCurrentPage();
    shop.Until([] { return DialogSystem::Instance().Empty(); });
}

// The store answers when a parent has approved it, or has not, hours later.
TEST(PurchasesTest, WhatWaitsForApprovalIsAskedForOnce)
{
    Shop shop("store");
    Store::Products = {{"garnetpacks", {"$1.99", "USD"}}};
    shop.Own(0, 0);
    auto& dialogs = DialogSystem::Instance();
    auto closeDialog = [&] {
        EXPECT_TRUE(shop.Until([&] { return dialogs.IsOpen(); }, 12)) << "nobody tells him";
        dialogs.CloseAllPages();
        shop.Until([&] { return dialogs.Empty(); });
        shop.loop.Frames(2);
    };
    auto tryTwice = [&] {
        for (int press = 0; press < 2; ++press) {
            shop.Buy(Of("GarnetPackS"));
            closeDialog();
        }
        return Store::Requests->size();
    };
    EXPECT_EQ(tryTwice(), 1u);
    auto first = Store::Requests->back().Identifier;
    ProvideContent("garnetpacks", first);
    closeDialog(); // the thanks
    EXPECT_EQ(shop.Wealth(), "0 0 25");
    EXPECT_EQ(tryTwice(), 2u) << "he wants another one";
    ProvideContent("garnetpacks", first);
    shop.loop.Frames(1);
    EXPECT_EQ(tryTwice(), 2u) << "the store has only repeated itself";
    QXEventDispatch::GenerateEvent("PaymentFailed", std::string("garnetpacks"), PaymentErrorCode::PaymentCancelled);
    EXPECT_EQ(tryTwice(), 3u) << "this time they may say yes";
    EXPECT_EQ(shop.answers, "--------");
}

TEST(PurchasesTest, AScreenThatCantBeBlockedLeavesASecondTry)
{
    TemporaryFolder content; // all but the blocker's scene
    std::filesystem::create_directory(content.Path() / "scenes");
    for (auto* folder : {"", "scenes"})
        for (auto& entry : std::filesystem::directory_iterator(std::filesystem::absolute("content") / folder))
            if (auto name = entry.path().filename(); name != "scenes" && name != "s_overlay_purchase_blocker.json")
                std::filesystem::create_symlink(entry.path(), content.Path() / folder / name);
    GameStart game({}, [&](EngineOptions& options) {
        options.settings["edition"] = "store";
        options.content = content.Path();
    });
    game.UntilMenu("landing");
    Store::Products = {{"garnetpacks", {"$1.99", "USD"}}};
    for (int attempt = 0; attempt < 2; ++attempt) {
        bool isAnswered = false;
        Vendor::Instance()->AttemptPurchase(
            "GarnetPackS", 0, true, [&](bool, PlayerStateWriter*, VendorContext&) { return isAnswered = true; });
        EXPECT_FALSE(isAnswered) << "refused";
        game.Until([&] { return isAnswered; }, 12);
        game.loop.ExpectError("There is no scene for the overlay");
    }
}

TEST(PurchasesTest, VipTimeStaysInTheCalendar)
{
    Shop shop;
    WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) {
        auto vip = VipManager::Instance();
        vip->PurchaseVipMode(720, writer);
        EXPECT_EQ(writer.PlayerState().Instance()->Tickets, 12);
        // The clock was a day ahead: nothing of what was paid is lost.
        writer.PlayerState().SetVipSubscriptionDate(QXTime::GetCurrentTime().CurrentTime.AddDays(1));
        vip->PurchaseVipMode(24, writer);
        EXPECT_EQ(writer.PlayerState().Instance()->VipDurationHours, 744);
        vip->PurchaseVipMode(std::numeric_limits<int>::max(), writer);
        EXPECT_TRUE(vip->IsVip());
        EXPECT_EQ(vip->GetExpiryTime().Ticks(), DateTime::kMaxTicks);
    });
}

TEST(PurchasesTest, VipTimeBoughtUnderAWrongDateIsntLost)
{
    TemporaryFolder folder;
    for (int year : {2031, 2026}) {
        GameStart game(folder.Path(), [&](EngineOptions& options) {
            options.clock = std::make_unique<SimulatedClock>(DateTime(year, 6, 1, 12, 0, 0, DateTime::Kind::Utc));
        });
        game.UntilMenu("landing");
        auto vip = VipManager::Instance();
        if (year == 2031)
            WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) { vip->PurchaseVipMode(10, writer); });
        EXPECT_NEAR(vip->GetRemainingVIPTimeInSeconds(), 36'000, 60) << year;
    }
}

// What was paid with money comes once, whoever's copy of the profile is played and however often the app store says so.
TEST(PurchasesTest, APaymentIsGrantedOnceOnEveryProfile)
{
    TemporaryFolder folder;
    PlayerStateDictionary servers;
    auto deliver = [](Shop& shop) {
        for (auto* identifier : {"42", ""}) // as the answer to the purchase, and to a restore
            ProvideContent("garnetpacks", identifier, ProvideContentSource::Purchase, "GPA.1-2..0");
        shop.loop.Frames(3);
        EXPECT_EQ(shop.Wealth(), "0 5 25");
    };
    {
        Shop shop("store", folder.Path());
        servers = PlayerStateManager::Instance()->CurrentDictionary();
        deliver(shop);
    }
    Shop shop("store", folder.Path());
    deliver(shop);
    auto& profiles = *PlayerStateManager::Instance();
    profiles.OnDownloadedNewState(servers, 7); // from before the purchase
    deliver(shop);
    auto pending = profiles.PlayerStateDataTransactions();
    auto paid = std::ranges::find_if(pending, [](auto& transaction) { return transaction.IapInfo.has_value(); });
    ASSERT_NE(paid, pending.end()) << "the server has to hear of it";
    EXPECT_EQ(paid->GarnetRingsPurchasedDelta, 25);
    profiles.ResetPlayerState(); // the login has found somebody new
    deliver(shop);
    profiles.OnDownloadedNewState(profiles.CurrentDictionary(), 8); // the answer to the upload was lost
    deliver(shop);
}

// Two devices differ, and the player keeps the one on which he hasn't paid.
TEST(PurchasesTest, WhatWasPaidOnTheOtherDeviceStays)
{
    Shop shop("store");
    auto& profiles = *PlayerStateManager::Instance();
    auto posted = [&](int version) { profiles.OnSeverTransactionUploadComplete(1000, version); };
    auto mine = profiles.CurrentDictionary();
    ProvideContent("garnetpacks", "42");
    ProvideContent("vipmodepaid", "43");
    shop.loop.Frames(3);
    posted(4);
    auto others = profiles.CurrentDictionary();
    profiles.OnDownloadedNewState(mine, 5);
    EXPECT_EQ(shop.Wealth(), "0 5 0");
    for (int version : {6, 7}) { // once
        profiles.OnConflict(others, version);
        profiles.ResolveConflictAcceptLocalVersion();
        EXPECT_EQ(shop.Wealth(), "0 5 25");
        EXPECT_NEAR(VipManager::Instance()->GetRemainingVIPTimeInSeconds(), 30 * 24 * 3600, 3600);
    }
    posted(8);
    for (auto& [product, payment] : {std::pair("garnetpacks", "42"), {"vipmodepaid", "43"}}) // nor by a restore
        ProvideContent(product, payment);
    shop.loop.Frames(3);
    EXPECT_EQ(shop.Wealth(), "0 5 25");
    profiles.OnConflict(mine, 9); // now he keeps the other one
    profiles.ResolveConflictAcceptServerVersion();
    EXPECT_EQ(shop.Wealth(), "0 5 25");
    EXPECT_NEAR(VipManager::Instance()->GetRemainingVIPTimeInSeconds(), 30 * 24 * 3600, 3600);
}

// Each login asks for one, also while he is paying.
TEST(PurchasesTest, ARestoreThatOvertakesTheAnswerPaysNothingTwice)
{
    Shop shop("store");
    Store::Products = {{"garnetpacks", {"$1.99", "USD"}}};
    shop.Own(0, 0);
    shop.Buy(Of("GarnetPackS"));
    ASSERT_TRUE(shop.Until([] { return Store::Requests->size() == 1; }));
    auto identifier = Store::Requests->front().Identifier;
    for (auto& [source, asked] :
         {std::pair(ProvideContentSource::Restored, std::string()), {ProvideContentSource::Purchase, identifier}}) {
        ProvideContent("garnetpacks", asked, source, "GPA.1");
        shop.loop.Frames(3);
    }
    EXPECT_EQ(shop.answers, "+");
    EXPECT_EQ(shop.Wealth(), "0 0 25");
}

TEST(PurchasesTest, AButtonNamesTheLatestPriceOfTheAppStore)
{
    Shop shop("store");
    auto product = Vendor::Instance()->GetProduct("GarnetPackS");
    for (auto* price : {"$1.99", "$2.99"}) {
        Store::Products = {{"garnetpacks", {price, "USD"}}};
        QXEventDispatch::GenerateEvent("ProductStateChanged", std::string("garnetpacks"));
        EXPECT_EQ(product->GetFormattedCost(0), price);
    }
}

// The game may be killed before the other account's profile is there.
TEST(PurchasesTest, WhatIsPaidWhileAccountsChangeIsSavedAtOnceAndGoesAlong)
{
    Shop shop("store");
    Store::Products = {{"garnetofferm", {"$4.99", "USD"}}};
    shop.Own(0, 0);
    auto other = PlayerStateManager::Instance()->CurrentDictionary();
    ServerDispatch::LoginPendingAccountChange = true;
    shop.Buy(Of("GarnetOfferM"));
    ProvideContent("garnetofferm", "from an earlier start");
    shop.loop.Frames(30);
    EXPECT_TRUE(Store::Requests->empty());
    EXPECT_EQ(shop.Wealth(), "0 0 96");
    EXPECT_TRUE(PlayerState::Instance()->Values().TargettedOfferPurchaseHistory.contains("GarnetOfferM"));
    PlayerStateManager::Instance()->OnDownloadedNewState(other, 3);
    EXPECT_EQ(shop.Wealth(), "0 0 96");
}

TEST(PurchasesTest, TheAppStoresAnswerMayComeBeforeTheGameIsThere)
{
    GameStart boot({}, [](EngineOptions& options) { options.settings["edition"] = "store"; });
    boot.loop.Frames(1);
    ProvideContent("garnetpacks", "of a game that was killed");
    boot.UntilMenu("landing");
    EXPECT_EQ(PlayerState::Instance()->Values().GarnetRingsPurchased, 25);
}

// Tickets come, or another profile, while the offer of a pack is open.
TEST(PurchasesTest, WhatWaitsIsPricedAnew)
{
    Shop shop;
    auto levels = CharacterAbilityLevels::Instance();
    auto jorrin = CharacterDefines::Type::Jorrin;
    shop.Own(5000, 20);
    auto older = PlayerStateManager::Instance()->CurrentDictionary();
    older.Edit()["CharacterStates.Item[Jorrin].UpgradableLevel"] = "5";
    shop.Own(10, 20);
    levels->UpgradeAbility(jorrin, jorrin, {}); // 400
    ASSERT_TRUE(shop.UntilDialog("currency_shortfall"));
    auto offer = *DialogSystem::Instance().CurrentPagePair()->m_data.As<Vendor::ShortfallOffer>();
    PlayerStateManager::Instance()->OnDownloadedNewState(older, 3);
    int price = levels->CalcNextAbilityLevelCost(jorrin);
    EXPECT_GT(price, 400);
    offer.answer(true);
    shop.loop.Frames(5);
    EXPECT_EQ(levels->GetUpgradableLevel(jorrin), 6);
    EXPECT_EQ((*PlayerState::Instance())->Rings, 5000 - price);
}

// What the code asks for by name must be in the shop: a purchase of an unknown product ends in silence.
TEST(PurchasesTest, BothCataloguesHaveAllThatTheCodeAsksFor)
{
    for (auto edition : {"kids", "store"}) {
        Shop shop(edition);
        using P = Vendor::ProductNames;
        std::vector<std::string> ids = {P::GoldRingProductName,
                                        P::GarnetRingProductName,
                                        P::SpriteProductName,
                                        P::SpecificSpriteProductName,
                                        P::SpriteDropProductName,
                                        P::SpriteUpgradeProductName,
                                        P::SpriteInventorySlotProductName,
                                        P::SpriteInventoryRowProductName,
                                        P::TicketProductName,
                                        P::XPProductName,
                                        P::DurableSpriteProductName,
                                        P::ConsumeableProductName,
                                        P::CharacterUpgradeName,
                                        P::ReviveProductName,
                                        P::ReviveUsedFreeReviveProductName,
                                        P::SkipMission,
                                        P::TurboCharge,
                                        P::DoubleRings};
        for (auto& member : EnumOf<CharacterDefines::Type>().Members())
            if (member.value) ids.push_back(CharacterDefines::GetProductName(CharacterDefines::Type(member.value)));
        if (edition == std::string("store"))
            ids.insert(ids.end(), {P::VIPModePaidProductName, P::VIPModePaidFirstTimeProductName});
        // What other content names: rewards of missions, boxes, days and offers.
        static const std::regex named(
            R"re("(m_productId|m_skipProductID|ProductId|m_rewardProductId)"\s*:\s*"([^"]+)")re");
        for (auto& file : std::filesystem::recursive_directory_iterator("content")) {
            if (file.path().extension() != ".json") continue;
            bool vendorsOwn = file.path().filename() == "s_vendor.json"; // its offers are of the store edition
            if (vendorsOwn && edition == std::string("kids")) continue;
            std::ifstream stream(file.path());
            std::string text{std::istreambuf_iterator<char>(stream), {}};
            for (std::sregex_iterator found(text.begin(), text.end(), named), end; found != end; ++found)
                if (edition == std::string("store") || !(*found)[2].str().starts_with("VIP"))
                    ids.push_back((*found)[2]);
        }
        for (auto& id : ids) EXPECT_TRUE(Vendor::Instance()->GetProduct(id)) << edition << ": " << id;
        if (auto offerwall = Vendor::Instance()->GetProduct("OfferwallBox"); edition == std::string("store")) {
            ASSERT_TRUE(offerwall);
            EXPECT_EQ(offerwall->PurchaseType(), VendorProduct::ProductType::Offerwall);
            EXPECT_EQ(offerwall->GetQuantityOfItem("GarnetRings"), 1) << "its quantity is what was earned there";
        }
    }
}

} // namespace
} // namespace Krell

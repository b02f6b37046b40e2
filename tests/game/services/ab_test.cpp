// A/B tests: values that the server writes into the declared fields of living objects.
#include "engine/driver/loopback_server.h"
#include "engine/files/files.h"
#include "game/foundation/game_clock.h"
#include "game/services/ab_file.h"
#include "game/store/vendor.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/vaz/phone.h"

namespace Krell {
namespace {

enum class Paint { Red, Green };
struct Offer {
    int price = 1;
    std::vector<std::string> names{"one"};
};

ENUM(Paint, Red, Green)
RECORD(Offer, price, names)

} // namespace

class Kiosk : public Component {
    TYPE(Kiosk)
public:
    void OnABOverrideSet() { ++told; }
    int told = 0;
    float speed = 1;
    bool open = false;
    Paint colour{};
    std::string title = "shop";
    std::vector<int> prices{1, 2};
    Offer offer;
    std::vector<Offer> offers = std::vector<Offer>(2);
    Vector2 place;
};
DESCRIBE(Kiosk, Component) { MEMBERS(speed, open, colour, title, prices, offer, offers, place, OnABOverrideSet) }

namespace {

struct Street { // with a shop and a second one of its kind
    Street()
    {
        auto& object = SceneObject::Create("Street");
        first = &object.Add<Kiosk>();
        second = &object.Add<Kiosk>();
        object.Add<ABTesting>();
    }
    static ABTesting::Overrides Set(const std::string& path, ABTesting::Text value, int index = 0)
    {
        return std::vector{ABTesting::ABObject{"Street", {{"Kiosk", index, {{path, value, {}, {}}}}}}};
    }
    GameLoop loop;
    Kiosk *first, *second;
};

TEST(ABTest, WritesWhatFits)
{
    Street street;
    auto& shop = *street.first;
    const struct {
        const char *path, *value;
        std::function<bool()> holds;
        int errors = 0;
        int told = 1;
    } cases[] = {
        {"speed", "1.5", [&] { return shop.speed == 1.5f; }},
        {"speed", "fast", [&] { return shop.speed == 1.5f; }, 1},
        {"open", "True", [&] { return shop.open; }},
        {"colour", "1", [&] { return shop.colour == Paint::Green; }},
        {"title", "bazaar", [&] { return shop.title == "bazaar"; }},
        {"prices[4]", "7",
         [&] {
             return shop.prices == std::vector{1, 2, 0, 0, 7};
         }},
        {"prices[-1]", "7", [&] { return shop.prices.size() == 5; }, 1},
        {"prices[65536]", "7", [&] { return shop.prices.size() == 5; }, 1},
        {"prices", "7", [&] { return shop.prices.size() == 5; }, 1},
        {"prices[x]", "7", [&] { return shop.prices.size() == 5; }, 1, 0},
        {"offer.price", "9", [&] { return shop.offer.price == 9; }},
        {"offer.names[1]", "two", [&] { return shop.offer.names.back() == "two"; }},
        {"offers[1].price", "8", [&] { return shop.offers[1].price == 8 && shop.offers[0].price == 1; }},
        {"offers[2].price", "8", [&] { return shop.offers.size() == 2; }, 1, 0},
        {"place", "1", [&] { return shop.place == Vector2(); }, 1},
        {"place.x", "1", [&] { return shop.place == Vector2(); }, 0, 0},
        {"nothing", "1", [] { return true; }, 0, 0},
    };
    for (auto& [path, value, holds, errors, told] : cases) {
        shop.told = 0;
        ABTesting::SetOverrides(Street::Set(path, value));
        EXPECT_TRUE(holds()) << path << " = " << value;
        EXPECT_EQ(street.loop.errors.size(), size_t(errors)) << path << " = " << value;
        EXPECT_EQ(shop.told, told) << path << " = " << value;
        street.loop.errors.clear();
    }
    ABTesting::SetOverrides(Street::Set("title", "kiosk", 1));
    EXPECT_EQ(street.second->title, "kiosk");
    ABTesting::SetOverrides(Street::Set("title", {}, 1));
    EXPECT_EQ(street.second->title, "");

    auto snapshot = shop.Get<ABTesting>()->SnapshotAllFields();
    auto* values = snapshot.FindComponent("Kiosk", 0);
    ASSERT_TRUE(values);
    EXPECT_EQ(values->FindProperty("prices[4]")->m_value, "7");
    EXPECT_EQ(values->FindProperty("offers[1].price")->m_value, "8");
    EXPECT_EQ(values->FindProperty("colour")->m_value, "1");
}

TEST(ABTest, TakesAnObjectAway)
{
    Street street;
    auto object = Ref(&street.first->Owner());
    ABTesting::SetOverrides(std::vector{
        ABTesting::ABObject{"Street", {{"ABSceneObjectDestroyer", 0, {{"m_destroySceneObject", "True", {}, {}}}}}}});
    street.loop.Frames(2);
    EXPECT_FALSE(object);
}

// In the store edition, with the group's file on a server.
struct Tested : GameStart {
    explicit Tested(const std::filesystem::path& folder = {}, const char* edition = "store")
        : GameStart(folder, [=](EngineOptions& options) { options.settings["edition"] = edition; })
    {
        UntilMenu("landing");
        auto& object = SceneObject::Create("Street");
        shop = &object.Add<Kiosk>();
        object.Add<ABTesting>();
    }
    void Fetch(const std::string& address, const std::string& group = "group a")
    {
        auto updater = ABFileUpdater::Instance();
        auto fetching = updater->StartRoutine(updater->RequestFileFromServer(address, group));
        Until([=] { return !fetching; });
    }
    Kiosk* shop;
};

TEST(ABTest, KeepsTheFileForTheNextStart)
{
    TemporaryFolder folder;
    std::string asked, answer;
    LoopbackServer server([&](const std::string& request) {
        asked = request.substr(0, request.find('\r'));
        return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(answer.size()) + "\r\n\r\n" + answer;
    });
    auto encipher = [](const std::string& text) {
        auto file = ABFileParser::EncryptABTest(text);
        return std::string(file.begin(), file.end());
    };
    {
        Tested game(folder.Path());
        QXTime::UpdateTimeFromTrustedSource(QXTime::GetUnixTimestampMilliseconds(), true); // now it runs
        auto soon = (QXTime::GetCurrentTime().CurrentTime + TimeSpan(0, 2, 0)).ToText(QXTime::QXDateTimeStringFormat);
        answer = encipher(R"({"Street": {"a": {"component_type": "Kiosk", "component_index": 0,
            "title": {"value": "sale", "endTime": ")" +
                          soon + R"(", "expiredValue": "over"}}}})");
        game.Fetch(server.Address("/tests/"));
        EXPECT_EQ(asked, "GET /tests/group%20a.json HTTP/1.1");
        EXPECT_EQ(game.shop->title, "sale");
        EXPECT_TRUE(*ABFileUpdater::IsUpToDate);
        game.loop.Frames(1300, 0.1);
        EXPECT_EQ(game.shop->title, "over");
    }
    {
        Tested game(folder.Path());
        game.Fetch("http://localhost:1/");
        EXPECT_NE(game.shop->title, "shop") << "the kept file";
        EXPECT_FALSE(*ABFileUpdater::IsUpToDate);
        game.shop->title = "shop";
        answer = encipher(
            R"({"Street": {"a": {"component_type": "Kiosk", "component_index": 2.0, "title": {"value": "x"}}}})");
        game.Fetch(server.Address("/"));
        EXPECT_EQ(game.shop->title, "shop") << "a file counts as a whole or not at all";
        EXPECT_EQ(game.loop.errors.size(), 1u);
        game.loop.errors.clear();
    }
    asked = "";
    Tested game({}, "kids");
    game.Fetch(server.Address("/"));
    EXPECT_EQ(asked, "");
}

TEST(ABTest, ChangesNoPriceWhileThePlayerLooksAtIt)
{
    Tested game;
    auto file = ABFileParser::EncryptABTest(
        R"({"Street": {"a": {"component_type": "Kiosk", "component_index": 0, "title": {"value": "sale"}}}})");
    ASSERT_TRUE(Files::WriteAtomic(Files::Persistent() / ABFileUpdater::FileName, file));
    auto& menus = MenuSystem::Instance();
    menus.MoveToPage(MenuPageIdentifier::characterselect);
    game.UntilMenu("characterselect");
    auto updater = ABFileUpdater::Instance();
    updater->StartRoutine(updater->RequestFileFromServer("", ""));
    game.loop.Frames(60);
    EXPECT_EQ(game.shop->title, "shop");
    menus.CloseCurrent(true);
    game.UntilMenu("landing");
    game.loop.Frames(2);
    EXPECT_EQ(game.shop->title, "sale");
}

// The tests of tools/standin, whose players take turns.
TEST(ABTest, EverySecondPlayerFindsACheaperRunnerAndNoPromotion)
{
    GameServer server;
    server.Lock()->Fill();
    auto play = [&] {
        Phone phone(server);
        phone.UntilMenu("landing");
        phone.Until([] { return *ABFileUpdater::IsUpToDate; }, 30);
        phone.loop.Frames(2);
        return std::pair(Vendor::Instance()->GetProduct("CharacterKorvo")->GetRawCostValue(0),
                         bool(MenuSystem::Instance().CurrentPage()->Owner().FindBelow("Promotion")));
    };
    EXPECT_EQ((std::set{play(), play()}), (std::set{std::pair(15, false), std::pair(30, true)}));
}

} // namespace
} // namespace Krell

// Message exchanges, and payloads that take what was received.
#include "game/core/message_exchange.h"
#include "game/core/payload.h"
#include "tests/engine/game_loop.h"

namespace Ostrel {
namespace {

using Story = std::vector<std::string>;

struct MessagesTest : testing::Test {
    // Makes a subscriber for any numbers that notes what with each argument after it: loud and 3
    // give "loud 3", and a float comes with the six decimals of std::to_string.
    auto Tell(std::string what)
    {
        return [this, what](auto... arguments) { story.push_back((what + ... + (" " + std::to_string(arguments)))); };
    }
    // Empties the story, so that each check sees only what was told since the last.
    Story Told() { return std::exchange(story, {}); }
    GameLoop loop;
    Story story;
};

class Dog : public Object {
    TYPE(Dog)
public:
    void OnBang(int) {}
};
DESCRIBE(Dog) { MEMBERS(OnBang) }

TEST_F(MessagesTest, TheArgumentsChooseTheSubscribers)
{
    MessageExchange<std::string> exchange;
    auto silent = exchange.SubscribeToMessage("bang", Callback<>(Tell("silent")));
    auto loud = exchange.SubscribeToMessage("bang", Callback<int>(Tell("loud")));
    // The same callback is now held twice and so called twice; UnsubscribeFromMessage below takes
    // off one of the two.
    exchange.SubscribeToMessage("bang", loud);
    exchange.PublishMessage("bang", 3);
    exchange.PublishMessage("miss", 4);
    exchange.PublishMessage("bang");
    EXPECT_EQ(Told(), (Story{"loud 3", "loud 3", "silent"}));
    EXPECT_TRUE(exchange.UnsubscribeFromMessage("bang", loud));
    exchange.PublishMessage("bang", 5);
    EXPECT_EQ(Told(), (Story{"loud 5"}));

    exchange.SubscribeToMessage("say", Callback<std::string>([this](std::string text) { story.push_back(text); }));
    exchange.PublishMessage("say", "text");
    EXPECT_EQ(Told(), (Story{"text"}));
    exchange.PublishMessage("miss", int64_t(5));
    // An int64_t is not converted to int: bang has subscribers, but none for this type, and that
    // is reported as an error.
    exchange.PublishMessage("bang", int64_t(5)); // they wait for an int
    loop.ExpectError("all its subscribers take other types");

    auto kept = exchange.GetExchangeHandle<int>("bang");
    // Shutdown drops the subscriptions and makes a handle taken earlier invalid. The exchange
    // itself goes on with new subscriptions, which is why 7 is heard and 6 is not.
    ProcessManager::ProcessSystemAction(SystemAction::Shutdown);
    EXPECT_FALSE(kept->Valid());
    Dog dog;
    kept->SubscribeToMessage(Callback<int>(&dog, &Dog::OnBang));
    loop.ExpectError("Method: OnBang Target: Ostrel.Dog");
    exchange.PublishMessage("bang", 6);
    exchange.SubscribeToMessage("bang", loud);
    exchange.PublishMessage("bang", 7);
    EXPECT_EQ(Told(), (Story{"loud 7"}));

    MessageExchangeStruct byType;
    byType.SubscribeToMessage(Callback<float>(Tell("float")));
    byType.PublishMessage(1);
    // Without an argument the subscriber gets a zero; the int published above reaches no float
    // subscriber.
    byType.PublishMessage<float>();
    EXPECT_EQ(Told(), (Story{"float 0.000000"}));
}

TEST_F(MessagesTest, ASubscriberMayAskForOneValue)
{
    MessageExchangeBoundCallbackArg<int> exchange;
    auto bound = exchange.SubscribeToMessage(1, 5, Callback<int>(Tell("five")));
    exchange.SubscribeToMessage(1, Callback<int>([this, &exchange, tell = Tell("any")](int n) {
                                    tell(n);
                                    if (n == 5)
                                        exchange.PublishMessage(
                                            1, 6); // inside: the outer one goes on to its own subscribers
                                }));
    // This tells the unbound subscriber first, which publishes 6 from inside; 6 reaches it again
    // but not the one bound to 5. Then the outer call goes on to the bound one. The next
    // publication, limited to Bound, adds only the last entry.
    exchange.PublishMessage(1, 5);
    exchange.PublishMessage(1, 5, MessageBroadcastType::Bound);
    EXPECT_EQ(Told(), (Story{"any 5", "any 6", "five 5", "five 5"}));
    EXPECT_TRUE(exchange.UnsubscribeFromMessage(1, bound));
    EXPECT_FALSE(exchange.UnsubscribeFromMessage(1, bound));
}

TEST_F(MessagesTest, APublicationEndsOnce)
{
    MessageExchangeWithCompletion<int> exchange;
    std::vector<MessageCompleted> reports;
    auto done = [this] { story.push_back("done"); };
    exchange.PublishMessage<int>(1, 9, done);
    EXPECT_EQ(Told(), (Story{"done"})) << "nobody to wait for";

    for (int i = 0; i < 2; ++i)
        exchange.SubscribeToMessage<int>(1, [&](int, MessageCompleted completed) { reports.push_back(completed); });
    // Both subscribers have to report before done is called; one report is not enough.
    exchange.PublishMessage<int>(1, 9, done);
    reports[0]();
    EXPECT_EQ(Told(), Story());
    reports[1]();
    EXPECT_EQ(Told(), (Story{"done"}));

    reports.clear();
    // A waiting time of 0 calls done at once, and still both subscribers are told and leave their
    // reports.
    exchange.PublishMessage<int>(1, 9, done, 0);
    EXPECT_EQ(Told(), (Story{"done"})) << "without waiting";
    exchange.PublishMessage<int>(1, 9, done, 50);
    // Entries 0 and 1 belong to the publication before. Those of the new one are 2 and 3 and are
    // never called, so only its time of 50 ends it, after the second frame and by the fifth.
    reports[0]();
    reports[1](); // too late: its record serves the new publication
    loop.Frames(2);
    EXPECT_EQ(Told(), Story());
    loop.Frames(3);
    EXPECT_EQ(Told(), (Story{"done"}));
    exchange.PublishMessage<int>(1, 9, done, 10);
    // Shutdown discards the waiting publication without calling done.
    ProcessManager::ProcessSystemAction(SystemAction::Shutdown);
    loop.Frames(3);
    EXPECT_EQ(Told(), Story());
}

struct Worker : Object {
    TYPE(Worker)
public:
    MessageExchangeWithCompletion<int>* exchange = nullptr;
    void Once(MessageCompleted completed)
    {
        // Leaves while the publication is still being handed out. The callback is built anew here,
        // so it is matched by object and method.
        exchange->UnsubscribeFromMessage<>(1, {this, &Worker::Once});
        completed();
    }
};
DESCRIBE(Worker) {}

TEST_F(MessagesTest, WhoeverLeavesOrIsGoneHoldsNoPublicationUp)
{
    MessageExchangeWithCompletion<int> exchange;
    Worker first;
    first.exchange = &exchange;
    auto gone = std::make_unique<Worker>();
    exchange.SubscribeToMessage<>(1, {&first, &Worker::Once});
    exchange.SubscribeToMessage<>(1, {gone.get(), &Worker::Once});
    exchange.SubscribeToMessage<>(1, [this](MessageCompleted completed) {
        story.push_back("last");
        completed();
    });
    // Destroyed while still subscribed: the publication must neither call it nor wait for its
    // report, or done would never come.
    gone.reset();
    exchange.PublishMessage<>(1, [this] { story.push_back("done"); });
    EXPECT_EQ(Told(), (Story{"last", "done"}));
}

// --- payloads -------------------------------------------------------------------------------------------------------

class News : public PayloadJSON {
    TYPE(News)
public:
    std::string GetIdentifier() const override { return "news"; }
    void UpdateData(const IJsonObject* data) override
    {
        if (auto* table = dynamic_cast<const JSONHashtable*>(data)) TryGetStringArray(*table, "lines", lines);
    }
    std::vector<std::string> lines;
};
DESCRIBE(News, PayloadJSON) {}
class Offer : public PayloadJSON {
    TYPE(Offer)
public:
    std::string GetIdentifier() const override { return "offer"; }
    void UpdateData(const IJsonObject* data) override { price = JSONHelper::ConvertToType(data, 0); }
    int price = 0;
};
DESCRIBE(Offer, PayloadJSON) {}
// The described members say where payloads go: news holds one object, offers gathers several.
// isOpen lets the test hold updates back.
class Shop : public PayloadPopulator {
    TYPE(Shop)
public:
    bool IsSafePointToUpdateProperties() override { return isOpen; }
    Asset<News> news;
    std::vector<Asset<Offer>> offers;
    bool isOpen = false;
};
DESCRIBE(Shop, PayloadPopulator) { MEMBERS(news, offers) }

TEST_F(MessagesTest, PayloadsTakeTheirDataWhenTheOwnerAllows)
{
    Shop shop;
    auto data = [](int price) {
        auto table = JSONHashtable::Create();
        table->Add("offer", price);
        table->Add("nobody", 1);
        auto news = JSONHashtable::Create();
        auto lines = JSONArray::Create(std::vector<std::string>{"hello"});
        // A number among the texts: it is reported and left out, and hello is still taken.
        lines->Add(JSONLong::Create(1));
        news->Add("lines", std::move(lines));
        table->Add("news", std::move(news));
        return table;
    };
    shop.UpdateProperties(data(1), PayloadReaderJSON(), [this] { story.push_back("first"); });
    // Replaces the update that is still waiting, so first is never told and the price becomes 2,
    // not 1.
    shop.UpdateProperties(data(2), PayloadReaderJSON(), [this] { story.push_back("second"); });
    loop.Frames(2);
    EXPECT_TRUE(shop.offers.empty());
    shop.isOpen = true;
    loop.Frames(1);
    EXPECT_EQ(Told(), (Story{"second"}));
    ASSERT_EQ(shop.offers.size(), 1u);
    EXPECT_EQ(shop.offers[0]->price, 2);
    EXPECT_EQ(shop.news->lines, (std::vector<std::string>{"hello"}));
    loop.ExpectError("Failed to convert Ostrel::JSONLong to a string entry from a received JSONArray.");

    auto news = shop.news;
    shop.UpdateProperty({"offer", JSONLong::Create(3)}, PayloadReaderJSON());
    EXPECT_EQ(shop.offers.size(), 2u) << "allowed: at once";
    // This update, with true as its last argument, begins the list again: the two offers give way
    // to one, whereas UpdateProperty above added to the list.
    shop.UpdateProperties(data(4), PayloadReaderJSON(), {}, true);
    loop.ExpectError("Failed to convert");
    EXPECT_EQ(shop.offers.size(), 1u);
    EXPECT_EQ(shop.news, news) << "the same object takes every update";
}

} // namespace
} // namespace Ostrel

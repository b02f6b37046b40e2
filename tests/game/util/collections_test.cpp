#include "game/util/collections.h"
#include "game/util/dictionary_with_new.h"
#include <gmock/gmock.h>

namespace Krell {

using testing::ElementsAre;
using List = std::vector<int>;

TEST(Collections, SearchesSortedLists)
{
    List odd{1, 3, 5};
    struct {
        int value, index, closest, closestUp;
    } cases[] = {{0, ~0, 1, 1}, {3, 1, 3, 3}, {4, ~2, 3, 5}, {6, ~3, 5, 5}};
    for (auto& c : cases) {
        EXPECT_EQ(ReadOnlyListExtensions::BinarySearch(odd, c.value), c.index) << c.value;
        EXPECT_EQ(ReadOnlyListExtensions::BinarySearchClosest(odd, c.value), c.closest) << c.value;
        EXPECT_EQ(ReadOnlyListExtensions::BinarySearchClosest(odd, c.value, true), c.closestUp) << c.value;
    }
    auto distance = [](int a, int b) { return a - b; };
    EXPECT_EQ(ReadOnlyListExtensions::BinarySearchClosest(List{0, 10}, 7, distance), 10);
    EXPECT_EQ(ReadOnlyListExtensions::BinarySearch(List(), 1), -1);
    EXPECT_THROW(ReadOnlyListExtensions::BinarySearchClosest(List(), 1), std::out_of_range);
}

TEST(Collections, PicksTheBestMatch)
{
    auto score = [](int value) { return value; };
    EXPECT_EQ(CollectionUtils::BestMatch(List{5, -3, 3}, score), -3);
    EXPECT_EQ(CollectionUtils::BestMatch(List{1, INT_MIN}, score), INT_MIN);
    EXPECT_EQ(CollectionUtils::BestMatch(List{INT_MAX, -INT_MAX}, score), 0);
}

TEST(Collections, ShufflesKeepEveryElement)
{
    List list{1, 2, 3, 4, 5, 6, 7, 8};
    engine::RandomGenerator random(7);
    ListExtensions::Shuffle(list, random);
    EXPECT_THAT(list, testing::Not(ElementsAre(1, 2, 3, 4, 5, 6, 7, 8)));
    EXPECT_THAT(list, testing::UnorderedElementsAre(1, 2, 3, 4, 5, 6, 7, 8));
}

TEST(Collections, CompareAndHashNestedLists)
{
    using Nested = std::vector<List>;
    EXPECT_TRUE(IEnumerableExtensions::EqualsDeep(Nested{{1}, {2, 3}}, Nested{{1}, {2, 3}}));
    EXPECT_FALSE(IEnumerableExtensions::EqualsDeep(List{1, 2}, List{1, 2, 3}));
    EXPECT_EQ(IEnumerableExtensions::GetHashCodeDeep(List()), 541);
    EXPECT_EQ(IEnumerableExtensions::GetHashCodeDeep(std::vector<int*>{nullptr}), 214777);
    EXPECT_NE(IEnumerableExtensions::GetHashCodeDeep(Nested{{1}, {2, 3}}),
              IEnumerableExtensions::GetHashCodeDeep(Nested{{1}, {3, 2}}));

    std::vector<std::optional<std::string>> texts{"a", std::nullopt, "b"};
    EXPECT_EQ(IEnumerableExtensions::Join(texts, ",", "-"), "a,-,b");
    std::string buffer = "kept";
    EXPECT_EQ(IEnumerableExtensions::Join(List(), ",", "", &buffer), "");
    EXPECT_EQ(buffer, "kept");
}

TEST(Collections, ConvertsAllOrNothing)
{
    std::vector<std::string> texts{"1", " 2 ", "-3"};
    EXPECT_THAT(ArrayExtensions::Convert<int>(texts), ElementsAre(1, 2, -3));
    EXPECT_THAT(ArrayExtensions::Convert<std::string>(std::vector<double>{0.5, 2}), ElementsAre("0.5", "2"));
    EXPECT_THAT(ArrayExtensions::Convert<int>(std::vector<double>{0.5, 1.5, -2.6}), ElementsAre(0, 2, -3));
    texts.push_back("x");
    EXPECT_EQ(ArrayExtensions::TryConvert<int>(texts), std::nullopt);
    EXPECT_EQ(ArrayExtensions::TryConvert<int8_t>(List{1, 200}), std::nullopt);
    EXPECT_EQ(ArrayExtensions::TryConvert<int>(std::vector<double>{2147483648.0}), std::nullopt);
}

TEST(Collections, AnswerForWhatIsMissing)
{
    DictionaryWithNew<std::string, List> map;
    map["a"].push_back(1);
    List* value = nullptr;
    EXPECT_TRUE(map.TryGetValue("b", value) && value->empty() && map.size() == 2);
    EXPECT_THROW(map.Add("a", {}), std::invalid_argument);

    List list{1};
    EXPECT_TRUE(ListExtensions::AddUniqueFromRange(list, List{1, 2, 2}));
    EXPECT_THAT(list, ElementsAre(1, 2));
    EXPECT_EQ(ListExtensions::TryGetIndex(list, -1), std::nullopt);
    EXPECT_EQ(ListExtensions::LastOrDefault(List()), 0);
    EXPECT_THROW(ListExtensions::First(*value), std::out_of_range);
    EXPECT_FALSE(ReadOnlyListExtensions::Exists(list, std::function<bool(int)>()));

    std::vector<std::string> errors;
    auto listening = engine::Log::Subscribe([&](auto& message) { errors.push_back(message.text); });
    CollectionExtensions::AddRange(list, static_cast<const List*>(nullptr));
    EXPECT_THAT(errors, ElementsAre("Provided range to add is null."));
    EXPECT_THAT(list, ElementsAre(1, 2));

    std::queue<int> queue;
    QueueExtensions::Enqueue(queue, false, 1);
    EXPECT_EQ(QueueExtensions::TryDequeue(queue), std::nullopt);
    std::list<int> linked{1, 2, 3};
    List reversed;
    for (auto node : LinkedListExtensions::NodesReverse(linked)) reversed.push_back(*node);
    EXPECT_THAT(reversed, ElementsAre(3, 2, 1));
}

} // namespace Krell

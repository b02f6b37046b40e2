// Searching and arranging scene objects, rectangles, paths and files.
#include "engine/files/files.h"
#include "game/core/output.h"
#include "game/foundation/scene_helpers.h"
#include "game/foundation/utilities.h"
#include "game/util/file_utilities.h"
#include "game/util/rect_extensions.h"
#include "tests/engine/game_loop.h"

namespace Ostrel {
namespace {

class Lamp : public Component {
    TYPE(Lamp)
public:
    int m_watts = 0;
};
DESCRIBE(Lamp, Component) { MEMBERS(m_watts) }
class Lantern : public Component {
    TYPE(Lantern)
public:
    int m_watts = 0, m_candles = 0;
};
DESCRIBE(Lantern, Component) { MEMBERS(m_watts, m_candles) }

struct ObjectToolsTest : testing::Test {
    static std::string Names(const std::vector<Ref<SceneObject>>& objects)
    {
        std::string names;
        for (auto& object : objects) names += (object ? object->Name() : "none") + " ";
        return names;
    }
    static std::string Children(const SceneObject& object)
    {
        std::string names;
        for (auto& child : object.Children()) names += child->Name() + " ";
        return names;
    }
    GameLoop loop;
    // Root ( B ( B1 ), A ( A1, A2 ) )
    SceneObject& root = SceneObject::Create("Root");
    SceneObject &b = SceneObject::Create("B", &root), &a = SceneObject::Create("A", &root);
    SceneObject &b1 = SceneObject::Create("B1", &b), &a1 = SceneObject::Create("A1", &a),
                &a2 = SceneObject::Create("A2", &a);
};

TEST_F(ObjectToolsTest, SearchesDifferInWhereTheyLook)
{
    auto& top = root.Add<Lamp>();
    auto& low = a1.Add<Lamp>();
    EXPECT_FALSE(ObjectUtils::GetComponentInParent<Lamp>(root)) << "itself doesn't count";
    EXPECT_EQ(ObjectUtils::GetComponentInParent<Lamp>(a1), &top);
    EXPECT_EQ(ObjectUtils::FindComponentInTree<Lamp>(a), &low);
    EXPECT_EQ(ObjectUtils::FindComponentInTree<Lamp>(b1), &top);
    a1.SetActive(false);
    EXPECT_EQ(ObjectUtils::FindComponentInTree<Lamp>(a), &low);
    EXPECT_EQ(Krell::Utilities::FindComponentInTree<Lamp>(a), &top) << "the game leaves inactive ones out";
    EXPECT_EQ(ObjectUtils::FindObjectsOfType<Lamp>().size(), 1u);
    EXPECT_EQ(ObjectUtils::FindObjectsOfType<Lamp>(true).size(), 2u);
    EXPECT_TRUE(ObjectUtils::GetComponentsInChildrenNonRecursive<Lamp>(a, false).empty());
    EXPECT_EQ(ObjectUtils::GetComponentsInChildrenNonRecursive<Lamp>(a, true).size(), 1u);
    EXPECT_EQ(ObjectUtils::FindByName<Lamp>("A1"), &low);
    EXPECT_EQ(ObjectUtils::FindInChildren(root, "A2"), &a2);
    EXPECT_EQ(ObjectUtils::GetSceneObjectPath(a2), "Root/A/A2");
    EXPECT_EQ(TransformUtils::GetParentsSceneHierarchy(a2), "Root/A/");

    EXPECT_TRUE(ObjectUtils::EnsureComponent<Lamp>(b));
    EXPECT_FALSE(ObjectUtils::EnsureComponent<Lamp>(b));
    low.m_watts = 40;
    EXPECT_EQ(ObjectUtils::CopyComponent(low, b1)->m_watts, 40);
    Lantern& lantern = b1.Add<Lantern>();
    lantern.m_candles = 2;
    Krell::Utilities::ShallowCopy_Slow(low, lantern);
    EXPECT_EQ(lantern.m_watts, 40);
    EXPECT_EQ(lantern.m_candles, 2);
    Krell::Utilities::DeepCopy_Slow(low, top);
    EXPECT_EQ(top.m_watts, 40);
    auto& spawned = ObjectUtils::SpawnTemplate(low, Vector3(1, 2, 3), Quaternion(), &b);
    EXPECT_EQ(spawned.m_watts, 40);
    EXPECT_EQ(spawned.Owner().Position(), Vector3(1, 2, 3));
}

TEST_F(ObjectToolsTest, ArrangingChildren)
{
    std::vector<Ref<SceneObject>> found;
    ObjectUtils::GetAllChildren_LeafFirst(root, found);
    EXPECT_EQ(Names(found), "B1 B A1 A2 A ");
    std::ranges::sort(found, [](auto& x, auto& y) { return ObjectUtils::SceneObjectsHierarchySort(*x, *y) < 0; });
    EXPECT_EQ(Names(found), "B B1 A A1 A2 ");
    found.clear();
    b.SetActive(false);
    auto collect = [&](SceneObject& object) { found.push_back(&object); };
    ObjectUtils::ActionForEachChildAtDepth(root, collect, 1, true);
    EXPECT_EQ(Names(found), "A1 A2 ");
    ObjectUtils::SortChildrenByName(root);
    EXPECT_EQ(Children(root), "A B ");

    ObjectUtils::SetLayerRecursively(root, "Nowhere");
    EXPECT_EQ(a2.Layer(), 0);
    ObjectUtils::SetLayerRecursively(root, "UI");
    EXPECT_EQ(a2.Layer(), 1);
    uint32_t mask = 0;
    LayerMaskExtensions::AddLayer(mask, 33);
    EXPECT_TRUE(LayerMaskExtensions::IncludesLayer(mask, a2));

    EXPECT_TRUE(TransformUtils::IsParentOf(&root, &a2));
    EXPECT_FALSE(TransformUtils::IsParentOf(&a2, &a2));
    root.SetLocalScale({2, 2, 2});
    TransformUtils::ParentAndRetainLocalTransform(a2, nullptr);
    EXPECT_EQ(a2.LocalScale(), Vector3::One());
    root.SetLocalScale({});
    EXPECT_TRUE(TransformUtils::HasZeroScale(a1));
    EXPECT_FALSE(TransformUtils::HasZeroScale(a2));

    ObjectUtils::DestroyChildren(root);
    EXPECT_EQ(root.ChildCount(), 2) << "until the end of the frame";
    loop.Frames(1);
    EXPECT_EQ(root.ChildCount(), 0);
}

TEST_F(ObjectToolsTest, RectanglesOfTheCanvas)
{
    auto& rect = a.MakeRect();
    rect.SetSize({100, 50});
    EXPECT_EQ(RectTransformExtensions::GetPointOnRectEdge(a, {1, 1}), Vector3(50, 25, 0));
    EXPECT_EQ(RectTransformExtensions::GetPointOnRectEdge(a, {0, 0.1f}), Vector3(0, 25, 0));
    EXPECT_EQ(RectTransformExtensions::GetPointOnRectEdge(a, {}), Vector3());
    a1.MakeRect().SetSize({10, 200});
    EXPECT_EQ(TransformUtils::CalculateBoundingRect(a), (Rect{-50, -100, 100, 200}));
    std::vector<Ref<SceneObject>> children;
    RectTransformExtensions::GetImmediateChildren(a, children);
    EXPECT_EQ(Names(children), "A1 none ");

    auto facts = Device();
    facts.screenWidth = 960;
    facts.screenHeight = 540;
    SetDevice(facts);
    auto& scaler = b.Add<CanvasScaler>();
    scaler.referenceResolution = {1920, 540};
    using Mode = CanvasScaler::Mode;
    for (auto [mode, match, factor] : {std::tuple(Mode::Expand, 0.f, 2.f),
                                       {Mode::Shrink, 0.f, 1.f},
                                       {Mode::MatchWidthOrHeight, 0.f, 2.f},
                                       {Mode::MatchWidthOrHeight, 2.f, 1.f}}) {
        scaler.mode = mode;
        scaler.match = match;
        EXPECT_FLOAT_EQ(CanvasScalerExtensions::GetInvertedScaleFactor(&scaler), factor);
    }
    scaler.mode = Mode(5);
    EXPECT_EQ(CanvasScalerExtensions::GetInvertedScaleFactor(&scaler), -1);
    loop.ExpectError("Screen match mode 5 is not supported yet.");

    auto& view = b.Add<ScrollView>();
    b.MakeRect().SetSize({100, 100});
    view.content = &b1;
    b1.MakeRect().SetSize({300, 300});
    view.SetPosition({0.5f, 0.5f});
    ScrollRectExtensions::ResetScroll(&view);
    EXPECT_NEAR(view.Position().x, 0.5f, 1e-5) << "it scrolls only up and down";
    EXPECT_NEAR(view.Position().y, 1, 1e-5);
}

TEST_F(ObjectToolsTest, PickingWhatStandsUnderAPointOfTheScreen)
{
    auto& camera = SceneObject::Create("Camera").Add<Camera>();
    for (auto [object, z] : {std::pair(&a, 10.f), {&b, 5.f}, {&a1, 3.f}}) {
        object->SetPosition({0, 0, z});
        object->Add<SphereCollider>();
    }
    a1.SetPosition({9, 0, 3});
    a.SetTag("Player");
    loop.Frames(1);
    Vector2 middle(float(Device().screenWidth) / 2, float(Device().screenHeight) / 2);
    EXPECT_EQ(PhysicsUtilities::ProjectScreenPointToSceneObject(camera, middle), &b);
    EXPECT_EQ(PhysicsUtilities::ProjectScreenPointToSceneObject(camera, middle, "Player"), &a);
    EXPECT_FALSE(PhysicsUtilities::ProjectScreenPointToSceneObject(camera, {0, 0}));
}

TEST(RectExtensionsTest, FarEdgesDontBelongToARectangle)
{
    using namespace RectExtensions;
    constexpr Rect box{0, 0, 10, 10};
    EXPECT_FALSE(Contains(box, box));
    EXPECT_FALSE(ContainsPartial(box, Scale(box, 2))) << "only corners count";
    EXPECT_EQ(Scale(box, 2), (Rect{-5, -5, 20, 20}));
    EXPECT_EQ(Scale(box, Vector2(2, 4)), (Rect{-1, -2, 12, 14}));
    EXPECT_EQ(ProjectToEdge(box, {5, 5}, {15, 5}), Vector2(10, 5));
    EXPECT_EQ(ProjectToEdge(box, {5, 5}, {6, 7}), Vector2(6, 7));
    EXPECT_EQ(ClampToEdge(box, {-3, 12}), Vector2(0, 10));
    Rect clamped{-5, 2, 30, 3};
    Clamp(clamped, 0, 10, 0, 4);
    EXPECT_EQ(clamped, (Rect{0, 2, 10, 2}));
}

TEST_F(ObjectToolsTest, PathsAndFiles)
{
    const char* differences[][3] = {
        {"a/b/c/", "a/b/d/e", "../d/e"}, {"a/b/", "a/b/c", "c"}, {"a/b/", "a/b/", ""}, {"x/", "y/", "y/"},
        {"A/B/", "a/b/c", "c"},          {"", "a", "a"},         {"a/b", "a/", "./"}};
    for (auto& [from, to, expected] : differences)
        EXPECT_EQ(ResourceUtils::GetPathDifference(from, to), expected) << from << " to " << to;
    EXPECT_EQ(ResourceUtils::CombinePaths("a", "b"), "a/b");
    EXPECT_EQ(ResourceUtils::CombinePaths("a/", "b"), "a/b");
    EXPECT_EQ(ResourceUtils::CombinePaths("", "b"), "b");
    std::string path, name;
    for (auto& [full, expected] : std::map<std::string, std::string>{{"a/b/c", "a/b|c"}, {"/c", "|/c"}, {"c", "|c"}}) {
        ResourceUtils::SplitPathAndName(full, path, name);
        EXPECT_EQ(path + "|" + name, expected);
    }
    EXPECT_EQ(FileUtilities::GetPathWithLocalFileUri("/data/x"), "file:///data/x");
    EXPECT_EQ(FileUtilities::GetPathWithLocalFileUri("C:/x"), "file:///C:/x");

    auto file = (Files::Persistent() / "lines").string();
    std::vector<std::string> lines{"a", "b"};
    FileUtilities::WriteAllLinesWithoutFinalNewLine(file, &lines);
    EXPECT_EQ(Files::ReadText(file), "a\nb");
    FileUtilities::WriteAllLinesWithoutFinalNewLine("", &lines);
    FileUtilities::WriteAllLinesWithoutFinalNewLine(file, nullptr);
    loop.ExpectError("No path to write all lines to.");
    loop.ExpectError("No lines to write at path '" + file + "'.");
}

TEST_F(ObjectToolsTest, GameUtilities)
{
    using namespace Krell;
    EXPECT_EQ(Utilities::CalculateFreeAmount(2, 100, 10), 80);
    EXPECT_EQ(Utilities::ToUnixTime(Utilities::FromUnixTime(0)), 0);
    for (auto [ticks, milliseconds] :
         std::map<int64_t, int64_t>{{15000, 2}, {25000, 2}, {25001, 3}, {-5000, 0}, {-15000, -2}})
        EXPECT_EQ(Utilities::ToUnixTime(DateTime(DateTime::kUnixTicks + ticks)), milliseconds) << ticks;
    for (auto& [name, words] : std::map<std::string, std::string>{{"m_maxSpeed", "Max Speed"},
                                                                  {"s_bestScore", "Best Score"},
                                                                  {"maxSpeed", "max Speed"},
                                                                  {"_x", "X"},
                                                                  {"m_", "m_"}})
        EXPECT_EQ(Utilities::FormatVariableName(name), words);

    // In the kids' edition.
    loop.content.Write("scenes/help.json", R"({"objects": [
        {"name": "android", "components": [{"type": "PlatformSpecificEnabler"}]},
        {"name": "not android", "components": [{"type": "PlatformSpecificEnabler", "m_enabled": false}]},
        {"name": "kids", "components": [{"type": "PlatformSpecificEnabler", "m_platform": "iOS, VuzuzeVadirivi"}]},
        {"name": "keys", "components": [{"type": "KeyboardSpecificEnabler"}]},
        {"name": "no keys", "components": [{"type": "KeyboardSpecificEnabler", "m_enabled": false}]},
        {"name": "short", "components": [{"type": "DestroyAfterTime", "m_delayBeforeDestroy": 1}]},
        {"name": "sleeper", "active": false},
        {"name": "waker", "components": [{"type": "SceneObjectActivator", "m_objectToActivate": "/sleeper"}]}]})");
    Scenes::Load("help");
    loop.Frames(1, 0.1);
    auto present = [] {
        std::string names;
        for (auto& object : Scenes::Find("help")->Roots())
            if (object->IsActive()) names += object->Name() + ", ";
        return names;
    };
    EXPECT_EQ(present(), "not android, kids, no keys, short, sleeper, waker, ");
    loop.Frames(11, 0.1);
    EXPECT_EQ(present(), "not android, kids, no keys, sleeper, waker, ");
}

} // namespace
} // namespace Ostrel

// What tools and rare callers use: inspector attributes, scopes of the GUI, legal documents, ratings, files, fades.
#include "engine/animation/clip_player.h"
#include "engine/files/files.h"
#include "engine/json/json.h"
#include "game/core/app_rating.h"
#include "game/core/debug.h"
#include "game/core/gui_scopes.h"
#include "game/core/inspector_attributes.h"
#include "game/core/legal_documents.h"
#include "game/util/animation_extensions.h"
#include "game/util/json_extensions.h"
#include "tests/engine/game_loop.h"

namespace Ostrel {
namespace {

// Serves several tests: its OnGui checks the GUI scopes while the GUI is being drawn, its fields
// carry an inspector mark, and it can be switched on as a conditional logger.
class Gate : public Component, public IConditionalLogger {
    TYPE(Gate)
public:
    bool m_isLocked = false;
    int m_key = 0;
    void OnGui() override
    {
        GUIColourScope outer(Colour(1, 0, 0));
        {
            // An empty first colour leaves the overall colour of the outer scope in place and sets
            // only the content's.
            GUIColourScope inner(std::nullopt, Colour(0, 1, 0));
            EXPECT_EQ(Gui::Colouring().all, Colour(1, 0, 0));
            EXPECT_EQ(Gui::Colouring().content, Colour(0, 1, 0));
            GUIColourScope idle(false, Colour(0, 0, 1));
            // A change made by hand inside the block is undone too when the scopes end, so the red
            // of the outer scope is back after it.
            Gui::Colouring().all = Colour(0.5f, 0, 0);
        }
        EXPECT_EQ(Gui::Colouring().all, Colour(1, 0, 0));
        EXPECT_EQ(Gui::Colouring().content, Colour());
        GuiSkin large;
        large.label.fontSize = 40;
        int before = Gui::Skin().label.fontSize;
        {
            GUISkinScope scope(large);
            EXPECT_EQ(Gui::Skin().label.fontSize, 40);
        }
        EXPECT_EQ(Gui::Skin().label.fontSize, before);
        // Tells the test that the checks above were reached, as they would otherwise pass
        // unnoticed if OnGui were never called.
        drawn = true;
    }
    bool drawn = false;
};
DESCRIBE(Gate, Component, IConditionalLogger)
{
    // The mark is kept as text with the field's description, where a tool can read it without an
    // instance of the class.
    MEMBERS(m_isLocked, m_key)
    FIELD_MARK(m_key, ShowIfAttribute("m_isLocked", true).Mark())
}

struct ToolTypesTest : testing::Test {
    GameLoop loop;
};

TEST_F(ToolTypesTest, AttributesSayWhenAFieldIsShown)
{
    // Hide and Disable turn the condition round. An attribute about showing always allows editing,
    // and one about enabling always allows showing.
    for (bool met : {false, true}) {
        EXPECT_EQ(ShowIfAttribute("x", 1).ShouldShow(met), met);
        EXPECT_EQ(HideIfAttribute("x", 1).ShouldShow(met), !met);
        EXPECT_EQ(EnableIfAttribute("x", 1).ShouldEnable(met), met);
        EXPECT_EQ(DisableIfAttribute("x", 1).ShouldEnable(met), !met);
        EXPECT_TRUE(HideIfAttribute("x", 1).ShouldEnable(met));
        EXPECT_TRUE(EnableIfAttribute("x", 1).ShouldShow(met));
    }
    EXPECT_EQ(TypeOf<Gate>().FindField("m_key")->mark, "ShowIf(m_isLocked=true)");

    auto& gate = SceneObject::Create("gate").Add<Gate>();
    loop.Frames(1);
    EXPECT_TRUE(gate.drawn);
    GuiContent small("a"), capital("B");
    // The comparison goes by character code: "B" is 66 and "a" is 97, so the capital comes first,
    // which an order that ignores case would reverse.
    EXPECT_LT(GUIContentComparer::Comparer.Compare(&capital, &small), 0);
    // A null content sorts before any other.
    EXPECT_LT(GUIContentComparer::Comparer.Compare(nullptr, &capital), 0);
}

TEST_F(ToolTypesTest, LegalDocumentsAndRatings)
{
    CountryRegulationIndexAPI index;
    ASSERT_TRUE(FromJsonText(
        R"({"countries": [{"id": "US", "age": 13, "type": "coppa"}, {"id": "us", "age": 13, "type": "coppa"}]})",
        index));
    // The JSON has no such field, so the value the struct starts with is still there.
    EXPECT_EQ(index.countries[0].overAge, -1);
    // The two differ only in the case of their id, and that is enough to make them unequal.
    EXPECT_FALSE(index.countries[0] == index.countries[1]) << "another id";
    EXPECT_EQ(CountryRegulationIndexAPI::Country(), CountryRegulationIndexAPI::Country());
    AppRating::RequestReview();
    AppRatingPluginUnsupported("no stars here", false);
    loop.ExpectError("no stars here");
}

TEST_F(ToolTypesTest, FilesOfTheGameAreHandedOver)
{
    loop.content.Write("packaged/machines/door.json", "{}");
    std::vector<std::string> got;
    auto& host = SceneObject::Create("host").Add<Gate>();
    auto take = [&got](const std::string& text, const std::string& path) { got.push_back(text + " " + path); };
    auto takeText = [&got](const std::string& text) { got.push_back(text); };
    // A relative path is looked up in the packaged folder, and the callback gets the full path
    // along with the text. The form with a separate folder hands over the text alone.
    host.StartRoutine(JSONExtensions::ImportJsonFile("machines/door.json", take));
    host.StartRoutine(JSONExtensions::ImportJsonFile((Files::Packaged() / "machines").string(), "door.json", takeText));
    // A missing file still calls back, with an empty text, so that a caller waiting for the answer
    // isn't left hanging. That gives the entry that begins with a space.
    host.StartRoutine(JSONExtensions::ImportJsonFile("gone.json", take));
    loop.Frames(2);
    auto folder = Files::Packaged().string();
    EXPECT_EQ(got,
              (std::vector<std::string>{"{} " + folder + "/machines/door.json", "{}", " " + folder + "/gone.json"}));
    loop.ExpectError("JSON file \"" + folder + "/gone.json\" could not be read: ");
}

TEST_F(ToolTypesTest, AClipFadesOutAndStops)
{
    auto& player = SceneObject::Create("player").Add<ClipPlayer>();
    auto clip = Asset<Clip>::Make();
    // Far longer than the fade, so the clip can't end by itself during the test.
    clip->length = 10;
    player.Add(clip, "swing");
    RoutineHandle fade;
    // For a clip that isn't playing no routine is started, and the handle stays empty.
    AnimationExtensions::Stop(&player, "swing", 0.5f, fade);
    EXPECT_FALSE(fade) << "it doesn't play";
    player.Play("swing");
    AnimationExtensions::Stop(&player, "swing", 0.5f, fade);
    EXPECT_TRUE(fade);
    // Four frames of 0.1 make 0.4, short of the fade's 0.5, so the clip still plays. Three more
    // make 0.7, and by then it has stopped and the handle is empty.
    loop.Frames(4, 0.1);
    EXPECT_TRUE(player.IsPlaying("swing"));
    loop.Frames(3, 0.1);
    EXPECT_FALSE(player.IsPlaying("swing"));
    EXPECT_FALSE(fade);
    player.Play("swing");
    // Without a duration the clip stops within the call.
    AnimationExtensions::Stop(&player, "swing");
    EXPECT_FALSE(player.IsPlaying("swing"));
}

#ifdef BUILD_DEVELOPMENT
TEST_F(ToolTypesTest, DevelopersSwitchLoggersOnByClass)
{
    std::vector<std::string> said;
    auto log = Log::Subscribe([&said](const LogMessage& message) { said.push_back(message.text); });
    auto& gate = SceneObject::Create("gate").Add<Gate>();
    ConditionalOutput::Initialise();
    // Loggers are silent until their class is switched on, so this line must not turn up in the
    // list.
    ConditionalOutput::ConditionalLog(gate, "unheard");
    ConditionalOutput::ToggleLog<Gate>();
    ConditionalOutput::ConditionalLog(gate, "heard");
    QXOutput::Log("plain", "red");
    // The gate isn't locked, so the condition is false and the assertion logs its text with the
    // name of the context object.
    DEVELOPMENT(QXAssert::True([&gate] { return gate.m_isLocked; }, "open", &gate);)
    EXPECT_EQ(said, (std::vector<std::string>{"heard (gate:Gate)", "<color=red>plain</color>",
                                              "open - context: gate (gate:Gate)"}));
    loop.ExpectError("open - context: gate");
}
#endif

} // namespace
} // namespace Ostrel

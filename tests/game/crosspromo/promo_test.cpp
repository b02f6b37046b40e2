// The promotions of the studio's other games, against a server that plays the studio's.
#include "engine/driver/loopback_server.h"
#include "engine/files/files.h"
#include "engine/input/input.h"
#include "engine/ui/scroll_view.h"
#include "game/crosspromo/promo.h"
#include "game/crosspromo/promo_views.h"
#include "game/profile/state/player_state_writer.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

// Reads a picture from the game's own content, relative to the working directory. A file that
// can't be opened gives an empty string, which the server answers with 404.
std::string Content(const std::string& file)
{
    std::ifstream in("content/resources/UI/pictures/" + file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

// Says the same to everybody and notes what it was asked for.
struct Studio {
    // Cuts the path out of the request line: "GET /gear.png HTTP/1.1" gives "/gear.png", from the
    // fifth character up to the next space.
    Studio()
        : server([this](const std::string& request) { return Answer(request.substr(4, request.find(' ', 4) - 4)); })
    {
        std::string padding(1200, ' '); // anything shorter is a message
        // A visitor with version 2.7 is led to "now". Its list also holds "gone", which has no
        // entry, so the games that remain are boats at 0, kites at 1 and trains at 2.
        document = R"({"krell_router": {"2.0": "old", "2.5": "now", "3.1": "next"},
            "now": {"SystemEnabled": 1, "FirstAd": "kites", "Ads": ["boats", "kites", "gone", "trains"]},
            "PressToPlayString": {"default": "PLAY"}, )" +
                   Game("boats", "clock.png") + ", " + Game("kites", "gear.png") + ", " + Game("trains", "sun.png") +
                   padding + "}";
    }
    // The icon and the main image have the same address, so each game needs a single picture file.
    std::string Game(const std::string& name, const std::string& picture)
    {
        auto image = R"({"url": ")" + server.Address("/" + picture) + R"(", "width": 1080, "height": 1920})";
        return "\"" + name + R"(": {"enabled": 1, "storelink": "https://shop.example/)" + name + R"(", "iconimage": )" +
               image + R"(, "mainimages": [)" + image + "]}";
    }
    std::string Answer(const std::string& path)
    {
        std::lock_guard lock(mutex);
        // Counted without the query, so that requests with different parameters add up under one
        // path.
        ++asked[path.substr(0, path.find('?'))];
        auto body = path.starts_with("/info") ? document : Content(path.substr(1));
        auto other = answers.find(path);
        // A replacement wins over the picture, and an empty one makes the status 404.
        if (other != answers.end()) body = other->second;
        auto status = body.empty() ? "404 Not Found" : "200 OK";
        return std::string("HTTP/1.1 ") + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
               body;
    }
    std::mutex mutex;
    std::map<std::string, int> asked;
    std::map<std::string, std::string> answers; // in place of the picture
    std::string document;
    // Declared last, so it is built after the members that Answer uses and destroyed before them.
    // The document is put together in the constructor's body because it needs the server's
    // address.
    LoopbackServer server;
};

// A started game whose promotions come from the given studio. The constructor returns with the
// landing page open and has looked up the button and the full-screen placement.
struct Visitor : GameStart {
    explicit Visitor(Studio& studio, const std::filesystem::path& folder = {}, const char* edition = "store")
        : GameStart(folder, [&](EngineOptions& options) {
              options.settings["edition"] = edition;
              options.settings["promoHost"] = studio.server.Address("");
              options.device.version = "2.7";
          })
    {
        UntilMenu("landing");
        button = Objects::FindFirst<KQXPromoUI_LaunchButton>();
        placement = Objects::FindFirst<KQXPromoUI_FullScreenPlacement>();
    }
    // Marks the lessons as done, then visits another page, so that the landing page is entered
    // afresh with the new state. Dialogs are closed before each move and once more at the end, as
    // one left open would cover the page.
    void Learn() // and come back to the landing page
    {
        WithPlayerStateWriter("test",
                              [](PlayerStateWriter& writer) { writer.PlayerState().SetCompletedFTUEPhases(0x3ff); });
        for (auto page : {MenuPageIdentifier::credits, MenuPageIdentifier::landing}) {
            DialogSystem::Instance().CloseAllPages();
            MenuSystem::Instance().MoveToPage(page);
            loop.Frames(90);
        }
        DialogSystem::Instance().CloseAllPages();
        loop.Frames(30);
    }
    // The index in the list of usable games, not in the document's list.
    int Shown() const { return View().CurrentAd(); }
    KQXPromoUI_FullScreenView& View() const { return *placement->Owner().GetBelow<KQXPromoUI_FullScreenView>(true); }
    // The position runs from 0 to 1 with the current game at 0.5. Letting go beyond a certain
    // distance moves on by one game, and the view then settles in the middle again, ready for the
    // next drag.
    void Drag(float to) // from the middle
    {
        PointerEvent finger;
        auto scroller = View().Get<ScrollView>();
        View().OnDragBegin(finger);
        scroller->SetHorizontalPosition(to);
        View().OnDragEnd(finger);
        loop.Frames(20);
        EXPECT_NEAR(scroller->Position().x, 0.5, 0.001) << "the game in view is in the middle again";
    }
    Ref<KQXPromoUI_LaunchButton> button;
    Ref<KQXPromoUI_FullScreenPlacement> placement;
};

TEST(PromoTest, LeadsFromTheButtonToTheGames)
{
    TemporaryFolder folder;
    Studio studio;
    Visitor game(studio, folder.Path());
    EXPECT_FALSE(game.button->IsShowing()) << "there are lessons first";
    game.Learn();
    ASSERT_TRUE(game.button->IsShowing());
    EXPECT_EQ(Files::List(folder.Path() / "grid").size(), 4u) << "three pictures and the document";

    Trace::Start();
    game.button->LaunchButtonClicked();
    game.loop.Frames(5);
    ASSERT_TRUE(game.placement->IsShowing());
    EXPECT_EQ(game.Shown(), 1) << "kites come first";
    game.Drag(0.7f);
    EXPECT_EQ(game.Shown(), 2);
    // The list goes round, so staying at 2 means that a drag of 0.1 is too short, where the 0.2
    // before it was enough.
    game.Drag(0.6f);
    EXPECT_EQ(game.Shown(), 2);
    game.Drag(0.3f);
    EXPECT_EQ(game.Shown(), 1);
    // From 1 the first click leads to 2 and the second past the end to 0.
    game.View().RightButtonClicked();
    game.loop.Frames(20);
    game.View().RightButtonClicked();
    game.loop.Frames(20);
    EXPECT_EQ(game.Shown(), 0) << "round";
    game.View().PlayForFreeButtonClicked();
    EXPECT_TRUE(std::ranges::any_of(Trace::Entries(), [](auto& entry) {
        return entry.kind == "link" && entry.text.find("https://shop.example/boats") != entry.text.npos;
    }));

    // Press and release each get their own frames. The key closes the placement only, and the menu
    // behind it stays on its page.
    Input::Feed(Key::Escape, true);
    game.loop.Frames(2);
    Input::Feed(Key::Escape, false);
    game.loop.Frames(2);
    EXPECT_FALSE(game.placement->IsShowing());
    EXPECT_EQ(MenuSystem::Instance().CurrentPageID(), int32_t(MenuPageIdentifier::landing));
}

TEST(PromoTest, PassesOverAGameWithoutAnIcon)
{
    Studio studio;
    // The empty answer becomes a 404, so trains has no icon.
    studio.answers["/sun.png"] = "";
    Visitor game(studio);
    game.Learn();
    // The first turn belongs to kites as FirstAd. Each opening moves the button on to the next
    // game that has an icon: trains at 2 is left out, so boats at 0 follows, then kites again.
    for (int expected : {1, 0, 1}) { // trains would come after kites
        ASSERT_TRUE(game.button->IsShowing());
        EXPECT_TRUE(game.button->Owner().FindChild("Button/Icon")->Get<Image>()->picture);
        game.button->LaunchButtonClicked();
        game.loop.Frames(5);
        EXPECT_EQ(game.Shown(), expected);
        game.placement->CloseButtonClicked();
    }
}

TEST(PromoTest, AsksOnceForWhatIsNotThere)
{
    // The sizes lie on both sides of a limit: 1024 bytes still count as a message, while 1025 are
    // long enough for a picture but hold none.
    const std::pair<const char*, std::string> cases[] = {
        {"missing", ""}, {"a message", std::string(1024, ' ')}, {"no picture", std::string(1025, ' ')}};
    for (auto& [name, answer] : cases) {
        SCOPED_TRACE(name);
        Studio studio;
        studio.answers["/gear.png"] = answer;
        TemporaryFolder folder;
        // Made after the studio and the folder, so it is destroyed before them and never runs
        // without its server or its files.
        Visitor game(studio, folder.Path());
        WithPlayerStateWriter("test",
                              [](PlayerStateWriter& writer) { writer.PlayerState().SetCompletedFTUEPhases(0x3ff); });
        game.loop.Frames(600);
        int before = studio.asked["/gear.png"];
        // The icon and the main image share this address, which accounts for two requests. Coming
        // back to the page and waiting longer may add two more, but no request in every frame.
        EXPECT_LE(before, 2);
        game.Learn();
        game.loop.Frames(300);
        EXPECT_LE(studio.asked["/gear.png"], before + 2);
        // Kites is the FirstAd, and without its icon the button stays hidden although the other
        // two games have theirs.
        EXPECT_FALSE(game.button->IsShowing());
    }
}

TEST(PromoTest, TheKidsEditionHasNone)
{
    Studio studio;
    Visitor game(studio, {}, "kids");
    game.Learn();
    EXPECT_FALSE(game.button->IsShowing());
    // Hiding the button isn't enough: this edition must not even send a request.
    EXPECT_TRUE(studio.asked.empty());
    EXPECT_FALSE(Objects::FindObject("Aux Object For KQ Cross Promo"));
}

TEST(PromoTest, PicksVersionAndPicture)
{
    using namespace KQXPromoDataParser;
    // Pins the name under which a picture is stored. Files saved earlier are found by this name,
    // so another way of making it would leave them unused.
    EXPECT_EQ(KQXPromoTexture("abc", {}).LocalFileName, "418632AA");
    auto router = *ParseJson(R"({"2.0": "a", "2.5.0": "b", "2.5": "c", "3.1": "d"})");
    // The highest version that isn't above the game's own is taken, so 2.7 skips 3.1. A key
    // spelled exactly like the version wins over an equal one, and below the lowest key there is
    // none.
    const std::pair<const char*, const char*> versions[] = {
        {"2.7", "2.5.0"}, {"3.1", "3.1"}, {"2.5", "2.5"}, {"1.9", ""}};
    for (auto& [version, key] : versions) EXPECT_EQ(ParseVersionRouter(router, version).value_or(""), key) << version;
    // As numbers 2.07 and 2.7 are the same, so the exact spelling decides. A key that isn't a
    // version is passed over.
    EXPECT_EQ(ParseVersionRouter(*ParseJson(R"({"2.7": "a", "2.07": "b", "no version": "c"})"), "2.7"), "2.7");

    auto images =
        *ParseJson(R"([{"url": "a", "width": 1080, "height": 1920}, {"url": "b", "width": 1242, "height": 2688},
                                 {"url": "c", "width": 750, "height": 1334}, {"url": "d", "width": 0, "height": 5}, 7])");
    // The shape of the screen decides: 1080 by 2400 is 0.45, and b with 0.462 is nearer than a
    // with 0.5625. The entries with no width and with no object at all are skipped.
    EXPECT_EQ(ParseMainImage(images, {1080, 2400})->URL, "b");
    EXPECT_EQ(ParseMainImage(images, {1080, 1920})->URL, "a");

    Reader reader{"r", "2.7", "fr", {1080, 1920}};
    // Each text fails at another point: nothing to parse, the wrong kind of value, no router, no
    // usable version, no section under the chosen name, and a switch that isn't a number.
    for (auto* text : {"", "[]", "{}", R"({"r": {"two": "m"}, "m": {"Ads": []}})", R"({"r": {"2.0": "m"}})",
                       R"({"r": {"2.0": "m"}, "m": {"Ads": [], "SystemEnabled": "yes"}})"})
        EXPECT_FALSE(ParseMetadata(text, reader)) << text;
    auto data = ParseMetadata(R"({"r": {"2.0": "m"}, "PressToPlayString": {"default": "GO", "fr": ""},
                                  "m": {"Ads": ["x"], "SystemEnabled": 1, "SystemEnabled-android": 0}, "x": {"enabled": 1}})",
                              reader);
    ASSERT_TRUE(data);
    // The key with the platform's name overrules the general one, so 0 beats 1.
    EXPECT_FALSE(data->IsSystemEnabled);
    // An empty translation counts as none, and the default is used.
    EXPECT_EQ(data->PressToPlayString, "GO");
    // The game is enabled but has neither a link nor pictures, so it is dropped without failing
    // the whole document.
    EXPECT_TRUE(data->allAds.empty());
}

TEST(PromoTest, HoldsNoMorePicturesThanItMay)
{
    GameLoop loop;
    const KQXPromoTexture a("a", {}), b("b", {}), c("c", {});
    // The pictures are put where the manager keeps its downloads, so the test needs no server.
    for (auto& texture : {a, b, c}) loop.persistent.Write("grid/" + texture.LocalFileName, Content("clock.png"));
    auto& resources = SceneObject::Create("Promotions").Add<KQXPResourceManager>();
    // The 2 is the number of icons that may be held at one time.
    resources.Initialise(nullptr, loop.persistent.Path(), 2, 1);

    auto first = resources.RequestIconTexture(a);
    ASSERT_TRUE(first);
    // The same picture takes no second place but counts a second user, so it has to be released
    // twice.
    EXPECT_EQ(resources.RequestIconTexture(a), first);
    EXPECT_TRUE(resources.RequestIconTexture(b));
    // Both places are taken by a and b. The request for c fails while a has two users and then
    // one, and succeeds after the second release.
    for (int users = 2; users > 0; --users) {
        EXPECT_FALSE(resources.RequestIconTexture(c)) << users;
        resources.ReleaseIconTexture(first);
    }
    EXPECT_TRUE(resources.RequestIconTexture(c));
    EXPECT_FALSE(resources.RequestIconTexture(a)) << "its place is taken";
}

} // namespace
} // namespace Krell

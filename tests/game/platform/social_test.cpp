// Accounts on social networks, and the friends there: what the plug-in says, and what the game hears of it.
#include "engine/bridge/bridge.h"
#include "engine/driver/loopback_server.h"
#include "engine/files/files.h"
#include "engine/render/image_file.h"
#include "game/foundation/property_store.h"
#include "game/platform/social/social_plugin.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using enum WQSocialNetworkType;

struct SocialGame : GameStart {
    explicit SocialGame(const std::filesystem::path& folder = {}, const char* edition = "store")
        : GameStart(folder, [=](EngineOptions& options) { options.settings["edition"] = edition; })
    {
        Bridge::Reply("krell.plugin.QXSocialInterface", "SocialAuthenticate", {}); // silent
        Bridge::Reply("krell.plugin.QXSocialInterface", "SocialRequestFriendsList", {});
        UntilMenu("landing");
        loop.Frames(30);
        Trace::Start();
    }
    void Answer(const char* message, const std::string& text)
    {
        Bridge::Post("WQPluginSocial", message, text);
        loop.Frames(2);
    }
    std::string Heard() // the events of social networks since the last question
    {
        std::string heard;
        for (auto& entry : Trace::Entries())
            if (entry.kind == "event" && entry.text.starts_with("OnSocial"))
                heard += entry.text.substr(8, entry.text.find_first_of(" (") - 8) + " ";
        Trace::Start();
        return heard;
    }
    static int Calls(std::string_view method)
    {
        return int(std::ranges::count(Bridge::Calls(), method, &Bridge::Record::method));
    }
};

TEST(SocialTest, TellsTheGameWhoIsThere)
{
    SocialGame game;
    game.Answer("OnLoginSuccess", "fb\n17\nAda");
    EXPECT_EQ(game.Heard(), "LoginSuccess LoginComplete ");
    EXPECT_TRUE(WQPluginSocial::LocalLoggedIn(Facebook) && !WQPluginSocial::LocalLoggedIn(GameCenter));
    EXPECT_FALSE(WQPluginSocial::IsFriendsComplete());

    game.Answer("OnGetFriends", "fb\n2\n1\nBen\n2\nCleo");
    game.Answer("OnGetFriends", "fb\n2\n2\nCleo\n3\nDan");
    EXPECT_EQ(WQPluginSocial::Friends->size(), 3u);
    EXPECT_TRUE(WQPluginSocial::IsFriendsComplete());

    int requests = SocialGame::Calls("SocialRequestFriendsList");
    WQPluginSocial::RequestFriendsList(Facebook);
    EXPECT_EQ(SocialGame::Calls("SocialRequestFriendsList"), requests) << "once a login";
    game.Heard();
    WQPluginSocial::Logout();
    EXPECT_EQ(game.Heard(), "LogoutSuccess LoginComplete ");
    EXPECT_TRUE(WQPluginSocial::Friends->empty() && !WQPluginSocial::Me());
    EXPECT_EQ(WQPluginSocial::LocalUser(Facebook)->name, "Ada") << "listeners may keep the record";
    WQPluginSocial::Logout();
    EXPECT_EQ(game.Heard(), "LogoutFail ");
}

// Or the game would tell the server that they are those of whoever signs in there next.
TEST(SocialTest, TheGamesServiceTakesItsFriendsAlong)
{
    SocialGame game;
    for (std::string network : {"gc", "fb"}) {
        game.Answer("OnLoginSuccess", network + "\n17\nAda");
        game.Answer("OnGetFriends", network + "\n1\n" + network + "1\nBen");
    }
    game.Answer("OnGPLogout", "");
    ASSERT_EQ(WQPluginSocial::Friends->size(), 1u);
    EXPECT_EQ(WQPluginSocial::Friends->front().network, Facebook);
}

TEST(SocialTest, DropsAnswersThatAreDamaged)
{
    SocialGame game;
    const std::pair<const char*, const char*> cases[] = {{"OnLoginSuccess", "fb"},
                                                         {"OnGetFriends", "fb"},
                                                         {"OnGetFriends", "fb\nmany"},
                                                         {"OnGetFriends", "fb\n2147483647\n1\nBen"},
                                                         {"OnImageLoadedAndroid", "fb\n1"}};
    for (auto& [message, text] : cases) {
        game.Answer(message, text);
        EXPECT_EQ(game.loop.errors.size(), 1u) << message << ": " << text;
        game.loop.errors.clear();
    }
    EXPECT_EQ(game.Heard(), "");
    EXPECT_TRUE(WQPluginSocial::Friends->empty());
    Bridge::Reply("krell.plugin.QXSocialInterface", "IsGooglePlayLoggedIn", "perhaps");
    EXPECT_FALSE(WQPluginSocial::IsGooglePlayLoggedIn());
    game.loop.ExpectError("The social plug-in can't IsGooglePlayLoggedIn");
}

TEST(SocialTest, SignsInAgainAtTheNextStart)
{
    TemporaryFolder folder;
    {
        SocialGame game(folder.Path());
        EXPECT_EQ(SocialGame::Calls("SocialAuthenticate"), 0);
        game.Answer("OnLoginSuccess", "fb\n17\nAda");
        QXPropertyStore::Save();
    }
    SocialGame game(folder.Path());
    EXPECT_EQ(SocialGame::Calls("SocialAuthenticate"), 1);
    game.loop.Frames(26 * 10, 0.1);
    EXPECT_EQ(game.Heard(), "LoginComplete ") << "nobody waits for ever";
}

TEST(SocialTest, FetchesPicturesOneAfterTheOther)
{
    SocialGame game;
    game.Answer("OnLoginSuccess", "fb\n17\nAda");
    game.Answer("OnGetFriends", "fb\n2\n1\nBen\n2\nCleo");
    int asked = SocialGame::Calls("SocialRequestAvatarImage");
    EXPECT_EQ(asked, 1);
    game.loop.Frames(110, 0.1);
    EXPECT_EQ(SocialGame::Calls("SocialRequestAvatarImage"), 3);

    TemporaryFolder folder;
    ASSERT_TRUE(WritePng(folder.Path() / "cleo.png", Bytes(size_t(1200) * 700 * 4, 99), 1200, 700));
    auto picture = *Files::ReadText(folder.Path() / "cleo.png");
    LoopbackServer server([&](const std::string&) {
        return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(picture.size()) + "\r\n\r\n" + picture;
    });
    game.Answer("OnImageLoadedAndroid", "fb\n2\n" + server.Address("/cleo.png"));
    game.Until([] { return bool(WQPluginSocial::Friends->back().avatarImage); });
    auto& avatar = *WQPluginSocial::Friends->back().avatarImage;
    EXPECT_EQ(std::pair(avatar.Width(), avatar.Height()), std::pair(150, 87)) << "large ones are kept small";
    EXPECT_EQ(avatar.Pixel(149, 86), Colour32(99, 99, 99, 99));
    game.Answer("OnImageLoadedAndroid", "fb\n2\nnone");
    EXPECT_FALSE(WQPluginSocial::Friends->back().avatarImage);
}

TEST(SocialTest, TheKidsEditionStartsNothing)
{
    SocialGame game({}, "kids");
    WQPluginSocial::Login();
    game.loop.Frames(60);
    EXPECT_EQ(SocialGame::Calls("SocialInitialise") + SocialGame::Calls("SocialAuthenticate"), 0);
    WQPluginSocial::DisplayAchievements();
    EXPECT_EQ(SocialGame::Calls("DisplayAchievements"), 1);
}

} // namespace
} // namespace Krell

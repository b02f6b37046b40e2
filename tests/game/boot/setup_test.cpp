// The game as a whole: what is silent when it is missing.
#include "engine/app/random.h"
#include "engine/content/resources.h"
#include "engine/driver/driver.h"
#include "engine/files/files.h"
#include "engine/json/show.h"
#include "engine/render/picture.h"
#include "game/boot/setup.h"
#include "game/profile/state/player_state.h"
#include "tests/engine/game_loop.h"
#include <regex>

namespace Krell {
namespace {

using namespace engine;

// A linker that drops a declaration says nothing, nor does whoever looks for the type.
TEST(SetupTest, EveryDeclaredTypeIsRegistered)
{
    std::map<std::string, int> missing;
    const std::regex declaration(R"((?:^|\n)\s*DESCRIBE\((\w+))");
    for (auto folder : {"engine", "game", "tests/game"})
        for (auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            if (file.path().extension() != ".cpp" || file.path().string().starts_with("engine/driver")) continue;
            std::string text = Files::ReadText(file.path()).value();
            for (std::sregex_iterator found(text.begin(), text.end(), declaration), end; found != end; ++found)
                ++missing[(*found)[1]];
        }
    ASSERT_GT(missing.size(), 10u) << "run this in the repository's root";
    Types::Build();
    for (auto* type : Types::All()) --missing[std::string(type->Name())];
    std::string list;
    for (auto& [name, count] : missing)
        if (count > 0) list += " " + name;
    EXPECT_EQ(list, "") << "not registered";
}

TEST(SetupTest, AllContentLoadsWithoutAMistake)
{
    GameLoop loop([] {
        auto options = GameOptions(std::filesystem::absolute("content"));
        options.firstScene.clear();
        return options;
    }());
    std::string list;
    for (auto& problem : Content::Check()) list += "\n" + problem;
    EXPECT_EQ(list, "");

    // Pixels are unpacked only when they are looked at. What is broken fails the test by its error.
    const std::filesystem::path resources = "content/resources";
    for (auto& file : std::filesystem::recursive_directory_iterator(resources)) {
        auto path = file.path().lexically_relative(resources);
        if (path.extension() != ".png") continue;
        EXPECT_FALSE(Resources::Load<Picture>(path.replace_extension().string())->Data().empty());
    }
}

// A player would sit before a black window, where nothing of the log is printed.
TEST(SetupTest, WithoutItsContentTheGameSaysSoAndEnds)
{
    std::pair<const char*, const char*> cases[] = {{"s_boot", "The game can't start: its texts are missing"},
                                                   {"s_gone", "its scene \"s_gone\" is missing"},
                                                   {"s_broken", "its scene \"s_broken\" is missing or can't be read"}};
    for (auto& [scene, reason] : cases) {
        TemporaryFolder content;
        std::filesystem::copy("content/scenes", content.Path() / "scenes");
        content.Write("scenes/s_broken.json", "{");
        auto options = GameOptions(std::filesystem::absolute("content"));
        options.content = content.Path();
        options.firstScene = scene;
        GameLoop loop(std::move(options));
        EXPECT_EQ(loop.engine->RunLive(), 1);
        loop.ExpectError(reason);
        loop.errors.clear(); // of all that these scenes name and don't find
    }
    GameLoop loop;
    std::filesystem::remove_all(loop.content.Path());
    Scenes::Load("page");
    loop.ExpectError("The game's content is gone");
    loop.ExpectError("There is no scene named");
    EXPECT_FALSE(loop.engine->Step(0));
}

// All that is notable in a start of the game and in a long ride, and where both leave the random source.
std::string TraceOfAPlayer()
{
    std::string trace;
    for (auto* scene : {"s_boot", "s_ride"}) {
        TemporaryFolder folder;
        auto options = GameOptions(std::filesystem::absolute("content"));
        options.persistent = folder.Path();
        options.firstScene = scene;
        options.seed = 5;
        Driver driver(std::move(options));
        driver.Run(scene == std::string("s_ride") ? "seconds 120" : "seconds 5");
        trace += driver.Run("trace").dump(2) + std::to_string(Random::Int(0, 1'000'000));
    }
    return trace;
}

// Nothing of one run is left to the next, and no order depends on addresses or threads.
TEST(SetupTest, ThreeRunsWithOneSeedAreEqual)
{
    constexpr const char* kFile = "KRELL_TRACE_FILE"; // tells the fresh process where to leave its trace
    if (auto* file = std::getenv(kFile)) {
        std::ofstream(file) << TraceOfAPlayer();
        return;
    }
    auto first = TraceOfAPlayer();
    EXPECT_GT(first.size(), 5000u);
    EXPECT_EQ(first, TraceOfAPlayer()) << "played again in the same process";

    TemporaryFolder folder;
    auto file = folder.Path() / "trace";
    auto command = "env -u GTEST_TOTAL_SHARDS -u GTEST_SHARD_INDEX " + std::string(kFile) + "='" + file.string() + "' '" +
                   std::filesystem::read_symlink("/proc/self/exe").string() +
                   "' --gtest_filter=SetupTest.ThreeRunsWithOneSeedAreEqual >/dev/null";
    ASSERT_EQ(std::system(command.c_str()), 0);
    EXPECT_EQ(first, Files::ReadText(file).value()) << "played in a fresh process";
}

// What proofs from outside ask for most.
TEST(SetupTest, TheProfileCanBeReadByName)
{
    GameLoop loop;
    auto profile = std::make_shared<PlayerState>();
    PlayerState::EditablePlayerState(profile).AddRings(7);
    EXPECT_EQ(Show(TypeOf<PlayerState>().FindField("Rings")->Get(*profile)), "7");
    EXPECT_EQ(Show(TypeOf<PlayerState>().FindField("CharacterSlots")->Get(*profile)), "[0,0,0]");
    EXPECT_EQ(Show(TypeOf<PlayerState>().FindField("LastClaimDate")->Get(*profile)),
              R"({"CurrentTime":"0001-01-01T00:00:00.0000000","IsTrustedTime":true})");
}

} // namespace
} // namespace Krell

// The game as a whole: what is silent when it is missing.
#include "game/setup.h"
#include "engine/app/random.h"
#include "engine/content/resources.h"
#include "engine/driver/driver.h"
#include "engine/files/files.h"
#include "engine/json/show.h"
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
}

// Nothing of one run is left to the next, and no order depends on addresses or threads.
TEST(SetupTest, TwoRunsWithOneSeedAreEqual)
{
    std::string traces[2];
    for (auto& trace : traces) {
        TemporaryFolder folder;
        auto options = GameOptions(std::filesystem::absolute("content"));
        options.persistent = folder.Path();
        options.seed = 5;
        Driver driver(std::move(options));
        driver.Run("seconds 5");
        trace = driver.Run("trace").dump(2) + std::to_string(Random::Int(0, 1'000'000));
    }
    EXPECT_GT(traces[0].size(), 500u);
    EXPECT_EQ(traces[0], traces[1]);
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

#include "game/foundation/platform.h"
#include "tests/engine/game_loop.h"

namespace Krell {
namespace {

TEST(PlatformTest, AMaskNamesTheEditionByItsOwnBitAlone)
{
    for (bool kids : {true, false}) {
        EngineOptions options;
        options.settings = {{"edition", kids ? "kids" : "store"}};
        GameLoop loop(std::move(options));
        EXPECT_EQ(Platform::IsVuzuzeVadirivi(), kids);
        EXPECT_EQ(Platform::IsStoreEnabled(), !kids);
        for (auto [mask, inKids, inStore] : {std::tuple(0, false, false), {1, false, true}, {7, false, true},
                                             {8, true, false}, {9, true, true}, {15, true, true}})
            EXPECT_EQ(Platform::HasPlatformFlag(Platform::PlatformFlag(mask)), kids ? inKids : inStore) << mask;
    }
}

} // namespace
} // namespace Krell

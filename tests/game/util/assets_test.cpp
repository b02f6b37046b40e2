#include "game/util/assets.h"
#include "tests/engine/game_loop.h"

namespace Velox::Tests {
REFLECTED_NAMESPACE("Velox.Tests")

struct Settings : AssetObject {
    TYPE(Settings)
public:
    int m_count = 1;
};
DESCRIBE(Settings, AssetObject) { MEMBERS(m_count) }

TEST(Assets, AreFoundByTheirType)
{
    GameLoop loop;
    EXPECT_FALSE(Krell::Assets::Load<Settings>());
    loop.content.Write("resources/Assets/Velox.Tests.Settings.asset.json", R"({"type": "Velox.Tests.Settings", "m_count": 3})");
    auto settings = Krell::Assets::Load<Settings>();
    ASSERT_TRUE(settings);
    EXPECT_EQ(settings->m_count, 3);
}

} // namespace Velox::Tests

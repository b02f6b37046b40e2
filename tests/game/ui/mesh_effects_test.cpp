// Effects on the corners of a square 100 wide and high, its lower left corner at (0, 0).
#include "game/ui/effects/mesh_effects.h"
#include "tests/engine/game_loop.h"

namespace Krell {
namespace {

struct MeshEffectsTest : testing::Test {
    template<class T> T& Add(std::initializer_list<std::pair<const char*, Value>> fields)
    {
        auto& object = SceneObject::Create("square");
        object.Add<Graphic>();
        auto& effect = object.Add<T>();
        for (auto& [field, value] : fields) EXPECT_TRUE(effect.GetType().FindField(field)->Set(effect, value)) << field;
        effect.OnCreate();
        return effect;
    }
    static UiTriangles Square()
    {
        UiTriangles corners;
        for (Vector3 at : {Vector3(0, 0, 0), Vector3(0, 100, 0), Vector3(100, 100, 0), Vector3(25, 50, 0)})
            corners.push_back({.position = at});
        return corners;
    }
    GameLoop loop;
};

TEST_F(MeshEffectsTest, GradientsRunFromEdgeToEdge)
{
    struct {
        float offset, scale;
        int left, quarter, right; // how far towards white
    } cases[] = {{0, 1, 0, 63, 255}, {0, 0.5f, 0, 0, 255}, {0.25f, 1, 63, 127, 255}, {0, 0, 0, 0, 255}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.offset);
        auto& gradient = Add<Gradient>({{"m_start", Colour(0, 0, 0)},
                                        {"m_direction", Vector2(3, 0)},
                                        {"m_offset", c.offset},
                                        {"m_scale", c.scale}});
        auto corners = Square();
        gradient.ModifyMesh(corners);
        EXPECT_EQ(corners[0].colour.r, c.left);
        EXPECT_EQ(corners[3].colour.r, c.quarter);
        EXPECT_EQ(corners[2].colour.r, c.right);
        UiTriangles point(3);
        gradient.ModifyMesh(point); // without an extent
        EXPECT_EQ(point[0].colour, Colour32(0, 0, 0));
    }
}

TEST_F(MeshEffectsTest, ShapesAreBentSlantedAndMirrored)
{
    auto shape = [&](MeshEffect& effect) {
        auto corners = Square();
        effect.ModifyMesh(corners);
        return corners;
    };
    auto flipped = shape(Add<Velox::UI::Flip>({{"flipHorizontal", true}, {"flipVertical", true}}));
    EXPECT_EQ(flipped[0].position, Vector3(100, 100, 0));
    EXPECT_EQ(flipped[3].position, Vector3(75, 50, 0));
    auto slanted = shape(Add<Ostrel::UI::Shear>({{"m_horizontal", 1.f}}));
    EXPECT_EQ(slanted[1].position.x - slanted[0].position.x, 100);
    auto straight = shape(Add<Ostrel::UI::Arc>({{"m_angle", 0.5f}, {"m_mode", Ostrel::UI::Arc::Mode::ForceRadius}}));
    EXPECT_EQ(straight[2].position, Vector3(100, 100, 0));
    auto bent = shape(Add<Ostrel::UI::Arc>({{"m_angle", 90.f}}));
    EXPECT_LT(bent[2].position.y, bent[1].position.y); // the right end hangs down
    auto measured = shape(Add<Ostrel::UI::ProgressLadderChevronBar>({}));
    EXPECT_EQ(measured[3].uv1.x, 0.25f);
    auto outlined = shape(Add<Ostrel::UI::BetterOutline>({{"m_vertexMultiplier", 4}, {"distance", Vector2(2, 2)}}));
    ASSERT_EQ(outlined.size(), 20u);
    EXPECT_EQ(outlined.back().position, Vector3(25, 50, 0));
    for (int copy = 0; copy < 4; ++copy) // on the diagonals
        EXPECT_NEAR((outlined[size_t(copy) * 4].position).Length(), 2, 1e-4f);
}

} // namespace
} // namespace Krell

#include "game/run/objects/spring.h"
#include "tests/engine/game_loop.h"

namespace Krell {
namespace {

class SpringRider : public Component {
    TYPE(SpringRider)
public:
    void DirectionalSpringTraversalFinished() { ++m_arrivals; }
    int m_arrivals = 0;
};
DESCRIBE(SpringRider, Component) { MEMBERS(DirectionalSpringTraversalFinished) }

TEST(SpringTest, CarriesSomebodyToItsTarget)
{
    GameLoop loop;
    auto& spring = SceneObject::Create("Spring").Add<Spring>();
    auto& target = SceneObject::Create("Target");
    target.SetPosition({0, 3, 4});
    spring.m_directionalTarget = &target;
    spring.m_travelPattern = Curve({{0, 10}});
    auto& passenger = SceneObject::Create("SpringRider").Add<SpringRider>();
    spring.BounceObject(passenger.Owner());
    loop.Frames(15);
    EXPECT_NEAR(passenger.Owner().Position().Length(), 2.5f, 0.2f);
    loop.Frames(30);
    EXPECT_NEAR((passenger.Owner().Position() - target.Position()).Length(), 0, 0.2f);
    EXPECT_EQ(passenger.m_arrivals, 1);
}

} // namespace
} // namespace Krell

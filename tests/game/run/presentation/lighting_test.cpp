#include "engine/render/render_settings.h"
#include "game/run/presentation/global_bend_shader.h"
#include "game/run/presentation/zone_lighting.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

TEST(LightingTest, BlendsIntoTheTunnelInTheTimeThatItHas)
{
    RunStart run;
    run.loop.Frames(90);
    auto tunnel = LightingManager::Instance()->Owner().FindBelow("Tunnel Lighting(Clone)");
    ASSERT_TRUE(tunnel);
    auto& wanted = *tunnel->Get<ZoneLighting>()->FindMostSuitableLighting();
    auto sunshine = [] { return LightingManager::Instance()->Owner().GetBelow<Sun>()->colour; };
    Colour before = Rendering().fogColour, sunBefore = sunshine(), sunInside = tunnel->GetBelow<Sun>(true)->colour;
    QXEventDispatch::GenerateEvent("EnterTunnel");
    EXPECT_EQ(sunshine(), sunBefore);
    run.loop.Frames(30);
    EXPECT_NE(Rendering().fogColour, before);
    EXPECT_NE(Rendering().fogColour, wanted.m_fogLightColor);
    run.loop.Frames(32);
    EXPECT_EQ(Rendering().fogColour, wanted.m_fogLightColor);
    EXPECT_EQ(Rendering().ambientLight, wanted.m_ambientLightColor);
    EXPECT_EQ(sunshine(), sunInside);
    EXPECT_EQ(GlobalBendShader::Instance()->FogFadeDistance, wanted.m_fogFadeDistance);
}

TEST(LightingTest, CloudsTravelWithWhoeverRuns)
{
    RunStart run;
    run.loop.Frames(10);
    auto clouds = [&] { return run.Runner().Owner().FindChild("Clouds(Clone)"); };
    ASSERT_TRUE(clouds());
    EXPECT_FALSE(clouds()->IsActive());
    LightingManager::SetCloudsActive(true);
    EXPECT_TRUE(clouds()->IsActive());

    DestroyNow(*clouds()); // as when the runner is loaded anew
    QXEventDispatch::GenerateEvent("StartRunning");
    run.loop.Frames(2);
    EXPECT_TRUE(clouds());
}

} // namespace
} // namespace Krell

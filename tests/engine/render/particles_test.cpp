// Effects without a window: how many particles there are and when the last one has gone.
#include "engine/render/particles.h"
#include "tests/engine/game_loop.h"

namespace engine {
namespace {

TEST(ParticlesTest, LiveToTheEndOfTheLastOne)
{
    GameLoop loop;
    auto& object = SceneObject::Create("effect");
    auto& sparks = object.Add<ParticleSystem>();
    // A child of the object with the sparks: playing and stopping the parent has to reach it as
    // well.
    auto& smoke = SceneObject::Create("smoke", &object).Add<ParticleSystem>();
    sparks.rate = 20;
    sparks.duration = 0.5f;
    sparks.lifetime = {1, 1};
    sparks.burst = 5;
    smoke.loop = true;
    smoke.rate = 1000;
    smoke.maxCount = 30;
    EXPECT_FALSE(sparks.IsAlive());
    sparks.Play();
    loop.Frames(31);
    // 20 a second for half a second and the burst of 5 make 15, and none has reached its lifetime
    // of 1 yet.
    EXPECT_NEAR(sparks.Count(), 15, 1);
    // 1000 a second would be far more; maxCount holds it at 30.
    EXPECT_EQ(smoke.Count(), 30);
    loop.Frames(55);
    EXPECT_TRUE(sparks.IsPlaying()) << "its last particles live";
    loop.Frames(10);
    EXPECT_FALSE(sparks.IsAlive());
    EXPECT_TRUE(smoke.IsPlaying());
    sparks.Stop();
    // Stopped means that no new ones come; it stays alive until those already there have gone.
    EXPECT_TRUE(smoke.IsStopped());
    EXPECT_TRUE(smoke.IsAlive());
    loop.Frames(61);
    EXPECT_FALSE(smoke.IsAlive());

    sparks.Play();
    // Start, burst and death all fall into a single step here, and nothing may be left hanging.
    loop.Frames(1, 30); // a frame longer than everything
    loop.Frames(1);
    EXPECT_FALSE(sparks.IsAlive());
}

TEST(ParticlesTest, StayBehindOnlyInTheWorld)
{
    for (bool inWorld : {false, true}) {
        GameLoop loop;
        auto& object = SceneObject::Create("effect");
        auto& sparks = object.Add<ParticleSystem>();
        sparks.burst = 1;
        sparks.rate = 0;
        // Without speed only the move of the object can change where the particle is.
        sparks.speed = {0, 0};
        sparks.inWorld = inWorld;
        sparks.Play();
        loop.Frames(1);
        // Moved after the particle was born: one in the world stays at 0, one bound to the object
        // goes along to 5.
        object.SetPosition({0, 0, 5});
        FramePicture frame;
        sparks.AddTo(frame);
        ASSERT_EQ(frame.sprites.size(), 1u);
        EXPECT_EQ(frame.sprites[0].position.z, inWorld ? 0 : 5);
    }
}

} // namespace
} // namespace engine

// The bodies that ship, moved by their animators alone.
#include "engine/animation/animator.h"
#include "engine/content/resources.h"
#include "game/boot/setup.h"
#include "game/foundation/character_defines.h"
#include "game/runner/character/animation_events.h"
#include "tests/engine/game_loop.h"

namespace Krell {
namespace {

struct BodiesTest : testing::Test {
    GameLoop loop{[] {
        auto options = GameOptions(std::filesystem::current_path() / "content");
        options.firstScene.clear();
        return options;
    }()};
    static SceneObject& Make(std::string_view name)
    {
        return Copy(Resources::Load<Template>("Characters/Character" + std::string(name) + "/body"));
    }
};

TEST_F(BodiesTest, AFootOnTheGroundStaysWhereItIs)
{
    for (auto& member : EnumOf<CharacterDefines::Type>().Members()) {
        auto name = member.name;
        if (name == "None") continue;
        auto& body = Make(name);
        auto foot = body.FindChild("Lean/Figure/Hips/Left thigh/Shin/Foot");
        float ankle = 0.09f * body.FindChild("Lean/Figure")->LocalScale().x;
        for (float speed : {18.f, 30.f, 36.f, 60.f}) {
            body.Get<Animator>()->SetFloat("Speed_Value", speed);
            loop.Frames(60);
            constexpr double kStep = 1 / 2000.0;
            int onGround = 0;
            float slid = 0; // in one step
            Vector3 was = foot->Position();
            for (int i = 0; i < 2000; ++i) {
                body.SetPosition(body.Position() + Vector3(0, 0, speed * float(kStep)));
                loop.Frames(1, kStep);
                Vector3 now = foot->Position();
                EXPECT_GT(now.y, ankle - 0.04f) << name << " sinks into the ground at " << speed;
                bool isDown = std::max(now.y, was.y) < ankle + 0.004f;
                onGround += isDown;
                slid = isDown ? slid + std::abs(now.z - was.z) : 0;
                EXPECT_LT(slid, 0.06f) << name << " slides at " << speed;
                was = now;
            }
            EXPECT_GT(onGround, 10) << name << " floats at " << speed;
        }
    }
}

TEST_F(BodiesTest, EveryMoveLeadsBackToTheRun)
{
    // What the game sets while a move lasts, the state that shows it, and what it sets at the end.
    struct Move {
        std::string name;
        float value;
        std::string state, then = "";
    };
    const Move moves[] = {{"Enable_Jump", 1, "jump"},
                          {"Falling_Value", 2, "fall"},
                          {"Enable_Roll", 1, "roll"},
                          {"Enable_Grind", 1, "grind"},
                          {"On_Enable_Grapnel", 1, "hang"},
                          {"Enable_Lungeing", 1, "lunge"},
                          {"Spring_Jump_Value", 1.5f, "soar"},
                          {"On_Death_Trip", 1, "tripped", "On_Revive"},
                          {"On_Run_Into_Gap", 1, "lost", "On_Reset"}};
    auto& body = Make("Jorrin");
    auto& animator = *body.Get<Animator>();
    animator.SetFloat("Speed_Value", 30);
    for (auto& move : moves) {
        loop.Frames(90);
        ASSERT_EQ(animator.CurrentState(), "run") << "before " << move.name;
        animator.SetFloat(move.name, move.value);
        loop.Frames(65); // he dangles for a second before he hangs
        EXPECT_EQ(animator.CurrentState(), move.state);
        move.then.empty() ? animator.SetFloat(move.name, 0) : animator.SetTrigger(move.then);
    }
}

TEST_F(BodiesTest, ABallHasNoLimbs)
{
    auto& body = Make("Graff");
    auto& events = *body.Get<Velox::Player::CharacterAnimationEvents>();
    auto ball = body.FindChild("Lean/Figure/Ball"), hips = body.FindChild("Lean/Figure/Hips");
    EXPECT_FALSE(ball->IsActive());
    events.SwitchToBall();
    EXPECT_TRUE(ball->IsActive() && !hips->IsActive());
    body.SetActive(false); // he may go to sleep in the middle of a roll
    body.SetActive(true);
    EXPECT_TRUE(!ball->IsActive() && hips->IsActive());
}

} // namespace
} // namespace Krell

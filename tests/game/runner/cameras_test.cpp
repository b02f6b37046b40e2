// The director's choice, and how the picture changes.
#include "engine/input/input.h"
#include "engine/render/mesh_renderer.h"
#include "game/profile/progression/end_run.h"
#include "game/run/cutscene.h"
#include "game/run/lungeing.h"
#include "game/run/objects/enemy.h"
#include "game/runner/cameras/camera_controller.h"
#include "game/runner/cameras/camera_state_machine.h"
#include "game/runner/cameras/camera_wobble.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/track/skybox_controller.h"
#include "game/track/track_resources_manager.h"
#include "game/util/object_utils.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

float Jolt(std::vector<Vector3>& places) // of the last three
{
    size_t n = places.size();
    return n < 3 ? 0 : (places[n - 1] - places[n - 2] * 2 + places[n - 3]).Length();
}

TEST(CamerasTest, TheRunnerStaysInThePictureWhereverHeGoes)
{
    using enum CharacterDefines::Type;
    RunStart run({None, Jorrin}, [](EngineOptions& options) { options.seed = 1; });
    run.SteerByItself();
    using enum CameraStates;
    std::set<CameraStates> seen;
    auto sawAll = [&] { return seen.contains(FollowingOnHighRails) && seen.contains(GrapnelFollowing); };
    std::vector<Vector3> places;
    for (int frame = 0; frame < (sawAll() ? 5 : 20) * 60 * 60; ++frame) {
        run.loop.Frames(1);
        for (auto& member : EnumOf<CameraStates>().Members())
            if (CameraStateMachine::Instance()->IsInState(CameraStates(member.value)))
                seen.insert(CameraStates(member.value));
        if (frame < 30 || run.Team().TeamSwapState() != Velox::Player::Team::SwapState::None) continue;
        auto camera = Camera::Main();
        ASSERT_TRUE(camera);
        Vector3 chest = run.Runner().CurrentPosition() + Vector3(0, 0.9f, 0), point = camera->WorldToViewport(chest);
        ASSERT_TRUE(point.z > 1 && point.x > 0 && point.x < 1 && point.y > 0 && point.y < 1)
            << "frame " << frame << ": " << point.x << ", " << point.y << "\n"
            << run.Runner().StepsText();
        // On the ground nothing but the run itself moves the camera fast.
        bool isRunning = run.Runner().StateText() == "0" && !run.Runner().IsChangingLanes();
        places.push_back(camera->Owner().Position() - run.Runner().CurrentPosition());
        if (!isRunning) places.clear();
        if (places.size() > 60) {
            EXPECT_LT(Jolt(places), 0.1f) << "frame " << frame;
        }
    }
    EXPECT_TRUE(sawAll());
}

// Most frames show him between two physics steps.
TEST(CamerasTest, NothingTremblesOnASlopeWhateverTheFrameRate)
{
    using enum CharacterDefines::Type;
    for (double rate : {50., 60., 144.}) {
        SCOPED_TRACE(rate);
        RunStart run({None, Jorrin}, [](EngineOptions& options) { options.seed = 1; });
        run.SteerByItself();
        std::vector<Vector3> cameras, ropeEnds;    // from him
        int running = 0, onSlopes = 0, onBeam = 0; // frames
        for (int frame = 0; frame < int(240 * rate); ++frame) {
            run.loop.Frames(1, 1 / rate);
            auto& runner = run.Runner();
            Vector3 place = runner.CurrentPosition();
            running = runner.StateText() == "0" ? running + 1 : 0;
            bool isOnSlope = running > rate / 2 && !runner.IsChangingLanes() && // the camera comes down with him
                             std::abs(runner.TrackRunner()->Forward.y) > 0.05f;
            if (isOnSlope) {
                cameras.push_back(Camera::Main()->Owner().Position() - place);
                ASSERT_LT(Jolt(cameras), 0.02f) << "frame " << frame;
                ASSERT_NEAR(runner.m_shadow->Position().y - place.y, 0.055f, 0.02f) << "frame " << frame;
                ++onSlopes;
            } else
                cameras.clear();
            if (runner.isOnGrapnel()) {
                auto rope = runner.m_handBone->FindBelow("grapnel_mesh")->Parent();
                ropeEnds.push_back(rope->PointToWorld({0, 0, 2}) - place);
                ASSERT_LT(Jolt(ropeEnds), 0.05f) << "frame " << frame;
                ++onBeam;
            } else
                ropeEnds.clear();
        }
        EXPECT_GT(onSlopes, rate);
        EXPECT_GT(onBeam, rate);
    }
}

// On a fast screen he is near the ground for many frames.
TEST(CamerasTest, ASpringOnlyLiftsThePicture)
{
    RunStart run;
    run.loop.Frames(90);
    run.Movement().TriggerSpringJump();
    float height = 0;
    for (int frame = 0; frame < 60; ++frame) {
        run.loop.Frames(1, 1 / 144.0);
        float last = std::exchange(height, Camera::Main()->Owner().Position().y);
        ASSERT_GT(height, last - 0.001f) << "frame " << frame;
    }
    EXPECT_GT(height, 10);
}

// A run begins with the villain, who flies away while the camera swings behind the runner.
TEST(CamerasTest, TheSceneAtTheStartEndsWithoutAJolt)
{
    GameStart game;
    game.UntilMenu("landing");
    for (bool isShort : {false, true}) {
        SCOPED_TRACE(isShort ? "a later run" : "the first run");
        GameFlow::Instance()->StartFreeRun();
        auto scene = [] { return Objects::FindFirst<Cutscene>(); };
        ASSERT_TRUE(game.Until([&] { return scene() && Camera::Main(); }, 30));
        std::vector<Vector3> views;
        float villain = 0; // how high he is in the picture
        for (int frames = 0; frames < 10; frames += !scene()) {
            game.loop.Frames(1);
            views.push_back(Camera::Main()->Owner().Rotation() * Vector3(0, 0, 1));
            EXPECT_LT(Jolt(views), 0.003f) << "frame " << views.size();
            if (auto figure = scene() ? scene()->Owner().GetBelow<MeshRenderer>() : nullptr)
                villain = Camera::Main()->WorldToViewport(figure->Owner().Position()).y;
        }
        EXPECT_GT(villain, 1.1f) << "he vanishes before everybody's eyes";
        EndRun("Test", "Death");
        game.UntilMenu("results");
    }
}

TEST(CamerasTest, WhoSlamsOffTheBeamSeesTheRoad)
{
    RunStart run({CharacterDefines::Type::None, CharacterDefines::Type::Jorrin},
                 [](EngineOptions& options) { options.seed = 7; });
    run.SteerByItself();
    for (bool isOnBeam : {true, false})
        ASSERT_TRUE(run.Until([&] { return run.Runner().isOnGrapnel() == isOnBeam; }, 200));
    run.loop.Frames(12);
    run.Movement().ForceSlam();
    run.loop.Frames(90);
    EXPECT_FALSE(CameraStateMachine::Instance()->IsInState(CameraStates::GrapnelFollowing));
}

TEST(CamerasTest, TheSkyIsWithinReach)
{
    RunStart run;
    auto camera = Camera::Main();
    ASSERT_TRUE(camera);
    float farthest = 0; // mountains, clouds and the dome above them
    for (auto& controller : ObjectUtils::FindObjectsOfType<SkyboxController>())
        for (auto& sky : controller->Owner().GetAllBelow<MeshRenderer>())
            farthest = std::max(farthest, sky->mesh->bounds.Size().x / 2);
    EXPECT_GT(farthest, 0);
    EXPECT_GT(camera->farClip, farthest);
}

TEST(CamerasTest, TwoTapsStartAFullLunge)
{
    RunStart run;
    auto lunge = Lungeing::Instance();
    auto press = [&] {
        Input::Feed(Key::Space, true);
        Input::Feed(Key::Space, false);
        run.loop.Frames(3);
    };
    press();
    EXPECT_FALSE(lunge->IsLungeing()) << "the meter is empty";
    lunge->FillLungeMeter();
    run.loop.Frames(2);
    press();
    ASSERT_TRUE(lunge->IsLungeing());
    EXPECT_TRUE(CameraStateMachine::Instance()->IsInState(CameraStates::Lungeing));
    float speed = run.Movement().TrackRunner()->CurrentModifiedSpeed;
    EXPECT_NEAR(speed, run.Movement().TrackRunner()->CurrentSpeed * run.Runner().LungeingSpeedMultiplier(), 0.01f);
    run.Until([&] { return !lunge->IsLungeing(); }, 12);
    EXPECT_FALSE(run.Runner().IsDead());
    run.loop.Frames(2);
    EXPECT_TRUE(CameraStateMachine::Instance()->IsInState(CameraStates::Following));
}

// What fills the picture for a single frame flashes, and a few of these in a second may hurt people.
TEST(CamerasTest, NothingFlashesInFrontOfAFastLunge)
{
    struct Witness : Painter {
        float widest = 0; // of all rings, as a share of the picture's width; less for those that let light through

        Witness() { Drawing::SetPainter(this); }
        ~Witness() { Drawing::SetPainter(nullptr); }
        DrawStatistics Paint(const FramePicture& frame) override
        {
            auto camera = Camera::Main();
            for (auto& draw : frame.meshes) {
                if (!camera || draw.camera != camera.Get()) continue; // only rings are drawn for one
                auto& corners = draw.mesh->positions;
                for (size_t i = 0; i + 1 < corners.size(); i += 4) {
                    float left = camera->WorldToViewport(corners[i]).x,
                          right = camera->WorldToViewport(corners[i + 1]).x;
                    float opacity = i < draw.mesh->colours.size() ? draw.mesh->colours[i].a / 255.f : 1;
                    widest = std::max(widest, std::abs(right - left) * opacity);
                }
            }
            return {};
        }
    } witness;
    RunStart run;
    run.SteerByItself();
    auto& speeds = *TrackResourcesManager::Instance()->GetSpeedDescriptor();
    int parts = 0;
    for (int frame = 0; frame < 60 * 60; ++frame) {
        speeds.m_progress = speeds.GetMaxProgress();
        if (!Lungeing::Instance()->IsLungeing()) Lungeing::Instance()->RequestInstantLunge();
        run.loop.Frames(1);
        Vector3 eye = Camera::Main()->Owner().Position();
        for (auto& wreck : Objects::FindAll<EnemyWreck>())
            for (auto& part : wreck->Owner().GetAllBelow<MeshRenderer>()) {
                ++parts;
                ASSERT_GT(part->Owner().Position().z - eye.z, 4) << "frame " << frame << ": " << part->Owner().Path();
            }
    }
    EXPECT_GT(parts, 0);
    EXPECT_GT(witness.widest, 0.1f);
    EXPECT_LT(witness.widest, 0.5f);
}

TEST(CamerasTest, AWobbleFadesAndLeavesNothingBehind)
{
    GameLoop loop;
    auto& camera = SceneObject::Create("Camera");
    camera.Add<CameraWobble>();
    CameraWobble::WobbleCamera(5, {9, 11}, {0.04f, 0.04f});
    float strongest = 0;
    for (int i = 0; i < 20; ++i) {
        loop.Frames(1);
        strongest = std::max(strongest, camera.LocalPosition().Length());
    }
    EXPECT_GT(strongest, 0.1f);
    loop.Frames(600);
    EXPECT_EQ(camera.LocalPosition(), Vector3());
}

} // namespace
} // namespace Krell

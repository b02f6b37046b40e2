#include "engine/render/frame_picture.h"
#include "engine/ui/widget.h"
#include "game/run/pause_system.h"
#include "game/runscreens/ftue/ftue_manager.h"
#include "game/runscreens/pause/pause_button.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

TEST(PauseScreenTest, TheRunGoesOnAsItWasAndItsButtonWorksAgain)
{
    RunStart run;
    run.loop.Frames(60);
    auto button = Objects::FindFirst<PauseButton>();
    button->Press();
    ASSERT_TRUE(run.UntilMenu("pause"));
    EXPECT_FALSE(button->Get<Button>()->interactable);
    PauseButtonController controller;
    controller.HidePauseButtons();
    controller.ShowPauseButtons();
    EXPECT_FALSE(button->Get<Button>()->interactable);

    auto& tutorial = *FTUEManager::Instance();
    run.PressInMenu("To settings");
    run.PressInMenu("First steps");
    EXPECT_FALSE(tutorial.GameplayTutorialInProgress()) << "not in this run";
    run.PressInMenu("To missions");
    controller.HidePauseButtons();
    run.PressInMenu("Resume");
    run.loop.Frames(120);
    controller.ShowPauseButtons();
    EXPECT_TRUE(button->Get<Button>()->interactable);
    EXPECT_EQ(Time::Scale(), 1);

    button->Press();
    ASSERT_TRUE(run.UntilMenu("pause"));
    run.PressInMenu("Quit");
    ASSERT_TRUE(run.UntilMenu("results"));
    EXPECT_TRUE(tutorial.GameplayTutorialInProgress());
}

// Away while the page was closing, for longer than the countdown lasts.
TEST(PauseScreenTest, WhoComesBackHasTimeToLook)
{
    SimulatedClock* clock = nullptr;
    RunStart run({CharacterDefines::Type::None, CharacterDefines::Type::Jorrin}, [&](EngineOptions& options) {
        auto own = std::make_unique<SimulatedClock>(DateTime(2030, 1, 1));
        clock = own.get();
        options.clock = std::move(own);
    });
    PauseSystem::Instance()->RequestPause(true);
    ASSERT_TRUE(run.UntilMenu("pause"));
    run.PressInMenu("Resume");
    run.loop.Frames(3);
    run.loop.engine->Post({HostEvent::Pause});
    run.loop.Frames(1);
    clock->Advance(3600);
    run.loop.engine->Post({HostEvent::Resume});
    run.loop.Frames(90);
    EXPECT_EQ(Time::Scale(), 0);
    run.loop.Frames(30);
    EXPECT_EQ(Time::Scale(), 1);
}

// What has changed is drawn anew, and the phone gets warm over a picture that stands still.
TEST(PauseScreenTest, NothingSaysThatItHasChangedWhileARunStands)
{
    struct Witness : Painter {
        std::vector<uint64_t> versions;

        Witness() { Drawing::SetPainter(this); }
        ~Witness() { Drawing::SetPainter(nullptr); }
        DrawStatistics Paint(const FramePicture& frame) override
        {
            versions.clear();
            for (auto& draw : frame.meshes) versions.push_back(draw.mesh->Version());
            for (auto& draw : frame.canvases) versions.push_back(draw.canvas->version);
            return {};
        }
    } witness;
    RunStart run;
    run.loop.Frames(60);
    auto inRun = witness.versions;
    run.loop.Frames(1);
    EXPECT_NE(witness.versions, inRun);

    PauseSystem::Instance()->RequestPause(true);
    ASSERT_TRUE(run.UntilMenu("pause"));
    run.loop.Frames(120); // until the page has come in
    auto standing = witness.versions;
    run.loop.Frames(60);
    EXPECT_EQ(witness.versions, standing);
}

TEST(PauseScreenTest, NoWayLeadsBackToItOnceTheRunIsOver)
{
    RunStart run;
    PauseSystem::Instance()->RequestPause(true);
    ASSERT_TRUE(run.UntilMenu("pause"));
    run.PressInMenu("Quit");
    run.loop.Frames(10);
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::settings); // as a notification does
    ASSERT_TRUE(run.UntilMenu("settings"));
    run.loop.Frames(30);
    MenuSystem::Instance().MoveToPreviousPage();
    EXPECT_TRUE(run.UntilMenu("results"));
    EXPECT_FALSE(MenuSystem::Instance().CanMoveBack());
}

} // namespace
} // namespace Krell

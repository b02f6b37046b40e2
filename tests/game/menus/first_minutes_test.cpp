// A new player who doesn't read: he taps where a finger points, else the one thing that there is to press.
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/widget.h"
#include "game/menus/companions/sprite_select_page.h"
#include "game/runscreens/ftue/ftue_ui.h"
#include "game/runscreens/hud/character_switch_page.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

using enum TutorialView::Phase;

class Child {
public:
    explicit Child(int screenWidth = 1080, int screenHeight = 1920)
        : game({}, [=](EngineOptions& options) {
              options.settings.erase("lessons");
              options.seed = 3;
              options.device.screenWidth = screenWidth;
              options.device.screenHeight = screenHeight;
          })
    {
        game.UntilMenu("landing");
    }

    // One look at the screen and what he makes of it.
    void Act()
    {
        auto flow = GameFlow::Instance();
        if (flow->RunIniting() || flow->RunInProgress()) return Run();
        m_pilot->Owner().SetActive(false);
        m_running = 0;
        game.loop.Frames(45);
        auto dialog = DialogSystem::Instance().CurrentPage();
        auto page = dialog ? dialog : MenuSystem::Instance().CurrentPage();
        if (!page || page->IsTranstioning()) return;
        if (page->Identifier() == "progressLadder") game.loop.Frames(200); // it climbs
        if (auto finger = Finger(page->Owner()))
            Tap(PixelOf(*finger));
        else if (auto button = OneToPress(page->Owner()))
            Tap(PixelOf(button->Owner()));
        else {
            Input::Feed(Key::Escape, true);
            Input::Feed(Key::Escape, false);
        }
    }
    GameStart game;

private:
    void Run()
    {
        m_pilot->Owner().SetActive(++m_running < 300); // then he has had enough
        game.loop.Frames(30);
        if (OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::ingame_switch)) {
            auto finger = Finger(Objects::FindFirst<CharacterSwitchPage>()->Owner());
            Tap(finger ? PixelOf(*finger) : Vector2{0.8f * Screen().x, Screen().y / 2}); // he likes who runs already
        }
        auto dialog = DialogSystem::Instance().CurrentPage();
        if (dialog && dialog->Identifier() == "revive")
            if (auto no = dialog->Owner().FindChild("Content/Panel/Decline")) no->Get<Button>()->Press();
    }
    static Ref<Autopilot> Pilot()
    {
        auto& pilot = SceneObject::Create("Pilot").Add<Autopilot>();
        pilot.m_isInvincible = pilot.m_choosesRunner = false;
        return &pilot;
    }
    static Vector2 Screen() { return {float(Device().screenWidth), float(Device().screenHeight)}; }
    void Tap(Vector2 pixel)
    {
        Input::Feed(TouchEvent{1, pixel, TouchPhase::Began});
        game.loop.Frames(2);
        Input::Feed(TouchEvent{1, pixel, TouchPhase::Ended});
        game.loop.Frames(2);
    }
    static Vector2 PixelOf(SceneObject& object)
    {
        auto corners = object.GetRect()->WorldCorners();
        return object.GetAbove<Canvas>()->ToPixels((corners[0] + corners[2]) * 0.5f);
    }
    static SceneObject* Finger(SceneObject& page)
    {
        for (auto& hint : page.GetAllBelow<FTUEUIComponent>())
            if (auto hand = hint->Owner().FindChild("Hand"); hand && hand->IsActive()) return &hint->Owner();
        return nullptr;
    }
    static Ref<Button> OneToPress(SceneObject& page)
    {
        for (auto* name : {"Claim", "Open", "Button_okay", "Button_buy", "Button_close", "Play"})
            for (auto& button : page.GetAllBelow<Button>())
                if (button->Owner().Name() == name && button->IsInteractable()) return button;
        return nullptr;
    }
    Ref<Autopilot> m_pilot = Pilot();
    int m_running = 0; // half seconds
};

class FirstMinutesOnScreen : public testing::TestWithParam<std::pair<int, int>> {};
INSTANTIATE_TEST_SUITE_P(Shapes, FirstMinutesOnScreen,
                         testing::Values(std::pair(1080, 1920), std::pair(1080, 2400), std::pair(1536, 2048)));

TEST_P(FirstMinutesOnScreen, WhoeverFollowsTheFingerLearnsEverything)
{
    Child child(GetParam().first, GetParam().second);
    auto& tutorial = TutorialView::Current();
    for (auto phase : {FTUE_Start, FTUE_Inbox_First_Prize, FTUE_Character_Purchase, FTUE_Run_With_Second_Character,
                       FTUE_Sprite_Get_First_Drop, FTUE_Sprite_Equip_First_sprite, FTUE_Run_With_Sprite,
                       FTUE_Sprite_Get_Second_Drop}) {
        for (int i = 0; i < 2000 && !tutorial.IsPhaseComplete(phase); ++i) child.Act();
        auto page = MenuSystem::Instance().CurrentPage();
        ASSERT_TRUE(tutorial.IsPhaseComplete(phase))
            << NameOf(phase) << " doesn't end. He sees " << (page ? page->Identifier() : "a run");
    }
}

// He has spent his rings when the lesson asks for a runner, and wants to sell the companion that it asks him to take.
TEST(FirstMinutesTest, WhoeverSpendsAndSellsIsNeverStuck)
{
    Child child;
    auto& tutorial = TutorialView::Current();
    bool hasSpent = false, hasTriedToSell = false;
    for (int i = 0; i < 4000 && !tutorial.IsPhaseComplete(FTUE_Sprite_Get_Second_Drop); ++i) {
        if (!hasSpent && tutorial.IsPhaseActive(FTUE_Character_Purchase)) {
            hasSpent = true;
            WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) {
                writer.PlayerState().SpendGarnetRings(PlayerState::Instance()->GetGarnetRings());
            });
        }
        if (tutorial.IsPhaseActive(FTUE_Sprite_Equip_First_sprite)) child.game.loop.Frames(45); // the page opens
        auto page = MenuSystem::Instance().CurrentPage();
        if (page && page->Identifier() == "sprite_select" && tutorial.IsPhaseActive(FTUE_Sprite_Equip_First_sprite))
            for (auto& companions : page->Owner().GetAllBelow<SpriteSelectPage>()) {
                hasTriedToSell = true;
                companions->OnSellSpriteButton();
                EXPECT_FALSE(DialogSystem::Instance().IsOpen());
            }
        child.Act();
    }
    EXPECT_TRUE(hasSpent);
    EXPECT_TRUE(hasTriedToSell);
    EXPECT_TRUE(tutorial.IsPhaseComplete(FTUE_Sprite_Get_Second_Drop));
}

} // namespace
} // namespace Krell

/*
 * Checks how the screen manager settles on an orientation, orders it from the screen and then
 * limits auto rotation to what fits. The tests change the facts of a pretended device, create the
 * manager on a scene object and let frames pass, because a forced turn goes over to auto rotation
 * only in a later frame. The last test adds a property store, where the player's lock and the
 * wanted orientation are kept.
 */
#include "engine/device/device.h"
#include "game/core/library_property_store.h"
#include "game/core/screen_manager.h"
#include "tests/engine/game_loop.h"

namespace Ostrel {
namespace {

using UI = ScreenManager::UIOrientation;
using enum ScreenOrientation;

struct ScreenManagerTest : testing::Test {
    // Works on a copy of the device's facts and sets it back whole, so the facts not named here
    // stay as they were.
    static void Hold(ScreenOrientation orientation, int width = 1080, int height = 1920)
    {
        auto facts = Device();
        facts.orientation = orientation;
        facts.screenWidth = width;
        facts.screenHeight = height;
        SetDevice(facts);
    }
    static std::string Allowed()
    {
        std::string names;
        for (auto orientation : {Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight})
            if (Screen::IsAutoRotationAllowed(orientation)) names += std::string(NameOf(orientation)) + " ";
        return names;
    }
    ScreenManager& Make() { return SceneObject::Create("screen").Add<ScreenManager>(); }
    // LandscapeLeft appears as "Landscape", as that is the name NameOf gives it. The order is that
    // of the loop in Allowed.
    static constexpr const char *kAll = "Portrait PortraitUpsideDown Landscape LandscapeRight ",
                                *kUpright = "Portrait PortraitUpsideDown ", *kWide = "Landscape LandscapeRight ";
    GameLoop loop;
};

TEST_F(ScreenManagerTest, AnUnknownOrientationIsTakenFromTheScreensSize)
{
    // Only a width greater than the height means landscape, so the square of 9 by 9 counts as
    // portrait.
    for (auto [width, height, expected] :
         {std::tuple(1920, 1080, LandscapeLeft), {1080, 1920, Portrait}, {9, 9, Portrait}}) {
        Hold(Unknown, width, height);
        Screen::Order(Unknown);
        auto& manager = Make();
        EXPECT_EQ(manager.DeviceOrientation(), expected);
        EXPECT_EQ(Screen::Ordered(), expected);
        // Removed at once, so that the next round starts with a manager that reads the new size.
        DestroyNow(manager.Owner());
    }
}

TEST_F(ScreenManagerTest, TheGameTurnsTheScreenAndLeavesTheRestToTheDevice)
{
    auto& manager = Make();
    int calls = 0, turns = 0;
    manager.OnOrientationChange += Callback<>([&turns] { ++turns; });
    auto changed = [&calls] { ++calls; };
    manager.ChangeOrientation(UI::Landscape, changed);
    EXPECT_EQ(Screen::Ordered(), LandscapeLeft);
    EXPECT_EQ(Allowed(), kWide);
    // Neither the orientation already set nor Uninitialised counts as a change, so the callback
    // isn't called again.
    manager.ChangeOrientation(UI::Landscape, changed);
    manager.ChangeOrientation(UI::Uninitialised, changed);
    EXPECT_EQ(calls, 1);
    loop.Frames(1, 0.1);
    EXPECT_EQ(Screen::Ordered(), AutoRotation);
    EXPECT_EQ(Screen::Orientation(), LandscapeLeft) << "held upright, which isn't allowed now";
    EXPECT_EQ(turns, 0);
    // The event comes later than the order: it is still out after one frame and has been raised
    // once after three.
    loop.Frames(2, 0.1);
    EXPECT_EQ(turns, 1);
    Hold(LandscapeRight);
    loop.Frames(3, 0.1);
    EXPECT_EQ(manager.DeviceOrientation(), LandscapeRight);
    EXPECT_EQ(turns, 2);
}

TEST_F(ScreenManagerTest, ThePlayersLockHoldsAgainstTheGames)
{
    QXPropertyStore store("0123456789abcdef", 1, "library-save");
    ProcessManager::RegisterSystem(Ref<ISystem>(&store));
    auto& manager = Make();
    QXPropertyStore::Load();
    EXPECT_EQ(manager.Orientation(), UI::Portrait) << "by the screen, whatever was saved";
    // ToggleOrientationLock and SetOrientationLock are two separate locks, and rotation is free
    // only when neither holds. The second is the one saved as user_locked_auto_rotate.
    manager.ToggleOrientationLock(true);
    EXPECT_EQ(Allowed(), kUpright);
    manager.ToggleOrientationLock(false);
    EXPECT_EQ(Allowed(), kAll);
    manager.SetOrientationLock(true);
    manager.ToggleOrientationLock(false);
    EXPECT_EQ(Allowed(), kUpright);
    EXPECT_EQ(store.ActiveProperties().AsString("user_locked_auto_rotate"), "True");
    // A lock doesn't stop the game from turning the screen, but the order then stays LandscapeLeft
    // instead of going over to AutoRotation.
    manager.ChangeOrientation(UI::Landscape);
    EXPECT_EQ(store.ActiveProperties().AsString("desired_screen_orientation"), "2");
    loop.Frames(1);
    EXPECT_EQ(Screen::Ordered(), LandscapeLeft) << "it stays fixed";
    // The store is a local variable, so the registry has to let go of it before the test ends.
    ProcessManager::UnregisterSystem(Ref<ISystem>(&store));
}

} // namespace
} // namespace Ostrel

// Pictures of the game as it plays: needs a driver for OpenGL, though no window.
#include "engine/app/session.h"
#include "engine/base/number.h"
#include "engine/device/device.h"
#include "engine/driver/driver.h"
#include "engine/window/off_screen.h"

namespace engine {

static void Resize(const std::string& size)
{
    auto cross = size.find('x');
    auto width = Parse<int32_t>(size.substr(0, cross));
    auto height = cross == size.npos ? std::nullopt : Parse<int32_t>(size.substr(cross + 1));
    if (!width || !height || std::min(*width, *height) < 1 || std::max(*width, *height) > 8192)
        throw CommandError("A size looks like 1080x1920, not " + size);
    auto facts = Device();
    facts.screenWidth = *width;
    facts.screenHeight = *height;
    SetDevice(facts);
}

static Json TakePicture(Driver& driver, Arguments& arguments)
{
    static Session<std::unique_ptr<OffScreen>> s_screen;
    driver.GetEngine();
    std::filesystem::path file = arguments.Word("FILE");
    if (!arguments.IsEmpty()) {
        Resize(arguments.Word("WxH"));
        driver.Step(); // layouts settle before they are seen
    }
    arguments.End();
    auto& screen = *s_screen;
    if (!screen) screen = std::make_unique<OffScreen>();
    screen->SetOn(true);
    driver.Step();
    screen->SetOn(false);
    std::string reason;
    if (!screen->Save(file, &reason)) throw CommandError("The picture can't be saved: " + reason);
    return nullptr;
}
static const DriverCommand
    s_picture("picture", "FILE [WxH]: what a player sees, as PNG; the screen keeps a size given here", &TakePicture);

} // namespace engine

// krell: the game in a window, or a picture of it without one.
#include "app/start_options.h"
#include "engine/base/number.h"
#include "engine/device/facts_by_name.h"
#include "engine/files/files.h"
#include "engine/window/desktop_window.h"
#include "engine/window/off_screen.h"
#include <iostream>

using namespace engine;

namespace {
struct PictureOptions {
    std::filesystem::path file; // empty: a window
    double seconds = 3;
    int width = 1080, height = 1920;
};

constexpr const char* kHelp = "krell [OPTION...] opens the game in a window.\n"
                              "  --picture FILE        plays without a window and leaves a picture (PNG)\n"
                              "  --seconds N           how long it plays before the picture is taken; 3 unless told\n"
                              "  --size WxH            of the picture; 1080x1920 unless told\n";
constexpr const char* kKeys =
    "Arrows swipe, tilt while they are held, and choose the next runner in a tunnel; Space lunges;\n"
    "Escape pauses and goes back; Enter presses the button that leads on.\n"
    "Mouse and fingers do as on a phone.\n"
    "Nothing can be bought for real money in a window.\n"
    "Saved data is kept in ~/.local/share/krell unless --folder names another place.\n";

void ReadSize(const std::string& text, PictureOptions& picture)
{
    auto cross = text.find('x');
    auto width = Parse<int32_t>(text.substr(0, cross));
    auto height = cross == text.npos ? std::nullopt : Parse<int32_t>(text.substr(cross + 1));
    if (!width || !height || std::min(*width, *height) < 1 || std::max(*width, *height) > 8192)
        throw std::runtime_error("--size needs a width and a height like 1080x1920, not " + text);
    picture.width = *width;
    picture.height = *height;
}

PictureOptions ReadPictureOptions(const std::vector<std::string>& arguments)
{
    PictureOptions picture;
    for (size_t i = 0; i < arguments.size(); i += 2) {
        auto& option = arguments[i];
        if (option != "--picture" && option != "--seconds" && option != "--size")
            throw std::runtime_error("There is no option " + option + ". Try --help");
        if (i + 1 >= arguments.size()) throw std::runtime_error(option + " needs a value. Try --help");
        auto& value = arguments[i + 1];
        if (option == "--picture")
            picture.file = std::filesystem::absolute(value);
        else if (option == "--size")
            ReadSize(value, picture);
        else {
            auto seconds = Parse<double>(value);
            if (!seconds || !(*seconds >= 0 && *seconds <= 86400))
                throw std::runtime_error("--seconds needs a number, not " + value);
            picture.seconds = *seconds;
        }
    }
    return picture;
}

std::filesystem::path SavedDataFolder()
{
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/')
        return std::filesystem::path(data) / "krell";
    const char* home = std::getenv("HOME");
    if (!home || !*home) throw std::runtime_error("Saved data needs a folder: there is no HOME, so say --folder DIR");
    return std::filesystem::path(home) / ".local/share/krell";
}

int Play(StartOptions start)
{
    // What the autopilot does to the profile stays out of the player's.
    if (start.engine.persistent.empty() && start.engine.firstScene != "s_ride")
        start.engine.persistent = SavedDataFolder();
    Files::RefuseUsed(start.engine.persistent); // a window would take the keyboard from the one that is open
    auto window = std::make_unique<DesktopWindow>("Krell");
    window->SetIcon(start.engine.content / "resources/UI/pictures/jorrin.png");
    DesktopWindow::DescribeComputer(start.engine.device);
    for (auto& [fact, text] : start.facts) SetFact(start.engine.device, fact, text);
    window->Describe(start.engine.device);
    start.engine.host = std::move(window);
    start.engine.clock = MakeSystemClock();
    return Engine(std::move(start.engine)).RunLive();
}

int TakePicture(StartOptions start, const PictureOptions& picture)
{
    start.engine.device.screenWidth = picture.width;
    start.engine.device.screenHeight = picture.height;
    OffScreen screen;
    Engine engine(std::move(start.engine));
    // Only the last frame is drawn: without a graphics card that takes longer than all the others.
    screen.SetOn(false);
    constexpr double kFrame = 1 / 60.0;
    for (int frames = int(picture.seconds / kFrame); frames > 0; --frames)
        if (!engine.Step(kFrame)) throw std::runtime_error("The game quit before its picture was taken.");
    screen.SetOn(true);
    engine.Step(kFrame);
    std::string reason;
    if (!screen.Save(picture.file, &reason)) throw std::runtime_error("The picture can't be saved: " + reason);
    return 0;
}
} // namespace

int main(int count, char** values)
{
    try {
        auto start = ReadStartOptions({values + 1, size_t(count - 1)});
        if (std::find(start.others.begin(), start.others.end(), "--help") != start.others.end()) {
            std::cout << kHelp << StartOptions::kHelp << kKeys;
            return 0;
        }
        auto picture = ReadPictureOptions(start.others);
        if (!picture.file.empty()) return TakePicture(std::move(start), picture);
        return Play(std::move(start));
    } catch (const WindowError& problem) {
        std::cerr << problem.what() << " ./play --picture FILE plays without one and leaves a picture.\n";
        return 3;
    } catch (const std::exception& problem) {
        std::cerr << problem.what() << "\n";
        return 2;
    }
}

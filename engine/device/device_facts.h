// What the game may ask about the device it runs on. Given at start; the defaults describe a good phone.
#pragma once
#include "engine/device/screen.h"
#include <string>

namespace engine {

enum class Reachability { None, Carrier, Local };

struct DeviceFacts {
    std::string model; // empty: unknown
    std::string platform = "Android";
    std::string operatingSystem = "Android OS 13";
    int memoryMegabytes = 4096;
    int shaderLevel = 50;
    int processors = 4;
    std::string graphicsVersion = "3.2";
    std::string language = "en"; // alone, or with a script and a region: "pt-BR", "zh-Hans-CN", "zh_TW"
    std::string region = "US";
    int screenWidth = 1080, screenHeight = 1920;
    ScreenOrientation orientation = ScreenOrientation::Portrait; // how the device is held
    bool hasKeyboard = false; // one with arrows and a space bar, as a computer has
    float dpi = 100; // never 0: it would turn every click in a scroll view into a drag
    float safeTop = 0, safeBottom = 0, safeLeft = 0, safeRight = 0; // pixels outside the safe area
    Reachability reachability = Reachability::Local;
    std::string packageId = "game", version = "1.0.0";
    int buildNumber = 1;
};

} // namespace engine

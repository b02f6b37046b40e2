// Commands that let time pass, and the clocks.
#include "engine/app/in_flight.h"
#include "engine/app/time.h"
#include "engine/device/device.h"
#include "engine/driver/conditions.h"
#include "engine/log/trace.h"
#include "engine/objects/objects.h"

namespace engine {

namespace {
// What may keep the game from going on: routines with their waits, scenes being loaded, exchanges under way.
std::string WhatIsWaiting()
{
    std::string text;
    for (auto& routine : Routines::Describe())
        text += "\n  " + routine.function + " on " + routine.host + " waits for " + routine.wait + " since frame " +
                std::to_string(routine.since) + " (" + routine.file + ":" + std::to_string(routine.line) + ")";
    for (auto& scene : Scenes::Loading()) text += "\n  scene " + scene->Name() + " is being loaded";
    for (auto& exchange : InFlight::Open()) text += "\n  under way: " + exchange;
    return text.empty() ? " Nothing is waiting." : " Waiting:" + text;
}

Json Frames(Driver& driver, Arguments& arguments)
{
    int count = arguments.Integer("COUNT");
    double seconds = arguments.IsEmpty() ? 0 : arguments.Number("SECONDS");
    arguments.End();
    for (int i = 0; i < count; ++i) driver.Step(seconds);
    return Time::Frame();
}

Json Seconds(Driver& driver, Arguments& arguments)
{
    double end = Time::Real() + arguments.Number("SECONDS");
    arguments.End();
    while (Time::Real() < end - 1e-6) driver.Step();
    return Time::Frame();
}

Json Until(Driver& driver, Arguments& arguments)
{
    auto condition = ReadCondition(driver, arguments);
    double limit = arguments.Number("SECONDS");
    arguments.End();
    double end = Time::Real() + limit;
    while (!condition()) {
        if (Time::Real() >= end - 1e-6)
            throw CommandError("Not within " + Json(limit).dump() + " s." + WhatIsWaiting());
        driver.Step();
    }
    return Time::Frame();
}

// The game goes to the background and comes back. No frame runs in between.
Json Away(Driver& driver, Arguments& arguments)
{
    double seconds = arguments.Number("SECONDS");
    arguments.End();
    auto& clock = driver.GetClock();
    driver.GetEngine().Post({HostEvent::Pause});
    driver.Step();
    clock.Advance(seconds);
    driver.GetEngine().Post({HostEvent::Resume});
    driver.Step();
    return Time::Frame();
}

Json Utc(Driver& driver, Arguments& arguments)
{
    driver.GetEngine();
    if (!arguments.IsEmpty()) {
        auto word = arguments.Word("a time");
        auto time = DateTime::Parse(word);
        if (!time) throw CommandError("No time: " + word + ". Write it as 2026-01-31T12:00:00Z");
        driver.GetClock().SetUtc(time->WithKind(DateTime::Kind::Utc));
    }
    return Time::DeviceUtc().ToText("o");
}

Json Zone(Driver& driver, Arguments& arguments)
{
    driver.GetEngine();
    if (!arguments.IsEmpty()) {
        auto word = arguments.Word("an offset");
        auto offset = ParseUtcOffset(word);
        if (!offset) throw CommandError("No time zone: " + word + ". Write it as +02:00");
        driver.GetClock().SetOffset(*offset);
    }
    return Time::UtcOffset(Time::DeviceUtc()).ToText();
}

Json LetTimeRun(Driver& driver, Arguments& arguments)
{
    driver.GetEngine();
    bool run = arguments.Take("run");
    if (!run && !arguments.Take("wait")) arguments.Word("run or wait");
    InFlight::LetTimeRun(run);
    return nullptr;
}

Json Quit(Driver& driver, Arguments& arguments)
{
    arguments.End();
    driver.GetEngine();
    driver.Quit();
    return nullptr;
}

const DriverCommand s_timeCommands[] = {
    {"frames", "COUNT [SECONDS]: so many frames, of 1/60 s unless told. Answers with the frame's number", &Frames},
    {"seconds", "SECONDS: frames for so long", &Seconds},
    {"until",
     "CONDITION within SECONDS: frames until it holds: scene NAME, object PATH, text TEXT, trace TEXT, quit, or "
     "a member as for read, alone or as in \"Door.m_open = true\"",
     &Until},
    {"away", "SECONDS: in the background for so long", &Away},
    {"utc", "[TIME]: reads or sets the device's clock", &Utc},
    {"zone", "[+HH:MM]: reads or sets the device's time zone", &Zone},
    {"time", "run | wait: whether frames go on while an answer from outside is under way", &LetTimeRun},
    {"quit", ": ends the game in order", &Quit},
};
} // namespace

} // namespace engine

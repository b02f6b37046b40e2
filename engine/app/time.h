// The clocks of the game. All come from the one Clock that the engine was started with.
#pragma once
#include "engine/app/clock.h"
#include <cstdint>

namespace engine::Time {

float Delta();         // of this frame, scaled; inside a physics step the step's length
float UnscaledDelta(); // without scale and without time spent in the background
float SmoothDelta();   // unscaled, smoothed over some frames
uint64_t Frame();      // number of the frame, from 1
double Elapsed();      // scaled time since the start, as of this frame
double Real();         // seconds since the start, monotonic, counts sleep

float Scale();
void SetScale(float scale); // counts from the next frame's delta on; 0 stops this frame's remaining physics steps
float Step();
void SetStep(float seconds); // length of a physics step: 1/60 or 1/30
bool InStep();               // inside the physics phase
float StepShare();           // 0 to 1: how far bodies are shown on the way between their last two steps

// Of the machine, to see what something costs. Differs from run to run: nothing in the game may depend on it.
int64_t HostNanoseconds();

int TargetFrameRate();
void SetTargetFrameRate(int frames);

DateTime DeviceUtc();
DateTime DeviceLocal();
TimeSpan UtcOffset(DateTime utc); // of the device's zone at that instant
// By the device's zone. A date without a kind is taken for the other side's; one that is there already stays as it is.
DateTime ToUtc(DateTime date);
DateTime ToLocal(DateTime date);

} // namespace engine::Time

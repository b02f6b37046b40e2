// The frame loop's side of Time.
#pragma once
#include "engine/app/time.h"

namespace engine {

struct TimeState {
    std::unique_ptr<Clock> clock;
    double realStart = 0;
    uint64_t frame = 0;
    double delta = 0, unscaled = 0, smooth = 0, elapsed = 0;
    double sinceStep = 0; // scaled time that no physics step has used up yet
    float scale = 1, step = 1 / 60.f;
    int targetRate = 60;
    bool inStep = false;

    static TimeState& Get();
    void Begin(std::unique_ptr<Clock> clock);
    void BeginFrame(double seconds);
};

} // namespace engine

// Calls that wait for the main thread. They run in the queue phase, in order of arrival, guarded; those posted while
// the queue runs wait for the next frame.
#pragma once
#include <functional>

namespace engine::MainThread {

void Post(std::function<void()> call);                  // from any thread
void After(double realSeconds, std::function<void()> call);
bool IsCurrent();

} // namespace engine::MainThread

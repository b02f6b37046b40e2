// Workers: threads for what would keep a frame waiting. Work never queues behind other work, since time-outs count from
// the request: when nobody is free, one more thread starts.
//
// Work touches no scene object. Its answer comes home through MainThread::Post, or through state that both sides share.
// An exception ends that one piece of work and is published.
#pragma once
#include "engine/base/connection.h"
#include <functional>
#include <string>

namespace engine::Workers {

void Run(std::string name, std::function<void()> work);

// When the engine ends it calls these first, then waits for all workers: whoever blocks, on a socket for example, says
// here how to be woken. Called at once when the end has begun. Any thread.
Connection OnQuit(std::function<void()> cancel);

} // namespace engine::Workers

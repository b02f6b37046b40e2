// Exceptions that nobody caught and that end the process. The frame loop catches those of hooks and routines, see
// guard.h; what is left comes from threads of their own. Listeners may write a last note, no more.
#pragma once
#include "engine/base/connection.h"
#include <exception>

namespace engine {

// Called on the thread that failed, without any lock.
Connection OnUnhandledException(std::function<void(std::exception_ptr)> listener);
void TellUnhandledException(std::exception_ptr failure); // what the process does on its way out

} // namespace engine

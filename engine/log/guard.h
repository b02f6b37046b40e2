// Guard: every call from the engine into the game passes here. An exception ends that one call, is published with the
// type Exception, and the frame goes on.
#pragma once
#include <exception>
#include <string>
#include <string_view>

namespace engine {

// Publishes also when the log is switched off. `where` completes the sentence "... in <where>".
void PublishException(std::exception_ptr failure, std::string_view where);

// True when the call came back in the ordinary way.
template<class F> bool Guard(std::string_view where, F&& call)
{
    try {
        call();
        return true;
    } catch (...) {
        PublishException(std::current_exception(), where);
        return false;
    }
}

} // namespace engine

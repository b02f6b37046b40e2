// Where the calling thread is, as people read it. For errors: a trace takes some hundredths of a millisecond, the first
// one of the process longer, as it reads the program's table of names.
#pragma once
#include <string>
#include <string_view>

namespace engine {

// A line for each function, the innermost first: "Garden.Door:Open()". Functions of the log and of libraries are left
// out. Nothing when the program was stripped of its names.
std::string StackTrace();

// "void Garden::Door::Open(int)" as "Garden.Door:Open()".
std::string ShowFunction(std::string_view signature);

} // namespace engine

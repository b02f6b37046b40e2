// Whoever ends a run does it here: all that it changes in the profile becomes one transaction of that name.
//
// Every listener of "EndRunning" is told, even when one before it fails; its failure reaches the caller afterwards.
#pragma once
#include <string>

namespace Krell {

void EndRun(std::string description, std::string reason);

} // namespace Krell

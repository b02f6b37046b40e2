// Whether somebody is running, and where: what menus and dialogs need to know of a run.
#pragma once

namespace Krell {

namespace RunState {
bool IsRunning();  // between "StartRunning" and "EndRunning"
bool IsInTunnel(); // between "EnterTunnel" and "ExitTunnel"
} // namespace RunState

} // namespace Krell

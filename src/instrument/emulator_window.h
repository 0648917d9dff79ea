#pragma once

#include <string>

/** Opens the unit's window and serves it on the program's first thread until the power-off has
 *  ended. The kernel runs already. Returns the program's exit code. The PC stays awake once
 *  the unit is aboard, which is asked on that thread. A warning is shown in front of the window. */
int RunEmulatorWindow(int& argc, char** argv, bool (*isAboard)(), const std::string& warning = {});

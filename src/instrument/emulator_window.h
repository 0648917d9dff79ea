#pragma once

#include <string>

/** Opens the unit's window and serves it on the program's first thread until the power-off has
 *  ended. The kernel runs already. Returns the program's exit code. A warning is shown
 *  in front of the window. */
int RunEmulatorWindow(int& argc, char** argv, const std::string& warning = {});

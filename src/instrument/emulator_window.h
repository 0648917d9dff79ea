#pragma once

/** Opens the unit's window and serves it on the program's first thread until the power-off has
 *  ended. The kernel runs already. Returns the program's exit code. */
int RunEmulatorWindow(int& argc, char** argv);

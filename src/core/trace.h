#pragma once

#include <string>

/** The instrument's one diagnostic channel: the last 50 lines of at most 149 characters, shown by
 * the debug overlay. Never hand outside text over as the format. */
void DbgPrintf(const char* format, ...) __attribute__((format(printf, 1, 2)));

constexpr int kTraceLines = 50;
/** The k-th newest line, 0 the newest; empty when there is none. */
std::string TraceLine(int k);
void ClearTrace();

/** Shows the overlay and measures the tasks' time while on. */
extern bool gDebugMode;

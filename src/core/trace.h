#pragma once

#include <atomic>
#include <optional>
#include <string>

/** The instrument's one diagnostic channel: the last 50 lines of at most 149 characters, shown by
 *  the debug overlay. Never hand outside text over as the format. */
void DbgPrintf(const char* format, ...) __attribute__((format(printf, 1, 2)));

constexpr int kTraceLines = 50;
/** The k-th newest line, 0 the newest; empty when there is none. */
std::string TraceLine(int k);
void ClearTrace();
/** The oldest line that this has not given yet; what the trace has forgotten is left out. */
std::optional<std::string> TakeNewTraceLine();

/** Shows the overlay and measures the tasks' time while on. */
extern std::atomic<bool> gDebugMode;

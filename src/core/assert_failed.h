#pragma once

#include <cstdlib>

/** Writes the report "Crash.txt" into the working folder: what was broken, where, and who called.
 *  The caller decides how to go on. */
void AssertFailed(const char* file, int line, const char* expression, const char* text = nullptr);

/** For rules whose breach would make the instrument stand still some day: stops at once, with a
 *  report. Release builds don't look. */
#ifdef NDEBUG
#define STOP_UNLESS(rule, text) static_cast<void>(0)
#else
#define STOP_UNLESS(rule, text) \
  ((rule) ? static_cast<void>(0) : (AssertFailed(__FILE__, __LINE__, #rule, text), std::abort()))
#endif

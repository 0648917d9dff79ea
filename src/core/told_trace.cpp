#include "core/told_trace.h"

#include <cstdio>

#include "core/trace.h"

void TraceAndTell(const std::string& line) {
  DbgPrintf("%s", line.c_str());
  std::fprintf(stderr, "%s\n", line.c_str());
}

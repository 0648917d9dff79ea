#include "core/trace.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>

#include "core/kernel_lock.h"

std::atomic<bool> gDebugMode{false};

namespace {
char lines[kTraceLines][150];
int writeIndex = 0;
int newLines = 0;
}  // namespace

void DbgPrintf(const char* format, ...) {
  tKernelLock lock;
  va_list arguments;
  va_start(arguments, format);
  std::vsnprintf(lines[writeIndex], sizeof lines[0], format, arguments);
  va_end(arguments);
  writeIndex = (writeIndex + 1) % kTraceLines;
  newLines = std::min(newLines + 1, kTraceLines - 1);
}

std::string TraceLine(int k) {
  tKernelLock lock;
  return lines[(writeIndex + 2 * kTraceLines - 1 - k) % kTraceLines];
}

void ClearTrace() {
  tKernelLock lock;
  for (auto& line : lines) line[0] = 0;
}

std::optional<std::string> TakeNewTraceLine() {
  tKernelLock lock;
  if (newLines == 0) return std::nullopt;
  return TraceLine(--newLines);
}

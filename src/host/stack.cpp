#include "host/stack.h"

#include <execinfo.h>

#include <array>
#include <cstdlib>
#include <memory>

std::string host::CallStack() {
  std::array<void*, 64> callers;
  const int count = backtrace(callers.data(), static_cast<int>(callers.size()));
  const std::unique_ptr<char*, void (*)(void*)> lines(backtrace_symbols(callers.data(), count),
                                                      std::free);
  std::string text;
  for (int i = 1; lines && i < count; ++i) text += std::string(lines.get()[i]) + '\n';
  return text;
}

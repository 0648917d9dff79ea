#include "host/stack.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <array>
#include <cstdlib>
#include <memory>
#include <sstream>

namespace {

std::string NameOf(const void* place) {
  Dl_info info{};
  if (!dladdr(place, &info)) return "?";
  if (!info.dli_sname) {
    std::ostringstream text;
    text << info.dli_fname << " +0x" << std::hex
         << static_cast<const char*>(place) - static_cast<const char*>(info.dli_fbase);
    return text.str();
  }
  int status = 0;
  const std::unique_ptr<char, void (*)(void*)> plain(
      abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status), std::free);
  return plain ? plain.get() : info.dli_sname;
}

}  // namespace

std::string host::CallStack() {
  std::array<void*, 64> callers;
  const int count = backtrace(callers.data(), static_cast<int>(callers.size()));
  std::string text;
  for (int i = 1; i < count; ++i) text += NameOf(callers[static_cast<std::size_t>(i)]) + '\n';
  return text;
}

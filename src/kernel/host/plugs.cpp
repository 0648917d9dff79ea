#include "kernel/host/plugs.h"

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <mutex>
#include <set>

#include "core/trace.h"
#include "host/ini_file.h"
#include "kernel/start.h"

std::optional<std::string> PluggedIn(const std::string& kind, const std::string& plug) {
  return host::ReadIni(HostFiles().settings, kind, plug);
}

void TellUnopened(const std::string& name, std::string reason) {
  if (reason.empty()) reason = std::strerror(errno);
  if (name.empty()) return;  // nothing is plugged in there
  static std::mutex lock;
  static std::set<std::string> told;
  {
    std::lock_guard hold(lock);
    if (!told.insert(name).second) return;
  }
  const std::string line = name + " does not open: " + reason;
  DbgPrintf("%s", line.c_str());
  std::fprintf(stderr, "%s\n", line.c_str());
}

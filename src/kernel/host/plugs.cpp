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
  static std::mutex lock;
  static std::set<std::string> told;
  {
    std::lock_guard hold(lock);
    if (!told.insert(name).second) return;
  }
  std::fprintf(stderr, "%s does not open: %s\n", name.c_str(), reason.c_str());
  DbgPrintf("%s does not open: %s", name.c_str(), reason.c_str());
}

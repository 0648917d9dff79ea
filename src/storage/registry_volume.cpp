#include "storage/registry_volume.h"

#include <fstream>

#include "host/folder.h"
#include "storage/file_system_lock.h"
#include "storage/volume_manager.h"

namespace {
constexpr size_t kMostFiles = 10000;
std::string list;  // guarded by the file system lock
}  // namespace

void tRegistryVolume::SetRegistryList(const std::string& path) {
  {
    tFileSystemGuard guard;
    list = path;
  }
  VolumeManager().MediaCheck();
}

int32_t tRegistryVolume::GetMediaId() {
  const auto status = host::FileStatus(list);
  if (!status) return -1;
  return static_cast<int32_t>((status->number ^ static_cast<uint64_t>(status->changedNs)) &
                              0x7FFFFFFF);
}

void tRegistryVolume::Mount() {
  Reset();
  std::ifstream lines(list);
  for (std::string line; std::getline(lines, line) && files.size() < kMostFiles;) {
    while (!line.empty() && static_cast<uint8_t>(line.back()) < ' ') line.pop_back();
    if (!line.empty()) AddFile(Describe(host::HostPath(line)));
  }
  present = mounted = true;
}

#include "host/removable_disk.h"

#include <fstream>

#include "host/folder.h"

namespace {

long NumberIn(const std::string& path) {
  long number = 0;
  std::ifstream(path) >> number;
  return number;
}

}  // namespace

std::string host::FirstRemovableDisk() {
  const std::string disks = "/sys/block/";
  for (const tFolderEntry& disk : ListFolder(disks)) {
    if (NumberIn(disks + disk.name + "/removable") == 1 &&
        NumberIn(disks + disk.name + "/size") > 0)
      return "/dev/" + disk.name;
  }
  return {};
}

#include <filesystem>

#include "kernel/start.h"

namespace {
tHostFiles files;
}  // namespace

const tHostFiles& HostFiles() { return files; }

void SetProgramPath(const std::string& programPath) {
  std::filesystem::path path = std::filesystem::absolute(programPath);
  // What follows another dot belongs to the name, as in "unit-1.2": each has data of its own.
  if (path.extension() == ".exe") path.replace_extension();
  const std::string name = path;
  files = {path.parent_path(), name + ".dat", name + ".ini", name + ".fl0"};
}

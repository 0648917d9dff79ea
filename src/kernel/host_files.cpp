#include <cctype>
#include <filesystem>

#include "kernel/start.h"

namespace {
tHostFiles files;
}  // namespace

const tHostFiles& HostFiles() { return files; }

void SetProgramPath(const std::string& programPath) {
  std::filesystem::path path = std::filesystem::absolute(programPath);
  // What follows the last dot of "unit-1.2" is no extension but a version.
  const std::string extension = path.extension();
  if (extension.size() > 1 && !std::isdigit(static_cast<unsigned char>(extension[1]))) {
    path.replace_extension();
  }
  const std::string name = path;
  files = {path.parent_path(), name + ".dat", name + ".ini", name + ".fl0"};
}

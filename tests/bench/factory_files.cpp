#include "bench/factory_files.h"

#include <cstdlib>

namespace fs = std::filesystem;

void bench::AddFactoryFiles(const fs::path& folder) {
  fs::create_directories(folder / "Maps0");
  for (const char* name :
       {"BackGroundMap220.sp0", "Maps0/Practice Island.at5", "Maps0/Practice Island.nv2"}) {
    const fs::path built = fs::path(PROGRAM_FOLDER) / name;
    if (fs::exists(built) && !fs::exists(fs::symlink_status(folder / name))) {
      fs::create_symlink(built, folder / name);
    }
  }
}

fs::path bench::UnitFolder() {
  static const struct tFolder {
    std::string path = fs::temp_directory_path() / "unit-XXXXXX";
    tFolder() {
      if (!mkdtemp(path.data())) std::abort();
      AddFactoryFiles(path);
    }
    ~tFolder() {
      std::error_code error;
      fs::remove_all(path, error);
    }
  } folder;
  return folder.path;
}

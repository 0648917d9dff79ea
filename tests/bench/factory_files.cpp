#include "bench/factory_files.h"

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

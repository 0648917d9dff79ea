#pragma once

#include <filesystem>

namespace bench {

/** Gives the folder of a unit what the build puts next to the program: the container with the world
 *  map and the demo logs, and the maps of Maps0. They are links; what is there already stays. The
 *  caller's program must depend on the target `built_in_files`. */
void AddFactoryFiles(const std::filesystem::path& folder);

/** Of the test program's own unit, with these files in it. It goes when the program ends. */
std::filesystem::path UnitFolder();

}  // namespace bench

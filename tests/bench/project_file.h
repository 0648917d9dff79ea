#pragma once

#include <string>

namespace bench {

/** Where a file of this work tree lies: "tests/fuzz/seeds". Whoever had the place in his own command line
 *  would be compiled anew in every work tree. */
std::string ProjectFile(const std::string& path);

}  // namespace bench

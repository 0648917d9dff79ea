#pragma once

#include <string>
#include <vector>

/** "A:\" and so on, for each drive that has a memory card with files in it. */
std::vector<std::string> CardRoots();

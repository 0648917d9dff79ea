#pragma once

#include <string>

namespace host {

/** The first disk of the PC that can be pulled out and has a medium in it, as a path to open; empty
 *  when there is none. */
std::string FirstRemovableDisk();

}  // namespace host

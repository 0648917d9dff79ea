#pragma once

#include <string>

namespace host {

/** Full path of the program under the name it was started with: the link's own, if by a link. */
std::string ProgramPath();

}  // namespace host

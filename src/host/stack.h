#pragma once

#include <string>

namespace host {

/** Who called the calling function, and who called that, one a line. addr2line knows the places. */
std::string CallStack();

}  // namespace host

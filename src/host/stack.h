#pragma once

#include <string>

namespace host {

/** Who called the calling function, and who called that, one a line. Places without a name are given
 *  for addr2line. */
std::string CallStack();

}  // namespace host

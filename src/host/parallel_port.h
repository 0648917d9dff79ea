#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace host {

/** The lines of a parallel port: eight out, five in (bits 3 to 7). */
class tPortLines {
 public:
  virtual ~tPortLines() = default;
  virtual void Write(uint8_t lines) = 0;
  virtual uint8_t Read() = 0;
};

/** True for the path of a parallel port, such as "/dev/parport0" or a link to it. */
bool IsParallelPort(const std::string& path);

/** Null when there is no such port or another program has it. */
std::unique_ptr<tPortLines> OpenParallelPort(const std::string& path);

}  // namespace host

#pragma once

#include <optional>

#include "core/byte_array.h"
#include "radar/link/protocol.h"

/** Cuts what a scanner sends into messages and image frames, wherever the line has split it, and
 *  passes over all else. Pixels are not searched for messages: any four of their bytes may look like
 *  one. When Next is asked until it has nothing, no more than one frame ever waits here. */
class tLineFramer {
 public:
  void Append(scanner::tBytes bytes);
  /** A whole message or frame, good until the next Append. */
  std::optional<scanner::tBytes> Next(bool masked);
  /** The line has been quiet for long: what is incomplete will stay so. */
  void StopWaiting() { isOver = true; }

 private:
  struct tFind {
    std::size_t length;  // 0: wait for more
    bool isWhole = false;
  };
  tFind Incomplete() const { return {isOver ? 1U : 0U}; }
  tFind FindMessage(scanner::tBytes rest) const;
  tFind FindFrame(scanner::tBytes rest, bool masked) const;

  tByteArray waiting;
  std::size_t done = 0;
  bool isOver = false;
};

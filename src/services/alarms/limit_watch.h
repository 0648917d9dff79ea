#pragma once

#include <cstdint>

/** When a value that had crossed its limit is back for good. Waves and a swinging boat cross it again
 *  and again, and are no news each time; but whoever stays just inside is warned when he leaves. */
class tLimitWatch {
 public:
  /** For every value. `isWellBack` is true from a margin on. */
  bool IsBack(bool isBeyond, bool isWellBack);

 private:
  std::int64_t beyondMs = 0;  // host::Clock
};

#pragma once

#include "codec/jpeg2000/jpeg2000.h"

/** Ends the work on a picture. It never leaves the codec: every public function turns it into its
 *  result. */
struct tJ2kFailure {
  int32_t result;
};

inline void J2kRequire(bool condition, tJ2kResult otherwise) {
  if (!condition) throw tJ2kFailure{otherwise};
}

/** The caller's way to end the work, or to let others do theirs. */
struct tJ2kAbort {
  tJ2kAbortFunction function = nullptr;
  void* argument = nullptr;

  void Ask() const { J2kRequire(!function || !function(argument), kJ2kAborted); }
};

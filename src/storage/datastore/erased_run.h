#pragma once

#include <cstdint>
#include <span>

struct tDSObject;

/** Erased bytes of the flash, which may go on over its end. */
struct tErasedRun {
  int start = 0;
  int length = 0;
};

/** The longest one beside the objects, which are given in the order of their addresses: where the
 *  log of objects has its gap between newest and oldest. */
tErasedRun FindErasedRun(std::span<const std::uint8_t> flash, std::span<const tDSObject> objects);

#include "storage/datastore/erased_run.h"

#include <algorithm>

#include "storage/datastore/ds_object.h"
#include "storage/datastore/flash_image.h"

tErasedRun FindErasedRun(std::span<const std::uint8_t> flash, std::span<const tDSObject> objects) {
  tErasedRun longest;
  int firstUsed = 0;
  int usedUpTo = 0;
  const auto addUsed = [&](int start, int end) {
    if (start - usedUpTo > longest.length) longest = {usedUpTo, start - usedUpTo};
    if (usedUpTo == 0) firstUsed = start;
    usedUpTo = end;
  };
  const auto addDeadBytes = [&](int from, int to) {
    const auto end = flash.begin() + to;
    const auto isErased = [](std::uint8_t byte) { return byte == tFlashImage::kErased; };
    for (auto at = flash.begin() + from; (at = std::find_if_not(at, end, isErased)) != end;) {
      const auto dead = at;
      at = std::find_if(at, end, isErased);
      addUsed(static_cast<int>(dead - flash.begin()), static_cast<int>(at - flash.begin()));
    }
  };

  int seen = 0;
  for (const tDSObject& object : objects) {
    addDeadBytes(seen, object.address);
    addUsed(object.address, object.End());
    seen = object.End();
  }
  const int size = static_cast<int>(flash.size());
  addDeadBytes(seen, size);
  const int overTheEnd = size - usedUpTo + firstUsed;
  return overTheEnd > longest.length ? tErasedRun{usedUpTo, overTheEnd} : longest;
}

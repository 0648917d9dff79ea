#include "n2k/data/last_readings.h"

void tLastReadings::Complete(const tDeviceDataIdent& item, tDataValue& reading) {
  constexpr std::size_t kMost = 256;  // more than all boxes of all pages
  if (reading.hasValue && !reading.IsValid()) return;
  const auto last =
      std::ranges::find_if(kept, [&](const tKept& other) { return other.item.Matches(item); });
  if (reading.IsValid() && last != kept.end()) {
    last->reading = reading;
  } else if (reading.IsValid()) {
    if (kept.size() >= kMost) kept.pop_front();
    kept.push_back({item, reading});
  } else if (last != kept.end()) {
    reading = last->reading;
    reading.SetFlag(tDataIdent::kValid, false);
  }
}

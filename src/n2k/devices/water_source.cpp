#include "n2k/devices/water_source.h"

#include "host/clock.h"

bool tWaterSource::Accepts(const tSender& sender, bool hasReading, bool isForThat) {
  if (!hasReading && !isForThat) return false;
  const std::int64_t now = host::TheClock().Milliseconds();
  if (!chosen || !chosen->name.IsSameDevice(sender.name)) {
    const bool mayBegin = hasReading || (!chosen && sender.rank != Display);
    const bool isTaken =
        chosen && sender.rank <= chosen->rank && readingMs && now - *readingMs <= patienceMs;
    if (!mayBegin || isTaken) return false;
    readingMs.reset();
  }
  chosen = sender;
  heardMs = now;
  if (hasReading) readingMs = now;
  return true;
}

bool tWaterSource::TakeSilent() {
  if (!chosen || host::TheClock().Milliseconds() - heardMs <= kSilenceMs) return false;
  readingMs.reset();
  chosen.reset();
  return true;
}

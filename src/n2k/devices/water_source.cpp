#include "n2k/devices/water_source.h"

#include "host/clock.h"

bool tWaterSource::Accepts(const tSender& sender, bool hasReading, bool isForThat) {
  if (!hasReading && !isForThat) return false;
  const std::int64_t now = host::TheClock().Milliseconds();
  if (!heardMs) {
    heardMs = now;
    keptUntilMs = now + kSilenceMs;
  }
  const bool isOwner = owner.name.IsSameDevice(sender.name);
  if (!chosen || !chosen->name.IsSameDevice(sender.name)) {
    const bool mayBegin = hasReading || (!chosen && sender.rank != Display);
    const bool isTaken = chosen && !isOwner && sender.rank <= chosen->rank && now <= keptUntilMs;
    if (!mayBegin || isTaken) return false;
    keptUntilMs.reset();
  }
  if (hasReading && (isOwner || sender.rank > owner.rank)) owner = sender;
  chosen = sender;
  heardMs = now;
  // One that was expected, and has no reading either, is not waited for any longer than others.
  if (hasReading || now + patienceMs < keptUntilMs) keptUntilMs = now + patienceMs;
  return true;
}

bool tWaterSource::TakeSilent() {
  if (!chosen || !heardMs || host::TheClock().Milliseconds() - *heardMs <= kSilenceMs) return false;
  keptUntilMs.reset();
  chosen.reset();
  return true;
}

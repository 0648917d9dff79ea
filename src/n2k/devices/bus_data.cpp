#include "n2k/devices/bus_data.h"

#include "kernel/mutex.h"

namespace {

struct tGuardedData {
  tMutex mutex{tLockRank::Service};
  tBusData data;
};

tGuardedData& Guarded() {
  static auto& guarded = *new tGuardedData;
  return guarded;
}

}  // namespace

tLockedBusData::tLockedBusData() : data(Guarded().data) { Guarded().mutex.Lock(); }
tLockedBusData::~tLockedBusData() { Guarded().mutex.Unlock(); }

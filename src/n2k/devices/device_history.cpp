#include "n2k/devices/device_history.h"

#include <algorithm>

#include "core/settings_record.h"

namespace {

/** Fits into a settings record, and is more than a boat wears out. */
constexpr int kMostKnown = 256;
constexpr int kHighestNumber = 0xFFFF;

auto Is(const tN2kName& name) {
  return [&name](const auto& known) { return known.name.IsSameDevice(name); };
}

}  // namespace

struct tDeviceHistory::tStored {
  std::vector<tKnown> devices;

  void Fields(auto& record) {
    auto count = static_cast<int>(devices.size());
    record.Int16(count);
    devices.resize(static_cast<std::size_t>(std::clamp(count, 0, kMostKnown)));
    for (tKnown& device : devices) record.Part(device);
  }

  static const tSettingsRecord<tStored> kRecord;
};
constexpr tSettingsRecord<tDeviceHistory::tStored> tDeviceHistory::tStored::kRecord{
    .number = 147, .whenMissing = tSettingsRecord<tStored>::Leave};

const tDeviceHistory::tKnown* tDeviceHistory::Find(const tN2kName& name) const {
  const auto known = std::ranges::find_if(devices, Is(name));
  return known == devices.end() ? nullptr : &*known;
}

void tDeviceHistory::Add(const tKnown& known) {
  if (std::ssize(devices) == kMostKnown) {
    devices.erase(std::ranges::min_element(devices, {}, &tKnown::newestMet));
  }
  devices.push_back(known);
  hasNews = true;
}

void tDeviceHistory::OnHeard(const tN2kName& name) {
  const auto known = std::ranges::find_if(devices, Is(name));
  if (known == devices.end()) {
    newest = std::min(newest + 1, kHighestNumber);
    return Add({name, newest, newest});
  }
  if (known->newestMet == newest) return;
  known->newestMet = newest;
  hasNews = true;
}

void tDeviceHistory::AddOld(const tN2kName& name) {
  if (!Knows(name)) Add({name});
}

bool tDeviceHistory::CameAfter(const tN2kName& newer, const tN2kName& other) const {
  const tKnown *one = Find(newer), *before = Find(other);
  return one && one->number > (before ? before->newestMet : 0);
}

void tDeviceHistory::Save() {
  if (!hasNews) return;
  hasNews = false;
  tStored::kRecord.Save({devices});
}

void tDeviceHistory::Load() {
  devices = tStored::kRecord.Load().devices;
  newest = 0;
  for (const tKnown& known : devices) newest = std::max({newest, known.number, known.newestMet});
}

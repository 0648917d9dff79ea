#include "n2k/devices/device_history.h"

#include <algorithm>
#include <utility>

#include "core/settings_record.h"

namespace {

/** Fits into a settings record, and is more than a boat wears out. */
constexpr int kMostKnown = 80;

auto Is(const tN2kName& name) {
  return [&name](const auto& known) { return known.name.IsSameDevice(name); };
}

/** What an older version has stored: the devices in the order in which they came, and of each the number
 *  of the newest that it has met. */
struct tNumberedDevices {
  struct tDevice {
    tN2kName name;
    int number = 0;
    int newestMet = 0;

    void Fields(auto& record) { record.Part(name).UInt16(number, newestMet); }
  };
  std::vector<tDevice> devices;

  void Fields(auto& record) {
    int count = 0;
    record.Int16(count);
    devices.resize(static_cast<std::size_t>(std::clamp(count, 0, kMostKnown)));
    for (tDevice& device : devices) record.Part(device);
  }
};
constexpr tSettingsRecord<tNumberedDevices> kNumberedDevices{
    .number = 147, .whenMissing = tSettingsRecord<tNumberedDevices>::Leave};

}  // namespace

struct tDeviceHistory::tStored {
  std::vector<tKnown> devices;

  void Fields(auto& record) {
    auto count = static_cast<int>(devices.size());
    record.Int16(count);
    devices.resize(static_cast<std::size_t>(std::clamp(count, 0, kMostKnown)));
    std::size_t earlier = 0;
    for (tKnown& device : devices) {
      device.hasMet.resize(earlier++);
      record.Part(device.name).Bool(device.hasMet);
    }
  }

  static const tSettingsRecord<tStored> kRecord;
};
constexpr tSettingsRecord<tDeviceHistory::tStored> tDeviceHistory::tStored::kRecord{
    .number = 149, .whenMissing = tSettingsRecord<tStored>::Leave};

const tDeviceHistory::tKnown* tDeviceHistory::Find(const tN2kName& name) const {
  const auto known = std::ranges::find_if(devices, Is(name));
  return known == devices.end() ? nullptr : &*known;
}

void tDeviceHistory::Add(const tN2kName& name, bool hasMetAll) {
  if (std::ssize(devices) == kMostKnown) {
    // One that has gone, or else the most silent.
    const auto leaves = std::ranges::min_element(devices, {}, &tKnown::lastWord);
    const auto place = leaves - devices.begin();
    for (auto later = leaves + 1; later != devices.end(); ++later) {
      later->hasMet.erase(later->hasMet.begin() + place);
    }
    devices.erase(leaves);
  }
  devices.push_back({name, std::deque<bool>(devices.size(), hasMetAll)});
  hasNews = true;
}

void tDeviceHistory::OnHeard(const tN2kName& name) {
  if (!Knows(name)) Add(name, false);
  const auto device = std::ranges::find_if(devices, Is(name));
  const auto place = static_cast<std::size_t>(device - devices.begin());
  // Who has spoken since its last word is there beside it.
  for (std::size_t other = 0; device->lastWord && other < devices.size(); ++other) {
    if (devices[other].lastWord <= device->lastWord) continue;
    bool& haveMet = devices[std::max(place, other)].hasMet[std::min(place, other)];
    hasNews |= !std::exchange(haveMet, true);
  }
  device->lastWord = ++words;
}

void tDeviceHistory::OnGone(const tN2kName& name) {
  const auto device = std::ranges::find_if(devices, Is(name));
  if (device != devices.end()) device->lastWord.reset();
}

void tDeviceHistory::AddOld(const tN2kName& name) {
  if (!Knows(name)) Add(name, true);
}

bool tDeviceHistory::CameAfter(const tN2kName& newer, const tN2kName& other) const {
  const tKnown *one = Find(newer), *before = Find(other);
  if (!one || !before) return one;
  return one > before && !one->hasMet[static_cast<std::size_t>(before - devices.data())];
}

void tDeviceHistory::Save() {
  if (!hasNews) return;
  hasNews = false;
  tStored::kRecord.Save({devices});
}

void tDeviceHistory::Load() {
  devices = tStored::kRecord.Load().devices;
  if (!devices.empty()) return;
  const auto older = kNumberedDevices.Load().devices;
  for (const auto& device : older) {
    Add(device.name, false);
    std::deque<bool>& hasMet = devices.back().hasMet;
    for (std::size_t i = 0; i < hasMet.size(); ++i) hasMet[i] = older[i].newestMet >= device.number;
  }
}

#include "n2k/devices/device_list.h"

#include <numeric>
#include <utility>

#include "core/settings_record.h"
#include "host/clock.h"
#include "userdata/data_type.h"

namespace {

/** As many as there are addresses. */
constexpr int kMostDevices = 256;

struct tStoredDevices {
  std::vector<tN2kDevice> devices;

  void Fields(auto& record) {
    auto count = static_cast<int>(devices.size());
    record.Int32(count);
    devices.resize(static_cast<std::size_t>(std::clamp(count, 0, kMostDevices)));
    for (tN2kDevice& device : devices) {
      record.Part(device.ident, device.values);
      if (device.IsNamedByUser()) record.Text(device.name);
    }
  }
};
constexpr tSettingsRecord<tStoredDevices> kStoredDevices{
    .number = 107, .whenMissing = tSettingsRecord<tStoredDevices>::Leave};

bool HasUsersNames(const tN2kDevice& device) {
  return device.IsNamedByUser() || device.values.HasCaptions();
}

/** As many of the first as the record has room for. */
void SaveFirst(const tStoredDevices& all) {
  const auto save = [&](std::ptrdiff_t count) {
    return kStoredDevices.Save({std::vector(all.devices.begin(), all.devices.begin() + count)});
  };
  std::ptrdiff_t fits = 0;
  for (auto tooMany = std::ssize(all.devices); tooMany - fits > 1;) {
    const std::ptrdiff_t middle = std::midpoint(fits, tooMany);
    (save(middle) ? fits : tooMany) = middle;
  }
  save(fits);
}

bool IsOfType(const tN2kDevice& device, int type, bool ownProductsOnly) {
  return device.ident.devicetype == type && (device.IsOwnProduct() || !ownProductsOnly);
}

/** Null when there is none. */
auto FindIn(auto& list, const tN2kName& name) {
  const auto device = std::ranges::find_if(
      list, [&](const tN2kDevice& device) { return device.ident.name.IsSameDevice(name); });
  return device == list.end() ? nullptr : &*device;
}

auto FindIn(auto& list, auto& otherList, const tN2kName& name) {
  const auto device = FindIn(list, name);
  return device ? device : FindIn(otherList, name);
}

bool IsSilent(const tN2kDevice& device, std::int64_t nowMs) {
  const int patienceMs = device.state == tDeviceState::Configuring ? 8000 : 4000;
  return nowMs - device.heardMs > patienceMs;
}

}  // namespace

const tN2kDevice* tN2kDeviceList::Find(const tN2kName& name) const { return FindIn(devices, name); }

tN2kDevice* tN2kDeviceList::Find(const tN2kName& name) { return FindIn(devices, name); }

tN2kDevice* tN2kDeviceList::Add(tN2kDevice device) {
  if (Count() >= kMostDevices || device.ident.name.IsSameDevice(tN2kName::Any())) return nullptr;
  if (tN2kDevice* known = FindIn(named, device.ident.name)) {
    device.values = std::move(known->values);
    if (known->IsNamedByUser()) {
      device.name = known->name;
      device.ident.deviceflags |= tDeviceIdent::kNamedByUser;
    }
    named.erase(named.begin() + (known - named.data()));
  }
  device.heardMs = host::TheClock().Milliseconds();
  hasNews = true;
  return &devices.emplace_back(std::move(device));
}

void tN2kDeviceList::RemoveIf(const auto& isMeant) {
  for (tN2kDevice& device : devices) {
    if (!isMeant(device)) continue;
    history.OnGone(device.ident.name);
    if (HasUsersNames(device)) KeepNames(device);
  }
  if (std::erase_if(devices, isMeant) == 0) return;
  hasNews = true;
  Save();
}

void tN2kDeviceList::KeepNames(tN2kDevice device) {
  device.values.Clear();
  if (std::ssize(named) == kMostDevices) named.erase(named.begin());
  named.push_back(std::move(device));
}

tString tN2kDeviceList::CaptionOf(const tDeviceDataIdent& item) const {
  const tN2kDevice* device = FindIn(devices, named, item.device.name);
  return device ? device->values.CaptionOf(item.data) : tString();
}

void tN2kDeviceList::SetCaption(const tDeviceDataIdent& item, const tString& caption) {
  if (item.device.name == tN2kName::Any()) return;
  tN2kDevice* device = FindIn(devices, named, item.device.name);
  if (!device) {
    tN2kDevice unheard;  // and so without an address
    unheard.ident.deviceclass = tDeviceClass::N2kDevice;
    unheard.ident.name = item.device.name;
    KeepNames(unheard);
    device = &named.back();
  }
  const tDataIdent& data = item.data;
  device->values.Touch(DataIdent(data.datatype, data.datamodifier, data.datainstance))
      .SetText(caption);
  std::erase_if(named, [](auto& device) { return !HasUsersNames(device); });
}

void tN2kDeviceList::Remove(const tN2kName& name) {
  RemoveIf([name](auto& device) { return device.ident.name.IsSameDevice(name); });
}

void tN2kDeviceList::OnHeard(tN2kDevice& device) {
  device.heardMs = host::TheClock().Milliseconds();
  history.OnHeard(device.ident.name);
}

int tN2kDeviceList::CountByType(int type, bool ownProductsOnly) const {
  return static_cast<int>(std::ranges::count_if(
      devices, [&](auto& device) { return IsOfType(device, type, ownProductsOnly); }));
}

bool tN2kDeviceList::HasTypeAndInstance(int type, int instance, bool ownProductsOnly) const {
  return std::ranges::any_of(devices, [&](auto& device) {
    return IsOfType(device, type, ownProductsOnly) && device.instance == instance;
  });
}

std::vector<std::uint8_t> tN2kDeviceList::Age(bool isUpdateRunning) {
  const std::int64_t now = host::TheClock().Milliseconds();
  RemoveIf([now](const tN2kDevice& device) {
    return device.state == tDeviceState::NotResponding && IsSilent(device, now);
  });
  history.Save();
  std::vector<std::uint8_t> toAsk;
  for (tN2kDevice& device : devices) {
    hasNews |= device.values.Expire();
    if (!IsSilent(device, now)) continue;
    if (device.state == tDeviceState::Pinging) {
      device.state = tDeviceState::NotResponding;
      hasNews = true;
      continue;
    }
    device.heardMs = now;
    if (isUpdateRunning) continue;
    device.state = tDeviceState::Pinging;
    toAsk.push_back(device.ident.address);
    hasNews |= !device.values.IsEmpty();
  }
  return toAsk;
}

void tN2kDeviceList::Save() {
  tStoredDevices stored{devices};
  stored.devices.insert(stored.devices.end(), named.begin(), named.end());
  if (std::ssize(stored.devices) > kMostDevices) stored.devices.resize(kMostDevices);
  if (!kStoredDevices.Save(stored)) {
    std::ranges::stable_partition(stored.devices, HasUsersNames);
    SaveFirst(stored);
  }
  history.Save();
}

void tN2kDeviceList::Load() {
  history.Load();
  for (tN2kDevice& device : kStoredDevices.Load().devices) {
    if (device.ident.deviceclass != tDeviceClass::N2kDevice || Find(device.ident.name)) continue;
    device.values.TouchAll();
    if (device.ident.address == tDeviceIdent::kNoAddress) {
      KeepNames(std::move(device));
      continue;
    }
    history.AddOld(device.ident.name);
    Add(std::move(device));
  }
}

#include "n2k/data/catalogue.h"

#include "n2k/data/computed_values.h"
#include "n2k/data/value_units.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/sensor_input.h"
#include "nav/gps/gps.h"
#include "services/eventgen/event_generator.h"
#include "services/sensors/own_sensors.h"

namespace {

bool IsSame(const tDeviceIdent& source, const tDeviceIdent& other) {
  return source.deviceclass == other.deviceclass && source.name.IsSameDevice(other.name);
}

/** All sources, held still as long as this lives. */
class tSources {
 public:
  tSources() {
    own.position.ident = receiver;
    own.compass.values.Expire();
  }

  /** Null when there is none. */
  tN2kDevice* Find(const tDeviceIdent& source) const {
    switch (source.deviceclass) {
      case tDeviceClass::Gps:
        return &own.position;
      case tDeviceClass::Sonar:
        return &own.sonar;
      case tDeviceClass::Temperature:
        return &own.temperature;
      case tDeviceClass::Internal:
        return &own.internal;
      case tDeviceClass::Radar:
        return &own.radar;
      case tDeviceClass::N2kDevice:
        return source.name == own.compass.ident.name ? &own.compass
                                                     : bus->devices.Find(source.name);
      default:
        return nullptr;
    }
  }

  /** What the chosen receiver of the network says of the position is read from the fix. */
  tN2kDevice* Holder(const tDeviceDataIdent& item) const {
    const bool isOfPosition = IsSame(item.device, receiver) && own.position.values.Find(item.data);
    return isOfPosition ? &own.position : Find(item.device);
  }

  /** The unit's own sensors are the first choice. */
  std::vector<const tN2kDevice*> ByPreference() const {
    return WithNetwork({&own.sonar, &own.temperature, &own.internal, &own.position});
  }
  std::vector<const tN2kDevice*> AsListed() const {
    auto sources = WithNetwork({&own.position, &own.temperature, &own.sonar});
    sources.insert(sources.end(), {&own.internal, &own.radar});
    return sources;
  }

 private:
  std::vector<const tN2kDevice*> WithNetwork(std::vector<const tN2kDevice*> sources) const {
    for (const tN2kDevice& device : bus->devices) sources.push_back(&device);
    sources.push_back(&own.compass);
    return sources;
  }

  const tDeviceIdent receiver = GPS().GetGpsSource();
  const std::unique_lock<tMutex> guard = Guard();
  tOwnSensors& own = OwnSensors();
  const tLockedBusData bus;
};

tDataValue Measured(const tDeviceDataIdent& item) {
  const tSources sources;
  const tN2kDevice* source = sources.Holder(item);
  const tDataValue* value = source ? source->values.Find(item.data) : nullptr;
  return value ? *value : tDataValue::Of(item.data, std::nullopt);
}

/** Where the only one is that fits; nothing when there are several. */
template <class T>
const T* OnlyOne(const auto& list, const auto& fits) {
  const T* found = nullptr;
  for (const T& each : list) {
    if (!fits(each)) continue;
    if (found) return nullptr;
    found = &each;
  }
  return found;
}

/** The user has told the sensor that it measures something else: what it says of that is meant. One that
 *  tells of two engines or tanks has not moved when one of them is silent. */
tDataIdent WhereItMeasuresNow(const tN2kDevice& device, const tDeviceDataIdent& item) {
  const bool mayHaveMoved =
      device.IsOwnProduct() || device.ident.name.deviceInstance != item.device.name.deviceInstance;
  const bool hasSeveral = device.ident.devicetype == kStorageDevice;
  if (!mayHaveMoved || hasSeveral || device.values.Find(item.data)) return item.data;
  const auto* moved = OnlyOne<tDataValue>(device.values, [&](const tDataValue& value) {
    return value.ident.datatype == item.data.datatype &&
           (MeasuresOneThing(device) || value.ident.datamodifier == item.data.datamodifier);
  });
  tDataIdent data = item.data;
  if (moved) {
    data.datamodifier = moved->ident.datamodifier;
    data.datainstance = moved->ident.datainstance;
  }
  return data;
}

/** The position is the unit's own, and keeps its captions whichever receiver tells it.
 *
 *  A device has left the network, and exactly one that the boat has got since has the same reading: that is
 *  the new one in its place, until the old one comes back. One of its class comes first, but makers differ:
 *  what is an engine gateway for one is a converter for another. What a display tells may be made up. */
tDeviceDataIdent WhereItIsNow(const tDeviceDataIdent& item) {
  if (item.device.deviceclass != tDeviceClass::N2kDevice) return item;
  if (tSources().Holder(item) == &OwnSensors().position) {
    return {tDeviceIdent(tDeviceClass::Gps), item.data};
  }
  const tN2kName& old = item.device.name;
  const auto bus = BusData();
  if (const tN2kDevice* device = bus->devices.Find(old)) {
    return {item.device, WhereItMeasuresNow(*device, item)};
  }
  const auto isInItsPlace = [&](const tN2kDevice& device) {
    const tN2kName& name = device.ident.name;
    return IsDisplay(name) == IsDisplay(old) && bus->devices.History().CameAfter(name, old) &&
           device.values.Reading(item.data);
  };
  const auto* newer = OnlyOne<tN2kDevice>(bus->devices, [&](const tN2kDevice& device) {
    return device.ident.name.deviceClass == old.deviceClass && isInItsPlace(device);
  });
  if (!newer) newer = OnlyOne<tN2kDevice>(bus->devices, isInItsPlace);
  return newer ? tDeviceDataIdent{newer->ident, item.data} : item;
}

tDeviceDataIdent ItemOf(const tDeviceIdent& source, tDataIdent data) {
  data.dataflags &= static_cast<std::uint8_t>(~tDataIdent::kFindSource);
  return {source, data};
}

}  // namespace

tDataValue GetDataValue(const tDeviceDataIdent& wanted, bool convert) {
  const tDeviceDataIdent item = WhereItIsNow(wanted);
  const tDeviceClass source = item.device.deviceclass;
  const bool isComputed = source == tDeviceClass::Computed || source == tDeviceClass::Any;
  tDataValue value = isComputed ? GetInternalDataValue(item.data) : Measured(item);
  // The unit's own sensors keep their last figures themselves, but none of water that was made up.
  const bool mayBeGone = isComputed || source == tDeviceClass::N2kDevice;
  if (mayBeGone) BusData()->lastReadings.Complete(item, value);
  if (!isComputed) value.SetText(BusData()->devices.CaptionOf(item));
  value.SetFlag(tDataIdent::kConverted, false);  // a stored item may bring the flag along
  if (convert) ConvertToUserUnits(value, tValueStyle::OfUser());
  return value;
}

tDataPosition GetDataPosition(const tDeviceIdent& source) {
  const auto guard = Guard();  // both of one fix
  const tDataValue latitude = Measured({source, DataIdent(kLatitudeData)});
  const tDataValue longitude = Measured({source, DataIdent(kLongitudeData)});
  return {{latitude.value, longitude.value}, latitude.IsValid()};
}

tN2kDevice GetDataSource(const tDeviceIdent& source) {
  const tSources sources;
  const tN2kDevice* device = sources.Find(source);
  return device ? *device : tN2kDevice();
}

tDataCategory GetDataCategory(const tDeviceDataIdent& item) {
  if (item.device.deviceclass != tDeviceClass::N2kDevice) return CategoryOf(item.data);
  return IsSame(item.device, GPS().GetGpsSource()) ? tDataCategory::Gps : tDataCategory::Network;
}

void SetValueCaption(const tDeviceDataIdent& item, const tString& caption) {
  const tDeviceDataIdent now = WhereItIsNow(item);
  BusData()->devices.SetCaption(now, caption);
}

void TouchDataItem(const tDeviceDataIdent& item) {
  const tSources sources;
  tN2kDevice* source = sources.Holder(item);
  if (source && source->values.Find(item.data)) source->values.Touch(item.data);
}

bool FindDataSource(const tDataIdent& wanted, tDeviceDataIdent& found) {
  const bool isAutomatic = wanted.dataflags & (tDataIdent::kAutomatic | tDataIdent::kFindSource);
  if (wanted.datatype == kDepthData) {
    if (isAutomatic) found.device = tDeviceIdent(tDeviceClass::Sonar);
    return false;
  }
  const tSources sources;
  for (const tN2kDevice* source : sources.ByPreference()) {
    if (!isAutomatic && source->ident.devicetype != kGpsDevice) continue;
    for (const tDataValue& value : source->values) {
      if (!value.IsValid() || !value.ident.Matches(wanted)) continue;
      found = ItemOf(source->ident, value.ident);
      return true;
    }
  }
  if (!isAutomatic || !IsComputed(wanted)) return false;
  found = ItemOf(tDeviceIdent(tDeviceClass::Computed), wanted);
  return true;
}

std::vector<tDeviceDataIdent> CollectDataSources(const tDataIdent& wanted, bool validOnly,
                                                 bool firstOnly) {
  std::vector<tDeviceDataIdent> items;
  const tSources sources;
  for (const tN2kDevice* source : sources.AsListed()) {
    for (const tDataValue& value : source->values) {
      if (value.ident.Matches(wanted) && (value.IsValid() || !validOnly)) {
        items.push_back(ItemOf(source->ident, value.ident));
      }
    }
  }
  if (IsComputed(wanted)) items.push_back(ItemOf(tDeviceIdent(tDeviceClass::Computed), wanted));
  if (firstOnly && items.size() > 1) items.resize(1);
  return items;
}

std::vector<tDeviceDataIdent> EnumerateDataItems() {
  std::vector<tDeviceDataIdent> items;
  const tSources sources;
  for (const tN2kDevice* source : sources.AsListed()) {
    for (const tDataValue& value : source->values) {
      if (sources.Holder({source->ident, value.ident}) != source) continue;
      items.push_back(ItemOf(source->ident, value.ident));
    }
  }
  for (const tDataIdent& computed : ComputedDataItems()) items.push_back({{}, computed});
  return items;
}

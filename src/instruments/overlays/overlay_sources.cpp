#include "instruments/overlays/overlay_sources.h"

#include "n2k/data/catalogue.h"
#include "n2k/devices/bus_data.h"
#include "nav/gps/gps.h"

namespace {

/** Others than receivers may measure the ground speed, too. */
bool MeasuresItself(const tDeviceDataIdent& item) {
  if (item.device.devicetype == kGpsDevice) return false;
  const auto bus = BusData();
  const tN2kDevice* device = bus->devices.Find(item.device.name);
  return device && device->values.Find(item.data);
}

/** A box from a card may name a device that the boat has never had. One that it has is only silent, and
 *  nobody else's reading is to be taken for its own. */
bool IsOnlySilent(const tDeviceDataIdent& item) {
  return item.device.deviceclass == tDeviceClass::N2kDevice &&
         BusData()->devices.History().Knows(item.device.name);
}

}  // namespace

tDeviceDataIdent FollowPosition(const tDeviceDataIdent& item) {
  const bool isOfPosition = CategoryOf(item.data) == tDataCategory::Gps && !MeasuresItself(item);
  return isOfPosition ? tDeviceDataIdent(GPS().GetGpsSource(), item.data) : item;
}

tDeviceDataIdent SourceNow(const tDeviceDataIdent& named) {
  const tDeviceDataIdent own = FollowPosition(named);
  if (GetDataValue(own).IsValid() || IsOnlySilent(own)) return own;
  tDeviceDataIdent other = own;
  FindDataSource(own.data, other);
  other.data = own.data;
  return GetDataValue(other).IsValid() ? other : own;
}

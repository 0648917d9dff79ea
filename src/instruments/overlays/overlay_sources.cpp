#include "instruments/overlays/overlay_sources.h"

#include "n2k/data/catalogue.h"
#include "n2k/devices/bus_data.h"
#include "nav/gps/gps.h"

namespace {

bool IsOfPosition(const tDataIdent& data) {
  return data.datatype <= kTrackData ||
         (data.datatype == kSpeedData && data.datamodifier == kOverGround);
}

/** A box from a card may name a device that the boat has never had. One that it has is only silent, and
 *  nobody else's reading is to be taken for its own. */
bool IsOnlySilent(const tDeviceDataIdent& item) {
  return item.device.deviceclass == tDeviceClass::N2kDevice &&
         BusData()->devices.History().Knows(item.device.name);
}

}  // namespace

tDeviceDataIdent FollowPosition(tDeviceDataIdent item) {
  if (item.device.devicetype != kGpsDevice || !IsOfPosition(item.data)) return item;
  const tDeviceIdent chosen = GPS().GetGpsSource();
  if (!item.device.name.IsSameDevice(chosen.name)) item.device = chosen;
  return item;
}

tDeviceDataIdent SourceNow(const tDeviceDataIdent& named) {
  const tDeviceDataIdent own = FollowPosition(named);
  if (GetDataValue(own).IsValid() || IsOnlySilent(own)) return own;
  tDeviceDataIdent other = own;
  FindDataSource(own.data, other);
  other.data = own.data;
  return GetDataValue(other).IsValid() ? other : own;
}

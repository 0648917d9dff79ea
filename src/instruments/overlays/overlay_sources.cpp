#include "instruments/overlays/overlay_sources.h"

#include "n2k/data/catalogue.h"
#include "nav/gps/gps.h"

namespace {

bool FindOtherSource(tDeviceDataIdent& item) {
  tDeviceDataIdent found = item;
  FindDataSource(item.data, found);
  const bool isOther = found.device.deviceclass != item.device.deviceclass ||
                       !found.device.name.IsSameDevice(item.device.name);
  if (isOther) item.device = found.device;
  return isOther;
}

}  // namespace

bool FollowGpsSource(tDeviceDataIdent& item) {
  if (item.device.devicetype != tDeviceIdent(tDeviceClass::Gps).devicetype) return false;
  const tDeviceIdent chosen = GPS().GetGpsSource();
  if (item.device.name.IsSameDevice(chosen.name)) return false;
  item.device = chosen;
  return true;
}

bool RefreshOverlaySources(std::span<tOverlay> overlays) {
  bool hasChanged = false;
  for (tOverlay& box : overlays) {
    if (FollowGpsSource(box.source)) hasChanged = true;
    if (!hasChanged && !GetDataValue(box.source).IsValid())
      hasChanged = FindOtherSource(box.source);
  }
  return hasChanged;
}

#include "services/sensors/n2k_device.h"

#include "core/text/translate.h"

tString tN2kDevice::ShownName() const {
  if (!name.IsEmpty()) return name;
  return ident.deviceclass == tDeviceClass::Internal ? Tr("Internal Sensors")
                                                     : Tr("Unknown Device");
}

tDeviceAlarm tN2kDevice::FindAlarm(int type, int ofInstance) const {
  for (const tDeviceAlarm& alarm : alarms) {
    if (alarm.type == type && alarm.instance == ofInstance) return alarm;
  }
  return {.type = type, .instance = static_cast<std::uint8_t>(ofInstance), .isEnabled = false};
}

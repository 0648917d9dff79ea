#include "services/sensors/n2k_device.h"

#include "core/text/translate.h"

tString tN2kDevice::ShownName() const {
  if (!name.IsEmpty()) return name;
  return ident.deviceclass == tDeviceClass::Internal ? Tr("Internal Sensors")
                                                     : Tr("Unknown Device");
}

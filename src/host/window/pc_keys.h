#pragma once

#include <QKeyEvent>
#include <optional>

#include "host/device_key.h"

namespace host {

/** The unit's key that a key of the PC stands for. */
std::optional<tDeviceKey> DeviceKeyOf(const QKeyEvent& event);

}  // namespace host

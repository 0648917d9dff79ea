#pragma once

#include <QKeyEvent>
#include <optional>

#include "host/device_key.h"

namespace host {

/** The unit's key that a key of the PC stands for. On a keyboard without Latin letters the place of a
 *  letter counts. */
std::optional<tDeviceKey> DeviceKeyOf(const QKeyEvent& event);
/** Ctrl+C, likewise. */
bool IsScreenCopy(const QKeyEvent& event);

}  // namespace host

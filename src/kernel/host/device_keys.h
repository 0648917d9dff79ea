#pragma once

#include <functional>

#include "host/device_key.h"
#include "kernel/message.h"

/** A key of the case moves. For threads that are no task: each call is an interrupt. One physical
 *  press is one Down and one Up, however long it lasts. */
void MoveDeviceKey(tDeviceKey key, tKeyMove move);

/** The key service listens here, inside the interrupt. */
void OnDeviceKey(std::function<void(tDeviceKey, tKeyMove)> listener);

/** What the close box does: the unit saves, switches itself off and ends the program. With
 *  nobody there to do it in order the program just ends. Also an interrupt. */
void RequestPowerOff();
/** What the GroupManager hears of it. */
using tPowerOffMessage = tMessageOf<tComponent::GroupManager, 20>;

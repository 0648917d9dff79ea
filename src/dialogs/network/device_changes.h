#pragma once

#include "n2k/can/maker_messages.h"
#include "services/sensors/n2k_device.h"

/** What the user can change of one device of the network. Each call takes a copy of its record, which
 *  must be fresh: while a question was open, another device may have got the address. The device is
 *  "Configuring" from when a command has gone out until it reports again. What cannot be sent is not
 *  tried again, and changes nothing. */

/** 255 takes its instance away. */
void ChangeInstance(const tN2kDevice& device, int instance);
/** The place of a temperature sensor, the fluid of a level sensor, or the model of an engine. */
void ChangeKind(const tN2kDevice& device, int kind);
void ChangeTankSize(const tN2kDevice& device, double gallons);
void RestoreDefaults(const tN2kDevice& device);
void ResetTrimCalibration(const tN2kDevice& engine);
/** True when the command went out. */
bool SwitchWaas(const tN2kDevice& receiver, bool on);
/** An empty name only gives the device its usual one back. Kept by the unit, not by the device. */
void RenameDevice(const tN2kDevice& device, const tString& name);
/** The unit goes by this receiver, or by any other; it no longer chooses by itself. */
void ChooseReceiver(const tDeviceIdent& receiver, bool isWanted);

/** To an engine interface, with nothing to change yet. */
tEngineCommand EngineCommand(const tN2kDevice& engine, int command);
/** False, with nothing sent, also for a device that has left the network or lost its address. */
bool SendToDevice(const tN2kDevice& device, const tN2kMessage& message);
/** The same; only when the message went out, the device gets the state. */
bool SendCommand(const tN2kDevice& device, const tN2kMessage& message, tDeviceState state);
void SetDeviceState(const tN2kDevice& device, tDeviceState state);

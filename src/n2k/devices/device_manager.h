#pragma once

#include "n2k/can/message.h"
#include "userdata/n2k_name.h"

class tSoftwareUpdates;

/** The unit on the boat's NMEA 2000 network. A task of its own keeps what is known of the network up to
 *  date, and windows hear of changes by kBusDataEvent. For screens and services, from any task:
 *
 *  - bus_data.h: the devices, the fuel computer, the counts of frames;
 *  - device_names.h, device_alarms.h, products.h, vessel_layout.h: what they are, and are called;
 *  - can/maker_messages.h and can/standard_messages.h: what there is to send;
 *  - fuel_commands.h, sharing.h, software_updates.h, traffic_log.h.
 *
 *  The calls here may be made with BusData() held. */

/** False, with nothing sent, while the unit has no address or no room for the message. */
bool N2kSend(const tN2kMessage& message);
/** kEverybody while the unit claims one; kNullAddress when it has none, or no network. */
std::uint8_t N2kOwnAddress();

/** Asks a device for its product information, until it answers or has been asked six times. */
void N2kRequestDeviceInfo(std::uint8_t address);
/** The same for the device that a screen sets up: its answers fill tBusData::details. The NAME of any
 *  device ends that. */
void N2kOpenDevice(const tN2kName& name);
/** Asks all receivers for their messages again, as at the start. */
void N2kRequestPositions();

tSoftwareUpdates& N2kSoftwareUpdates();

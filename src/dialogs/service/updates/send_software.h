#pragma once

#include "storage/file_info.h"

class tWindow;

/** Sends a file to what its type and its name say that it is software for: another display, a GPS
 *  module, devices of the network. Does nothing with other files. */
void SendSoftware(tWindow& opener, const tFileInfo& file);
/** An update file, to the devices of the NMEA 2000 network. */
void SendToBusDevices(tWindow& opener, const tFileInfo& file);
/** An update file that must not go onto the network. */
bool IsForGpsModule(const tFileInfo& file);

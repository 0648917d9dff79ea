#pragma once

#include "n2k/devices/reprogramming.h"

class tWindow;

/** Shows the devices of the NMEA 2000 network that an update file is for, asks, and sends it to them
 *  with a bar for each. The file has at least its header (bus_update.h). */
void RunBusUpdate(tWindow& opener, tImage file);

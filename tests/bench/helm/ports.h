#pragma once

#include "bench/helm/helm.h"

/** Puts cables into the unit's plugs. Before the start. */
void ConnectPorts();
/** "serial N send FILE", "serial N save FILE"; "rate BAUD" checks its speed, "sends TEXT" and
 *  "omits TEXT" what it sends in the next seconds. */
void UseSerialPort(const tWords& words);
/** "can send FILE", "can save FILE", with candump logs. */
void UseCanPort(const tWords& words);
struct tPlugs& UnitsPlugs();
/** What is plugged into the unit's NMEA 2000 plug. */
class tCanBus& UnitsCanBus();
/** Writes what the plugs have sent since the last call into the files that were asked for. */
void SavePorts();

#pragma once

#include <string>
#include <string_view>

#include "host/can_line.h"

/** The record of what goes over the NMEA 2000 network: text lines in the file DebugNMEA2k.txt on
 * the first card. The file is open only while a full buffer goes into it, so a card may be pulled
 * out at any time. */

/** Before the tasks start: has the log go on when the unit starts, and be safe when it goes off. */
void AddN2kTrafficLog();

/** Goes on where the settings say. True when the log is switched on, with or without a card. */
bool StartN2kTrafficLog();

/** Keeps the choice. Switching on starts the file if need be and changes nothing while it is on;
 *  switching off writes what waits. */
void EnableN2kTrafficLog(bool on);

/** On, and with a card to write to. Never waits. */
bool IsN2kTrafficLogOpen();
/** The line of a frame that was received or sent. */
std::string TrafficLogLine(const tCanFrame& frame, bool isSent);

/** Dropped while the log is off or has no card. */
void WriteN2kTrafficLog(std::string_view lines);

/** Brings what waits onto the card; for the power-off. */
void FlushN2kTrafficLog();

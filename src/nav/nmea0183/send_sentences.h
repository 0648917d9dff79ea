#pragma once

#include "nav/nmea0183/output.h"

/** Sends the sentences that the user has chosen to the ports that have their output on, as often as
 *  those can take them. Called once a second with what the navigator knows; what the sonar knows is
 *  added here. */
void SendSentences(tNmeaOutput news);

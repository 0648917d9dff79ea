#pragma once

/** The page that shows software or user data coming into this unit, from a PC or over the NMEA 2000
 *  network. */
void AddReceivePage();

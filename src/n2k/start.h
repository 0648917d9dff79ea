#pragma once

/** The NMEA 2000 network and the catalogue of sensor data. Once, before the tasks start. */
void StartNetwork();

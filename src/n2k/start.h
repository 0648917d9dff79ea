#pragma once

/** The NMEA 2000 network and the catalogue of sensor data. Once, before the tasks start. */
void StartNetwork();
/** The part of that which joins the network. */
void StartDeviceManager();
/** The network's row of the task table. */
void N2kMain();

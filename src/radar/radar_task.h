#pragma once

/** Joins the radar to its records, the serial ports and the unit's start. Before the tasks start. */
void StartRadarService();

/** The service's row of the task table. */
void RadarMain();

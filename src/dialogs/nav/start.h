#pragma once

/** Waypoints, routes, trails, finds and tides: their screens. Once, before the tasks start. */
void StartNavDialogs();

#pragma once

/** A day at a station of a map or a chart, which is the subject (tObjectToShow). */
void AddTideStationScreen();
void AddCurrentStationScreen();
/** Rise, set and phase for any place and day. */
void AddSunMoonScreen();

#pragma once

/** The navigator does the counting and the ringing; these show its state and set it. */
void AddAlarmClockScreen();
void AddTimerScreens();
void AddTripCalculatorScreen();

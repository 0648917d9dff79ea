#pragma once

/** Moments at which services above the shell have something to do. */
enum class tUnitMoment {
  FactoryTest,     // the unit starts with the program word "TEST": set ports to the test bench
  DisplayTest,     // it starts with "LCDTEST": a PC may ask for it
  SettingsReset,   // the user's settings are gone: go back to the defaults
  PowerOffBegins,  // put away what is only in memory: the user data is written next
  DevicesOff,      // all is saved: switch off what is connected
};

/** Before the tasks start. The steps run in the order in which they were added. */
void AddUnitStep(tUnitMoment moment, void (*step)());
void RunUnitSteps(tUnitMoment moment);

#pragma once

/** The services of the instrument. A message carries the id of the service whose protocol it
 *  speaks; the component directory finds the service's mailbox by it. */
enum class tComponent : int {
  Kernel = 0,
  ComponentServer = 1,
  Alarms = 2,
  Audio = 3,
  Database = 4,
  DataSearch = 5,
  DataStorage = 6,
  Flash = 8,
  Gps = 9,
  Graphics = 10,
  GroupManager = 11,
  KeyServer = 12,
  ModeServer = 13,
  MenuServer = 14,
  Navigation = 16,
  Plotter = 17,
  Position = 18,
  SerialServer = 19,
  Sonar = 20,
  SunMoon = 21,
  Tests = 22,
  WindowManager = 24,
  EventGenerator = 25,
  Radar = 26,
};
constexpr int kComponents = 40;

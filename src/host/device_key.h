#pragma once

/** The twelve keys of the unit, by the codes that its key messages carry. */
enum class tDeviceKey : int {
  Up = 0,
  Down = 1,
  Left = 2,
  Right = 3,
  Menu = 4,
  Exit = 5,
  Enter = 6,
  Waypoint = 7,
  Pages = 8,
  ZoomOut = 9,
  ZoomIn = 10,
  Power = 11,
};
constexpr int kDeviceKeys = 12;

enum class tKeyMove { Down, Up };

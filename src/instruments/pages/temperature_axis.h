#pragma once

/** The upright axis of the temperature graph, in the user's unit. */
struct tTemperatureAxis {
  /** What its labels have room for. */
  static constexpr double kLowest = -99, kHighest = 999;

  /** Two round steps that hold all readings with some room to spare. */
  static tTemperatureAxis Around(double coldest, double warmest);

  double lower = 0, upper = 0;
  bool isTooLow = false, isTooHigh = false;
};

/** From label to label, and from tick to tick. */
struct tAxisSteps {
  double major, minor;
};

/** The finest whose labels have room on an axis of so many pixels. */
tAxisSteps TemperatureSteps(double degrees, int pixels);
tAxisSteps MinuteSteps(double minutes, int pixels);

#pragma once

#include "services/sensors/n2k_device.h"

/** What the unit measures itself, as sources of readings beside the devices of the network. Guarded
 *  by the mutex of the system object (services/eventgen/event_generator.h). */
struct tOwnSensors {
  /** Offers what this model can measure, without a reading yet. */
  tOwnSensors();

  tN2kDevice sonar;        // depths, water speed and distance
  tN2kDevice temperature;  // of the water
  tN2kDevice internal;     // of the unit: temperature, thermistor, supply voltage
  tN2kDevice compass;      // on a serial port
  tN2kDevice position;     // of the boat, wherever the unit has it from
};
tOwnSensors& OwnSensors();

/** Kinds of readings that the unit itself delivers. */
enum tOwnDataType : int {
  kAltitudeData = 1,
  kLatitudeData = 2,
  kLongitudeData = 3,
  kPositionErrorData = 4,
  kCourseData = 5,
  kInternalTemperatureData = 27,
  kThermistorData = 28,
  kSupplyVoltageData = 29,
  kSpeedData = 30,
  kTemperatureData = 31,
  kDepthData = 33,
  kSecondDepthData = 34,
  kWaterDistanceData = 35,
  kHeadingData = 54,
};
/** The modifier of speed that is measured in the water. */
constexpr int kThroughWater = 1;
/** The modifier of each plug for a temperature sensor. */
constexpr int kTemperaturePlugs[] = {0, 11, 12};

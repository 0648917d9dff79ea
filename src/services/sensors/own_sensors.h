#pragma once

#include "services/sensors/n2k_device.h"
#include "userdata/data_type.h"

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
  tN2kDevice radar;
};
tOwnSensors& OwnSensors();

/** The modifier of each plug for a temperature sensor. */
constexpr int kTemperaturePlugs[] = {0, 11, 12};

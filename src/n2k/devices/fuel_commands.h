#pragma once

#include "n2k/devices/fuel_computer.h"

/** What the user tells our fuel and level sensors, which keep the count for all displays. Volumes are
 *  US gallons. For any task. False when a sensor that should hear it is silent. */

/** The numbers are commands of the flow sensors. */
enum class tRefuelling : int {
  Added = 6,
  AddedToo = 7,  // to the starboard tank of a single engine
  FilledUp = 8,
  /** Filled up, and the sensor corrects itself by what it took. */
  FilledUpToCalibrate = 11,
};
/** Where engines share a tank, each gets its part by what it has used, and a single engine with two
 *  tanks what that one got; only a calibration is always for the engine at that place alone. */
[[nodiscard]] bool N2kSendFuelCalibration(tBoatPlace place, double gallons, tRefuelling how);

[[nodiscard]] bool N2kResetFuelUsed(tBoatPlace engine, bool seasonal);
/** Back to the calibration that the sensor came with. */
[[nodiscard]] bool N2kResetFuelTotal(tBoatPlace engine);

/** Keeps it and tells the network; with `tellSensor` the tank's level sensor, too. */
void N2kSetTankCapacity(tBoatPlace tank, double gallons, bool tellSensor);
/** Tells the network the layout and the capacities that the fuel computer has, and keeps them. */
bool N2kSendVesselLayout();

/** As the unit remembers it, which counts until a sensor has told its own. */
void RestoreFuelSystem(tFuelComputer& fuel);

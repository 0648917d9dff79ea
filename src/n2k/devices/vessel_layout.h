#pragma once

#include <optional>

#include "services/sensors/n2k_device.h"

/** Where an engine or a tank sits. A single one is in the centre, two are to port and starboard. */
enum tBoatPlace : int { kPortPlace = 0, kCentrePlace = 1, kStarboardPlace = 2 };
constexpr int kBoatPlaces = 3;

/** "PORT", "CNTR", "STBD". Their first letters differ in every language and serve as short forms. */
tString PlaceLabel(tBoatPlace place);
/** " (P)", in the user's language */
tString PlaceMark(tBoatPlace place);
/** Instances count from port. Nothing for one that a boat with `count` of them does not have. */
std::optional<tBoatPlace> PlaceOfInstance(int instance, int count);
std::optional<int> InstanceOfPlace(tBoatPlace place, int count);

/** How many engines and fuel tanks the boat has, by the code that the network's devices keep:
 *  0 one and one, 1 one and two, 2 two and one, 3 two and two, 4 three and one, 5 three and three.
 *  Any other has none. */
struct tVesselLayout {
  static constexpr int kCodes = 6;
  int code = 0;

  /** With as many engines, one at least, and room for the tanks where there is such a layout. */
  static tVesselLayout For(int engines, int tanks);

  int Engines() const;
  int Tanks() const;
  /** Of the engine or the fuel tank that a device measures. */
  std::optional<tBoatPlace> PlaceOf(const tN2kDevice& device) const;

  bool operator==(const tVesselLayout&) const = default;
};

/** The tFluid of a level sensor. */
int GetDeviceFluidType(const tN2kDevice& device);
/** There is one for each engine: engine interfaces, flow sensors, oil level sensors. */
bool IsPerEngineDevice(const tN2kDevice& device);
bool IsFuelTankDevice(const tN2kDevice& device);
bool IsCalibratableDevice(const tN2kDevice& device);
/** One of our products that has a single reading of each type, of whatever it is told that it measures. */
bool MeasuresOneThing(const tN2kDevice& device);
/** One of our products that has to be told which engine or tank it measures. */
bool NeedsInstance(const tN2kDevice& device);
/** One of our products that remembers the layout and the tanks' sizes for the whole network. */
bool KeepsVesselLayout(const tN2kDevice& device);

#pragma once

#include <optional>
#include <string>

#include "map/chart_engine/features/attributes.h"
#include "map/chart_engine/symbols/symbol.h"

namespace chart {

/** A buoy, a beacon or another aid to navigation, as far as it decides its symbol. Numbers are the
 *  values of assets/catalogue, 0 when there is none. */
struct tAid {
  tClass objectClass{};
  /** A letter for each colour, from the top down: White, Black, Red, Green, Yellow, O for brown and
   *  orange, A for grey, ? for any other. */
  std::string colours = {};
  int buoyShape = 0;
  int beaconShape = 0;
  int quadrant = 0;
  int markingSystem = 0;
  int topmarkShape = 0;
  int radarKind = 0;

  static tAid Of(tClass objectClass, tAttributes& attributes);

  bool IsBeacon() const {
    return tClass::CardinalBeacon <= objectClass && objectClass <= tClass::SpecialBeacon;
  }
  bool IsBuoy() const {
    return tClass::CardinalBuoy <= objectClass && objectClass <= tClass::SpecialBuoy;
  }
};

/** Of anything but a light. */
std::optional<tSymbol> AidSymbol(const tAid& aid, const tSymbolStyle& style);

/** Whether a light at the same place is drawn as standing on it. */
bool CarriesLights(const tAid& aid, const tSymbolStyle& style);
/** By its first colour and its first category. */
tSymbol LightSymbol(const tAid& light, int kind, bool carried, const tSymbolStyle& style);

/** A mooring buoy, by its shape and first colour. */
tSymbol MooringSymbol(const tAid& mooring, bool isBuoy, const tSymbolStyle& style);

}  // namespace chart

#include "userdata/settings/map_modes.h"

#include <algorithm>
#include <iterator>

const tMapModeTraits& TraitsOf(tMapMode mode) {
  using enum tMapMode;
  using T = tMapModeTraits;
  // clang-format off
  static constexpr T kTraits[] = {
      {Normal, "Map", "", T::User, T::LowersCursor, true},
      {InitialiseGps, "Map - Initializing GPS",
       "Exit GPS initialization to access the main menu.", T::Menu, T::RestoresView},
      {DeleteIcons, "Map - Deleting Icons", "", T::User, T::LowersCursor},
      {FindDistance, "Map - Finding Distance", "", T::User, T::KeepsView, true},
      {PlanRoute, "Map - Planning Route",
       "Exit route planning to access the main menu.", T::Screen, T::RestoresView},
      {ViewRoute, "Map - Viewing Route",
       "Exit route viewing to access the main menu.", T::Screen, T::RestoresView},
      {FindWaypoint, "Map - Finding Waypoint",
       "Exit waypoint finding to access the main menu.", T::Screen, T::KeepsView},
      {ViewScout, "Map - Viewing Scout", "", T::Screen, T::RestoresView},
      {PlanScout, "Map - Planning Scout", "", T::Screen, T::RestoresView},
      {SelectPosition, "Map - Selecting Position",
       "Exit Select Position to access the main menu.", T::Screen, T::RestoresView},
      {tMapMode(9), "", "", T::Screen, T::RestoresView},  // none, as a damaged record may have it
  };
  // clang-format on
  return *std::find_if(std::begin(kTraits), std::end(kTraits) - 1,
                       [&](const T& row) { return row.mode == mode; });
}

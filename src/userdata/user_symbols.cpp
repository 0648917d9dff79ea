#include "userdata/user_symbols.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr const char* kNames[] = {
    "Waypoint Symbol Type 1",
    "Waypoint Symbol Type 2",
    "Waypoint Symbol Type 3",
    "X Mark Type 1",
    "X Mark Type 2",
    "X Mark Type 3",
    "Cross",
    "House",
    "Car",
    "Store",
    "Gas",
    "Fork and Spoon",
    "Phone",
    "Plane",
    "Exit Sign",
    "Stop Sign",
    "Exclamation",
    "Traffic Light",
    "Flag",
    "Man",
    "Restrooms",
    "Tree",
    "Mountains",
    "Campsite",
    "Picnic Table",
    "Deer",
    "Deer Tracks",
    "Turkey Tracks",
    "Tree Stand",
    "Bridge",
    "Skull and Crossbones",
    "Fish",
    "Two Fish",
    "Dive Flag",
    "Wreck",
    "Anchor",
    "Boat",
    "Boat Ramp",
    "Flag Buoy",
    "Dam",
    "Swimmer",
    "Pier",
    "Chart object",
    "Route point",
    "Red disc",
    "Orange disc",
    "Yellow disc",
    "Green disc",
    "Cyan disc",
    "Blue disc",
    "Magenta disc",
    "White disc",
    "Grey disc",
    "Red square",
    "Orange square",
    "Yellow square",
    "Green square",
    "Cyan square",
    "Blue square",
    "Magenta square",
    "White square",
    "Grey square",
    "Interesting land feature",
    "Global location",
    "Note",
    "Ghost",
    "Letter",
    "Multi-treasure",
    "Mystery or Puzzle",
    "Treasure",
    "Webcam",
    "Sun",
    "Musical note",
    "Camera/Movie theater",
    "Star",
    "Coffee Mug",
    "Books",
    "Historical marker",
    "Tools/Repair",
    "Favorite",
    "Arena",
    "Golf course",
    "Money/ATM",
};
static_assert(std::size(kNames) == kLastUserSymbol - kFirstUserSymbol + 1);

}  // namespace

const char* UserSymbolName(int code) {
  const bool exists = code >= kFirstUserSymbol && code <= kLastUserSymbol;
  return exists ? kNames[code - kFirstUserSymbol] : "";
}

int SymbolCodeFromName(std::string_view name) {
  const auto found = std::ranges::find(kNames, name);
  return found == std::end(kNames) ? kNoUserSymbol
                                   : kFirstUserSymbol + static_cast<int>(found - kNames);
}

#include "dialogs/setup/daylight_region.h"

#include "nav/gps/daylight_rules.h"

namespace {

/** Degrees. Drawn around coasts and their waters; inland they may be off. */
struct tRegion {
  double south, north, west, east;
  int selection;
};

// Rows of DaylightRules().
constexpr int kUnitedStates = 0, kEurope = 1, kUnitedKingdom = 2, kCanada = 3, kMexico = 4,
              kAustralia = 5, kTasmania = 6, kChile = 8, kCuba = 9, kEgypt = 10, kFiji = 12,
              kGreenland = 14, kIsrael = 16, kLebanon = 17, kNewZealand = 20,
              kNone = tTimeZoneSettings::kNoDaylightSaving;

/** The first one that holds a place counts. */
constexpr tRegion kRegions[] = {
    {63, 67, -25, -13, kNone},  // Iceland
    {58.5, 90, -59.5, -15.5, kGreenland},
    {48.29, 48.5, -124.1, -123.25, kNone},   // Victoria
    {48.5, 49, -127, -123.25, kNone},        // the west of Vancouver Island, and Sidney
    {48.74, 48.87, -123.25, -123.1, kNone},  // Saturna, without the San Juan Islands
    {49, 54.57, -140, -95.2, kNone},         // Vancouver to Lake Winnipeg, south of Alaska
    {49.4, 60, -130, -90, kNone},            // Stewart to Churchill
    {59.5, 64.5, -135, -102, kNone},         // Atlin and the Great Slave Lake
    {60.4, 75, -141, -120.7, kNone},         // the Yukon, the Mackenzie and Banks Island
    {70.1, 75, -120.7, -110.1, kNone},       // the west of Victoria Island
    {48.5, 90, -141.5, -50.5, kCanada},
    {43, 48.5, -64.5, -52, kCanada},  // Nova Scotia to the south of Newfoundland

    {54.45, 55.25, 19.6, 22.5, kNone},  // Kaliningrad
    {59, 60.9, 28.1, 31, kNone},        // Saint Petersburg
    {40, 41.97, 26.1, 42, kNone},       // Turkey: the Bosporus
    {37.83, 40, 26.65, 30, kNone},      // Izmir; the islands before this coast are Greek
    {36.93, 37.83, 27.1, 30, kNone},    // Bodrum
    {36.68, 36.93, 27.4, 30, kNone},    // Marmaris
    {36.17, 36.68, 28.4, 30, kNone},    // Fethiye
    {49.5, 59.5, -12.5, 2.5, kUnitedKingdom},
    {37.5, 71.5, -12, 29.8, kEurope},
    {69.6, 71.5, 29.8, 31.2, kEurope},    // Kirkenes and Vardo
    {45.6, 47.3, 29.8, 33, kEurope},      // Odesa, without the Crimea
    {35.95, 37.5, -12, -1.5, kEurope},    // the Algarve and Andalusia, without Africa
    {34.5, 37.5, 11.4, 29.8, kEurope},    // Sicily, Malta and the south of Greece
    {35.87, 36, -5.4, -5.2, kEurope},     // Ceuta
    {35.28, 35.4, -3, -2.85, kEurope},    // Melilla
    {74, 81, 10, 35, kEurope},            // Svalbard
    {34.5, 35.75, 32, 34.7, kEurope},     // Cyprus
    {36.5, 40, -31.5, -24.5, kEurope},    // the Azores
    {32, 33.5, -17.5, -16, kEurope},      // Madeira
    {27.5, 29.5, -18.5, -13.3, kEurope},  // the Canaries

    {33.09, 34.63, 34.7, 36.5, kLebanon},
    {31.6, 33.09, 33.9, 35.6, kIsrael},  // without Gaza
    {22, 32, 25.1, 34.24, kEgypt},       // the Mediterranean, Suez and Hurghada
    {27.6, 29.3, 34.24, 34.7, kEgypt},   // the east of Sinai
    {22, 26.5, 34.24, 36.2, kEgypt},     // Quseir and Marsa Alam

    {-38, -18.35, -110, -70, kChile},  // with the islands far off
    {-43.7, -38, -76, -71.9, kChile},  // Chiloe; the south has no daylight saving

    {19.1, 19.8, -81.6, -79.6, kNone},            // the Cayman Islands
    {17.9, 20.04, -74.6, -71.76, kUnitedStates},  // Haiti
    {20.8, 23.5, -74.5, -71, kUnitedStates},      // the Turks and Caicos Islands and Inagua
    {18.5, 23.5, -85.5, -72.5, kCuba},
    {25.8, 26.5, -100, -97, kUnitedStates},  // the south of Texas
    {26.5, 29, -112.2, -109, kNone},         // Sonora
    {29, 32.5, -114, -109, kNone},
    {32.5, 37, -114.4, -109, kNone},  // Arizona
    {13.5, 26.5, -118.5, -85.5, kMexico},
    {26.5, 28, -118.5, -112.2, kMexico},  // the south of Baja California
    {15.5, 26.5, -164.5, -150.5, kNone},  // Hawaii
    {23.5, 72.5, -180, -63.5, kUnitedStates},

    {-20.5, -14.5, 175.5, 180, kFiji},  // on both sides of the date line
    {-20.5, -14.5, -180, -178.5, kFiji},
    {-52.5, -32.5, 162.5, 180, kNewZealand},
    {-44.7, -43.4, -177.3, -175.8, kNewZealand},  // the Chathams
    {-44.5, -39.5, 143.5, 149.5, kTasmania},
    {-29.6, -28.5, 167.4, 168.5, kAustralia},  // Norfolk Island
    {-45.5, -28.17, 129, 159.5, kAustralia},   // without the west, the north and Queensland
};

}  // namespace

tTimeZoneSettings DaylightSavingAt(const tLatLon& position, int year) {
  const double lat = position.lat * kDegreesPerRadian, lon = position.lon * kDegreesPerRadian;
  for (const tRegion& region : kRegions) {
    if (lat < region.south || lat > region.north || lon < region.west || lon > region.east) {
      continue;
    }
    if (region.selection == kNone) break;
    return {region.selection, DaylightRuleOf(region.selection, year)};
  }
  return {};
}

#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

#include "core/geo/lat_lon.h"

/** What the built-in receiver is told while it speaks NMEA 0183, without checksums. */

/** A command of whole numbers: NmeaCommand("PSRF109", {1, -1}). */
std::string NmeaCommand(std::string_view address, std::initializer_list<std::int64_t> values);

enum class tReceiverStart { FromHint = 1, Search = 4 };
/** "$PSRF104": where and when to begin the search for satellites. Seconds since 2000, UTC. */
std::string BuildPsrf104Sentence(const tLatLon& position, std::int32_t altitude,
                                 std::int32_t seconds, tReceiverStart start);

struct tGpsWeekTime {
  int week;  // since 6 January 1980
  std::int32_t second;
};
tGpsWeekTime GpsWeekAndTime(std::int32_t secondsSince2000);

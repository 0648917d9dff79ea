#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <span>

#include "core/geo/ellipsoid.h"
#include "core/geo/lat_lon.h"

/** Degrees on WGS 84. */
struct tLoranSite {
  double latitude, longitude;

  tLatLon Position() const { return tLatLon::Degrees(latitude, longitude); }
};

struct tLoranSecondary {
  char letter;
  tLoranSite site;
  /** Microseconds that it waits after the master. */
  double codingDelay;
};

struct tLoranChain {
  /** Group repetition interval in tens of microseconds: the number by which a chain is known. */
  int16_t gri;
  const char* name;
  tLoranSite master;
  tLoranSecondary places[5];

  std::span<const tLoranSecondary> Secondaries() const {
    const auto end = std::find_if(std::begin(places), std::end(places),
                                  [](const tLoranSecondary& place) { return place.letter == 0; });
    return {std::begin(places), end};
  }
};

std::span<const tLoranChain> LoranChains();

/** A master and two of its secondaries, brought to the datum on which positions are asked for. */
struct tLoranStations {
  const tEllipsoid* ellipsoid;
  tLatLon master;
  tLatLon secondary1, secondary2;
  double codingDelay1, codingDelay2;
};

/** Nothing when there is no such chain or it lacks one of the letters. */
std::optional<tLoranStations> LoranLookupChain(int16_t gri, char letter1, char letter2,
                                               int32_t datum);

struct tLoranTravel {
  double microseconds;
  /** From the first point to the second, clockwise from north. */
  double azimuth;
};
tLoranTravel LoranTravelTime(const tEllipsoid& ellipsoid, const tLatLon& from, const tLatLon& to);

/** What a receiver measures between the master and each of the two secondaries, in microseconds. */
struct tTimeDifferences {
  double td1, td2;
};
tTimeDifferences LoranComputeTds(const tLoranStations& stations, const tLatLon& position);

/**
 * Nothing when no place has these time differences, or the stations lie too badly to tell. Often
 * two places have them: the one nearer to `before`, the position that the user is changing, is
 * meant.
 */
std::optional<tLatLon> LoranSolvePosition(const tLoranStations& stations,
                                          const tTimeDifferences& tds,
                                          const std::optional<tLatLon>& before = std::nullopt);

#pragma once

#include <array>
#include <cstdint>

constexpr int kMostSatellites = 12;

/** Where a satellite stands, in radians. */
struct tGpsSatellite {
  std::int16_t prn = 0;
  double azimuth = 0;
  double elevation = 0;

  bool operator==(const tGpsSatellite&) const = default;
};

/** One of the receiver's channels and the satellite that it follows. */
struct tGpsChannel {
  bool measured = false;
  bool used = false;
  bool differential = false;
  std::int16_t prn = 0;
  /** Carrier to noise, dB. */
  std::int16_t signal = 0;

  bool operator==(const tGpsChannel&) const = default;
};

/** How much the satellites' places in the sky worsen the result; 1 is the best. */
struct tDilution {
  float gdop = 0;
  float pdop = 0;
  float hdop = 0;
  float vdop = 0;
  float tdop = 0;

  bool operator==(const tDilution&) const = default;
};

struct tSatelliteStatus {
  std::array<tGpsChannel, kMostSatellites> channels;
  tDilution dilution;
  /** Filled records of `satellites`. */
  int count = 0;
  std::array<tGpsSatellite, kMostSatellites> satellites;
  /** How many have found the position, or 0 when the receiver does not say. Some list none. */
  int used = 0;

  bool operator==(const tSatelliteStatus&) const = default;
};

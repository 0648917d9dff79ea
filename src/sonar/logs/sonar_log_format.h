#pragma once

#include <optional>

#include "core/byte_array.h"
#include "core/geo/mercator.h"
#include "core/stream.h"
#include "services/sensors/reading.h"
#include "sonar/engine/echoes.h"

// A ".slg" file: a header, then one record of the same size for each ping. A record begins with a
// word of flags that says which readings follow, and the echoes fill the rest of it.

struct tSonarLogHeader {
  static constexpr int kSmallestRecord = 40;
  static constexpr int kLargestRecord = 4096;

  int recordSize = 0;
  /** Echoes are compressed from so many samples. 0: they stand as they are, behind their count. */
  int compressedSamples = 0;

  /** Compressed when a whole ping has no room. */
  static tSonarLogHeader For(int recordSize);
  tByteArray Encode() const;
  /** Also of the old files that have no version. Nothing for what cannot be played. */
  static std::optional<tSonarLogHeader> Read(tStream& file);
};

/** What is known at the moment of a ping. Depths in feet. */
struct tSonarPingHeader {
  struct tMotion {
    float knots = 0;   // over the ground
    float course = 0;  // radians
    tReading altitude = {};

    bool operator==(const tMotion&) const = default;
  };

  tDepthSpan span = {};
  tReading depth = {};
  bool is50kHz = false;
  std::array<std::optional<float>, 3> celsius = {};
  std::optional<float> waterKnots = {};
  std::optional<tMercatorPoint> position = {};
  std::optional<float> surfaceEnd = {};
  std::optional<float> bottomTop = {};
  std::optional<std::uint32_t> ms = {};  // since the log began
  std::optional<tMotion> motion = {};

  bool operator==(const tSonarPingHeader&) const = default;
};

struct tLoggedPing : tSonarPingHeader {
  tByteArray samples = {};  // over the span
};

/** Exactly as many bytes as a record of the log has. */
tByteArray EncodePing(const tSonarLogHeader& log, const tSonarPingHeader& ping,
                      std::span<const std::uint8_t> samples);

/** Nothing for a record that no sonar can have made. Single readings that none can have made are
 *  left out. */
std::optional<tLoggedPing> DecodePing(const tSonarLogHeader& log,
                                      std::span<const std::uint8_t> record);

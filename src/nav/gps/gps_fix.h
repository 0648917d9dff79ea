#pragma once

#include <cstdint>

#include "core/geo/lat_lon.h"
#include "kernel/message.h"

/** Where the corrections of a differential fix come from. */
enum class tDifferentialMode : std::int32_t { None = 0, Satellite = 1, Beacon = 2 };

/** What the unit knows of its own movement at one moment. Angles are radians; courses are true and
 *  in [0, 2 pi). */
struct tGpsFix {
  /** Some receiver is sending, with or without a position. */
  bool receiverPresent = false;
  /** Some has been, since the unit was switched on. Told of a simulated boat. */
  bool receiverKnown = false;
  bool valid = false;
  /** The altitude is part of the solution. */
  bool is3D = false;
  bool differential = false;
  bool simulated = false;
  /** From the built-in receiver's own protocol, or simulated. */
  bool nativeSolution = false;
  /** A receiver has told speed and course. Some tell their position alone: then these are worked out
   *  from the last ones, which is good enough for maps and arrival times, but is no reading. */
  bool hasMotion = true;

  double latitude = 0;
  double longitude = 0;
  double altitudeFt = 0;
  double speedKnots = 0;
  double verticalSpeedFtMin = 0;
  double course = 0;
  double positionErrorFt = 0;
  /** Degrees a second, positive clockwise. */
  double rateOfTurn = 0;
  tDifferentialMode differentialMode = tDifferentialMode::None;
  /** When the boat was there, in seconds since 2000. */
  std::int32_t utc = 0;

  /** A simulated boat on a real one, which a receiver has told of: pages show her, but nothing that
   *  lasts goes by her. Where none is, the simulated boat is the boat. */
  bool IsOnlyShown() const { return simulated && receiverKnown; }

  tLatLon Position() const { return {latitude, longitude}; }
  void SetPosition(const tLatLon& position) {
    latitude = position.lat;
    longitude = position.lon;
  }

  bool operator==(const tGpsFix&) const = default;
};

/** Each new fix, to every subscriber of the GPS service. */
struct tGpsFixMessage : tMessageOf<tComponent::Gps, 2> {
  tGpsFixMessage(std::int32_t key, const tGpsFix& fix)
      : key(static_cast<std::int16_t>(key)), fix(fix) {}
  /** The subscriber's own. */
  std::int16_t key;
  tGpsFix fix;
};

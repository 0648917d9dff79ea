#pragma once

#include <cstdint>

#include "core/date_time.h"
#include "nav/gps/gps_fix.h"
#include "nav/gps/receiver_mail.h"
#include "nav/gps/satellites.h"

/** What the GPS service tells everybody who subscribes, each with a message of its own. */
enum class tGpsNews {
  Time,         // tGpsTimeMessage, every second
  Fix,          // tGpsFixMessage, as often as the receiver has one
  Satellites,   // tSatelliteMessage
  Corrections,  // tCorrectionMessage
};

struct tGpsTime {
  tDateTime utc;
  tDateTime local;

  bool operator==(const tGpsTime&) const = default;
};

struct tCorrectionStatus {
  enum tState : int {
    InUse = 0,
    Silent = 1,  // no receiver of corrections is heard
    Refused = 2,
    Unused = 3,
  };
  tState state = Silent;
  int age = 0;  // seconds
  int referenceStation = 0;
  bool hasBeacon = false;
  tBeaconStatus beacon;

  bool operator==(const tCorrectionStatus&) const = default;
};

template <int code, class T>
struct tGpsNewsMessage : tMessageOf<tComponent::Gps, code> {
  tGpsNewsMessage(std::int32_t key, const T& news)
      : key(static_cast<std::int16_t>(key)), news(news) {}
  /** The subscriber's own. */
  std::int16_t key;
  T news;
};
using tGpsTimeMessage = tGpsNewsMessage<1, tGpsTime>;
using tSatelliteMessage = tGpsNewsMessage<3, tSatelliteStatus>;
using tCorrectionMessage = tGpsNewsMessage<4, tCorrectionStatus>;

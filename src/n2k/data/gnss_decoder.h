#pragma once

#include "n2k/can/message.h"
#include "nav/gps/position_report.h"

/** The messages of a receiver on the network. */
constexpr tPgn kGnssPgns[] = {kRapidPositionPgn, kGnssPositionPgn, kCourseAndSpeedPgn, kDilutionPgn,
                              kSatellitesPgn};

/** What a receiver on the network has said so far. */
struct tGnssReport : tPositionReport {
  tGnssReport() { fix.hasMotion = false; }

  /** Its last full position was a true one. The short ones in between do not say that. */
  bool isTrue = true;
  /** It says itself whether its altitude counts. */
  bool tellsDimensions = false;
};

/** Adds what one of them says to what the receiver has said before. The time is that of this message,
 *  or 2000 when it has none: an older one would hold the unit's clock back. Who does not know the date
 *  tells the hour of its first day. `variation` is that of the compass where the boat is, for courses from
 *  magnetic north. */
void DecodeGnssPgn(const tN2kMessage& message, double variation, tGnssReport& report);

/** How much the satellites' places worsen the position of a kGnssPositionPgn. */
std::optional<double> PositionDilution(const tN2kMessage& message);

#pragma once

#include "n2k/can/message.h"
#include "nav/gps/position_report.h"

/** The messages of a receiver on the network. */
constexpr tPgn kGnssPgns[] = {kRapidPositionPgn, kGnssPositionPgn, kCourseAndSpeedPgn, kDilutionPgn,
                              kSatellitesPgn};

/** Adds what one of them says to what the receiver has said before. The time is that of this message,
 *  or 2000 when it has none: an older one would hold the unit's clock back. */
void DecodeGnssPgn(const tN2kMessage& message, tPositionReport& report);

/** How much the satellites' places worsen the position of a kGnssPositionPgn. */
std::optional<double> PositionDilution(const tN2kMessage& message);

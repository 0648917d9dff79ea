#pragma once

#include <string>
#include <utility>

#include "core/date_time.h"
#include "core/lengths.h"
#include "nav/gps/gps_fix.h"
#include "nav/gps/satellites.h"

/** Sentences and the network number the kinds of a fix alike. Behind the differential one come those
 *  that are better still, to the centimetre by a base station of the user's own. */
constexpr bool IsCorrected(int kindOfFix) { return kindOfFix >= 2 && kindOfFix <= 5; }

/** All that a receiver tells at one moment, by NMEA 0183 or over the NMEA 2000 network. */
struct tPositionReport {
  /** As received: nothing is smoothed or averaged yet. Without a time when that is not said. */
  tGpsFix fix;
  /** In 2000 when the receiver does not say, or says nothing new. */
  tDateTime utc;
  tSatelliteStatus satellites;
  double positionError = 0;  // metres; 0 when the receiver does not say
  int correctionAge = 0;     // seconds
  int referenceStation = 0;
  std::string receiverText;
};

/** A report from the NMEA 2000 network, for the GPS service. */
struct tNetworkPositionMail : tMessageOf<tComponent::Gps, 22> {
  tNetworkPositionMail(tPositionReport report, int device)
      : report(std::move(report)), device(device) {}
  tPositionReport report;
  /** The unique number in the NAME of the device that sent it. */
  int device;
};

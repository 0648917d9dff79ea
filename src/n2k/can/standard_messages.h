#pragma once

#include "core/geo/lat_lon.h"
#include "n2k/can/message.h"

struct tPositionReport;
struct tWaypoint;

/** The messages of NMEA 2000 that the unit can send, made of values in its own units: nautical miles,
 *  feet, knots, radians, degrees Celsius, psi. Send them with N2kSend (devices/device_manager.h). */

/** Asks a node, or all, for a message. */
tN2kMessage IsoRequest(std::uint32_t pgn, std::uint8_t to = kEverybody, std::uint8_t priority = 6);

tN2kMessage SpeedMessage(std::optional<double> water, std::optional<double> ground = {});
/** Below the transducer, and what is to be added to that. */
tN2kMessage DepthMessage(double feet, double offsetFeet);
tN2kMessage CrossTrackMessage(double miles, bool hasEnded);
struct tWayToGo {
  double distance;
  double legCourse;
  double bearing;
  double closingSpeed;
};
tN2kMessage NavigationDataMessage(const tWayToGo& way);
tN2kMessage EnvironmentMessage(int temperatureKind, std::optional<double> celsius,
                               std::optional<double> psi);
/** A list of one. A name that is too long for it is cut. */
tN2kMessage WaypointMessage(const tWaypoint& waypoint);

// What a receiver sends. Messages of one fix carry the same number.
tN2kMessage SystemTimeMessage(int fixNumber, std::int32_t utc);
tN2kMessage RapidPositionMessage(const tPositionReport& report);
tN2kMessage CourseAndSpeedMessage(int fixNumber, const tPositionReport& report);
tN2kMessage GnssPositionMessage(int fixNumber, const tPositionReport& report);
tN2kMessage DilutionMessage(int fixNumber, const tPositionReport& report);
/** Nothing when a channel follows a satellite whose place in the sky is not known. */
std::optional<tN2kMessage> SatellitesMessage(int fixNumber, const tPositionReport& report);

#include "n2k/can/standard_messages.h"

#include <algorithm>
#include <cmath>

#include "n2k/can/fast_packet.h"
#include "n2k/can/wire_units.h"
#include "nav/gps/position_report.h"
#include "userdata/waypoint.h"

namespace {

using std::int16_t, std::int32_t, std::int64_t, std::uint16_t, std::uint32_t;
using tMaybe = std::optional<double>;

constexpr tMaybe kNotKnown;
constexpr double kCentimetresPerMile = kMetresPerNauticalMile * 100;
/** The two low bits say "true" or "no integrity check"; the others are reserved. */
constexpr int kPlainByte = 0xFC;

tMaybe InSteps(tMaybe value, double step) { return value ? tMaybe(*value / step) : kNotKnown; }
tMaybe If(bool isKnown, double value) { return isKnown ? tMaybe(value) : kNotKnown; }

double DirectionSteps(double radians) {
  return (radians - kTwoPi * std::floor(radians / kTwoPi)) / wire::kAngleStep;
}

tN2kMessage& PutMoment(tN2kMessage& message, int32_t utc) {
  return message.Put<uint16_t>(utc / kSecondsPerDay + wire::kDaysUpTo2000)
      .Put<uint32_t>(utc % kSecondsPerDay * wire::kTimeStepsASecond);
}

/** GPS itself, and the satellites that send corrections for it. */
bool IsOfGps(const tGpsChannel& channel) {
  return (channel.prn >= 1 && channel.prn <= 32) || (channel.prn >= 120 && channel.prn <= 138);
}

}  // namespace

tN2kMessage IsoRequest(uint32_t pgn, std::uint8_t to, std::uint8_t priority) {
  return tN2kMessage({kRequestPgn, priority, to}).PutPgn(pgn);
}

tN2kMessage SpeedMessage(tMaybe water, tMaybe ground) {
  return tN2kMessage({kSpeedPgn, 2})
      .Unused(1)
      .Put<uint16_t>(InSteps(water, wire::kSpeedStep))
      .Put<uint16_t>(InSteps(ground, wire::kSpeedStep))
      .Unused(3);
}

tN2kMessage DepthMessage(double feet, double offsetFeet) {
  return tN2kMessage({kDepthPgn, 3})
      .Unused(1)
      .Put<uint32_t>(feet / kFeetPerMetre * 100)
      .Put<int16_t>(offsetFeet / kFeetPerMetre * 1000)
      .Unused(1);
}

tN2kMessage CrossTrackMessage(double miles, bool hasEnded) {
  constexpr int kAutonomous = 0x30;
  return tN2kMessage({kCrossTrackPgn, 3})
      .Unused(1)
      .Byte(kAutonomous | hasEnded << 6)
      .Put<int32_t>(miles * kCentimetresPerMile)
      .Unused(2);
}

tN2kMessage NavigationDataMessage(const tWayToGo& way) {
  return tN2kMessage({kNavigationDataPgn, 3})
      .Unused(1)
      .Put<uint32_t>(way.distance * kCentimetresPerMile)
      .Byte(kPlainByte)
      .Unused(6)  // time and date of arrival
      .Put<uint16_t>(DirectionSteps(way.legCourse))
      .Put<uint16_t>(DirectionSteps(way.bearing))
      .Unused(8)  // the numbers of the leg's waypoints
      .Put<int32_t>(kNotKnown)
      .Put<int32_t>(kNotKnown)
      .Put<int16_t>(way.closingSpeed / wire::kSpeedStep);
}

tN2kMessage EnvironmentMessage(int temperatureKind, tMaybe celsius, tMaybe psi) {
  constexpr int kNoHumiditySource = 0xC0;
  return tN2kMessage({kEnvironmentPgn, 2})
      .Unused(1)
      .Byte(temperatureKind | kNoHumiditySource)
      .Put<uint16_t>(celsius ? tMaybe((*celsius - wire::kZeroKelvin) * 100) : kNotKnown)
      .Put<int16_t>(kNotKnown)
      .Put<uint16_t>(InSteps(psi, 100 * wire::kPsiPerPascal));
}

tN2kMessage WaypointMessage(const tWaypoint& waypoint) {
  constexpr std::size_t kBesideName = 22;
  constexpr int kEightBitText = 1;
  const std::string name = waypoint.name.ToMarkupText().substr(0, kFastPacketRoom - kBesideName);
  const tLatLon position(waypoint.position);
  tN2kMessage list({kWaypointListPgn, 7});
  list.Put<uint16_t>(0).Put<uint16_t>(1).Put<uint16_t>(1).Unused(4, 0);  // from 0: one of one
  list.Put<uint16_t>(waypoint.symbol).Put<std::uint8_t>(name.size() + 2).Byte(kEightBitText);
  for (const char c : name) list.Byte(c);
  return list.Put<int32_t>(position.lat / wire::kPositionStep)
      .Put<int32_t>(position.lon / wire::kPositionStep);
}

tN2kMessage SystemTimeMessage(int fixNumber, int32_t utc) {
  constexpr int kFromGps = 0;
  return PutMoment(tN2kMessage({kSystemTimePgn, 3}).Byte(fixNumber).Byte(kFromGps), utc);
}

tN2kMessage RapidPositionMessage(const tPositionReport& report) {
  const tGpsFix& fix = report.fix;
  return tN2kMessage({kRapidPositionPgn, 2})
      .Put<int32_t>(If(fix.valid, fix.latitude / wire::kPositionStep))
      .Put<int32_t>(If(fix.valid, fix.longitude / wire::kPositionStep));
}

tN2kMessage CourseAndSpeedMessage(int fixNumber, const tPositionReport& report) {
  const tGpsFix& fix = report.fix;
  const bool isKnown = fix.valid && fix.hasMotion;
  return tN2kMessage({kCourseAndSpeedPgn, 2})
      .Byte(fixNumber)
      .Byte(kPlainByte)
      .Put<uint16_t>(If(isKnown, DirectionSteps(fix.course)))
      .Put<uint16_t>(If(isKnown, fix.speedKnots / wire::kSpeedStep))
      .Unused(2);
}

tN2kMessage GnssPositionMessage(int fixNumber, const tPositionReport& report) {
  constexpr int kGpsWithCorrections = 3;
  constexpr int kSeparationCentimetres = -100;
  const tGpsFix& fix = report.fix;
  const bool isDifferential = fix.valid && fix.differential;
  const int method = fix.simulated ? wire::kSimulated : fix.valid + isDifferential;
  const tSatelliteStatus& sky = report.satellites;
  tN2kMessage message({kGnssPositionPgn, 3});
  return PutMoment(message.Byte(fixNumber), report.utc.ToSeconds())
      .Put<int64_t>(If(fix.valid, fix.latitude / wire::kFinePositionStep))
      .Put<int64_t>(If(fix.valid, fix.longitude / wire::kFinePositionStep))
      .Put<int64_t>(If(fix.valid, fix.altitudeFt / kFeetPerMetre * 1e6))
      .Nibbles(isDifferential ? kGpsWithCorrections : 0, method)
      .Byte(kPlainByte)
      .Put<std::uint8_t>(std::ranges::count(sky.channels, true, &tGpsChannel::used))
      .Put<int16_t>(sky.dilution.hdop / wire::kDilutionStep)
      .Put<int16_t>(sky.dilution.pdop / wire::kDilutionStep)
      .Put<int32_t>(kSeparationCentimetres)
      .Byte(1)  // reference station
      .Put<uint16_t>(report.referenceStation << 4)
      .Put<uint16_t>(report.correctionAge * 100.0);
}

tN2kMessage DilutionMessage(int fixNumber, const tPositionReport& report) {
  constexpr int kAutomatic = 3;
  constexpr int kNoTimeDilution = -100;
  const int mode = !report.fix.valid ? 7 : report.fix.is3D ? 2 : 1;
  return tN2kMessage({kDilutionPgn})
      .Byte(fixNumber)
      .Byte(kAutomatic | mode << 3)
      .Put<int16_t>(report.satellites.dilution.hdop / wire::kDilutionStep)
      .Put<int16_t>(report.satellites.dilution.vdop / wire::kDilutionStep)
      .Put<int16_t>(kNoTimeDilution);
}

std::optional<tN2kMessage> SatellitesMessage(int fixNumber, const tPositionReport& report) {
  const tSatelliteStatus& sky = report.satellites;
  const auto known = std::span(sky.satellites).first(static_cast<std::size_t>(sky.count));
  tN2kMessage message({kSatellitesPgn});
  message.Byte(fixNumber)
      .Byte(kPlainByte)
      .Put<std::uint8_t>(std::ranges::count_if(sky.channels, IsOfGps));
  for (const tGpsChannel& channel : sky.channels) {
    if (!IsOfGps(channel)) continue;
    const auto place = std::ranges::find(known, channel.prn, &tGpsSatellite::prn);
    if (place == known.end()) return std::nullopt;
    const int use = channel.used ? 2 : channel.measured ? 1 : 0;
    message.Byte(channel.prn)
        .Put<int16_t>(place->elevation / wire::kAngleStep)
        .Put<uint16_t>(DirectionSteps(place->azimuth))
        .Put<uint16_t>(channel.signal * 100.0)
        .Put<int32_t>(kNotKnown)
        .Nibbles(use > 0 && channel.differential ? use + 3 : use, 0x0F);
  }
  return message;
}

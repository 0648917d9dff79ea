#include "n2k/data/gnss_decoder.h"

#include <algorithm>
#include <cmath>

#include "n2k/can/wire_units.h"

namespace {

using std::int16_t, std::int32_t, std::int64_t, std::uint16_t, std::uint32_t, std::uint8_t;

template <class T>
std::optional<double> Scaled(const tN2kMessage& message, std::size_t at, double step) {
  const auto steps = message.Field<T>(at);
  return steps ? std::optional(static_cast<double>(*steps) * step) : std::nullopt;
}

/** Where latitude and longitude meet lies nobody: receivers that search fill in zeros, or set all bits,
 *  which is the smallest step beside it. */
bool IsAnywhere(double latitude, double longitude) {
  constexpr double kMetre = kRadiansPerNauticalMile / kMetresPerNauticalMile;
  return std::abs(latitude) <= kHalfPi && std::abs(longitude) <= kPi &&
         std::hypot(latitude, longitude) > kMetre;
}

/** Latitude and longitude stand side by side. */
template <class T>
void TakePosition(const tN2kMessage& message, std::size_t at, double step, tGnssReport& report) {
  const auto latitude = Scaled<T>(message, at, step);
  const auto longitude = Scaled<T>(message, at + sizeof(T), step);
  tGpsFix& fix = report.fix;
  fix.valid = report.isTrue && latitude && longitude && IsAnywhere(*latitude, *longitude);
  if (fix.valid) fix.SetPosition({*latitude, *longitude});
}

tDateTime Moment(const tN2kMessage& message, std::size_t at) {
  const auto days = message.Field<uint16_t>(at);
  const auto time = message.Field<uint32_t>(at + 2);
  if (!time) return {};
  const int64_t day = std::max(0, days.value_or(0) - wire::kDaysUpTo2000);
  const int64_t seconds = day * kSecondsPerDay + *time / wire::kTimeStepsASecond;
  return seconds > INT32_MAX ? tDateTime() : tDateTime(static_cast<int32_t>(seconds));
}

void TakeFullPosition(const tN2kMessage& message, tGnssReport& report) {
  constexpr uint32_t kNotSaid = 15;
  constexpr double kErrorMetres = 5;  // for each unit of dilution
  constexpr double kCorrectedErrorMetres = 3;
  tGpsFix& fix = report.fix;
  const uint32_t method = message.Bits(31, 4, 4).value_or(kNotSaid);
  report.isTrue = method != wire::kNoFix && method != wire::kSimulated;
  fix.differential = IsCorrected(static_cast<int>(method));
  report.utc = Moment(message, 1);
  TakePosition<int64_t>(message, 7, wire::kFinePositionStep, report);

  const double dilution = PositionDilution(message).value_or(0);
  report.satellites.dilution.pdop = static_cast<float>(dilution);
  report.satellites.used = message.Field<uint8_t>(33).value_or(0);
  report.positionError = dilution * (fix.differential ? kCorrectedErrorMetres : kErrorMetres);
  const int32_t separationMetres = message.Field<int32_t>(38).value_or(0) / 100;
  const auto metres = Scaled<int64_t>(message, 23, 1e-6);
  if (metres) fix.altitudeFt = (*metres - separationMetres) * kFeetPerMetre;
  if (!report.tellsDimensions) fix.is3D = metres.has_value();
}

/** Without a course, as when the boat lies still, the last one stays. */
void TakeCourseAndSpeed(const tN2kMessage& message, double variation, tGpsFix& fix) {
  constexpr uint32_t kTrueNorth = 0, kMagneticNorth = 1;
  const auto speed = Scaled<uint16_t>(message, 4, wire::kSpeedStep);
  fix.hasMotion = speed.has_value();
  fix.speedKnots = speed.value_or(0);
  const auto course = Scaled<uint16_t>(message, 2, wire::kAngleStep);
  const auto north = message.Bits(1, 0, 2);
  if (!course || (north != kTrueNorth && north != kMagneticNorth)) return;
  const double fromTrueNorth = north == kMagneticNorth ? *course + variation : *course;
  fix.course = std::fmod(fromTrueNorth + kTwoPi, kTwoPi);
}

void TakeDilution(const tN2kMessage& message, tGnssReport& report) {
  constexpr uint32_t kThreeDimensions = 2;
  const auto at = [&](std::size_t offset) {
    return static_cast<float>(Scaled<int16_t>(message, offset, wire::kDilutionStep).value_or(0));
  };
  tDilution& dilution = report.satellites.dilution;
  dilution.hdop = at(2);
  dilution.vdop = at(4);
  dilution.tdop = at(6);
  report.tellsDimensions = true;
  report.fix.is3D = message.Bits(1, 3, 3) == kThreeDimensions;
}

/** Of more than the unit has room for, the first ones. */
void TakeSatellites(const tN2kMessage& message, tSatelliteStatus& sky) {
  constexpr std::size_t kFirstAt = 3;
  constexpr std::size_t kBytesEach = 12;
  const std::size_t said = message.Field<uint8_t>(2).value_or(0);
  const bool isWhole = message.Size() >= kFirstAt + said * kBytesEach;
  const std::size_t count = isWhole ? std::min<std::size_t>(said, kMostSatellites) : 0;
  sky.count = static_cast<int>(count);
  sky.channels = {};
  for (std::size_t i = 0; i < count; ++i) {
    const std::size_t at = kFirstAt + i * kBytesEach;
    const int16_t prn = message.Bytes()[at];
    const uint32_t status = *message.Bits(at + 11, 0, 4);
    sky.satellites[i] = {
        .prn = prn,
        .azimuth = Scaled<uint16_t>(message, at + 3, wire::kAngleStep).value_or(0),
        .elevation = Scaled<int16_t>(message, at + 1, wire::kAngleStep).value_or(0)};
    sky.channels[i] = {
        .measured = status != 0,
        .used = status == 2 || status == 5,
        .differential = status == 4 || status == 5,
        .prn = prn,
        .signal = static_cast<int16_t>(message.Field<int16_t>(at + 5).value_or(0) / 100)};
  }
}

}  // namespace

std::optional<double> PositionDilution(const tN2kMessage& message) {
  return Scaled<int16_t>(message, 36, wire::kDilutionStep);
}

void DecodeGnssPgn(const tN2kMessage& message, double variation, tGnssReport& report) {
  report.utc = {};
  switch (message.pgn) {
    case kRapidPositionPgn:
      return TakePosition<int32_t>(message, 0, wire::kPositionStep, report);
    case kGnssPositionPgn:
      return TakeFullPosition(message, report);
    case kCourseAndSpeedPgn:
      return TakeCourseAndSpeed(message, variation, report.fix);
    case kDilutionPgn:
      return TakeDilution(message, report);
    case kSatellitesPgn:
      return TakeSatellites(message, report.satellites);
  }
}

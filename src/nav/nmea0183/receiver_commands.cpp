#include "nav/nmea0183/receiver_commands.h"

#include "nav/nmea0183/line.h"

std::string NmeaCommand(std::string_view address, std::initializer_list<std::int64_t> values) {
  tNmeaLine line(address);
  for (const auto value : values) line.Integer(value);
  return line.Sentence();
}

std::string BuildPsrf104Sentence(const tLatLon& position, std::int32_t altitude,
                                 std::int32_t seconds, tReceiverStart start) {
  constexpr int kClockOffset = 96000;  // of the module's crystal, Hz
  const tGpsWeekTime time = GpsWeekAndTime(seconds);
  tNmeaLine line("PSRF104");
  line.Decimal(position.lat * kDegreesPerRadian, 4, 90);
  line.Decimal(position.lon * kDegreesPerRadian, 4, 180);
  line.Integer(altitude).Integer(kClockOffset).Integer(time.second).Integer(time.week);
  line.Integer(12).Integer(static_cast<int>(start));  // channels
  return line.Sentence();
}

tGpsWeekTime GpsWeekAndTime(std::int32_t secondsSince2000) {
  constexpr std::int64_t kSecondsTo2000 = 7300 * 86400LL;
  constexpr std::int64_t kSecondsPerWeek = 7 * 86400;
  constexpr int kLeapSeconds = 13;  // what the module counts with
  const std::int64_t time = kSecondsTo2000 + secondsSince2000 + kLeapSeconds;
  return {static_cast<int>(time / kSecondsPerWeek),
          static_cast<std::int32_t>(time % kSecondsPerWeek)};
}

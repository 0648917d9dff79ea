#include <cmath>
#include <cstdio>
#include <random>

#include "nav/gps/position_report.h"
#include "nav/gps_bench.h"

namespace {

/** A second of a voyage as its log has it, to the last digit. */
struct tLogged {
  std::string latitude, longitude, altitude, speed, course;
  bool operator==(const tLogged&) const = default;
};
void PrintTo(const tLogged& v, std::ostream* out) {
  *out << v.latitude << ' ' << v.longitude << ' ' << v.altitude << " m " << v.speed << " kn "
       << v.course;
}

template <class... T>
std::string Format(const char* format, T... values) {
  char text[100];
  std::snprintf(text, sizeof text, format, values...);
  return text;
}

std::string Angle(double degrees, int width, char positive, char negative) {
  // In whole ten-thousandths of a minute, so that no minute reads 60.
  const long units = std::lround(std::abs(degrees) * 600000);
  return Format("%0*ld%07.4f,%c", width, units / 600000, units % 600000 / 10000.0,
                degrees < 0 ? negative : positive);
}

tLogged Logged(const tGpsFix& fix) {
  return {Angle(fix.latitude * kDegreesPerRadian, 2, 'N', 'S'),
          Angle(fix.longitude * kDegreesPerRadian, 3, 'E', 'W'),
          Format("%.1f", fix.altitudeFt / kFeetPerMetre), Format("%.1f", fix.speedKnots),
          Format("%.1f", fix.course * kDegreesPerRadian)};
}

/** A boat that tacks about the date line and the equator, with a receiver that writes a log. */
class tVoyage {
 public:
  /** The sentences of the next second. */
  std::string Sail(tLogged& log) {
    ++second;
    const double speed = 8 + 4 * std::sin(second / 300.0);
    const double course = std::fmod(300 + 50 * std::sin(second / 120.0), 360);
    const double miles = speed / 3600;
    latitude += miles / 60 * std::cos(course * kRadiansPerDegree);
    longitude += miles / 60 * std::sin(course * kRadiansPerDegree);
    if (longitude < -180) longitude += 360;
    log = {Angle(latitude, 2, 'N', 'S'), Angle(longitude, 3, 'E', 'W'),
           Format("%.1f", 2 * std::sin(second / 3.0)), Format("%.1f", speed),
           Format("%.1f", course)};
    const std::string time =
        Format("%02d%02d%02d", 12 + second / 3600, second / 60 % 60, second % 60);
    const std::string position = log.latitude + ',' + log.longitude;
    return Wire("GPGGA," + time + ',' + position + ",1,08,0.9," + log.altitude + ",M,46.9,M,,") +
           Wire("GPGSA,A,3,04,05,09,12,,,,,,,,,2.5,1.3,2.1") +
           Wire("GPRMC," + time + ",A," + position + ',' + log.speed + ',' + log.course +
                ",150608,,");
  }

 private:
  int second = 0;
  double latitude = -0.02;
  double longitude = -179.98;
};

class GpsVoyage : public tGpsBench {};

TEST_F(GpsVoyage, GivesTheFixesOfTheLogThroughNoise) {
  UsePorts(ReceiverOnPort1());
  tVoyage voyage;
  std::mt19937 random(1);
  // The first fix after a long way is not believed until the next one.
  tLogged logged;
  cables[1].Send(voyage.Sail(logged));
  bench::Wait(1000);
  heard = {};
  std::vector<tLogged> log;
  for (int second = 0; second < 3600; ++second) {
    std::string sentences = voyage.Sail(logged);
    const std::size_t rmc = sentences.find("$GPRMC");
    const bool isDamaged = second % 10 == 7;
    if (second % 10 == 3) sentences.insert(rmc, "$GPRMC,1200");  // cut off
    if (second % 10 == 5) {
      for (int i = 0; i < 40; ++i) sentences.insert(rmc, 1, static_cast<char>(random()));
    }
    if (isDamaged) sentences[rmc + 20] ^= 1;  // the checksum is wrong
    if (!isDamaged) log.push_back(logged);
    cables[1].Send(sentences);
    bench::Wait(1000);
  }
  std::vector<tLogged> fixes;
  for (const tGpsFix& fix : heard.fixes) {
    if (fix.valid) fixes.push_back(Logged(fix));
  }
  ASSERT_EQ(fixes.size(), log.size());
  for (std::size_t i = 0; i < log.size(); ++i) ASSERT_EQ(fixes[i], log[i]) << i;
}

}  // namespace

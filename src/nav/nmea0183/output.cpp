#include "nav/nmea0183/output.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "core/lengths.h"
#include "nav/gps/satellite_number.h"
#include "nav/nmea0183/line.h"
#include "nav/nmea0183/sentences.h"

namespace {

constexpr double kFathomsPerFoot = 1.0 / 6;
/** As everywhere in the unit. */
constexpr double kKilometresPerMile = 1.8519999999942989;

using tLine = tNmeaLine&;
using tNews = const tNmeaOutput&;

/** Older receivers look at the status alone, and some of them steer the real boat. */
bool IsReal(const tGpsFix& fix) { return fix.valid && !fix.simulated; }

char Mode(const tGpsFix& fix, char invalid) {
  if (fix.simulated) return 'S';
  return !fix.valid ? invalid : fix.differential ? 'D' : 'A';
}

/** In a last field that older receivers do not expect, so a real fix goes without. */
void SayIfSimulated(tLine line, const tGpsFix& fix) {
  if (fix.simulated) line.Letter('S');
}

/** When the boat was where the sentence says, so that nobody takes an old position for a new one. */
tDateTime TimeOf(tNews news) { return news.nav.fix.valid ? tDateTime(news.nav.fix.utc) : news.utc; }

/** How far off the leg, and on which side it lies. */
void CrossTrack(tLine line, double error) {
  line.Decimal(std::abs(error), 2, 9.99).Letter(error < 0 ? 'R' : 'L');
}

/** Back to the leg at 45 degrees, and the flatter the nearer it is; or straight to the
 *  destination when that way would come to the leg behind it. */
double HeadingToSteer(const tNavData& nav) {
  constexpr double kFarOff = 0.1;  // nautical miles
  const double off = std::abs(nav.crossTrackError);
  if (off > kFarOff && off > nav.alongTrack) return nav.bearing;
  return nav.desiredTrack - std::clamp(nav.crossTrackError / kFarOff, -1.0, 1.0) * kPi / 4;
}

void RoutePoint(tLine line, int index) { index < 0 ? line.Empty() : line.Integer(index + 1); }

void Destination(tLine line, tNews news) {
  // With longer names the longest sentence would exceed the 82 characters that receivers take.
  constexpr std::size_t kLongestName = 16;
  if (news.destinationIndex >= 0) return RoutePoint(line, news.destinationIndex);
  line.Text(news.destinationName, kLongestName);
}

void Apb(tLine line, tNews news) {
  const tNavData& nav = news.nav;
  if (!nav.legActive) {
    line.Empty(14);
    return;
  }
  line.Status(IsReal(nav.fix)).Status(!nav.fix.simulated);
  CrossTrack(line, nav.crossTrackError);
  line.Letter('N').Status(news.arrived).Status(news.passed);
  line.Bearing(nav.desiredTrack).Letter('T');
  Destination(line, news);
  line.Bearing(nav.bearing).Letter('T').Bearing(HeadingToSteer(nav)).Letter('T');
  line.Letter(Mode(nav.fix, 'V'));
}

void Gll(tLine line, tNews news) {
  line.Position(news.nav.fix.Position()).Time(TimeOf(news)).Status(IsReal(news.nav.fix));
}

void Rmb(tLine line, tNews news) {
  const tNavData& nav = news.nav;
  if (!nav.legActive) {
    line.Empty(13);
    return;
  }
  line.Status(IsReal(nav.fix));
  CrossTrack(line, nav.crossTrackError);
  RoutePoint(line, news.originIndex);
  RoutePoint(line, news.destinationIndex);
  line.Position(nav.destination).Decimal(nav.distance, 2, 999.99).Bearing(nav.bearing);
  line.Decimal(nav.vmg, 1, 999.9).Status(news.arrived || news.passed);
  SayIfSimulated(line, nav.fix);
}

void Bwc(tLine line, tNews news) {
  const tNavData& nav = news.nav;
  if (!nav.legActive) return;
  line.Time(TimeOf(news)).Position(nav.destination).Bearing(nav.bearing).Letter('T');
  line.Empty().Letter('M').Decimal(nav.distance, 2, 999.99).Letter('N');
  Destination(line, news);
  line.Letter(Mode(nav.fix, 'N'));
}

void Rmc(tLine line, tNews news) {
  const tGpsFix& fix = news.nav.fix;
  line.Time(TimeOf(news)).Status(IsReal(fix)).Position(fix.Position());
  fix.hasMotion ? line.Decimal(fix.speedKnots, 1, 999.9).Bearing(fix.course) : line.Empty(2);
  line.Date(TimeOf(news));
  line.Bearing(std::abs(news.variation)).Letter(news.variation < 0 ? 'W' : 'E');
  SayIfSimulated(line, fix);
}

/** Not every receiver tells it, and 0 would be better than any can be. */
void Dilution(tLine line, double v) { v > 0 ? line.Decimal(v, 2, 99.99) : line.Empty(); }

void Gga(tLine line, tNews news) {
  const tGpsFix& fix = news.nav.fix;
  line.Time(TimeOf(news)).Position(fix.Position());
  line.Integer(!fix.valid         ? 0
               : fix.simulated    ? tGga::kSimulated
               : fix.differential ? tGga::kDifferential
                                  : 1);
  const auto listed = std::ranges::count(news.satellites.channels, true, &tGpsChannel::used);
  const std::int64_t used = listed > 0 ? listed : news.satellites.used;
  used > 0 || !fix.valid ? line.Integer(used) : line.Empty();
  Dilution(line, news.satellites.dilution.hdop);
  line.Decimal(fix.altitudeFt * kMetresPerFoot, 0, 99999).Letter('M').Empty(2);
  if (fix.differential) {
    line.Integer(news.correctionAge).Integer(news.referenceStation);
  } else {
    line.Empty(2);
  }
}

void Gsa(tLine line, tNews news) {
  const tGpsFix& fix = news.nav.fix;
  line.Letter('A').Integer(!IsReal(fix) ? 1 : fix.is3D ? 3 : 2);
  for (const auto& channel : news.satellites.channels) {
    const auto number = channel.used ? SentenceNumber(channel.prn) : std::nullopt;
    number ? line.Integer(*number) : line.Empty();
  }
  const tDilution& dilution = news.satellites.dilution;
  for (const float v : {dilution.pdop, dilution.hdop, dilution.vdop}) Dilution(line, v);
}

constexpr int kSatellitesPerMessage = 4;

void Satellite(tLine line, const tGpsSatellite& satellite, const tSatelliteStatus& all) {
  line.Integer(*SentenceNumber(satellite.prn));
  satellite.elevation > 0 ? line.Degrees(satellite.elevation) : line.Empty();
  line.Degrees(satellite.azimuth < 0 ? satellite.azimuth + kTwoPi : satellite.azimuth);
  const auto channel = std::ranges::find(all.channels, satellite.prn, &tGpsChannel::prn);
  const bool isHeard = channel != all.channels.end() && channel->measured;
  isHeard ? line.Integer(channel->signal) : line.Empty();
}

/** Those that sentences can name. */
std::vector<tGpsSatellite> WithNumbers(const tSatelliteStatus& all) {
  std::vector<tGpsSatellite> satellites(
      all.satellites.begin(), all.satellites.begin() + std::clamp(all.count, 0, kMostSatellites));
  std::erase_if(satellites, [](auto& each) { return !SentenceNumber(each.prn); });
  return satellites;
}

/** Message 1, 2 or 3 of the set. */
template <int number>
void Gsv(tLine line, tNews news) {
  const std::vector<tGpsSatellite> satellites = WithNumbers(news.satellites);
  const int count = static_cast<int>(satellites.size());
  const int total = std::max((count + kSatellitesPerMessage - 1) / kSatellitesPerMessage, 1);
  if (number > total) return;
  line.Integer(total).Integer(number).Integer(count);
  for (int i = (number - 1) * kSatellitesPerMessage;
       i < std::min(number * kSatellitesPerMessage, count); ++i) {
    Satellite(line, satellites[static_cast<std::size_t>(i)], news.satellites);
  }
}

void Vlw(tLine line, tNews news) {
  for (int i = 0; i < 2; ++i) line.CutToTenths(news.waterDistance).Letter('N');
}

/** A reading in several units. */
struct tInUnit {
  double factor;
  char unit;
};
void Readings(tLine line, const std::optional<double>& value,
              std::initializer_list<tInUnit> units) {
  for (const auto& [factor, unit] : units) {
    value ? line.CutToTenths(*value * factor) : line.Empty();
    line.Letter(unit);
  }
}

void Vhw(tLine line, tNews news) {
  line.Empty().Letter('T').Empty().Letter('M');
  Readings(line, news.waterSpeed, {{1, 'N'}, {kKilometresPerMile, 'K'}});
}

void Mtw(tLine line, tNews news) { Readings(line, news.temperature, {{1, 'C'}}); }

void Dpt(tLine line, tNews news) {
  if (!news.depth) {
    line.Empty(2);
    return;
  }
  line.CutToTenths(*news.depth * kMetresPerFoot).CutToTenths(news.keelOffset * kMetresPerFoot);
}

void Dbt(tLine line, tNews news) {
  if (!news.depth) {
    line.Empty(6);
    return;
  }
  // As the unit's own pages show it: there is no field for the offset.
  const double shown = *news.depth + news.keelOffset;
  Readings(line, shown, {{1, 'f'}, {kMetresPerFoot, 'M'}, {kFathomsPerFoot, 'F'}});
}

/** In the order in which they leave the unit. */
constexpr struct {
  std::uint32_t bit;
  std::string_view address;
  void (*fill)(tLine, tNews);
} kSentences[] = {
    {kSendApb, "GPAPB", Apb},    {kSendGll, "GPGLL", Gll},    {kSendRmb, "GPRMB", Rmb},
    {kSendRmb, "GPBWC", Bwc},    {kSendRmc, "GPRMC", Rmc},    {kSendGga, "GPGGA", Gga},
    {kSendGsa, "GPGSA", Gsa},    {kSendGsv, "GPGSV", Gsv<1>}, {kSendGsv, "GPGSV", Gsv<2>},
    {kSendGsv, "GPGSV", Gsv<3>}, {kSendVlw, "SDVLW", Vlw},    {kSendVhw, "SDVHW", Vhw},
    {kSendMtw, "SDMTW", Mtw},    {kSendDpt, "SDDPT", Dpt},    {kSendDbt, "SDDBT", Dbt},
};

}  // namespace

std::vector<std::string> BuildSentences(std::uint32_t selection, const tNmeaOutput& news) {
  std::vector<std::string> sentences;
  for (const auto& [bit, address, fill] : kSentences) {
    tNmeaLine line(address);
    if (selection & bit) fill(line, news);
    if (line.HasFields()) sentences.push_back(line.Sentence());
  }
  return sentences;
}

#include <cstdlib>

#include "core/geo/position_notation.h"
#include "core/geo/rounding.h"
#include "core/text/number_text.h"

namespace {

/** How finely each notation of degrees divides one. */
int32_t StepsPerDegree(tPositionNotation notation) {
  switch (notation) {
    case tPositionNotation::Degrees:
      return 100000;
    case tPositionNotation::DegreesMinutes:
      return 60 * 1000;
    default:
      return 60 * 60 * 10;
  }
}

/** What follows the whole degrees. */
tString FractionText(tPositionNotation notation, int32_t steps) {
  const auto digits = [](int32_t value, int width) { return PaddedIntText(value, width); };
  switch (notation) {
    case tPositionNotation::Degrees:
      return "." + digits(steps, 5) + "°";
    case tPositionNotation::DegreesMinutes:
      return "°" + digits(steps / 1000, 2) + "." + digits(steps % 1000, 3) + "'";
    default:
      return "°" + digits(steps / 600, 2) + "'" + digits(steps % 600 / 10, 2) + "." +
             digits(steps % 10, 1) + "\"";
  }
}

/** 60 or more are refused. So are 60 seconds: a list's 15.750' is soon typed as 15'75.0". */
double ReadMinutes(tPositionNotation notation, const tString& line) {
  switch (notation) {
    case tPositionNotation::Degrees:
      return 60 * line.Mid(5, 10).ToDouble();
    case tPositionNotation::DegreesMinutes:
      return line.Mid(6, 11).ToDouble();
    default:
      const double seconds = line.Mid(9, 12).ToDouble();
      return seconds < 60 ? line.Mid(6, 7).ToInt() + seconds / 60 : 60;
  }
}

std::optional<double> ReadAngle(const tNotation& notation, const tString& line, int32_t most,
                                tDirection negative) {
  const int32_t degrees = line.Mid(2, 4).ToInt();
  const double minutes = ReadMinutes(notation.which, line);
  if (degrees < 0 || degrees > most || minutes < 0 || minutes >= 60) return std::nullopt;
  if (degrees == 180 && minutes != 0) return std::nullopt;
  const double angle = (degrees + minutes / 60) * kRadiansPerDegree;
  return line[0] == notation.Letter(negative) ? -angle : angle;
}

}  // namespace

bool position_notation::WriteDegrees(const tNotation& notation, const tLatLon& position, tUnit pad,
                                     tPositionText& text) {
  const int32_t perDegree = StepsPerDegree(notation.which);
  const auto steps = [&](double angle) {
    return RoundToInt32(angle * kDegreesPerRadian * perDegree);
  };
  const auto line = [&](int32_t value, tDirection direction, const char* gap, int width) {
    const int32_t magnitude = std::abs(value);
    return tString(notation.Letter(direction)) + gap +
           FormatIntString(magnitude / perDegree, width, pad) +
           FractionText(notation.which, magnitude % perDegree);
  };
  const int32_t lat = steps(position.lat), lon = steps(position.lon);
  text.lines[0] = line(lat, lat >= 0 ? tDirection::North : tDirection::South, "  ", 2);
  text.lines[1] = line(lon, lon > 0 ? tDirection::East : tDirection::West, " ", 3);
  return true;
}

std::optional<tLatLon> position_notation::ReadDegrees(const tNotation& notation,
                                                      const tPositionText& text,
                                                      const std::optional<tLatLon>&) {
  const auto lat = ReadAngle(notation, text.lines[0], 89, tDirection::South);
  const auto lon = ReadAngle(notation, text.lines[1], 180, tDirection::West);
  if (!lat || !lon) return std::nullopt;
  return tLatLon(*lat, *lon);
}

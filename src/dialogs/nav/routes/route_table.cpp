#include "dialogs/nav/routes/route_table.h"

#include <algorithm>

#include "core/geo/position_format.h"
#include "core/geo/rounding.h"
#include "core/text/date_text.h"
#include "core/text/number_text.h"
#include "core/unit_settings.h"
#include "nav/gps/gps.h"
#include "nav/navigator/arrival_times.h"
#include "ui/toolkit/bearing_text.h"
#include "userdata/data_storage_proxy.h"

namespace {
constexpr const char* kNoTime = "--:--:--";
}

int tRouteTable::Read(int route, int row) {
  const tDataStorageProxy store;
  compass = tCompass();
  std::vector<tPoint> before = std::exchange(points, {});
  for (int i = 0; i < store->GetRoutePointCount(route); ++i) {
    const int id = store->GetRoutePoint(route, i);
    tPoint point{id, store->GetWaypoint(id).value_or(tWaypoint())};
    if (i > 0) {
      const tWay way(tLatLon(points.back().waypoint.position), tLatLon(point.waypoint.position));
      point.leg = way.nauticalMiles;
      point.total = points.back().total + way.nauticalMiles;
      point.bearing = way.bearing;
    }
    points.push_back(std::move(point));
  }

  int now = Count();
  for (; std::ssize(before) > row; before.pop_back()) {
    if (now > 0 && At(now - 1).id == before.back().id) --now;
  }
  return now;
}

tString tRouteTable::Distance(int row, bool fromFirst) const {
  if (row == 0) return "--.--";
  const tMeasure& unit = kUnitSettings.Load().Distance();
  const double leg = unit.Shown(At(row).leg);
  const int decimals = leg > 100 ? 0 : leg > 10 ? 1 : 2;
  return FormatDoubleFitted(fromFirst ? unit.Shown(At(row).total) : leg, 5, decimals);
}

tString tRouteTable::Bearing(int row) {
  if (row == 0) return "---°";
  return FormatBearing(compass.Shown(At(row).bearing, tLatLon(At(row - 1).waypoint.position)));
}

tString tRouteTable::Position(int row) const {
  const tPositionFormat format(kPositionSettings.Load());
  const auto lines = format.FormatPosition(tLatLon(At(row).waypoint.position)).lines;
  tString text = lines[0] + "  " + lines[1] + "  " + lines[2];
  text.TrimRight();
  return text;
}

std::optional<std::int64_t> tRouteTable::SecondsTo(int row,
                                                   const std::optional<tProgress>& progress) const {
  if (!progress || progress->point < 0 || row < progress->point) return std::nullopt;
  if (row == progress->point) return progress->secondsToGo;
  if (progress->knots <= 0) return tArrival::kLongest;
  const double seconds = (At(row).total - At(progress->point).total) / progress->knots * 3600;
  return progress->secondsToGo + RoundToInt64(std::min<double>(seconds, tArrival::kLongest));
}

tString tRouteTable::TravelTime(int row, const std::optional<tProgress>& progress) const {
  const auto seconds = SecondsTo(row, progress);
  if (!seconds) return kNoTime;
  if (*seconds >= tArrival::kLongest) return "99:99:99";
  return FormatTime(tDateTime(static_cast<std::int32_t>(*seconds)), tTimeFormat::Elapsed, true);
}

tString tRouteTable::ArrivalTime(int row, const std::optional<tProgress>& progress,
                                 std::int32_t now) const {
  const auto seconds = SecondsTo(row, progress);
  if (!seconds || *seconds >= kSecondsPerDay) return kNoTime;
  const auto then = static_cast<std::int32_t>(now + *seconds);
  return FormatTime(tDateTime(GPS().LocalAt(then)), kDateTimeFormats.Load().time, true);
}

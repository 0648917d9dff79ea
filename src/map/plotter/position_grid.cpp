#include "map/plotter/position_grid.h"

#include <cmath>
#include <span>

#include "core/geo/datum.h"
#include "core/geo/position_format.h"
#include "core/kernel_lock.h"

namespace {

using enum tPositionNotation;

constexpr double kRadiansPerMinute = kRadiansPerDegree / 60;

std::span<const double> Steps(tPositionNotation notation) {
  // clang-format off
  static constexpr double
      kDegrees[] = {3600, 1800, 900, 600, 300, 120, 60, 30, 12, 6, 3, 1.2, 0.6, 0.3, 0.12, 0.06},
      kMinutes[] = {3600, 1800, 900, 600, 300, 120, 60, 30, 15, 10, 5, 2, 1, 0.5, 0.2, 0.1},
      kSeconds[] = {3600, 1800, 900, 600, 300, 120, 60, 30, 15, 10, 5, 2, 1, 0.5, 0.25, 1 / 6., 1 / 12.},
      kZones[] = {3600, 1800, 720, 360, 180, 60, 30, 15, 10, 5, 2, 1, 0.5, 0.25, 1 / 6., 1 / 12.};
  // clang-format on
  if (notation == Degrees) return kDegrees;
  if (notation == DegreesMinutes) return kMinutes;
  if (notation == Utm) return kZones;
  return kSeconds;
}

/** Whole steps that cover a stretch of latitudes or longitudes. */
struct tAxis {
  tAxis(double from, double to, double step)
      : step(step),
        start(std::floor(from / step) * step),
        cells(static_cast<int>(std::ceil((to - start) / step))) {}
  double At(double cell) const { return start + cell * step; }

  double step, start;
  int cells;
};

}  // namespace

double GridStep(tPositionNotation notation, double minutes, int pixels) {
  constexpr double kMostPixels = 800.0 * 2 / 3;
  const auto steps = Steps(notation);
  const double longest = kMostPixels * minutes / (pixels + 1);
  return *std::find_if(steps.begin(), steps.end() - 1, [&](double s) { return s <= longest; });
}

tString TrimGridLabel(tString text, tPositionNotation notation) {
  constexpr int kAfterDegrees = 5;  // "N 141"
  const auto areZero = [&](int from, int to) {
    return std::all_of(text.begin() + from, text.begin() + to + 1,
                       [](tUnit u) { return u == '0'; });
  };
  // Takes the zeros off the decimals from `first` to `last`, and the point when none is left.
  const auto trimDecimals = [&](int first, int last) {
    int end = last;
    while (end >= first && text[end] == '0') --end;
    if (end < last) text.Delete(end < first ? first - 1 : end + 1, last);
    return end < first;
  };
  const int whole = notation == Degrees ? 12 : notation == DegreesMinutes ? 13 : 14;
  if (text.Length() < whole) return text;

  if (notation == Degrees) {
    trimDecimals(6, 10);
  } else {
    bool isRound = notation == DegreesMinutes ? trimDecimals(9, 11) : trimDecimals(12, 12);
    if (notation != DegreesMinutes && isRound && (isRound = areZero(9, 10))) text.Delete(9, 11);
    if (isRound && areZero(6, 7)) text.Truncate(kAfterDegrees + 1);
  }
  text.Delete(0, text[2] != ' ' ? 1 : text[3] != ' ' ? 2 : 3);
  return text;
}

int GridLabelAngle(int lineDegrees) {
  return lineDegrees <= 90 ? lineDegrees : (lineDegrees - 91) % 180 - 89;
}

void DrawPositionGrid(tLayerDrawRequest& request) {
  constexpr int kWidestView = kMercatorPeriod / 8, kFont = 10;
  constexpr double kNearPole = 89.999 * kRadiansPerDegree;
  const tViewTransform& view = request.view;
  if (!request.layers.grid || view.worldSize.width > kWidestView) return;

  const tPositionSettings settings = kPositionSettings.Load();
  const auto inDatum = [&](int y, int x) {
    tLatLon position(view.ToAbsolute({y, x}));
    Wgs84ToDatum(settings.datum, position);
    return position;
  };
  const auto onMap = [&](tLatLon position) {
    position.lat = std::clamp(position.lat, -kNearPole, kNearPole);
    position.NormaliseLongitude();
    DatumToWgs84(settings.datum, position);
    return tMercatorPoint(position);
  };
  const auto step = [&](double radians, int pixels) {
    return GridStep(settings.format, radians / kRadiansPerMinute, pixels) * kRadiansPerMinute;
  };
  const tMercatorRect& around = view.marginRect;
  const tLatLon southWest = inDatum(around.y0, around.x0);
  const tAxis lat(southWest.lat, inDatum(around.y1, around.x1).lat,
                  step(tLatLon(view.farCorner).lat - tLatLon(view.origin).lat, view.screenSize.y));
  const tAxis lon(southWest.lon, southWest.lon + (around.x1 - around.x0) / kMercatorRadius,
                  step(view.worldSize.width / kMercatorRadius, view.screenSize.x));

  tPositionFormat format;  // on WGS 84, since the values are in the user's datum already
  format.format = std::min(settings.format, DegreesMinutesSeconds);
  const auto drawLabel = [&](tLatLon position, int line) {
    const auto at = view.WorldToScreenIfNear(onMap(position));
    if (!at) return;
    position.NormaliseLongitude();
    request.canvas.DrawText(
        *at, TrimGridLabel(format.FormatPosition(position).lines[line], format.format),
        kTextOutlined | kTextOnPoint, GridLabelAngle(view.rotation + 90 * line));
  };
  request.canvas.SetLogicalColor(kSlotLine, kColourGrid);
  request.canvas.SelectFont(kFont);
  for (int row = 0; row < lat.cells; ++row) {
    for (int column = 0; column < lon.cells; ++column) {
      KernelSafePoint();
      const tLatLon corner(lat.At(row), lon.At(column));
      if (row > 0) {
        request.DrawSegment(onMap(corner), onMap({corner.lat, lon.At(column + 1)}), kLine1);
        drawLabel({corner.lat, lon.At(column + 0.5)}, 0);
      }
      if (column > 0) {
        request.DrawSegment(onMap(corner), onMap({lat.At(row + 1), corner.lon}), kLine1);
        drawLabel({lat.At(row + 0.5), corner.lon}, 1);
      }
    }
  }
}

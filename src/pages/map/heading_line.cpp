#include "pages/map/heading_line.h"

#include <cmath>

#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"

namespace {

constexpr int kFont = 2;
constexpr int kRingRadius = 25;
constexpr int kSecondsPerHour = 3600;

/** The line on the screen. */
class tRuler {
 public:
  tRuler(const tMapFrame& frame, const tBoat& boat, const tMercatorPoint& end)
      : frame(frame), line(frame.view.ProjectSegmentDelta(boat.place, end)) {
    constexpr int kTick = 10;
    const double angle = boat.course - frame.view.rotation * kRadiansPerDegree;
    const double length = std::cos(angle) < 0 ? -kTick : kTick;
    tick = {RoundToInt32(std::cos(angle) * length), RoundToInt32(std::sin(angle) * length)};
  }

  std::optional<tScreenPoint> At(double share) const {
    return frame.FromPicture({line.start.x + RoundToInt32(line.delta.x * share),
                              line.start.y + RoundToInt32(line.delta.y * share)});
  }
  /** So much of it leads out of the ring about the boat. */
  bool IsLong(double share) const {
    return std::max(std::abs(line.delta.x), std::abs(line.delta.y)) * share > kRingRadius;
  }
  /** Ticks point to the right; with a negative size to the left. */
  void DrawTick(tCanvas& canvas, double share, double size, const tString& label = {}) const {
    const auto at = At(share);
    if (!at) return;
    const tScreenPoint end =
        *at + tScreenPoint(RoundToInt32(tick.x * size), RoundToInt32(tick.y * size));
    canvas.DrawLine(*at, end, std::abs(size) < 0.5 ? kLine1 : kLine2);
    canvas.DrawText(end, label, kTextOutlined | kTextMiddle | (size < 0 ? kTextRight : 0));
  }

 private:
  const tMapFrame& frame;
  const tViewTransform::tDirection line;
  tScreenPoint tick;
};

void DrawDistances(tCanvas& canvas, const tRuler& ruler, double length, const tString& unit) {
  constexpr int kTicks = 16;
  canvas.SetColor(kSlotLine, kBlue);
  for (int i = 1; i <= kTicks; ++i) {
    const double share = static_cast<double>(i) / kTicks;
    if (i % 8 == 0) {
      ruler.DrawTick(canvas, share, 1, DecimalText(length * share, 1) + unit);
    } else {
      ruler.DrawTick(canvas, share, i % 4 == 0 ? 1 / 2.0 : 1 / 3.0);
    }
  }
}

void DrawCompassRing(tCanvas& canvas, tScreenPoint at, double north) {
  canvas.DrawCircle(at.x, at.y, kRingRadius);
  for (int i = 0; i < 4; ++i) {
    const double angle = north + i * kHalfPi;
    const tScreenPoint point(RoundToInt32(kRingRadius * std::sin(angle)),
                             RoundToInt32(-kRingRadius * std::cos(angle)));
    canvas.DrawText(at + point, IntText(90 * i), kTextOutlined | kTextCentred | kTextMiddle);
  }
}

}  // namespace

tString FormatDuration(int seconds) {
  const int hours = seconds / kSecondsPerHour, minutes = seconds / 60 % 60;
  return (hours > 0 ? IntText(hours) + ":" + PaddedIntText(minutes, 2) : IntText(minutes)) + ":" +
         PaddedIntText(seconds % 60, 2);
}

std::vector<int> HeadingLineTimes(double nauticalMiles, double knots) {
  constexpr int kLongest = 8 * kSecondsPerHour, kRoundAgain = 240;
  if (!(knots > 0)) return {};
  const double whole = nauticalMiles / knots * kSecondsPerHour;
  int seconds = kLongest;
  while (seconds > whole && seconds > 0) {
    seconds /= 2;
    if (seconds % 2 != 0 && seconds > 100) seconds = kRoundAgain;
  }
  if (seconds == 0) return {};
  if (seconds * 1.5 > whole) return {seconds, seconds / 2};
  return {seconds, seconds / 2, seconds + seconds / 2};
}

void DrawHeadingLine(tCanvas& canvas, const tMapFrame& frame, const tBoat& boat,
                     const tMapOptions& options, const tUnitSettings& units) {
  const double miles = units.Distance().Stored(options.headingLineLength);
  tLatLon ahead = boat.position;
  ahead.Offset(miles, boat.course);
  const tMercatorPoint end(ahead);
  if (!frame.view.ProjectSegment(boat.place, end)) return;

  canvas.SetLogicalColor(kSlotLine, kColourTextOutline);
  frame.DrawSegment(canvas, boat.place, end, kLine2);
  canvas.SetLogicalColor(kSlotLine, kColourText);
  frame.DrawSegment(canvas, boat.place, end, kLine1);
  canvas.SelectFont(kFont);

  const tRuler ruler(frame, boat, end);
  if (const auto start = ruler.At(0); start && frame.view.rotation == 0 && ruler.IsLong(1)) {
    DrawCompassRing(canvas, *start, boat.north);
  }
  if (options.headingLineTicks) {
    DrawDistances(canvas, ruler, options.headingLineLength, Tr(units.Distance().name));
  }
  const auto times = HeadingLineTimes(miles, boat.knots);
  const auto share = [&](int seconds) { return seconds * boat.knots / kSecondsPerHour / miles; };
  if (!options.headingLineTimes || times.empty() || !ruler.IsLong(share(times[0]))) return;
  canvas.SetColor(kSlotLine, kRed);
  for (const int time : times) ruler.DrawTick(canvas, share(time), -1, FormatDuration(time));
}

#include "map/chart_engine/drawing/light_sectors.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "map/chart_engine/surface/pen.h"

namespace chart {
namespace {

using std::numbers::pi;
constexpr int kAllRoundRadius = 30, kRadius = 60, kOuterRadius = 90, kLegFrom = 5, kLegTo = 145;

double Width(const tLightSector& sector) { return NormalBearing(*sector.to - *sector.from); }

/** Sectors that only touch stay on one circle. */
bool IsHiddenBy(const tLightSector& sector, const tLightSector& other) {
  if (other.IsAllRound() || Width(other) <= Width(sector)) return false;
  const double start = NormalBearing(*sector.from - *other.from);
  return start < Width(other) || start + Width(sector) > 360;
}

tPoint Towards(double radians, int distance) {
  return {static_cast<int32_t>(std::lround(distance * std::cos(radians))),
          static_cast<int32_t>(std::lround(distance * std::sin(radians)))};
}

}  // namespace

std::optional<tLightSector> tLightSector::Of(tAttributes& light) {
  enum { kFaint = 3, kObscured = 7, kPartlyObscured = 8 };
  enum { kIsRed = 3, kIsGreen = 4, kIsYellow = 6 };
  const auto isGiven = [&](tAttribute limit) {
    const tValue* value = light.Find(limit);
    return value && value->state != tValue::tState::NotAvailable;
  };
  if (!isGiven(tAttribute::SectorStart) && !isGiven(tAttribute::SectorEnd)) return {};
  const int colour = light.Choice(tAttribute::Colour), seen = light.Choice(tAttribute::Visibility);
  return tLightSector{light.Number(tAttribute::SectorStart), light.Number(tAttribute::SectorEnd),
                      colour == kIsRed      ? kRed
                      : colour == kIsGreen  ? kGreen
                      : colour == kIsYellow ? kYellow
                                            : kWhiteSector,
                      seen == kFaint || seen == kObscured || seen == kPartlyObscured};
}

void DrawLightSectors(tSurface& surface, tPoint at, std::span<const tLightSector> sectors,
                      double rotation) {
  for (const tLightSector& sector : sectors) {
    tPen pen(surface, sector.faint ? tStroke{kGrey, tDash::Dotted}
                                   : tStroke{sector.colour, tDash::Solid, 2});
    if (sector.IsAllRound()) {
      pen.Arc(at, kAllRoundRadius, 0, pi);
      pen.Arc(at, kAllRoundRadius, pi, 2 * pi);
      continue;
    }
    const auto fromLight = [&](double bearing) { return (rotation - 90 - bearing) * pi / 180; };
    const double first = fromLight(*sector.to), last = fromLight(*sector.from);
    const bool hidden =
        std::ranges::any_of(sectors, [&](auto& other) { return IsHiddenBy(sector, other); });
    const int radius = hidden ? kOuterRadius : kRadius;
    // In halves, since an arc whose ends all but meet is taken for none.
    const double middle = fromLight(*sector.from + Width(sector) / 2);
    pen.Arc(at, radius, first, middle);
    pen.Arc(at, radius, middle, last);
    for (const double limit : {first, last})
      tPen(surface, {kGrey, tDash::Long})
          .Line(at + Towards(limit, kLegFrom), at + Towards(limit, kLegTo));
  }
}

}  // namespace chart

#include "radar/picture/bearing_scale.h"

#include "core/text/number_text.h"
#include "graphics/canvas.h"
#include "graphics/graphics.h"

namespace {
constexpr int kTickDegrees = 5;
constexpr int kShortTick = 8, kLongTick = 16;
}  // namespace

void tBearingScale::LayOut() {
  const tSize label = tGraphics::GetTextExtent(kRadarFont, "000");
  const int aside = 3 * (label.width / 4), above = 3 * (label.height / 4);
  const auto onRim = [&](int bearing) {
    return Towards(laidFor.boat, bearing, laidFor.ToRim(laidFor.boat, bearing).value_or(0));
  };
  const auto figureAt = [&](int bearing) {
    const tScreenPoint outwards = onRim(bearing) - laidFor.centre;
    return onRim(bearing) +
           tScreenPoint{outwards.x * aside / laidFor.radius, outwards.y * above / laidFor.radius};
  };
  const auto isCrowded = [&](int interval) {
    for (int bearing = interval; bearing <= 360; bearing += interval) {
      const tScreenPoint gap = figureAt(bearing) - figureAt(bearing - interval);
      if (std::abs(gap.x) <= 2 * aside && std::abs(gap.y) <= label.height) return true;
    }
    return false;
  };

  ticks.clear();
  for (int bearing = 0; bearing < 360; bearing += kTickDegrees) {
    const tScreenPoint outer = onRim(bearing);
    ticks.push_back({outer, Towards(outer, bearing, bearing % 10 == 0 ? -kLongTick : -kShortTick)});
  }
  constexpr int kIntervals[] = {10, 15, 30, 45};
  const int interval = *std::find_if_not(kIntervals, std::end(kIntervals) - 1, isCrowded);
  figures.clear();
  for (int bearing = 0; bearing < 360; bearing += interval) {
    figures.push_back({figureAt(bearing), PaddedIntText(bearing, 3)});
  }
}

void tBearingScale::Draw(tCanvas& canvas, const tRadarPlan& plan,
                         const tRadarElementColours& colours, const std::vector<tRect>& taken) {
  if (plan != laidFor) {
    laidFor = plan;
    LayOut();
  }
  canvas.SetColor(kSlotLine, colours.ticks);
  for (const tTick& tick : ticks) canvas.DrawLine(tick.outer, tick.inner);
  canvas.SelectFont(kRadarFont);
  canvas.SetColor(kSlotText, colours.ink);
  const tSize size = tGraphics::GetTextExtent(kRadarFont, "000");
  const tScreenPoint half(size.width / 2 + 2, size.height / 3);
  for (const auto& [at, text] : figures) {
    const tRect place{at.x - half.x, at.y - half.y, at.x + half.x, at.y + half.y};
    const auto isApart = [&](const tRect& other) { return place.And(other).IsEmpty(); };
    if (std::ranges::all_of(taken, isApart)) canvas.DrawText(at, text, kTextOnPoint);
  }
}

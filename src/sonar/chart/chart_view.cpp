#include "sonar/chart/chart_view.h"

#include <algorithm>
#include <vector>

#include "core/geo/rounding.h"
#include "core/kernel_lock.h"
#include "core/text/number_text.h"
#include "core/unit_settings.h"
#include "graphics/assets/icon_picture.h"
#include "graphics/canvas.h"
#include "graphics/display.h"
#include "graphics/draw_state.h"
#include "graphics/graphics.h"
#include "sonar/sonar_manager.h"
#include "userdata/settings/water_sensors.h"

namespace {

constexpr int kFishFont = 10;
constexpr int kWaypointFont = 12;

/** Where the columns and the depths of a chart lie on the screen. */
struct tChartMap {
  tRect place;
  tColumnNumber newest;
  tDepthSpan span;
  tSonarChartView::tOrder order;

  tScreenPoint At(tColumnNumber column, float feet) const {
    const double row = (feet - span.upper) / span.Height() * static_cast<double>(order.pingRows);
    return {place.right - static_cast<int>(newest - column),
            place.top - order.firstRow + RoundToInt32(std::clamp(row, -1e4, 1e4))};
  }
};

void DrawFish(tCanvas& canvas, const tChartMap& map, const std::deque<tFishMark>& marks,
              bool withDepths) {
  const double factor = kUnitSettings.Load().Depth().factor;
  const float keel = kSonarCalibration.Load().keelOffset;
  canvas.SelectIconSet(tIconPicture::kFishSet);
  canvas.SelectFont(kFishFont);
  canvas.SetLogicalColor(kSlotText, kColourFishLabel);
  canvas.SetLogicalColor(kSlotTextOutline, kColourFishLabelOutline);
  for (const tFishMark& fish : marks) {
    const int icon = fish.sizeClass + map.order.zoomLevel;
    const int width = tGraphics::GetIconSize(tIconPicture::kFishSet, icon).width;
    const tScreenPoint nose = map.At(fish.column, fish.depth);
    canvas.DrawIcon(nose.x - width, nose.y, icon);
    if (!withDepths) continue;
    canvas.DrawText(nose.x - width / 2, nose.y, IntText(RoundToInt32((fish.depth + keel) * factor)),
                    kTextCentred | kTextBottom | kTextOutlined);
  }
  canvas.SelectIconSet(0);
}

void DrawWaypoints(tCanvas& canvas, const tChartMap& map, const std::deque<tWaypointMark>& marks) {
  canvas.SelectFont(kWaypointFont);
  canvas.SetLogicalColor(kSlotText, kColourText);
  canvas.SetLogicalColor(kSlotTextOutline, kColourTextOutline);
  canvas.SetColor(kSlotLine, kCyan);
  canvas.SetColor(kSlotIconOutline, kWhite);
  for (const tWaypointMark& mark : marks) {
    const tScreenPoint at = map.At(mark.column, mark.depth);
    canvas.DrawText(at.x - 12, at.y, mark.name, kTextRight | kTextMiddle | kTextOutlined);
    canvas.DrawIcon(at, mark.symbol, true, true);
  }
}

/** With an automatic gain each column keeps what was right for it, give or take the user's wish. */
int ThresholdOf(const tSonarColumn& column, const tSonarSight& sonar) {
  const tSonarChannel& channel = sonar.channel;
  const tSensitivity& wanted = channel.sensitivities[kChartDisplay];
  if (!sonar.settings.filters[channel.frequency].autoSensitivity) {
    return SonarGainByteFromPercent(wanted.level);
  }
  return SonarGainByteFromPercent(
      SensitivityAbove(column.gainFloor, column.automaticGain + wanted.offset));
}

}  // namespace

int tSonarChartView::PlaceOf(tColumnNumber number) const {
  const int width = recipe->size.width;
  return static_cast<int>((number % width + width) % width);
}

void tSonarChartView::PaintColumn(const tSonarSight& sonar, const tSonarColumn* column,
                                  std::span<std::uint8_t> indexes) {
  std::ranges::fill(indexes, colours.Background());
  if (!column) return;
  const tSonarSettings& settings = sonar.settings;
  // All columns begin at the upper limit; one of a shorter range ends early.
  const double rowsPerSample = column->span.Height() / kPingSamples * std::ssize(indexes) /
                               (settings.range.lowerLimit - settings.range.upperLimit);
  const auto rowOf = [&](int sample) {
    return static_cast<int>(std::ceil(sample * rowsPerSample));
  };
  const int rows = std::min<int>(RoundToInt32(kPingSamples * rowsPerSample), std::ssize(indexes));
  const int samples = std::min(RoundToInt32(rows / rowsPerSample), kPingSamples);
  ResampleColumn(std::span(column->samples).first(samples), indexes.first(rows));
  colours.Paint(indexes.first(rows),
                {.threshold = ThresholdOf(*column, sonar),
                 .surfaceEnd = rowOf(column->surfaceEnd),
                 .bottom = rowOf(column->bottom),
                 .blanksWater = column->bottom > 0 && settings.features.fishSymbols &&
                                !settings.test.noBlanking,
                 .pixelsPerSample = static_cast<double>(indexes.size()) / kPingSamples},
                indexes);
}

/** Some at a time, since the pixels of a row lie side by side and those of a column far apart. */
void tSonarChartView::PaintColumns(const tSonarSight& sonar, tColumnNumber first, int count) {
  constexpr int kAtOnce = 32;
  const tPixmap& pixmap = tDrawState::Of(picture)->pixmap;
  const tPixel* pixels = tDisplay::PalettePixels();
  const int height = pixmap.height;
  std::vector<std::uint8_t> indexes(std::min(count, kAtOnce) * height);
  while (count > 0) {
    KernelSafePoint();
    const int left = PlaceOf(first);
    const int some = std::min({count, kAtOnce, pixmap.width - left});
    for (int i = 0; i < some; ++i) {
      PaintColumn(sonar, sonar.channel.history.At(first + i),
                  std::span(indexes).subspan(i * height, height));
    }
    for (int y = 0; y < height; ++y) {
      tPixel* row = pixmap.Row(y) + left;
      for (int i = 0; i < some; ++i) row[i] = pixels[indexes[i * height + y]];
    }
    first += some;
    count -= some;
  }
}

bool tSonarChartView::CatchUp(const tSonarSight& sonar, const tRecipe& wanted) {
  const tColumnNumber now = sonar.channel.history.Newest();
  auto missing = static_cast<int>(std::clamp<tColumnNumber>(now - newest, 0, wanted.size.width));
  if (recipe != wanted) {
    if (!recipe || recipe->size != wanted.size) {
      recipe.reset();
      picture = {};  // its memory may be needed for the next
      picture = tGraphics::CreateSurface(wanted.size);
      if (!picture) return false;
    }
    recipe = wanted;
    colours = tSonarColourMap(sonar.settings.chartModes.modes[kChartDisplay],
                              sonar.settings.grayline[wanted.frequency].levels[kChartDisplay]);
    missing = wanted.size.width;
  }
  colours.Install();
  PaintColumns(sonar, now - missing + 1, missing);
  newest = now;
  return true;
}

bool tSonarChartView::Draw(tCanvas& canvas, const tRect& place, const tOrder& order) {
  if (place.IsEmpty() || order.pingRows < 1) return true;
  const tSonarSight sonar = Sonar().Look(order.frequency);
  const tColumnHistory& history = sonar.channel.history;
  if (!CatchUp(sonar, {order.frequency,
                       {place.Width(), order.pingRows},
                       sonar.revision,
                       history.Revision(),
                       tDisplay::LookChanges()})) {
    return false;
  }

  canvas.PushState();
  canvas.SetClipRect(place.And(canvas.ClipRect()));
  canvas.SetColor(kSlotFill, colours.Background());
  const int oldest = PlaceOf(newest + 1);
  const int older = place.Width() - oldest;
  canvas.DrawSurface({place.left, place.top}, picture, {oldest, order.firstRow},
                     {older, place.Height()});
  canvas.DrawSurface({place.left + older, place.top}, picture, {0, order.firstRow},
                     {oldest, place.Height()});

  const tSonarSettings& settings = sonar.settings;
  const tChartMap map{place, newest, {settings.range.upperLimit, settings.range.lowerLimit}, order};
  if (settings.features.fishSymbols) {
    DrawFish(canvas, map, history.Fish(), settings.features.fishDepths);
  }
  DrawWaypoints(canvas, map, history.Waypoints());
  canvas.PopState();
  return true;
}

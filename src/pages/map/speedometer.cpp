#include "pages/map/speedometer.h"

#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "graphics/canvas.h"
#include "graphics/graphics.h"
#include "kernel/host/device_model.h"
#include "services/eventgen/event_generator.h"
#include "services/eventgen/housekeeping.h"
#include "userdata/settings/choices.h"
#include "userdata/settings/trip.h"

namespace {

/** The record has it only as it stood at the last power-off. */
double DistanceInLife() {
  const auto guard = Guard();
  return UnitTotals().distance;
}

int Hundreds(int value) { return value - value % 100; }
int MajorTick(int highest) { return std::max(Hundreds(highest) / 10, 10); }

}  // namespace

int SmallerSpeedScale(int highest) {
  if (highest <= 10) return highest;
  if (highest > 1000) return highest - (highest - highest % 1000) / 10;
  const int smaller = highest - MajorTick(highest);
  if (highest <= 100 || Hundreds(smaller) >= Hundreds(highest)) return smaller;
  // Into the hundred below, onto the last of its own ticks.
  const int start = Hundreds(smaller), tick = MajorTick(start);
  return start + (Hundreds(highest) - 1 - start) / tick * tick;
}

int LargerSpeedScale(int highest) {
  if (highest >= (GetProductBrand() == tBrand::Altavane ? 1500 : 300)) return highest;
  const int larger = highest + MajorTick(highest);
  return Hundreds(larger) > Hundreds(highest) ? Hundreds(larger) : larger;
}

void tSpeedometer::Draw(tCanvas& canvas, const tRect& window, const tBoat& boat,
                        const tUnitSettings& units) {
  constexpr int kFont = 21, kDigits = 7;
  tDialInfo info;
  info.dialKind = tDialKind::Speed;
  info.maxValue = kSpeedometerScale.Load().highest;
  info.majorStep = MajorTick(info.maxValue);
  info.minorStep = info.majorStep / 5;
  info.unitstext = Tr(units.Speed().name);

  canvas.SetLogicalColor(kSlotFill, kColourPage);
  canvas.DrawBox(window);
  dial.SetDialInfo(info, {window.Width(), window.Height()}, kFont);
  dial.SetValue(units.Speed().Shown(boat.knots));
  dial.Paint(canvas, {window.left, window.top}, boat.hasFix);

  const double distance = units.Distance().Shown(DistanceInLife());
  DrawBoxedCharacters(
      canvas, window.left + window.Width() / 2,
      window.top + window.Height() / 2 + 3 * tGraphics::GetFontMetrics(kFont).height,
      FormatDoubleString(distance, kDigits, 1, '0'), kFont);
}

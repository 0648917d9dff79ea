#include "instruments/overlays/overlay.h"

#include "instruments/gauges/dial_defaults.h"
#include "userdata/data_type.h"

namespace {

// clang-format off
constexpr tOverlayMeasures kMeasures[] = {
    {"Off",      {22, 20, 10, 20}, 20, 100,  43, { 66, 112}},
    {"Small",    {22, 20, 10, 20}, 20, 100,  43, { 66, 112}},
    {"Medium",   {24, 21, 11, 21}, 21, 175,  68, {116, 187}},
    {"Large",    {26, 24, 13, 24}, 22, 250,  93, {166, 262}},
    {"Enormous", {27, 26, 24, 26}, 23, 350, 126, {232, 362}},
    {"Custom",   {22, 20, 10, 20}, 22, 100,  43, { 66, 112}},
};
// clang-format on

}  // namespace

const tOverlayMeasures& MeasuresOf(tOverlaySize size) {
  return kMeasures[std::min(static_cast<std::size_t>(size), std::size(kMeasures) - 1)];
}

tOverlay::tOverlay(const tDeviceDataIdent& source, tOverlaySize size, std::uint16_t flags)
    : source(source), size(size), flags(flags) {
  if (!IsTrimTabs()) return;
  style = tOverlayStyle::Slider;
  ResetDial();
}

bool tOverlay::IsTrimTabs() const { return source.data.datatype == kTrimTabsData; }

tRect tOverlay::Rect() const {
  const int left = shiftX + (Has(kAnchorRight) ? x - width : x);
  const int top = shiftY + (Has(kAnchorBottom) ? y - height : y);
  return {left, top, left + width - 1, top + height - 1};
}

tSize tOverlay::GaugeSize() const {
  const tSize own{width, height};
  if ((Has(kFixedSize) || size == tOverlaySize::Custom) && !own.IsEmpty()) return own;
  const tOverlayMeasures& measures = MeasuresOf(size);
  if (IsTrimTabs()) return measures.trimTabs;
  if (style != tOverlayStyle::Slider) return {measures.dialSide, measures.dialSide};
  if (width > height) return {measures.dialSide, measures.sliderThickness};
  return {measures.sliderThickness, measures.dialSide};
}

void tOverlay::ResetDial() {
  SetDialDefaults(source.data, style == tOverlayStyle::Slider, kUnitSettings.Load(), dial);
  Set(kUserCaption, false);
}

void tOverlay::SetStyle(tOverlayStyle to) {
  style = to;
  width = height = 0;
  if (IsGauge()) ResetDial();
}

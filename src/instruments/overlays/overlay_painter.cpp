#include "instruments/overlays/overlay_painter.h"

#include "core/geo/angle.h"
#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "graphics/canvas.h"
#include "graphics/graphics.h"
#include "instruments/gauges/dial_gauge.h"
#include "instruments/gauges/slider_gauge.h"
#include "instruments/overlays/overlay_sources.h"
#include "n2k/data/catalogue.h"
#include "n2k/data/data_names.h"
#include "n2k/data/value_graphics.h"
#include "n2k/data/value_text.h"
#include "n2k/devices/bus_data.h"
#include "nav/present.h"
#include "services/eventgen/event_generator.h"
#include "ui/toolkit/page_layout_settings.h"

namespace {

constexpr int kGap = 5;
constexpr int kSmallFont = 11;  // of units and captions

/** Measured again only when it has changed. */
struct tMeasuredText {
  tString text;
  int font = 0;
  tSize size;

  void Set(const tString& newText, int newFont) {
    if (text == newText && font == newFont) return;
    *this = {newText, newFont, tGraphics::GetTextExtent(newFont, newText)};
  }
  /** With the gap behind it. */
  int Room() const { return text.IsEmpty() ? 0 : size.width + kGap; }
};

}  // namespace

struct tOverlayFace {
  /** From left to right; of a position from top to bottom. */
  std::array<tMeasuredText, 3> texts;
  bool isShown = false;
  tDialGauge dial;
  std::array<tSliderGauge, 2> sliders;  // the second for the starboard trim tab
};

namespace {

bool IsPosition(const tOverlay& box) {
  return box.source.data.datatype >= kPositionData && box.source.data.datatype <= kLongitudeData;
}

bool IsSteerArrow(const tOverlay& box) { return box.source.data.datatype == kSteerArrowData; }

/** Nothing while nobody has told how much the tank holds. */
std::optional<double> PercentOfTank(const tDataValue& gallons) {
  const double capacity = BusData()->fuel.CapacityFor(gallons.ident);
  return capacity > 0 ? std::optional(gallons.value / capacity * 100) : std::nullopt;
}

/** Of a reading that may never have come. */
std::optional<double> ValueOf(const tDataValue& reading) {
  return reading.hasValue ? std::optional(reading.value) : std::nullopt;
}

tString WholeFigure(const tDataValue& reading) { return IntText(RoundToInt32(reading.value)); }

void SetHands(tDialGauge& clock, double seconds) {
  const tDateTime time(TruncateToInt32(seconds));
  clock.SetValue(time.hour % 12 * 1000 + time.minute * 16, 0);
  clock.SetValue(time.minute * 200, 1);
  clock.SetValue(time.second * 200, 2);
}

int Baseline(const tMeasuredText& text, int top) {
  const tFontMetrics metrics = tGraphics::GetFontMetrics(text.font);
  return top + metrics.height - metrics.descent;
}

void DrawFrame(tCanvas& canvas, const tRect& at) {
  canvas.SetLogicalColor(kSlotLine, kColourText);
  canvas.SetLogicalColor(kSlotFill, kColourWindow);
  canvas.DrawBox({at.left - kGap, at.top - 2, at.right + kGap, at.bottom + 2}, kBoxCallout,
                 tGraphics::GetScreenOptions().transparency);
}

void DrawTexts(tCanvas& canvas, const tOverlay& box) {
  const tRect at = box.Rect();
  const auto& texts = box.face->texts;
  int x = at.left;
  if (IsSteerArrow(box)) {
    if (const auto degrees = SteerDegrees()) {
      DrawSteerArrow(canvas, *degrees, {x + box.height / 2, at.top + box.height / 2}, box.height);
    }
    x += box.height + kGap;
  }
  canvas.SetLogicalColor(kSlotText, kColourText);
  canvas.SetLogicalColor(kSlotTextOutline, kColourTextOutline);
  const auto highest = [](const tMeasuredText& text) { return text.size.height; };
  int y = Baseline(*std::ranges::max_element(texts, {}, highest), at.top);
  for (const tMeasuredText& text : texts) {
    if (text.text.IsEmpty()) continue;
    canvas.SelectFont(text.font);
    canvas.DrawText(x, y, text.text, kTextBaseline | kTextOutlined);
    if (IsPosition(box)) {
      y += box.height - text.size.height;
    } else {
      x += text.Room();
    }
  }
}

}  // namespace

std::optional<int> SteerDegrees() {
  const auto guard = Guard();
  const tNavData& nav = Present().nav;
  if (!Present().hasLeg || !nav.fix.valid) return std::nullopt;
  return RoundToInt32((nav.bearing - nav.fix.course) * kDegreesPerRadian);
}

tOverlayPainter::tOverlayPainter()
    : style(tValueStyle::OfUser()), positionFormat(kPositionSettings.Load()) {}

void tOverlayPainter::Measure(tOverlay& box, bool showsStale) {
  if (!box.face) box.face = std::make_shared<tOverlayFace>();
  if (GetUnitClass(box.source.data.datatype) == tUnitClass::Direction) {
    const auto guard = Guard();
    style.variation = Present().variation;
  }
  if (box.IsGauge() && box.IsTrimTabs()) return MeasureTrimTabs(box);
  const tDeviceDataIdent source = SourceNow(box.source);
  if (box.IsGauge()) return MeasureGauge(box, source);
  IsPosition(box) ? MeasurePosition(box, source.device, showsStale)
                  : MeasureFigure(box, source, showsStale);
}

tString tOverlayPainter::NameOf(const tDataValue& reading, int room) const {
  const tString name = GetDataDisplayName(reading);
  if (tGraphics::GetTextExtent(kSmallFont, name).width <= room) return name;
  return GetDataDisplayName(reading, true);
}

void tOverlayPainter::MeasureFigure(tOverlay& box, const tDeviceDataIdent& source,
                                    bool showsStale) const {
  const tFormattedValue shown =
      FormatDataValue(source, style, {.isDataBox = true, .showInvalid = showsStale});
  box.Set(tOverlay::kValueValid, !shown.isInvalid);
  box.face->isShown = shown.isShown && !shown.value.IsEmpty();
  if (!shown.isShown) return;

  const int font = MeasuresOf(box.size).valueFonts[shown.kind];
  const bool hasCaption = box.Has(tOverlay::kShowCaption);
  auto& [first, second, third] = box.face->texts;
  if (hasCaption && !shown.caption.IsEmpty()) {  // "Going To:" stands before the name
    first.Set(shown.caption, std::min(font, kSmallFont));
    second.Set(shown.value, font);
    third.Set({}, font);
  } else {
    first.Set(shown.value, font);
    second.Set(shown.unit, kSmallFont);
    third.Set(hasCaption ? GetDataDisplayName(GetDataValue(source)) : tString(), kSmallFont);
  }
  box.height = std::max(first.size.height, second.size.height);
  box.width = first.Room() + second.Room() + third.Room();
  if (!IsSteerArrow(box)) return;

  if (kPageLayoutSettings.Load().use == tPageLayoutSettings::kDirectionsOnly) {
    box.width = box.height += box.height / 2 + kGap;
    box.face->texts = {};
  } else {
    box.width += box.height + kGap;
  }
}

void tOverlayPainter::MeasurePosition(tOverlay& box, const tDeviceIdent& source,
                                      bool showsStale) const {
  const tFormattedPosition shown = FormatPositionValue(source, positionFormat, showsStale);
  box.Set(tOverlay::kValueValid, !shown.text.isInvalid);
  box.face->isShown = shown.text.isShown;
  if (!shown.text.isShown) return;

  constexpr int kFirstLargeFont = 22, kLineGap = 8;
  const int font = MeasuresOf(box.size).positionFont;
  auto& [upper, lower, none] = box.face->texts;
  upper.Set(shown.lines[0], font);
  lower.Set(shown.lines[1], font);
  box.width = std::max(upper.size.width, lower.size.width);
  box.height = upper.size.height + lower.size.height + (font >= kFirstLargeFont ? kLineGap : 0);
}

void tOverlayPainter::MeasureGauge(tOverlay& box, const tDeviceDataIdent& source) const {
  const tDataValue reading = GetDataValue(source);
  tDataValue shown = reading;
  ConvertToUserUnits(shown, style);
  bool isValid = reading.IsValid();
  tDialInfo& dial = box.dial;
  dial.unitstext = ShownUnit(reading, style).name;
  if (dial.dialKind == tDialKind::Tank) {
    const auto percent = PercentOfTank(reading);
    isValid = isValid && percent;
    shown.hasValue = shown.hasValue && percent;
    shown.value = percent.value_or(0);
    dial.unitstext = "%";
  }
  box.Set(tOverlay::kValueValid, isValid);

  const tSize size = box.GaugeSize();
  const bool hasCaption = box.Has(tOverlay::kShowCaption);
  tRect used = tRect::At({0, 0}, size);
  if (box.style == tOverlayStyle::Slider) {
    tSliderGauge& slider = box.face->sliders[0];
    slider.SetUp(dial, size, hasCaption ? NameOf(reading, size.width) : tString());
    slider.SetValue(ValueOf(shown),
                    dial.dialKind == tDialKind::Tank
                        ? WholeFigure(shown)
                        : FormatDataValue(source, style, {.showInvalid = true}).value);
  } else {
    const bool isClock = dial.dialKind == tDialKind::Clock;
    if (!isClock && !box.Has(tOverlay::kUserCaption))
      dial.dialtext = NameOf(reading, size.width * 3 / 5);
    tDialInfo drawn = dial;
    if (!hasCaption) drawn.dialtext.Clear();
    box.face->dial.SetDialInfo(drawn, size);
    if (isClock) {
      SetHands(box.face->dial, shown.value);
    } else {
      box.face->dial.SetValue(ValueOf(shown));
    }
    if (!box.Has(tOverlay::kFixedSize)) used = box.face->dial.GetUsedRect();
  }
  box.width = used.Width();
  box.height = used.Height();
}

void tOverlayPainter::MeasureTrimTabs(tOverlay& box) const {
  constexpr std::pair<int, tBoatPlace> kTabs[] = {{kPortTrimTabData, kPortPlace},
                                                  {kStarboardTrimTabData, kStarboardPlace}};
  const tSize size = box.GaugeSize();
  box.dial.unitstext = "%";
  bool isValid = false;
  for (int side = 0; const auto& [type, place] : kTabs) {
    tDeviceDataIdent tab = box.source;
    tab.data.datatype = type;
    const tDataValue reading = GetDataValue(SourceNow(tab));
    isValid = isValid || reading.IsValid();
    tSliderGauge& slider = box.face->sliders[side++];
    slider.SetUp(box.dial, {size.width / 2 - 2, size.height}, PlaceLabel(place));
    slider.SetValue(ValueOf(reading), WholeFigure(reading));
  }
  box.Set(tOverlay::kValueValid, isValid);
  box.width = size.width;
  box.height = size.height;
}

void tOverlayPainter::Draw(tCanvas& canvas, const tOverlay& box) const {
  if (!box.face) return;
  const tRect at = box.Rect();
  const bool isValid = box.Has(tOverlay::kValueValid);
  tOverlayFace& face = *box.face;
  if (!box.IsGauge()) {
    if (box.Has(tOverlay::kFramed) && !at.IsEmpty()) DrawFrame(canvas, at);
    if (face.isShown) DrawTexts(canvas, box);
  } else if (box.IsTrimTabs()) {
    face.sliders[0].Paint(canvas, {at.left, at.top}, isValid);
    face.sliders[1].Paint(canvas, {at.left + box.width / 2 + 2, at.top}, isValid);
  } else if (box.style == tOverlayStyle::Slider) {
    face.sliders[0].Paint(canvas, {at.left, at.top}, isValid);
  } else {
    const tRect used = box.Has(tOverlay::kFixedSize) ? tRect() : face.dial.GetUsedRect();
    face.dial.Paint(canvas, {at.left - used.left, at.top - used.top}, isValid);
  }
}

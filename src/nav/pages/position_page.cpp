#include "nav/pages/position_page.h"

#include <algorithm>

#include "core/text/translate.h"
#include "graphics/graphics.h"
#include "nav/present.h"
#include "services/eventgen/event_generator.h"

namespace {

constexpr int kLabelFont = 11;
constexpr int kLabelHeight = 20;
constexpr int kLargestFont = 26;
constexpr int kMargin = 4;

using tLabels = std::array<const char*, 3>;

/** Two for what stands in two lines. */
const tLabels& LabelsOf(tPositionNotation notation) {
  using enum tPositionNotation;
  static constexpr tLabels kEarth{"Latitude", "Longitude"}, kZone{"Zone", "Easting", "Northing"},
      kSquare{"Grid Square", "Easting", "Northing"}, kGrid{"Easting", "Northing"},
      kChart{"Vertical", "Horizontal"}, kLoran{"Chain", "Station 1", "Station 2"};
  switch (notation) {
    case Degrees:
    case DegreesMinutes:
    case DegreesMinutesSeconds:
    case MercatorMetres:
      return kEarth;
    case Utm:
      return kZone;
    case Mgrs:
    case MgrsOldRows:
    case BritishGrid:
    case IrishGrid:
      return kSquare;
    case MapFix:
      return kChart;
    case LoranTd:
      return kLoran;
    default:
      return kGrid;
  }
}

}  // namespace

tPositionPage::tPositionPage(const tWindowOrder& order) : tWindow(order) {
  events = {kBlinkEvent, kNavigationEvent};
}

void tPositionPage::OnDataChanged() {
  format = tPositionFormat(kPositionSettings.Load(), Language());
  if (Key() == kSecond) format.format = format.secondFormat;
  SetTitle(Tr("Position", Language()) + " - " + Tr(PositionFormatName(format.format), Language()));
  ReadPosition();
}

void tPositionPage::OnTimer(int event) {
  if (event == kNavigationEvent) ReadPosition();
}

void tPositionPage::ReadPosition() {
  text = format.FormatPosition(PresentNow().nav.fix.Position());
}

std::vector<tRect> tPositionPage::Boxes() const {
  constexpr int kEdge = 3, kGap = 6, kNarrowestZone = 95;
  const tRect inner = Content().Shrunk(kEdge);
  const int rowHeight = inner.Height() / 2;
  const auto box = [&](int row, int left, int right) {
    const int top = inner.top + row * rowHeight;
    return tRect{left, top + kLabelHeight, right, top + rowHeight - kGap};
  };
  if (!LabelsOf(format.format)[2]) {
    return {box(0, inner.left, inner.right), box(1, inner.left, inner.right)};
  }
  // The zone or square, which is short, stands before the other two.
  const int zoneEnd = inner.left + std::max(inner.Width() / 4, kNarrowestZone);
  return {box(0, inner.left, zoneEnd), box(0, zoneEnd + kGap, inner.right),
          box(1, zoneEnd + kGap, inner.right)};
}

int tPositionPage::ValueFont(const std::vector<tRect>& boxes) const {
  int font = kLargestFont;
  for (std::size_t i = 0; i < boxes.size(); ++i) {
    tString widest = text.lines[i];
    for (char digit = '1'; digit <= '9'; ++digit) widest.ReplaceUnit(digit, '0');
    const tSize room{boxes[i].Width() - 2 * kMargin, boxes[i].Height()};
    font = std::min(font, tGraphics::FitTextFont(widest, room.height, room));
  }
  return font;
}

void tPositionPage::Draw() {
  Paint();
  tCanvas& canvas = Canvas();
  const tLabels& labels = LabelsOf(format.format);
  const auto boxes = Boxes();
  const int valueFont = ValueFont(boxes);
  // Without a fix the last known one blinks.
  const bool isShown = PresentNow().nav.fix.valid || EventGenerator().listeners.BlinkPhase();
  for (std::size_t i = 0; i < boxes.size(); ++i) {
    const tRect& box = boxes[i];
    canvas.SelectFont(kLabelFont);
    canvas.DrawText(box.left + kMargin, box.top - kLabelHeight, Tr(labels[i], Language()),
                    kTextRowTop);
    canvas.SetLogicalColor(kSlotFill, kColourPage);
    canvas.DrawBox(box, kBoxSunken);
    canvas.SetLogicalColor(kSlotFill, kColourWindow);
    canvas.SelectFont(valueFont);
    if (!isShown) continue;
    canvas.DrawText(box.left + kMargin, (box.top + box.bottom) / 2, text.lines[i], kTextCapMiddle);
  }
}

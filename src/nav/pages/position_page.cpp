#include "nav/pages/position_page.h"

#include "core/text/translate.h"
#include "nav/present.h"
#include "services/eventgen/event_generator.h"

namespace {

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

void tPositionPage::Draw() {
  Paint();
  struct tCell {
    int x, y;
  };
  // The zone or square, which is short, stands before the other two.
  static constexpr tCell kTwo[] = {{3, 30}, {3, 90}}, kThree[] = {{3, 30}, {105, 30}, {105, 90}};
  constexpr int kLabelFont = 11, kValueFont = 14;
  constexpr int kZoneWidth = 96, kMargin = 4, kEdge = 3;
  constexpr int kBoxTop = 20, kBoxBottom = 52;

  const tLabels& labels = LabelsOf(format.format);
  const std::span<const tCell> cells = labels[2] ? std::span<const tCell>(kThree) : kTwo;
  // Without a fix the last known one blinks.
  const bool isShown = PresentNow().nav.fix.valid || EventGenerator().listeners.BlinkPhase();
  tCanvas& canvas = Canvas();
  for (std::size_t i = 0; i < cells.size(); ++i) {
    const int x = Place().left + cells[i].x, y = Place().top + cells[i].y;
    const bool isZone = labels[2] && i == 0;
    const int right = isZone ? x + kZoneWidth - 1 : Place().right - kEdge;
    canvas.SelectFont(kLabelFont);
    canvas.DrawText(x + kMargin, y, Tr(labels[i], Language()), kTextRowTop);
    canvas.SetLogicalColor(kSlotFill, kColourPage);
    canvas.DrawBox(x, y + kBoxTop, right, y + kBoxBottom, kBoxSunken);
    canvas.SetLogicalColor(kSlotFill, kColourWindow);
    canvas.SelectFont(kValueFont);
    if (isShown)
      canvas.DrawText(x + kMargin, y + (kBoxTop + kBoxBottom) / 2, text.lines[i], kTextCapMiddle);
  }
}

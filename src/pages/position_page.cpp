#include "pages/position_page.h"

#include <algorithm>
#include <span>

#include "core/text/translate.h"
#include "graphics/graphics.h"
#include "nav/present.h"
#include "services/eventgen/event_generator.h"

namespace {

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

/** A value that ends in two columns: "N" and "54°30.127'", or "6040116" and "N". */
struct tColumns {
  explicit tColumns(const tString& line) : last(line) {
    const int blank = line.ReverseFindChar(' ');
    if (blank < 0) return;
    first = line.Mid(0, blank);
    first.TrimRight();
    last.Delete(0, blank);
  }
  tString first, last;
};

/** Draws values one under the other, in the middle of their boxes and digit below digit. */
void DrawValues(tCanvas& canvas, int font, std::span<const tRect> boxes,
                std::span<const tString> lines) {
  const std::vector<tColumns> values(lines.begin(), lines.end());
  const auto widest = [&](tString tColumns::*column) {
    int width = 0;
    for (const tColumns& value : values) {
      width = std::max(width, tGraphics::GetTextExtent(font, value.*column).width);
    }
    return width;
  };
  const int first = widest(&tColumns::first), last = widest(&tColumns::last);
  const int gap = first > 0 ? tGraphics::GetTextExtent(font, "0").width / 2 : 0;
  canvas.SelectFont(font);
  for (std::size_t i = 0; i < boxes.size(); ++i) {
    const tRect& box = boxes[i];
    const int end = (box.left + box.right + 1 + first + gap + last) / 2;
    const int middle = (box.top + box.bottom + 1) / 2;
    const auto& [before, after] = values[i];
    canvas.DrawText(end - last - gap, middle, before, kTextCapMiddle | kTextRight);
    const bool isLetter = after.Length() == 1;
    canvas.DrawText(isLetter ? end - last : end, middle, after,
                    isLetter ? kTextCapMiddle : kTextCapMiddle | kTextRight);
  }
}

}  // namespace

tPositionPage::tPositionPage(const tWindowOrder& order) : tWindow(order) {
  events = {kBlinkEvent, kNavigationEvent};
}

void tPositionPage::OnDataChanged() {
  format = tPositionFormat(kPositionSettings.Load());
  if (Key() == kSecond) format.format = format.secondFormat;
  SetTitle(Tr("Position") + " - " + Tr(PositionFormatName(format.format)));
  ReadPosition();
}

void tPositionPage::OnTimer(int event) {
  if (event == kNavigationEvent) ReadPosition();
}

void tPositionPage::ReadPosition() {
  text = format.FormatPosition(PresentNow().nav.fix.Position());
}

tPositionPage::tLabelStyle tPositionPage::LabelStyle() const {
  constexpr int kLargePage = 200;
  return Content().Height() < kLargePage ? tLabelStyle{11, 20} : tLabelStyle{13, 26};
}

std::vector<tRect> tPositionPage::Boxes() const {
  constexpr int kEdge = 3, kGap = 6, kNarrowestZone = 95;
  const tRect inner = Content().Shrunk(kEdge);
  const int rowHeight = inner.Height() / 2;
  const auto box = [&](int row, int left, int right) {
    const int top = inner.top + row * rowHeight;
    return tRect{left, top + LabelStyle().height, right, top + rowHeight - kGap};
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
    const tSize room{boxes[i].Width() - 2 * kMargin, boxes[i].Height()};
    font = std::min(font, tGraphics::FitTextFont(text.lines[i], room.height, room));
  }
  return font;
}

void tPositionPage::Draw() {
  Paint();
  tCanvas& canvas = Canvas();
  const tLabels& labels = LabelsOf(format.format);
  const auto boxes = Boxes();
  const auto [labelFont, labelHeight] = LabelStyle();
  canvas.SetLogicalColor(kSlotFill, kColourPage);
  for (std::size_t i = 0; i < boxes.size(); ++i) {
    const tString label = Tr(labels[i]);
    canvas.SelectFont(tGraphics::FitText(labelFont, label, boxes[i].Width() - kMargin));
    canvas.DrawText(boxes[i].left + kMargin, boxes[i].top - labelHeight, label, kTextRowTop);
    canvas.DrawBox(boxes[i], kBoxSunken);
  }
  canvas.SetLogicalColor(kSlotFill, kColourWindow);

  // Without a fix the last known one blinks.
  if (!PresentNow().nav.fix.valid && !EventGenerator().listeners.BlinkPhase()) return;
  const int font = ValueFont(boxes);
  const std::span all(boxes);
  const std::span lines = std::span(text.lines).first(boxes.size());
  const std::size_t zones = boxes.size() - 2;
  DrawValues(canvas, font, all.first(zones), lines.first(zones));
  DrawValues(canvas, font, all.last(2), lines.last(2));
}

#include "ui/toolkit/column_list.h"

#include <algorithm>

#include "graphics/graphics.h"
#include "ui/toolkit/fitted_text.h"

namespace {
constexpr int kMargin = 4;
constexpr int kHeaderHeight = 22;
constexpr int kSidewaysStep = 40;
// Single lines come in two sizes at most; what is still longer is cut.
constexpr int kSmallestFont = 11, kLargestToShrink = 17;
}  // namespace

tColumnList::tColumnList(const tRect& place) : tRowList(place) {
  SetRowHeight(25);
  SetChoosable(true);
}

void tColumnList::Clear() {
  columns.clear();
  shift = 0;
  SetCount(0);
}

void tColumnList::ClearRows() {
  for (tFilledColumn& column : columns) column.cells.clear();
  RestFonts();
  SetCount(0);
}

void tColumnList::RestFonts() {
  for (tFilledColumn& column : columns) column.font = column.look.font;
}

int tColumnList::AddColumn(tColumn column) {
  columns.push_back({std::move(column), {}});
  SetTopRow(TopRow());  // a title takes room from the rows
  return static_cast<int>(columns.size()) - 1;
}

void tColumnList::AddCell(int column, const tString& text, bool enabled, int tag) {
  if (column < 0 || column >= static_cast<int>(columns.size())) return;
  auto& cells = columns[column].cells;
  cells.push_back({text, tag, enabled});
  if (static_cast<int>(cells.size()) > Count()) SetCount(static_cast<int>(cells.size()));
}

const tColumnList::tCell* tColumnList::Cell(int column, int row) const {
  if (column < 0 || column >= static_cast<int>(columns.size())) return nullptr;
  const auto& cells = columns[column].cells;
  return row >= 0 && row < static_cast<int>(cells.size()) ? &cells[row] : nullptr;
}

void tColumnList::SetCellText(int column, int row, const tString& text) {
  if (Cell(column, row)) columns[column].cells[row].text = text;
}

tString tColumnList::GetCellText(int column, int row) const {
  const tCell* cell = Cell(column, row);
  return cell ? cell->text : tString();
}

int tColumnList::GetTag(int column, int row) const {
  const tCell* cell = Cell(column, row);
  return cell ? cell->tag : 0;
}

void tColumnList::SetRowCount(int rows) {
  RestFonts();
  SetCount(rows);
}

void tColumnList::SetRowLayout(int height, int firstBaseline) {
  baseline = firstBaseline;
  SetRowHeight(height);
}

bool tColumnList::IsItemEnabled(int row) const {
  const tCell* cell = Cell(0, row);
  return !cell || cell->enabled;
}

int tColumnList::HeaderHeight() const {
  const bool hasTitle = std::any_of(columns.begin(), columns.end(),
                                    [](auto& column) { return !column.look.title.IsEmpty(); });
  return hasTitle ? kHeaderHeight : 0;
}

void tColumnList::Draw(tCanvas& canvas, tFocus focus) {
  // A text that needs smaller letters takes its whole column along, also what stands above it.
  do {
    hasShrunk = false;
    tRowList::Draw(canvas, focus);
  } while (hasShrunk);
}

void tColumnList::DrawHeader(tCanvas& canvas, const tRect& at) {
  canvas.SetLogicalColor(kSlotFill, kColourPanel);
  canvas.DrawBox(at, kBoxEdged);
  canvas.SetLogicalColor(kSlotFill, kColourWindow);
  for (const tFilledColumn& filled : columns) {
    const tColumn& column = filled.look;
    const int left = at.left + column.from + kMargin - shift;
    const tFittedText title = FitLine(column.title, 11, column.to - column.from + 1 - 2 * kMargin);
    canvas.SelectFont(title.font);
    canvas.DrawText(left, (at.top + at.bottom) / 2 + 1, title.text, kTextCapMiddle);
  }
}

void tColumnList::DrawItem(tCanvas& canvas, int row, const tRect& at, int textFlags) {
  const tRect clip = canvas.ClipRect();
  for (std::size_t i = 0; i < columns.size(); ++i) {
    const tColumn& column = columns[i].look;
    const tRect cell{at.left + column.from - shift, at.top, at.left + column.to - shift, at.bottom};
    const tRect seen = cell.And(at).And(clip);
    if (seen.IsEmpty()) continue;
    canvas.SetClipRect(seen);
    const int middle = (cell.top + cell.bottom) / 2;
    if (column.isIcon) {
      const int icon = column.icon ? column.icon(row) : GetTag(static_cast<int>(i), row);
      const int set = column.iconSet ? column.iconSet(row) : 0;
      const tSize size = tGraphics::GetIconSize(set, icon);
      const int left = column.centred ? (cell.left + cell.right - size.width) / 2 : cell.left + 2;
      canvas.SelectIconSet(set);
      canvas.DrawIcon(left, middle - size.height / 2 + 1, icon);
      canvas.SelectIconSet(0);
      continue;
    }
    const tString text = column.text ? column.text(row) : GetCellText(static_cast<int>(i), row);
    const int width = cell.Width() - 2 * kMargin;
    const int x = column.centred ? (cell.left + cell.right) / 2 : cell.left + kMargin;
    const int flags = textFlags | (column.centred ? kTextCentred : 0);
    if (baseline > 0) {
      const tFittedText shown = FitInto(text, column.font, {width, cell.Height()});
      const tFontMetrics font = tGraphics::GetFontMetrics(shown.font);
      canvas.SelectFont(shown.font);
      // Letters keep their tails, however low the line was wanted.
      const int line = std::min(baseline, cell.Height() - font.descent);
      canvas.DrawText(x, cell.top + line - (font.height - font.descent), shown.text, flags);
    } else {
      int& font = columns[i].font;
      while (font > kSmallestFont && font <= kLargestToShrink &&
             tGraphics::GetTextExtent(font, text).width > width) {
        --font;
        hasShrunk = true;
      }
      canvas.SelectFont(font);
      canvas.DrawText(x, middle + 1, CutLine(text, font, width), flags | kTextCapMiddle);
    }
  }
  canvas.SetClipRect(clip);
}

bool tColumnList::ScrollSideways(int direction) {
  int widest = 0;
  for (const auto& column : columns) widest = std::max(widest, column.look.to + 1);
  const int last = std::max(widest - Rows().Width(), 0);
  const int to = std::clamp(shift + direction * kSidewaysStep, 0, last);
  if (to == shift) return last > 0;
  shift = to;
  return true;
}

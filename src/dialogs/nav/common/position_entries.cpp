#include "dialogs/nav/common/position_entries.h"

#include <algorithm>

#include "core/text/translate.h"
#include "map/plotter/shown_map.h"
#include "nav/present.h"
#include "ui/toolkit/coordinate_entry.h"
#include "ui/toolkit/drop_down_list.h"

namespace {

/** Most new places are near there: it tells the directions with which one begins, and which of two
 *  is meant that have the same text. */
tLatLon WhereTheUserLooks() {
  const tShownMap map = ShownMap();
  return map.cursorShown ? tLatLon(map.cursor) : PresentNow().nav.fix.Position();
}

}  // namespace

void tPositionEntries::Show(const std::optional<tLatLon>& position) {
  format = tPositionFormat(kPositionSettings.Load());
  const tPositionText text = format.FormatPosition(position ? *position : WhereTheUserLooks(), '0');
  for (const int line : lines) {
    auto& entry = window.Control<tCoordinateEntry>(line);
    entry.SetFormat(format);
    entry.SetPosition(text);
    if (!position) entry.ClearDigits();
  }
  if (hemisphere != tWindow::kNoControl) {
    auto& list = window.Control<tDropDownList>(hemisphere);
    list.Clear();
    list.AddItem(Tr("Northern"));
    list.AddItem(Tr("Southern"));
    list.SetSelection(text.northern ? 0 : 1);
    list.SetVisible(format.format == tPositionNotation::Utm);
  }
  shown = position;
  untouched = Typed();
}

tPositionText tPositionEntries::Typed() const {
  tPositionText text;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    text.lines[i] = window.Control<tCoordinateEntry>(lines[i]).GetText();
  }
  text.northern = hemisphere == tWindow::kNoControl
                      ? !shown || shown->lat >= 0
                      : window.Control<tDropDownList>(hemisphere).GetSelection() == 0;
  return text;
}

std::optional<tLatLon> tPositionEntries::Read() const {
  const tPositionText typed = Typed();
  // This holds for a place outside the user's grid, too, which shows as dashes.
  if (typed.lines == untouched.lines && typed.northern == untouched.northern) return shown;
  return format.ParsePosition(typed, shown ? *shown : WhereTheUserLooks());
}

tString tPositionEntries::Complaint() const {
  if (Read()) return {};
  const bool hasSigns = format.format == tPositionNotation::MercatorMetres;
  const auto hasGap = [&](const tString& line) {
    return line.FindString("-", hasSigns ? 1 : 0) >= 0;
  };
  return std::ranges::any_of(Typed().lines, hasGap)
             ? Tr("The position has not been entered completely.")
             : Tr("Invalid position entered.");
}

bool tPositionEntries::Has(int control) const {
  return control == hemisphere || std::ranges::count(lines, control) > 0;
}

void ShowPositionLines(tWindow& window, std::array<int, 3> labels,
                       const std::optional<tLatLon>& position) {
  const tPositionFormat format(kPositionSettings.Load());
  const tPositionText text = position ? format.FormatPosition(*position) : format.BlankText();
  for (std::size_t i = 0; i < labels.size(); ++i) window.Control(labels[i]).SetLabel(text.lines[i]);
}

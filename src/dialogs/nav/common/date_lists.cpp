#include "dialogs/nav/common/date_lists.h"

#include "core/text/date_text.h"
#include "core/text/number_text.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/window.h"

namespace {
constexpr int kFirstYear = 2000, kLastYear = 2064;
}

void tDateLists::Show(const tDateTime& date) {
  auto& months = window.Control<tDropDownList>(month);
  auto& days = window.Control<tDropDownList>(day);
  auto& years = window.Control<tDropDownList>(year);
  if (months.GetCount() == 0) {
    for (int i = 1; i <= 12; ++i) months.AddItem(MonthName(i));
    for (int i = 1; i <= 31; ++i) days.AddItem(IntText(i));
    for (int i = kFirstYear; i <= kLastYear; ++i) years.AddItem(IntText(i));
  }
  months.SetSelection(date.month - 1);
  days.SetSelection(date.day - 1);
  years.SetSelection(date.year <= kLastYear ? date.year - kFirstYear : 0);
  shown = date;
}

bool tDateLists::GoOn(const tDateTime& now) {
  const bool isOver = now.ToSeconds() / kSecondsPerDay != shown.ToSeconds() / kSecondsPerDay;
  if (!isOver || window.IsEditing() || Read(shown) != shown) return false;
  Show(now);
  return true;
}

tDateTime tDateLists::Read(tDateTime time) const {
  time.month = window.Control<tDropDownList>(month).GetSelection() + 1;
  time.day = window.Control<tDropDownList>(day).GetSelection() + 1;
  time.year = window.Control<tDropDownList>(year).GetSelection() + kFirstYear;
  return time;
}

void tDateLists::KeepInMonth() {
  const tDateTime date = Read();
  const int last = DaysInMonth(date.month, date.year);
  if (date.day > last) window.Control<tDropDownList>(day).SetSelection(last - 1);
}

bool tDateLists::IsValid() const {
  const tDateTime date = Read();
  return date.day <= DaysInMonth(date.month, date.year);
}

#pragma once

#include "core/date_time.h"

class tWindow;

/** The three drop-down lists of a window from which the user picks a day of 2000 to 2064.
 *
 *      tDateLists date{*this, kMonth, kDay, kYear}; */
class tDateLists {
 public:
  tDateLists(tWindow& window, int month, int day, int year)
      : window(window), month(month), day(day), year(year) {}

  /** Fills the lists the first time. */
  void Show(const tDateTime& date);
  /** Goes on to today when the day that it showed is over, unless the user has picked another. True
   *  when it did. */
  bool GoOn(const tDateTime& now);
  /** A time of day on the date that is picked, which may be 31 February. */
  tDateTime Read(tDateTime time = {}) const;
  /** The month has that day. */
  bool IsValid() const;
  /** Goes back to the month's last day where it lacks the one that is picked. */
  void KeepInMonth();
  bool Has(int control) const { return control == month || control == day || control == year; }

 private:
  tWindow& window;
  const int month, day, year;
  tDateTime shown;
};

#pragma once

#include <array>
#include <optional>

#include "core/geo/position_format.h"
#include "ui/toolkit/window.h"

/** The controls of a window in which the user types a position, in his notation: three coordinate
 *  entries, and the drop-down list for the hemisphere that UTM needs. What the notation does not
 *  need is hidden.
 *
 *      tPositionEntries position{*this, {kLine1, kLine2, kLine3}, kHemisphere};
 *      position.Show(here);                                           // in Open
 *      return position.Complaint();                                   // in Complaint
 *      const tLatLon typed = *position.Read();                        // in TakeEntries */
class tPositionEntries {
 public:
  tPositionEntries(tWindow& window, std::array<int, 3> lines, int hemisphere = tWindow::kNoControl)
      : window(window), lines(lines), hemisphere(hemisphere) {}

  /** Without a position, a dash for each digit, and the directions of where the user looks. */
  void Show(const std::optional<tLatLon>& position);
  /** Nothing unless it is a whole position. Left untouched, it is exactly the one that was shown. */
  std::optional<tLatLon> Read() const;
  /** Why there is nothing to read, in the user's language; nothing when there is. */
  tString Complaint() const;
  bool Has(int control) const;

 private:
  tPositionText Typed() const;

  tWindow& window;
  const std::array<int, 3> lines;
  const int hemisphere;
  tPositionFormat format;
  std::optional<tLatLon> shown;
  tPositionText untouched;
};

/** Writes a position into three labels, top to bottom; dashes without one. */
void ShowPositionLines(tWindow& window, std::array<int, 3> labels,
                       const std::optional<tLatLon>& position);

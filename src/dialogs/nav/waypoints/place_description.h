#pragma once

#include "dialogs/nav/common/compass.h"
#include "map/database/info_record.h"
#include "userdata/waypoint.h"

class tTextView;

/** Writes all that the unit knows of a place into a text view, with the way there from the boat. */
class tPlaceDescription {
 public:
  tPlaceDescription(tTextView& view, tCompass& compass);

  /** An object of a map that is gone says so, unless it may just as well be a place without any. */
  void Write(const tWaypoint& waypoint, bool mayBeNoObject = false);
  void Write(const tMapObjectInfo& object);

 private:
  /** Nothing for an empty text. */
  void Line(const tString& text);
  void Gap();
  void WritePoint(const tMapObjectInfo& point);
  void WritePosition(const tMercatorPoint& position, int symbol, int iconSet);
  void WriteReadings(const tWaypoint& waypoint);
  void WriteWayTo(const tMercatorPoint& position);

  tTextView& view;
  tCompass& compass;
};

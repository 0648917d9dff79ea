#include "dialogs/nav/waypoints/place_description.h"

#include "core/geo/position_format.h"
#include "core/geo/rounding.h"
#include "core/text/date_text.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "dialogs/nav/finds/place_texts.h"
#include "map/database/road_names.h"
#include "map/database/search/road_info.h"
#include "nav/gps/gps.h"
#include "nav/present.h"
#include "ui/toolkit/bearing_text.h"
#include "ui/toolkit/distance_text.h"
#include "ui/toolkit/text_view.h"
#include "userdata/settings/nav_destination.h"
#include "userdata/user_symbols.h"

namespace {

constexpr int kLineHeight = 25;
constexpr int kTextFont = 12, kPositionFont = 29;
constexpr int kValueX = 120, kSymbolX = 230;

/** With a street it is an address; without one the county says more than the nearest town. Where there
 *  is no county, the town stays, unless it is the place itself. */
tString PlaceLine(const tMapObjectInfo& object) {
  tAT5Locality locality = object.place;
  const bool saysTown =
      !object.address.IsEmpty() || (locality.county.IsEmpty() && !object.IsCity());
  (saysTown ? locality.county : locality.city).Clear();
  tString line;
  AppendAddressLines(line, locality);
  const tString& code = object.place.postalCode;
  return line.IsEmpty() || code.IsEmpty() ? line + code : line + " " + code;
}

tString HeightText(double feet) {
  const tMeasure& unit = kUnitSettings.Load().Altitude();
  return IntText(RoundToInt32(unit.Shown(feet))) + " " + Tr(unit.name);
}

/** Points that are made on the map keep there how exactly the user could aim, in metres. */
bool HasCommentOfUsers(const tWaypoint& waypoint) {
  const bool isNumber =
      waypoint.comment.ToUtf8().find_first_not_of("0123456789") == std::string::npos;
  return waypoint.kind == tWaypointKind::User || !isNumber;
}

}  // namespace

tPlaceDescription::tPlaceDescription(tTextView& view, tCompass& compass)
    : view(view), compass(compass) {
  view.Clear();
  view.SetLineHeight(kLineHeight);
}

void tPlaceDescription::Line(const tString& text) {
  if (!text.IsEmpty()) view.AddText(text);
}

void tPlaceDescription::Gap() { view.AddText(" "); }

void tPlaceDescription::Write(const tWaypoint& waypoint, bool mayBeNoObject) {
  const bool isUsers = waypoint.kind == tWaypointKind::User;
  Line(isUsers ? waypoint.name : ShownName(waypoint.name));
  tString comment = HasCommentOfUsers(waypoint) ? waypoint.comment + "~" : tString();
  if (comment.FindString("\n") == 0) comment.Delete(0, 0);  // a call that names no need
  for (int from = 0, to = 0; (to = comment.FindString("~", from)) >= 0; from = to + 1) {
    const tString part = to > from ? comment.Mid(from, to - 1) : tString();
    if (from > 0 || part != waypoint.name) Line(part);
  }
  WritePosition(waypoint.position, ShownSymbol(waypoint.symbol), 0);
  if (waypoint.kind != tWaypointKind::MapObject) {
    WriteReadings(waypoint);
  } else if (!mayBeNoObject) {
    Line(Tr("(Data not found)"));
    Gap();
  }
  WriteWayTo(waypoint.position);
}

void tPlaceDescription::WriteReadings(const tWaypoint& waypoint) {
  const int linesBefore = view.LineCount();
  if (waypoint.altitude != tWaypoint::kNoAltitude) {
    Line(Tr("%s: %s", {Tr("Altitude"), HeightText(waypoint.altitude)}));
  }
  if (waypoint.depth < tWaypoint::kNoDepth) {
    const tMeasure& unit = kUnitSettings.Load().Depth();
    const tString depth = DecimalText(unit.Shown(waypoint.depth), 2) + " " + Tr(unit.name);
    Line(Tr("%s: %s", {Tr("Depth"), depth}));
  }
  if (view.LineCount() > linesBefore) Gap();
  if (waypoint.time <= 0) return;  // from a file that does not say
  const tDateTimeFormats formats = kDateTimeFormats.Load();
  const tDateTime made(GPS().LocalAt(TruncateToInt32(waypoint.time)));
  Line(FormatDate(made, formats.date, false) + " " + FormatTime(made, formats.time, true));
  Gap();
}

void tPlaceDescription::Write(const tMapObjectInfo& object) {
  const bool isExit = object.kind == tMapObjectKind::Exit;
  Line(InOneLine(object.name));
  if (!isExit) WritePoint(object);
  WritePosition(object.position, object.symbol, object.iconSet);
  WriteWayTo(object.position);
  if (isExit) {
    Gap();
    Line(object.address);
    Line(PlaceLine(object));
  }
  Gap();
  Line(CategoryText(object.category));
  Line(CategoryText(object.subcategory));
}

void tPlaceDescription::WritePoint(const tMapObjectInfo& point) {
  if (!point.hasOtherNames && !point.roadName.IsEmpty()) Line("(" + point.roadName + ")");
  Line(point.address);
  if (point.elevation != tMapObjectInfo::kNoElevation) {
    Line(Tr("Elevation") + " " + HeightText(point.elevation));
  }
  Line(PlaceLine(point));
  Line(point.phone);
  if (!point.hasOtherNames || point.roadName.IsEmpty()) return;
  if (!point.name.IsEmpty()) Gap();
  Line(point.roadName);
}

void tPlaceDescription::WritePosition(const tMercatorPoint& position, int symbol, int iconSet) {
  const auto lines =
      tPositionFormat(kPositionSettings.Load()).FormatPositionTwoLines(tLatLon(position));
  Gap();
  view.SetLineFont(kPositionFont);
  view.AddText(lines[0]);
  view.AddIcon(symbol, kSymbolX, iconSet);
  view.AddText(lines[1]);
  view.SetLineFont(kTextFont);
  Gap();
}

void tPlaceDescription::WriteWayTo(const tMercatorPoint& position) {
  const tLatLon boat = PresentNow().nav.fix.Position();
  const tWay way(boat, tLatLon(position));
  const tMeasure& unit = kUnitSettings.Load().Distance();
  Line(Tr("%s:", {Tr("Distance")}));
  view.AddText(FormatDistance(unit.Shown(way.nauticalMiles)) + " " + Tr(unit.name), false, kValueX);
  Line(Tr("%s:", {Tr("Bearing")}));
  view.AddText(FormatBearing(compass.Shown(way.bearing, boat), false, compass.Name()), false,
               kValueX);
}

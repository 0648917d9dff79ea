#pragma once

#include "map/plotter/cursor_search.h"
#include "pages/map/map_objects.h"
#include "userdata/gps_runs.h"
#include "userdata/settings/map_view.h"
#include "userdata/waypoint.h"

/** What lies under the cursor of a map window. The search asks for one kind after the other, radar
 *  targets, waypoints, trails, objects of the map, until something is found. */
class tCursorTargets {
 public:
  struct tFoundWaypoint {
    int id;
    tWaypoint waypoint;
  };
  struct tFoundTrail {
    int id;
    tString name;
    tMercatorPoint nearest;
  };
  struct tFoundIcon {
    int position;
    tMercatorPoint place;
  };
  struct tFoundRadarTarget {
    tRadarTargetLabel label;
    tMercatorPoint place;
  };

  std::optional<tFoundWaypoint> waypoint;
  std::optional<tFoundTrail> trail;
  std::optional<tFoundIcon> icon;
  std::optional<tFoundRadarTarget> radarTarget;
  std::optional<tMapFeature> feature;
  /** What there is to tell beside them: the height of the ground, and when the boat was here. */
  tString height;
  std::optional<tGpsRunPoint> runPoint;

  /** Forgets all, and stops the search. */
  void Clear();
  void Search(const tCursorPlace& place, tMapMode mode);
  /** For any system event. True when it has brought something. */
  bool OnEvent(int event);

  bool IsAnyFound() const { return waypoint || trail || radarTarget || feature; }
  bool TellsAnything() const { return IsAnyFound() || runPoint || !height.IsEmpty(); }
  tString Name() const;
  /** What a route or a measuring line would lead to. */
  tMercatorPoint PlaceToTake(const tMercatorPoint& cursor) const;
  /** What distance and bearing are told of: here a trail comes first. */
  tMercatorPoint PlaceToTell(const tMercatorPoint& cursor) const;

 private:
  void Ask(tCursorQuestion question);
  bool Take(tCursorQuestion question, const tCursorHit& answer);

  tCursorPlace place;
  bool showsPlace = false;
  bool hasAsked = false;
  std::optional<tCursorQuestion> open;
};

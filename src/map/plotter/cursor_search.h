#pragma once

#include <optional>
#include <vector>

#include "core/geo/view_transform.h"
#include "radar/radar_target.h"
#include "ui/toolkit/system_event.h"

/** What a map page can ask about its cursor; each by the event that tells of its answer. */
enum class tCursorQuestion : int {
  Object = kObjectAtCursorEvent,
  Waypoint = kWaypointAtCursorEvent,
  Trail = kTrailAtCursorEvent,
  Icon = kIconAtCursorEvent,
  RadarTarget = kTargetAtCursorEvent,
};

struct tCursorPlace {
  int window = 0;
  tMercatorPoint point;
  /** Of the picture under the cursor, and how far that is shifted in its map area. */
  tViewTransform view;
  tScreenPoint offset;
  /** Pixels within which points count, and lines of the map. */
  int radius = 10, lineRadius = 5;
};

/** What the cursor's box says of a highway exit. */
struct tExitSummary {
  tString name, mile;
  std::vector<int> serviceSymbols;  // of the maps' icon set, one for each service
  /** The search's own record of the exit, which goes to the exit's screen unread. */
  tSharedHandle details;
};

/** What the map tells: of an object, of the height of the ground, or of both. */
struct tObjectAtCursor {
  tSharedHandle object;  // a tAT5InfoRecord
  tString name;
  tString height;  // with its unit
  std::optional<tExitSummary> exit;
};

/** Only what belongs to the question means anything, and nothing unless `isFound`. */
struct tCursorHit {
  bool isFound = false;
  int index = 0;         // id of the waypoint or trail, position of the icon
  tMercatorPoint point;  // the nearest of the trail; where the radar target is
  tRadarTargetLabel target;
  tObjectAtCursor object;
};

/** What map pages ask of the map search, which enters itself before the tasks start. Called under
 *  a window's lock; nothing here waits for a search, save FindMapObject. */
class tCursorSearch {
 public:
  virtual ~tCursorSearch() = default;

  /** Takes the place of the window's last question of this kind. False when no answer will come. */
  virtual bool Ask(tCursorQuestion, const tCursorPlace&) { return false; }
  /** After the question's event, once. Nothing when the event was for another window. */
  virtual std::optional<tCursorHit> TakeAnswer(tCursorQuestion, int /*window*/) { return {}; }
  /** The window's cursor has moved or gone: its searches stop, and what they found is forgotten. */
  virtual void Drop(int /*window*/) {}

  /** The object of this name at a place; empty when no map has it. */
  virtual tSharedHandle FindMapObject(const tMercatorPoint&, const tString& /*name*/) { return {}; }
  virtual bool HasExits() { return false; }
};

tCursorSearch& CursorSearch();
/** Null puts the quiet one back. */
void SetCursorSearch(tCursorSearch* search);

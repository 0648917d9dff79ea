#include "pages/map/cursor_targets.h"

#include "userdata/data_storage_proxy.h"

void tCursorTargets::Clear() {
  if (hasAsked) CursorSearch().Drop(place.window);
  *this = {};
}

void tCursorTargets::Search(const tCursorPlace& where, tMapMode mode) {
  Clear();
  place = where;
  showsPlace = mode == tMapMode::FindWaypoint;
  if (!place.view.perspective) runPoint = GpsRuns().Find(place.view, place.point, place.radius);
  Ask(mode == tMapMode::DeleteIcons ? tCursorQuestion::Icon : tCursorQuestion::RadarTarget);
}

void tCursorTargets::Ask(tCursorQuestion question) {
  constexpr int kWaypointRadius = 5;
  tCursorPlace asked = place;
  if (question == tCursorQuestion::Waypoint) asked.radius = kWaypointRadius;
  hasAsked = true;
  if (CursorSearch().Ask(question, asked)) open = question;
}

bool tCursorTargets::OnEvent(int event) {
  using enum tCursorQuestion;
  if (!open || event != static_cast<int>(*open)) return false;
  const auto answer = CursorSearch().TakeAnswer(*open, place.window);
  if (!answer) return false;
  const tCursorQuestion question = *std::exchange(open, std::nullopt);
  if (answer->isFound && Take(question, *answer)) return true;
  // Who is shown a place means that, and not his old trail past it.
  const tCursorQuestion third = showsPlace ? Object : Trail, last = showsPlace ? Trail : Object;
  if (question == RadarTarget) Ask(Waypoint);
  if (question == Waypoint) Ask(third);
  if (question == third) Ask(last);
  return false;
}

bool tCursorTargets::Take(tCursorQuestion question, const tCursorHit& answer) {
  const tDataStorageProxy store;
  switch (question) {
    case tCursorQuestion::RadarTarget:
      radarTarget = {answer.target, answer.point};
      break;
    case tCursorQuestion::Waypoint:
      if (auto found = store->GetWaypoint(answer.index)) waypoint = {answer.index, *found};
      break;
    case tCursorQuestion::Trail:
      trail = {answer.index, store->GetTrailName(answer.index), answer.point};
      break;
    case tCursorQuestion::Icon:
      if (auto found = store->GetIcon(answer.index)) icon = {answer.index, found->position};
      break;
    case tCursorQuestion::Object:
      feature = DescribeObject(answer.object);
      height = answer.object.height;
      break;
  }
  return TellsAnything() || icon;
}

tString tCursorTargets::Name() const {
  if (waypoint) return waypoint->waypoint.name;
  if (trail) return trail->name;
  if (radarTarget) return radarTarget->label.name;
  return feature ? feature->description : tString();
}

tMercatorPoint tCursorTargets::PlaceToTake(const tMercatorPoint& cursor) const {
  if (waypoint) return waypoint->waypoint.position;
  if (radarTarget) return radarTarget->place;
  if (feature && feature->place) return *feature->place;
  return trail ? trail->nearest : cursor;
}

tMercatorPoint tCursorTargets::PlaceToTell(const tMercatorPoint& cursor) const {
  return trail && !waypoint ? trail->nearest : PlaceToTake(cursor);
}

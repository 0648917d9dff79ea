#include "pages/map/cursor_targets.h"

#include "userdata/data_storage_proxy.h"

namespace {

using enum tCursorQuestion;

constexpr tCursorQuestion kToLookAround[] = {RadarTarget, Waypoint, Trail, Object};
/** Whoever has something to do with a place means the harbour, and not his old trail into it. */
constexpr tCursorQuestion kForPlace[] = {RadarTarget, Waypoint, Object, Trail};
constexpr tCursorQuestion kForIcons[] = {Icon};

}  // namespace

void tCursorTargets::Clear() {
  if (hasAsked) CursorSearch().Drop(place.window);
  *this = {};
}

void tCursorTargets::Search(const tCursorPlace& where, tMapMode mode) {
  Clear();
  place = where;
  if (!place.view.perspective) runPoint = GpsRuns().Find(place.view, place.point, place.radius);
  questions = mode == tMapMode::Normal        ? tQuestions(kToLookAround)
              : mode == tMapMode::DeleteIcons ? tQuestions(kForIcons)
                                              : tQuestions(kForPlace);
  AskNext();
}

void tCursorTargets::AskNext() {
  constexpr int kWaypointRadius = 5;
  if (questions.empty()) return;
  const tCursorQuestion question = questions.front();
  questions = questions.subspan(1);
  tCursorPlace asked = place;
  if (question == Waypoint) asked.radius = kWaypointRadius;
  hasAsked = true;
  if (CursorSearch().Ask(question, asked)) open = question;
}

bool tCursorTargets::OnEvent(int event) {
  if (!open || event != static_cast<int>(*open)) return false;
  const auto answer = CursorSearch().TakeAnswer(*open, place.window);
  if (!answer) return false;
  const tCursorQuestion question = *std::exchange(open, std::nullopt);
  if (answer->isFound) Take(question, *answer);
  if (!HasPlace()) AskNext();
  return answer->isFound;
}

/** Depths, woods and streets are none: a trail across them still counts. */
bool tCursorTargets::HasPlace() const {
  return radarTarget || waypoint || trail || icon || (feature && feature->place);
}

void tCursorTargets::Take(tCursorQuestion question, const tCursorHit& answer) {
  const tDataStorageProxy store;
  switch (question) {
    case RadarTarget:
      radarTarget = {answer.target, answer.point};
      break;
    case Waypoint:
      if (auto found = store->GetWaypoint(answer.index)) waypoint = {answer.index, *found};
      break;
    case Trail:
      feature.reset();
      trail = {answer.index, store->GetTrailName(answer.index), answer.point};
      break;
    case Icon:
      if (auto found = store->GetIcon(answer.index)) icon = {answer.index, found->position};
      break;
    case Object:
      feature = DescribeObject(answer.object);
      height = answer.object.height;
      break;
  }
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

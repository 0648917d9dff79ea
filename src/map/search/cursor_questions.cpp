#include "map/search/cursor_questions.h"

#include <algorithm>

#include "map/database/cursor_query.h"
#include "map/database/map_draw_job.h"
#include "map/search/names/name_index.h"
#include "map/search/objects/map_object.h"
#include "map/search/roads/exits.h"
#include "map/search/user/hit_tests.h"

namespace {

std::optional<tExitSummary> SummaryOf(const tHighwayExit& exit) {
  if (!exit.object) return std::nullopt;
  tExitSummary summary{exit.name, exit.description, {}, tSharedHandle(MakeRef<tExitDetails>(exit))};
  for (const tExitService& service : exit.services)
    summary.serviceSymbols.push_back(service.symbol);
  return summary;
}

tCursorHit FindObjectAtCursor(const tCursorPlace& place, const tAbortFlag& abort) {
  const tCursorAnswer answer =
      GetObjectInfoAtCursor({place.window, place.view, place.point, place.offset, place.radius,
                             place.lineRadius, &abort});
  tCursorHit hit;
  hit.isFound = answer.IsFound();
  hit.object = {answer.object, answer.name, answer.height, std::nullopt};
  if (answer.kind == tMapObjectKind::Exit) {
    hit.object.exit = SummaryOf(FindExitDetails(FindExitReference(answer.object)));
  }
  return hit;
}

constexpr struct tQuestion {
  tCursorQuestion question;
  tCursorHit (*search)(const tCursorPlace&, const tAbortFlag&);
} kQuestions[] = {{tCursorQuestion::Object, FindObjectAtCursor},
                  {tCursorQuestion::Waypoint, FindWaypointAtCursor},
                  {tCursorQuestion::Trail, FindTrailAtCursor},
                  {tCursorQuestion::Icon, FindIconAtCursor},
                  {tCursorQuestion::RadarTarget, FindRadarTargetAtCursor}};

const tQuestion* RowOf(tCursorQuestion question) {
  return std::ranges::find(kQuestions, question, &tQuestion::question);
}

}  // namespace

tCursorQuestions::tCursorQuestions() {
  for (const tQuestion& row : kQuestions) {
    for (int window = 0; window < kMapViews; ++window) slots.emplace_back(int(row.question));
  }
}

tSearchSlot<tCursorHit>& tCursorQuestions::SlotOf(tCursorQuestion question, int window) {
  return slots.at((RowOf(question) - kQuestions) * kMapViews +
                  std::clamp(window, 0, kMapViews - 1));
}

bool tCursorQuestions::Ask(tCursorQuestion question, const tCursorPlace& place) {
  return SlotOf(question, place.window).Ask([=](const auto& request) {
    return RowOf(question)->search(place, request.abort);
  });
}

std::optional<tCursorHit> tCursorQuestions::TakeAnswer(tCursorQuestion question, int window) {
  return SlotOf(question, window).Take();
}

void tCursorQuestions::Drop(int window) {
  for (const tQuestion& row : kQuestions) SlotOf(row.question, window).Cancel();
}

void tCursorQuestions::Hurry() {
  for (tSearchSlot<tCursorHit>& slot : slots) slot.Hurry();
}

tSharedHandle tCursorQuestions::FindMapObject(const tMercatorPoint& position, const tString& name) {
  return FindMapObjectAt(position, name);
}

bool tCursorQuestions::HasExits() { return kHighwayIndex.Count() > 0; }

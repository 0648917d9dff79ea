#include "dialogs/nav/tides/station_screen.h"

#include "core/text/translate.h"
#include "dialogs/nav/map_dialogs.h"
#include "nav/gps/gps.h"

namespace {

tSharedHandle StationOf(const tWindowOrder& order) {
  const auto* subject = std::any_cast<tObjectToShow>(&order.subject);
  return subject ? subject->object : tSharedHandle();
}

}  // namespace

tStationScreen::tStationScreen(const tWindowOrder& order, tScreenPoint graphPlace)
    : tWindow(order, tSize{464, 480}), station(StationOf(order)), graphPlace(graphPlace) {}

void tStationScreen::Open() { date.Show(tDateTime(GPS().Local())); }

void tStationScreen::OnControlChanged(int) {
  date.KeepInMonth();
  Predict();
}

void tStationScreen::OnTimer(int) {
  if (date.GoOn(tDateTime(GPS().Local()))) Predict();
}

void tStationScreen::Predict() {
  for (int id = kFirstLabel; FindControl(id); ++id) Control(id).SetLabel({});
  graph = {};
  isWaiting = Ask(date.Read(tDateTime(kSecondsPerDay / 2)));
}

void tStationScreen::ShowAnswer(const tString& name, tDayGraph day) {
  if (!name.IsEmpty()) SetTitle(name);
  graph = std::move(day);
  isWaiting = false;
}

void tStationScreen::Draw() {
  Paint();
  Canvas().SetClipRect(Place());
  const tScreenPoint at(Place().left + graphPlace.x, Place().top + graphPlace.y);
  if (graph.bars.empty()) {
    const tString note = isWaiting ? Tr("Working") : Tr("No Data");
    tDayGraph::DrawNote(Canvas(), at, note);
  } else {
    graph.Draw(Canvas(), at, GPS().Local() % kSecondsPerDay / 60);
  }
  DrawControls();  // a list that drops down lies over the graph
}

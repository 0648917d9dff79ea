#include "userdata/settings/map_view.h"

#include "kernel/host/device_model.h"

namespace {
constexpr tSettingsRecord<tMapOptions> kMapOptions{
    .number = 30, .whenMissing = tSettingsRecord<tMapOptions>::Leave};
}

tMapViewState tMapViewState::First() {
  tMapViewState state;
  if (GetProductBrand() == tBrand::Fellgard) state.range = 3218688;
  return state;
}

void tMapViewState::LeaveMode() {
  using enum tMapMode;
  const tMapMode left = std::exchange(mode, Normal);
  if (left == FindWaypoint || left == FindDistance) return;
  if (left >= PlanRoute || left == InitialiseGps) {
    range = savedRange;
    cursorActive = savedCursorActive;
    cursor = savedCursor;
    centre = savedCentre;
  } else {
    cursorActive = false;
  }
}

tMapOptions LoadMapOptions(int window) {
  if (const auto stored = kMapOptions.LoadStored(window)) return *stored;
  tMapOptions first;
  first.viewDestination = window == 1;
  first.rangeRings = window == 4;
  SaveMapOptions(window, first);
  return first;
}

void SaveMapOptions(int window, const tMapOptions& options) {
  kMapOptions.Save(options, window);
  kMapOptions.Commit(window);
}

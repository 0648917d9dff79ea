#include "userdata/settings/map_view.h"

#include "kernel/host/device_model.h"
#include "userdata/settings/map_modes.h"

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
  const auto end = TraitsOf(std::exchange(mode, tMapMode::Normal)).end;
  if (end == tMapModeTraits::LowersCursor) cursorActive = false;
  if (end != tMapModeTraits::RestoresView) return;
  range = savedRange;
  cursorActive = savedCursorActive;
  cursor = savedCursor;
  centre = savedCentre;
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

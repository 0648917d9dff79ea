// Where the map looks, and a boat to see on it.

#include <cmath>

#include "bench/helm/helm.h"
#include "bench/task_bench.h"
#include "map/database/database_proxy.h"
#include "map/database/map_draw_job.h"
#include "nav/gps/gps.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "userdata/settings/gps_receiver.h"
#include "userdata/settings/map_view.h"

namespace {

tLatLon Place(const tWords& words) {
  return tLatLon::Degrees(Decimal(words[0], -90, 90), Decimal(words[1], -180, 180));
}

void Look(const tWords& words) {
  tMapViewState view;
  view.centre = view.cursor = tMercatorPoint(Place(words));
  view.cursorActive = true;
  view.range = Decimal(words[2], 1, kMercatorPeriod);
  bench::Run([&] {
    kMapViewState.Save(view);
    tGroupManagerProxy().SelectModeGroup(tPages::FullMap);
  });
  bench::Wait(250);
}

void Orient(const tWords& words) {
  constexpr const char* kNames[] = {"north", "track", "course", "fixed", "tilted"};
  const auto* name = std::ranges::find(kNames, words[0]);
  if (name == std::end(kNames)) throw tScriptError("no such orientation: " + words[0]);
  bench::Run([&] {
    tMapOptions options = LoadMapOptions(0);
    options.orientation = static_cast<tMapOrientation>(name - kNames);
    SaveMapOptions(0, options);
    Shell().NotifyDisplaySettingsChanged();
  });
  bench::Wait(250);
}

void Sail(const tWords& words) {
  const tLatLon place = Place(words);
  const tGpsSimulator boat{.latitude = place.lat,
                           .longitude = place.lon,
                           .course = Decimal(words[2], 0, 360) * kRadiansPerDegree,
                           .speed = Decimal(words[3], 0, 1000),
                           .simulating = true};
  bench::Run([&] {
    GPS().EndMove(GPS().Mover());  // what plays may have her
    kGpsSimulator.Save({});        // one that is under way would keep its place
    kGpsSimulator.Save(boat);
  });
}

void ChooseChart(const tWords& words) {
  bench::Run([&] {
    for (int window = 0; window < kMapWindows; ++window) {
      tMapData mapData = kMapData.Load(window);
      mapData.source = kVectorCharts;
      mapData.chart = words.empty() ? "" : words[0];
      kMapData.Save(mapData, window);
    }
    tDatabaseProxy().RequestRescan();
  });
  bench::Wait(1000);
}

const tCommands kCommands{
    {"chart", "[FILE]", "the map pages show that vector chart of Maps0 or the card, or the first",
     ChooseChart},
    {"look", "LAT LON METRES", "the map page with its cursor there, at the nearest range", Look},
    {"orient", "NAME", "turns that map: north, track, course, fixed or tilted", Orient},
    {"sail", "LAT LON COURSE KNOTS", "starts the GPS simulator", Sail},
};

}  // namespace

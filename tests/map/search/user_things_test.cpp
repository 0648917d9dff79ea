#include "map/database/map_database.h"
#include "map/plotter/cursor_search.h"
#include "map/plotter/plotter.h"
#include "map/search/search_test.h"
#include "map/search/user/shown_route.h"
#include "nav/map_search.h"
#include "nav/present.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/trail_recording.h"

namespace {

using enum tCursorQuestion;
const tDataStorageProxy store;

int AddWaypoint(const char* name, tMercatorPoint at, tWaypointKind kind = tWaypointKind::User) {
  tWaypoint waypoint;
  waypoint.position = at, waypoint.name = name, waypoint.kind = kind;
  int id = kNoItem;
  store->AddWaypoint(waypoint, id);
  return id;
}

int AddRoute(const std::vector<int>& waypoints) {
  int id = kNoItem;
  store->AddRoute(id);
  for (const int point : waypoints)
    store->InsertRoutePoint(id, store->GetRoutePointCount(id), point);
  return id;
}

int AddTrail(const std::vector<tMercatorPoint>& points, bool isConnected = true) {
  int id = kNoItem;
  store->AddTrail(id);
  store->AppendTrailPoints(id, {points, std::vector<bool>(points.size(), isConnected)});
  return id;
}

/** Of the active trail, which leads her home. */
int AddActiveTrail(const std::vector<tMercatorPoint>& points) {
  const int id = AddTrail(points);
  kActiveTrail.Save({id});
  return id;
}

std::vector<tMercatorPoint> RouteAlong(int trail, int room = 100) {
  EXPECT_TRUE(MapSearch().RequestTrailRoute(trail, room));
  AwaitSearches();
  return MapSearch().TakeTrailRoute();
}

void PutBoat(const tMercatorPoint& place) {
  Present().nav.fix = {.valid = true};
  Present().nav.fix.SetPosition(tLatLon(place));
}

/** In a view of a metre for each pixel, unless it is said otherwise. */
tCursorHit Hit(tCursorQuestion question, tMercatorPoint cursor, int radius = 5, double scale = 1) {
  CursorSearch().Ask(question, {1, cursor, map_bench::ViewOf(cursor, scale), {}, radius});
  AwaitSearches();
  EXPECT_FALSE(CursorSearch().TakeAnswer(question, 0));
  return CursorSearch().TakeAnswer(question, 1).value();
}
int IndexAt(tCursorQuestion question, tMercatorPoint cursor, int radius = 5) {
  const tCursorHit hit = Hit(question, cursor, radius);
  return hit.isFound ? hit.index : kNoItem;
}

}  // namespace

SEARCH_TEST(Cursor, TakesTheNearestWaypointAndOfEqualOnesTheLater) {
  const int a = AddWaypoint("A", {0, -3}), b = AddWaypoint("B", {0, 3});
  const int point = AddWaypoint("1", {3, 0}, tWaypointKind::RoutePoint);
  AddWaypoint("Far", {0, 65536});
  EXPECT_EQ(IndexAt(Waypoint, {0, -1}), a);
  EXPECT_EQ(IndexAt(Waypoint, {0, 0}), b);
  EXPECT_EQ(IndexAt(Waypoint, {0, 0}, 2), kNoItem);
  EXPECT_EQ(IndexAt(Waypoint, {0, 3}, 0), b);

  kNavDestination.Save({.isActive = true, .isGoto = true, .targetWaypoint = point});
  EXPECT_EQ(IndexAt(Waypoint, {0, 0}), b);
  EXPECT_EQ(IndexAt(Waypoint, {1, 0}), point);
  kNavDestination.Save({.isActive = true, .isRoute = true, .routeId = AddRoute({point})});
  EXPECT_EQ(IndexAt(Waypoint, {0, 0}), point);
  kMapLayers.Save({.waypoints = false}, 1);
  EXPECT_EQ(IndexAt(Waypoint, {0, 3}), point);
}

SEARCH_TEST(Cursor, FindsIconsAndTargets) {
  int icon = 0;
  for (const int east : {-3, 3, 65536}) store->AddIcon({{0, east}}, icon);
  EXPECT_EQ(IndexAt(Icon, {}), 1);
  kMapLayers.Save({.icons = false}, 1);
  EXPECT_EQ(IndexAt(Icon, {}), kNoItem);

  struct : tRadarOnMap {
    std::vector<tRadarTarget> GetTargets() override {
      std::vector<tRadarTarget> targets(2);
      targets[1].key = 7, targets[1].newest = 9, targets[1].track[9] = {100, 100};
      return targets;
    }
  } radar;
  SetRadarOnMap(&radar);
  const tCursorHit hit = Hit(RadarTarget, {100, 105});
  EXPECT_EQ(std::tuple(hit.isFound, hit.target.key, hit.point),
            std::tuple(true, 7, tMercatorPoint(100, 100)));
  SetRadarOnMap(nullptr);
}

SEARCH_TEST(Cursor, FindsATrailAnywhereAlongItsLine) {
  std::vector<tMercatorPoint> points;
  for (int i = 0; i < 1500; ++i) points.push_back({0, 100 * i});
  const int line = AddTrail(points), dots = AddTrail({{500, 0}, {500, 100}}, false);
  for (const int east : {50, 99'850, 99'950, 100'050, 149'900}) {
    const tCursorHit hit = Hit(Trail, {4, east});
    EXPECT_EQ(std::tuple(hit.isFound, hit.index, hit.point),
              std::tuple(true, line, tMercatorPoint(0, east)));
  }
  EXPECT_EQ(IndexAt(Trail, {6, 50}), kNoItem);
  EXPECT_EQ(IndexAt(Trail, {500, 50}), kNoItem);
  EXPECT_EQ(IndexAt(Trail, {502, 98}), dots);
  EXPECT_TRUE(Hit(Trail, {-150'000, 0}, 10, 20'000).isFound);
  store->SetTrailVisible(line, false);
  EXPECT_EQ(IndexAt(Trail, {0, 50}), kNoItem);
}

SEARCH_TEST(Trails, BecomeTheirTurns) {
  using tPoints = std::vector<tMercatorPoint>;
  const auto through = [](const tPoints& corners) {
    tPoints trail{corners[0]};
    for (std::size_t i = 1; i < corners.size(); ++i) {
      const tMercatorPoint &a = corners[i - 1], &b = corners[i];
      for (int n = 1; n <= 10; ++n) {
        trail.push_back({a.y + (b.y - a.y) * n / 10, a.x + (b.x - a.x) * n / 10});
      }
    }
    return trail;
  };
  const tPoints voyage{{0, 0}, {3000, 500}, {3200, 4000}, {2900, 4500}, {-1000, 6000}};
  const auto tacked = [](int times) {
    tPoints trail;
    for (int i = 0; i <= times; ++i) trail.push_back({i % 2 * 1000, 300 * i});
    return trail;
  };
  const tPoints hours = tacked(60), days = tacked(160);
  tPoints fromAfar = days;
  fromAfar.insert(fromAfar.begin(), {-300'000, 0});
  const tPoints cases[][2] = {{through(voyage), voyage},
                              {through({{0, 0}, {15, 500}, {0, 1000}}), {{0, 0}, {0, 1000}}},
                              {through({{0, 0}, {45, 10}, {0, 40}}), {{0, 0}, {0, 40}}},
                              {hours, hours},
                              {days, {days.end() - 91, days.end()}},
                              {fromAfar, {days.end() - 92, days.end()}},
                              {{{5, 5}}, {{5, 5}, {5, 5}}},
                              {{}, {}}};
  for (const auto& [trail, route] : cases) {
    EXPECT_EQ(RouteAlong(AddActiveTrail(trail)), route) << trail.size();
  }

  // At her anchor she has swung further off the line home than the head of the mole lies.
  const tPoints mole{{0, 0}, {30, 900}, {45, 1000}, {0, 1000}}, home{mole[0], mole[1], mole[3]};
  EXPECT_EQ(RouteAlong(AddActiveTrail(mole)), home);

  // With less room for it the way is shorter, and leads to its end all the same.
  for (const int room : {40, 3, 2}) {
    const tPoints route = RouteAlong(AddActiveTrail(hours), room);
    EXPECT_LE(route.size(), room);
    EXPECT_EQ(route.back(), hours.back());
  }

  // Day after day round the cape, and today one way only.
  const tPoints out{{0, 0}, {0, -4000}, {-5000, -4000}, {-5000, 0}};
  tPoints week;
  for (int day = 0; day < 8; ++day) {
    week.insert(week.end(), out.begin(), out.end());
    week.insert(week.end(), out.rbegin(), out.rend());
  }
  week.insert(week.end(), out.begin(), out.end());
  EXPECT_THAT(RouteAlong(AddActiveTrail(week)), testing::IsSupersetOf(out)) << "not straight home";

  // Home from the sea, and the next day along both sides of a mole, and all night across a shoal of fish.
  const tPoints harbour{{0, 0}, {-500, 0}, {-500, 60}, {0, 15}, {500, 600}};
  tPoints night = harbour;
  for (int i = 0; i < 60; ++i) {
    const int drift = 5 * i;
    night.insert(night.end(), {{-5000, 400 + drift}, {-4000, 400 + drift}, {-5000, drift - 600}});
  }
  tPoints thereAndBack = hours;
  thereAndBack.insert(thereAndBack.end(), hours.rbegin(), hours.rend());
  for (const auto& [today, part] : {std::pair(night, harbour), {thereAndBack, hours}}) {
    const int trail = AddActiveTrail({{-3000, 3000}, {-3000, -3000}, {0, -3000}, {0, 0}});
    std::vector<bool> connected(today.size(), true);
    connected[0] = false;
    store->AppendTrailPoints(trail, {today, connected});
    EXPECT_THAT(RouteAlong(trail), testing::IsSupersetOf(part)) << "all the way home";
  }

  // Yesterday, a fix that was lost for 300 m, and today elsewhere.
  const int trail = AddTrail({{0, 0}, {0, 3000}});
  store->AppendTrailPoints(trail, {{{0, 3300}, {0, 6000}}, {false, true}});
  store->AppendTrailPoints(trail, {{{0, 90000}, {0, 95000}}, {false, true}});
  const tPoints yesterday{{0, 0}, {0, 6000}}, today{{0, 90000}, {0, 95000}};
  for (const auto& [boat, route] : {std::pair(0, yesterday), {95300, today}}) {
    PutBoat({0, boat});
    EXPECT_EQ(RouteAlong(trail), route) << "the boat lies at " << boat;
  }

  // With too many turns it is the part where she is, also some kilometres from its end.
  const int tour = AddTrail(days);
  PutBoat(days.front());
  EXPECT_EQ(RouteAlong(tour), tPoints(days.begin(), days.begin() + 91));
  PutBoat({0, days.back().x + 4000});
  EXPECT_EQ(RouteAlong(tour), tPoints(days.end() - 91, days.end()));
  // Planned from afar it begins where the tour does.
  PutBoat({0, days.back().x + 20'000});
  EXPECT_EQ(RouteAlong(tour), tPoints(days.begin(), days.begin() + 91));

  // From its end it is then the way home, without the days before.
  tPoints onceMore = days;
  onceMore.insert(onceMore.end(), days.rbegin(), days.rend());
  onceMore.push_back({-3000, 0});
  PutBoat(onceMore.back());
  EXPECT_EQ(RouteAlong(AddTrail(onceMore)), (tPoints{{0, 0}, {-3000, 0}}));
  Present() = {};
}

SEARCH_TEST(Trails, LeadHomeByTheWayThatSheHasCome) {
  using tPoints = std::vector<tMercatorPoint>;
  const tMercatorPoint berth{0, 0}, north{5000, 0}, east{0, 5000}, west{0, -5000}, south{-5000, 0},
      drifted{-5000, 700}, outside{40, 0}, mouth{-200, 100}, holiday{9000, 9000}, quay{9000, 8978},
      quayEnd{9000, 8956};
  // Between two trips the unit was off.
  const struct {
    const char* season;
    std::vector<tPoints> trips;
    tPoints home;
    bool isFull = false;
  } cases[] = {
      {"every week", {{berth, north, berth}, {berth, west, berth}, {berth, east}}, {berth, east}},
      {"the trail is full",
       {{north, west, berth}, {berth, north, berth}, {berth, east}},
       {berth, east},
       true},
      {"off at the mark, and 700 m on",
       {{berth, north, west}, {berth, south}, {drifted}},
       {berth, south}},
      {"by another channel to the same mark",
       {{berth, west, north}, {north, berth}, {berth, east, north}, {north, holiday}},
       {berth, east, north, holiday}},
      {"from the holiday's harbour",
       {{berth, holiday}, {holiday, north, holiday}, {holiday, east}},
       {holiday, east}},
      {"each time from a little further along the quay there",
       {{berth, holiday}, {holiday, north, quay}, {quay, west, quayEnd}, {quayEnd, east}},
       {quayEnd, east}},
      {"off outside the mole",
       {{berth, mouth, {0, 150}, outside}, {outside, north}},
       {berth, mouth, {0, 150}, outside, north}},
      {"still at her berth",
       {{berth, west, berth}, {berth, holiday, berth}, {berth}},
       {berth, holiday, berth}},
      {"found outside on the first trip",
       {{mouth, west, berth}, {berth, north, berth}, {berth, east}},
       {berth, east}},
      {"in the bay after the first night there",
       {{berth, east, holiday}, {holiday}},
       {berth, east, holiday}},
      {"at home after a round on the pond",
       {{berth, {0, 300}, {300, 300}, berth}},
       {berth, {0, 300}, {300, 300}, berth}},
      {"at home after a tour out and back by one line",
       {{berth, {3000, 4000}, {3, 4}}},
       {berth, {3000, 4000}, {3, 4}}},
      {"up and down past the boathouse",
       {{berth, {3000, 20}, {3010, -20}, {-3000, 30}}},
       {berth, {-3000, 30}}},
      {"back and past her berth by the line on which she came",
       {{berth, east, {3, -2000}, {-3000, -2000}}},
       {berth, {3, -2000}, {-3000, -2000}}},
      {"where a weak receiver lost its fix all the time",
       {{berth, east}, {east}, {east}, {east, {5000, 5000}}},
       {berth, east, {5000, 5000}}},
      {"from where the unit was on for a moment only",
       {{berth}, {{0, 300}, east}, {east, {5000, 5000}}},
       {berth, east, {5000, 5000}}},
      {"round an island and across her own way",
       {{berth, east, {3000, 5000}, {3000, 2000}, {-3000, 2000}}},
       {berth, {0, 2000}, {-3000, 2000}}},
      {"round the flat that had water yesterday",
       {{berth, north, berth}, {berth, east, {5000, 5000}, north}},
       {berth, east, {5000, 5000}, north}},
      {"first tried ashore, far from there",
       {{{90000, 0}}, {berth, north, berth}, {berth, east}},
       {berth, east}},
  };
  for (const int berthX : {0, kMercatorMaxX - 1000}) {
    const auto at = [&](const tMercatorPoint& place) {
      return tMercatorPoint(place.y, tMercatorPoint::Wrapped(berthX + place.x));
    };
    for (const auto& c : cases) {
      tTrailPoints trail;
      for (const tPoints& trip : c.trips) {
        for (std::size_t i = 0; i < trip.size(); ++i) trail.Append(at(trip[i]), i > 0);
      }
      trail.connected[0] = c.isFull;
      const int id = AddActiveTrail({});
      store->AppendTrailPoints(id, trail);
      tPoints home;
      for (const tMercatorPoint& place : c.home) home.push_back(at(place));
      EXPECT_EQ(RouteAlong(id), home) << c.season << ", from " << berthX;
    }
  }
}

SEARCH_TEST(Waypoints, AreListedByNearnessAcrossTheDateLineAndMeasuredAlongRoutes) {
  const auto at = [](double lon) { return tMercatorPoint(tLatLon::Degrees(0, lon)); };
  const int a = AddWaypoint("A", at(179)), b = AddWaypoint("B", at(-179.9));
  AddWaypoint("C", at(179)), AddWaypoint("Away", at(0));
  const int point = AddWaypoint("1", at(180), tWaypointKind::RoutePoint);
  tSearchBridge& bridge = SearchBridge();
  bridge.RequestNearestWaypoints(tLatLon::Degrees(0, 179.9), 3);
  const std::vector<tNameResult> found = Answer(bridge.nearestWaypoints);
  ASSERT_THAT(NamesOf(found), ElementsAre("B", "A", "C"));
  EXPECT_NEAR(found[0].distanceNm, 12, 0.01);
  EXPECT_NEAR(found[0].bearing, std::numbers::pi / 2, 1e-3);

  bridge.RequestRouteLength(AddRoute({a, b, point}));
  EXPECT_NEAR(Answer(bridge.routeLength), 72, 0.01);
  bridge.RequestRouteLength(AddRoute({}));
  AwaitSearches();
  EXPECT_FALSE(bridge.routeLength.Take() || bridge.routeLength.IsBusy());
}

SEARCH_TEST(RouteObjects, GoToTheMapsOrToThePlotterAsCardsComeAndGo) {
  const int shop = AddWaypoint("Shop", {0, 10}, tWaypointKind::MapObject);
  kNavDestination.Save(
      {.isActive = true, .isRoute = true, .routeId = AddRoute({AddWaypoint("A", {}), shop})});
  const auto marked = [] {
    return std::pair(MapDatabase().RouteObjects().size(), Plotter().GetRouteWaypoints());
  };
  using tMarked = decltype(marked());
  MapSearch().MarkDestination();
  EXPECT_EQ(marked(), tMarked(0, {shop}));
  EXPECT_EQ(IndexAt(Waypoint, {0, 10}), shop);
  LoadMaps({tMadeMap().Point("Shop", {10, 0}).Bytes()});
  EXPECT_EQ(marked(), tMarked(1, {}));

  tMapViewState planning = kMapViewState.Load();
  planning.mode = tMapMode::PlanRoute, planning.route = AddRoute({});
  planning.savedRange = 5000;
  kMapViewState.Save(planning);
  MapSearch().MarkDestination();
  EXPECT_EQ(marked(), tMarked(0, {}));
  ResetMapViewModes();
  EXPECT_EQ(kMapViewState.Load().range, 5000) << "what the user had before";
  kNavDestination.Save({.isActive = true,
                        .isGoto = true,
                        .legTo = tLatLon(tMercatorPoint(0, 10)),
                        .name = "Shop",
                        .targetKind = tTargetKind::MapObject});
  MapSearch().MarkDestination();
  EXPECT_EQ(marked(), tMarked(1, {}));
}

SEARCH_TEST(UserData, GoesToACardAndBack) {
  tSearchBridge& bridge = SearchBridge();
  AddWaypoint("Home", {1, 2});
  AddTrail({{1, 2}, {3, 4}});
  bridge.ExportFile("A:\\Data.usr");
  EXPECT_EQ(Answer(bridge.exported), tVolumeResult::Failed);
  bridge.ImportFile("A:\\Data.usr");
  EXPECT_EQ(Answer(bridge.imported).result, kFileNotFound);

  InsertCard({});
  bridge.ExportFile("A:\\Data.usr");
  EXPECT_EQ(Answer(bridge.exported), tVolumeResult::Done);
  EXPECT_TRUE(bridge.exportPercent.Take());
  store->DeleteAllWaypoints();
  bridge.ImportFile("A:\\Data.usr");
  EXPECT_EQ(Answer(bridge.imported).result, kLoaded);
  EXPECT_EQ(store->GetWaypoint(store->GetWaypointAt(0)).value().name, "Home");
}

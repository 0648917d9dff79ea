#include <gmock/gmock.h>

#include <cmath>
#include <filesystem>
#include <map>

#include "bench/factory_files.h"
#include "bench/picture_file.h"
#include "bench/task_bench.h"
#include "core/geo/view_warp.h"
#include "graphics/display.h"
#include "graphics/graphics.h"
#include "graphics/screen_texts.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "instruments/overlays/overlay_editor.h"
#include "kernel/host/device_keys.h"
#include "kernel/host/frame_buffer.h"
#include "map/database/cursor_query.h"
#include "map/plotter/cursor_search.h"
#include "nav/navigator/navigator.h"
#include "nav/route_points.h"
#include "services/plotjobs/draw_job_tracker.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/data_type.h"
#include "userdata/settings/gps_receiver.h"
#include "userdata/settings/map_view.h"

namespace {

using enum tDeviceKey;
using testing::HasSubstr;
using testing::Not;

constexpr tLatLon kHarbour = tLatLon::Degrees(41.45, -71.37);
constexpr double kMile = 1609.344;

tMercatorPoint Off(int north, int east) {
  const tMercatorPoint harbour(kHarbour);
  return {harbour.y + north, harbour.x + east};
}

/** Finds what the test says, and the objects that the maps really have. */
struct tSearch : tCursorSearch {
  bool Ask(tCursorQuestion question, const tCursorPlace& place) override {
    if (question == tCursorQuestion::Object) {
      const auto found = GetObjectInfoAtCursor(
          {place.window, place.view, place.point, place.offset, place.radius, place.lineRadius});
      hits[question].isFound = found.IsFound();
      hits[question].object = {found.object, found.name, found.height, {}};
    }
    System().PostEvent(static_cast<int>(question));
    return true;
  }
  std::optional<tCursorHit> TakeAnswer(tCursorQuestion question, int) override {
    return hits[question];
  }
  void Finds(tCursorQuestion question, int index, tMercatorPoint point = {}) {
    hits = {{question, {true, index, point, {}, {}}}};
  }
  std::map<tCursorQuestion, tCursorHit> hits;
} search;

struct tWatchedPainter : tPlotPainter {
  void Draw(int job, const tPlotRequest& request, const tMailAddress& replyTo) override {
    ++pictures, view = request.view;
    real->Draw(job, request, replyTo);
  }
  void Cancel(int job, const tSharedHandle& surface) override { real->Cancel(job, surface); }
  tPlotPainter* real = nullptr;
  int pictures = 0;
  tViewTransform view;
} painter;

/** What is done on a task, and all that follows from it. */
void Do(std::function<void()> action) {
  bench::Run(std::move(action));
  bench::Wait(300);
}

void Press(tDeviceKey key, int ms = 50) {
  MoveDeviceKey(key, tKeyMove::Down);
  bench::Wait(ms);
  MoveDeviceKey(key, tKeyMove::Up);
  bench::Wait(250);
}

void CloseBoxes() {
  for (int i = 0; i < 5 && ShownGroup().popups > 0; ++i) Press(Exit);
}

/** Lets time pass, and takes note of the alarms that it brings. */
void Pass(int seconds) {
  bench::Wait(seconds * 1000);
  CloseBoxes();
}

std::string Screen(const char* shot = nullptr) {
  if (const char* folder = std::getenv("MAP_SHOTS"); folder && shot) {
    WritePng(std::string(folder) + "/" + shot + ".png", ShownFrame().data(), kScreenWidth,
             kScreenHeight, kScreenWidth);
  }
  std::string all;
  for (const std::string& text : ScreenTexts()) all += text + "|";
  return all;
}

tMapViewState State() {
  tMapViewState state;
  bench::Run([&] { state = kMapViewState.Load(); });
  return state;
}

/** As another screen does it, from the steering page. */
void Borrow(tMapMode mode, int route = 0) {
  Do([=] {
    tMapViewState map;
    map.range = 2 * kMile;
    map.savedRange = 10 * kMile;
    map.mode = mode;
    map.route = route;
    map.returnMode = 4;
    kMapViewState.Save(map);
    tGroupManagerProxy().SelectModeGroup(tPages::FullMap);
  });
}

void Sail(double degrees, double knots, tLatLon from = kHarbour) {
  Do([=] {
    kGpsSimulator.Save({});
    kGpsSimulator.Save({from.lat, from.lon, degrees * kRadiansPerDegree, knots, 0, true});
  });
  Pass(5);
}

void SetOptions(const tMapOptions& options) {
  Do([&] {
    SaveMapOptions(0, options);
    Shell().NotifyDisplaySettingsChanged();
  });
}

int AddWaypoint(const char* name, tMercatorPoint place) {
  tWaypoint waypoint;
  waypoint.name = name;
  waypoint.position = place;
  int id = kNoItem;
  Do([&] {
    tDataStorageProxy()->AddWaypoint(waypoint, id);
    System().PostEvent(kUserDataEvent);
  });
  return id;
}

/** Each begins on the full map at two miles, with the boat at rest and nothing stored. */
class MapPages : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    SetProgramPath(bench::UnitFolder() / "Mareva-10D");
    KeepScreenTexts();
    bench::Boot(TaskTable(), [] {
      PrepareUnit();
      SetCursorSearch(&search);
      painter.real = &DrawJobs().Painter();
      DrawJobs().SetPainter(&painter);
    });
    Pass(3);
  }

  void SetUp() override {
    search.hits.clear();
    Do([&] {
      Navigator().StopNavigation();
      store->DeleteAllRoutes();
      store->DeleteAllWaypoints();
      store->DeleteAllTrails();
      SaveMapOptions(0, {});
      kMapLayers.Save({});
    });
    Sail(0, 0);
    Borrow(tMapMode::Normal);
  }

  const tDataStorageProxy store{};
};

TEST_F(MapPages, ABoatAtRestCostsOnePictureInFiveMinutes) {
  const int before = painter.pictures;
  Pass(290);
  EXPECT_EQ(painter.pictures, before);
  Pass(20);
  EXPECT_EQ(painter.pictures, before + 1);
}

TEST_F(MapPages, TheMapTurnsWithTheVoyage) {
  const int buoy = AddWaypoint("Buoy", Off(1500, -500));
  Do([] { kMapLayers.Save({.grid = true, .distances = true}); });
  Sail(70, 40);
  Pass(20);
  Do([=] { Navigator().GoToWaypoint(buoy); });
  Pass(15);
  const int course =
      static_cast<int>(std::lround(PresentNow().nav.desiredTrack * kDegreesPerRadian));
  using enum tMapOrientation;
  for (const auto& [orientation, rotation, shot] : {std::tuple{NorthUp, 0, "north_up"},
                                                    {TrackUp, course, "track_up"},
                                                    {CourseUp, course, "course_up"},
                                                    {Perspective, course, "tilted"}}) {
    SetOptions({.orientation = orientation,
                .rangeRings = orientation == NorthUp,
                .headingLineLength = 0.5});
    EXPECT_NEAR(painter.view.rotation, rotation, 1) << shot;
    EXPECT_THAT(Screen(shot), HasSubstr("Map - Simulating"));
  }
  for (const tDisplayMode mode : {kNightMode, kDayMode}) {
    Do([=] {
      tScreenOptions options = tGraphics::GetScreenOptions();
      options.displayMode = mode;
      tGraphics::SetScreenOptions(options);
    });
    SetOptions({.orientation = Perspective});
    EXPECT_EQ(std::ranges::count(ShownFrame(), kSkyPixel) > 0, mode == kDayMode);
  }
}

TEST_F(MapPages, AutoZoomKeepsTheDestinationInViewButNotItsRange) {
  const int buoy = AddWaypoint("Buoy", Off(20000, 0));
  Do([=] { Navigator().GoToWaypoint(buoy); });
  SetOptions({.autoZoom = true});
  Pass(2);
  EXPECT_THAT(Screen("auto_zoom"), HasSubstr("|30|mi"));
  Press(ZoomIn);
  Pass(2);
  EXPECT_THAT(Screen(), HasSubstr("|20|mi"));
  Pass(5);
  EXPECT_THAT(Screen(), HasSubstr("|30|mi"));
  EXPECT_NEAR(State().range, 2 * kMile, 1);
}

TEST_F(MapPages, AHeldZoomKeyWaitsASecondBeforeItRuns) {
  Press(ZoomOut, 1000);
  EXPECT_NEAR(State().range, 3 * kMile, 1);
  Press(ZoomOut, 2500);
  EXPECT_GT(State().range, 9 * kMile);
}

TEST_F(MapPages, TheCursorTellsOfWhatLiesUnderIt) {
  search.Finds(tCursorQuestion::Waypoint, AddWaypoint("Buoy", Off(0, 10)));
  Press(Right);
  EXPECT_THAT(Screen("cursor_on_waypoint"), HasSubstr("Buoy\n26 ft\n"));
  Pass(9);
  EXPECT_THAT(Screen(), Not(HasSubstr("26 ft")));
  Press(Waypoint);
  EXPECT_EQ(ShownGroup().front, kWaypointInfoDialog);
  CloseBoxes();

  search.Finds(tCursorQuestion::Trail, Navigator().trail.ActiveTrail(), Off(0, 0));
  Press(Left);
  EXPECT_THAT(Screen("cursor_on_trail"), HasSubstr("Trail 1\n"));
}

TEST_F(MapPages, TheCursorNamesATownOfTheMap) {
  Do([] {
    tMapViewState map;
    map.range = 400 * kMile;
    map.cursorActive = true;
    map.centre = map.cursor = tMercatorPoint(tLatLon::Degrees(59.35, 18.09));
    kMapViewState.Save(map);
    tGroupManagerProxy().SelectModeGroup(tPages::FullMap);
  });
  EXPECT_THAT(Screen("cursor_on_town"), HasSubstr("Stockholm, Sweden\n"));
}

TEST_F(MapPages, TheCursorPansAndComesBack) {
  Press(Right, 4000);
  const tMapViewState panned = State();
  EXPECT_GT(panned.centre.x, Off(0, 1500).x);
  EXPECT_NEAR(panned.cursor.y, Off(0, 0).y, 6);
  Press(Exit);
  EXPECT_EQ(State().centre, Off(0, 0));
  Press(Exit);
  EXPECT_EQ(State().centre, panned.cursor);

  Press(Menu);
  Press(Enter);  // Go To Cursor
  Pass(2);
  EXPECT_EQ(tMercatorPoint(PresentNow().nav.destination), panned.cursor);
  Screen("go_to_cursor");
}

TEST_F(MapPages, AForgottenCursorIsAskedAbout) {
  Press(Up);
  Pass(295);
  Press(Menu);
  bench::Wait(7000);
  EXPECT_THAT(Screen("menu"), Not(HasSubstr("The cursor is still up"))) << "he is busy";
  Press(Exit);
  bench::Wait(1000);
  EXPECT_THAT(Screen("question"), HasSubstr("The cursor is still up"));
  Press(Enter);
  EXPECT_FALSE(State().cursorActive);
}

TEST_F(MapPages, ModesEndWithExit) {
  using enum tMapMode;
  struct {
    tMapMode mode;
    const char* title;
    int pagesAfter;
    double milesAfter;
  } const cases[] = {
      {InitialiseGps, "Initializing GPS", 4, 10},   {DeleteIcons, "Deleting Icons", 3, 2},
      {FindDistance, "Finding Distance", 3, 2},     {PlanRoute, "Planning Route", 4, 10},
      {ViewRoute, "Viewing Route", 4, 10},          {FindWaypoint, "Finding Waypoint", 4, 2},
      {SelectPosition, "Selecting Position", 4, 10}};
  for (const auto& c : cases) {
    Borrow(c.mode);
    EXPECT_THAT(Screen(c.title), HasSubstr(c.title));
    EXPECT_TRUE(State().cursorActive);
    Press(Pages);
    EXPECT_EQ(ShownGroup().popups, c.pagesAfter == 3);
    CloseBoxes();
    Press(Exit);
    EXPECT_EQ(State().mode, Normal);
    EXPECT_EQ(ShownGroup().mode, c.pagesAfter) << c.title;
    EXPECT_NEAR(State().range, c.milesAfter * kMile, 1) << c.title;
  }
}

TEST_F(MapPages, EntWorksByTheMode) {
  Borrow(tMapMode::SelectPosition);
  Press(Up, 800);
  Press(Enter);
  EXPECT_GT(State().selected.y, Off(20, 0).y);
  EXPECT_EQ(State().mode, tMapMode::Normal);

  Borrow(tMapMode::FindDistance);
  Press(Left, 1500);
  Press(Enter);
  EXPECT_THAT(Screen(), HasSubstr("|0 ft"));
  Press(Up, 1500);
  EXPECT_THAT(Screen("distance"), HasSubstr(" mi\n"));
  Borrow(tMapMode::FindDistance);
  Press(Up);
  EXPECT_FALSE(State().originPicked) << "chosen again, it measures from the boat";

  Borrow(tMapMode::DeleteIcons);
  int icon = 0;
  Do([&] { store->AddIcon({Off(0, 0), 10000}, icon); });
  Press(Enter);
  EXPECT_THAT(Screen(), HasSubstr("No icon found"));
  CloseBoxes();
  search.Finds(tCursorQuestion::Icon, icon);
  Press(Up);
  Press(Enter);
  Do([&] { EXPECT_EQ(store->GetIconCount(), 0); });
}

TEST_F(MapPages, ARouteIsMadeOnTheMap) {
  int route = kNoItem;
  const int buoy = AddWaypoint("Buoy", Off(-900, -1200));
  Do([&] { store->AddRoute(route); });
  Borrow(tMapMode::PlanRoute, route);
  const auto add = [](tDeviceKey way) {
    Press(way, 1500);
    Press(Enter);
    EXPECT_THAT(Screen(), HasSubstr("Waypoint Added"));
    CloseBoxes();
  };
  search.Finds(tCursorQuestion::Waypoint, buoy);
  add(Down);
  search.hits.clear();
  add(Right);
  add(Up);
  Press(Left, 1200);
  EXPECT_THAT(Screen("route"), HasSubstr("(3)"));
  Press(Menu);
  EXPECT_THAT(Screen(), HasSubstr("Exit route planning"));
  CloseBoxes();

  Do([&] {
    EXPECT_EQ(store->GetRoutePoint(route, 0), buoy);
    while (store->InsertRoutePoint(route, 0, buoy) == kStored) {
    }
  });
  Press(Enter);
  EXPECT_THAT(Screen(), HasSubstr("This route is full."));
  EXPECT_EQ(State().mode, tMapMode::Normal);
  Do([&] { EXPECT_EQ(store->GetWaypointCount(), 3) << "none is left over"; });
}

TEST_F(MapPages, TwoMapsKeepTheirOwnViews) {
  Press(Up);
  Do([] { tGroupManagerProxy().SelectModeGroup(tPages::TwoMaps); });
  Screen("two_maps");
  Do([] { EXPECT_FALSE(kMapViewState.Load(1).cursorActive); });
  EXPECT_TRUE(State().cursorActive);
}

TEST_F(MapPages, NoDataBoxIsLostUnderTheStatusBar) {
  static constexpr int kBar = 570;
  Do([] {
    tOverlay speed(tDeviceDataIdent(DataIdent(kSpeedData)), tOverlaySize::Small,
                   tOverlay::kUserPosition);
    speed.y = kBar;
    tOverlayEditor().Add(speed);
  });
  Do([] {
    tOverlayEditor boxes;
    EXPECT_LE(boxes.At(0).value().Rect().bottom, kBar);
    boxes.RemoveAt(0);
  });
}

TEST_F(MapPages, ExitTwiceShowsTheSpeedometer) {
  Sail(0, 30);
  Press(Exit);
  Press(Exit);
  Press(ZoomOut);
  EXPECT_THAT(Screen("speedometer"), Not(HasSubstr("Simulating")));
  Press(Exit);
  EXPECT_THAT(Screen(), HasSubstr("Simulating"));
  Press(Exit);
  EXPECT_THAT(Screen(), Not(HasSubstr("Simulating")));
  Press(Up);
  EXPECT_THAT(Screen(), HasSubstr("Simulating")) << "the cursor is on the map";
}

TEST_F(MapPages, TheSteeringPageLeadsAlongTheLeg) {
  const int buoy = AddWaypoint("Buoy", Off(1200, 0));
  Sail(0, 20);
  Do([=] {
    Navigator().GoToWaypoint(buoy);
    tGroupManagerProxy().SelectModeGroup(tPages::Steering);
  });
  Pass(20);
  EXPECT_THAT(Screen("steering_on_course"), HasSubstr("Going To Buoy"));
  Sail(0, 20, tLatLon(Off(400, 300)));  // the simulator heads for the buoy by itself
  Pass(5);
  Press(ZoomIn);
  EXPECT_THAT(Screen("steering_off_course"), HasSubstr("0.15"));
  Do([] { tGroupManagerProxy().SelectModeGroup(tPages::MapSonarAndSteering); });
  Screen("steering_small");

  Do([] {
    tGroupManagerProxy().SelectModeGroup(tPages::Steering);
    kGpsSimulator.Save({});
  });
  Pass(20);
  int shown = 0;
  for (int i = 0; i < 8; ++i) {
    Pass(1);
    shown += Screen().find("0.15") != std::string::npos ? 1 : 0;
  }
  EXPECT_EQ(shown, 4) << "the way to an old position blinks";
}

TEST_F(MapPages, TheOffCoursePanelNamesTheSideOfTheLeg) {
  constexpr int kGroup = 9;
  Do([&] {
    const int route = StoreRoute("North", std::vector{Off(0, 0), Off(1200, 0)}, 0).route;
    Navigator().FollowRoute({.route = route, .findNearest = true});
    store->AddGroupWindow(
        1, kGroup,
        {kDataPanelPage, {0, 0}, {400, 300}, tDeviceDataIdent(DataIdent(kOffCourseData))});
    tGroupManagerProxy().SelectModeGroup(1, kGroup);
  });
  for (const auto& [east, side] : {std::pair{300, "mi R|"}, {-300, "mi L|"}}) {
    Sail(0, 0, tLatLon(Off(400, east)));
    EXPECT_THAT(Screen("off_course"), HasSubstr(side));
  }
}

}  // namespace

#include <gtest/gtest.h>

#include "core/geo/datum.h"
#include "graphics/display.h"
#include "map/plotter/overlay_file.h"
#include "map/plotter/point_drawing.h"
#include "map/plotter/position_grid.h"
#include "map/plotter/route_drawing.h"
#include "map/plotter/trail_layer.h"
#include "radar/radar_target.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/nav_destination.h"
#include "userdata/settings/trail_recording.h"

namespace {

using enum tPositionNotation;

/** A view of 4000 metres, ten to the pixel, and an empty store. */
class Layers : public testing::Test {
 protected:
  Layers() { tDataStorageProxy::SetStore(nullptr); }

  void Draw(void (*layer)(tLayerDrawRequest&), int window = 0) {
    tLayerDrawRequest request({.window = window, .backBuffer = surface, .view = view});
    picture.Fill(kPaper);
    layer(request);
  }
  tPixel At(int y, int x) const {
    const tScreenPoint pixel = view.WorldToScreen({y, x});
    return picture.Row(pixel.y)[pixel.x];
  }
  int Add(int y, int x, tWaypointKind kind = tWaypointKind::User) {
    tWaypoint waypoint;
    waypoint.position = {y, x};
    waypoint.kind = kind;
    int id = kNoItem;
    store->AddWaypoint(waypoint, id);
    return id;
  }

  static constexpr tPixel kPaper = 0x1234;
  const tDataStorageProxy store{};
  const tViewTransform view{{0, 0}, {4000, 4000}, {401, 401}, 0, {}};
  const tSharedHandle surface = tGraphics::CreateSurface({401, 401});
  const tPixmap picture = tDrawState::Of(surface)->pixmap;
};

TEST_F(Layers, PointsOfRoutesAreNotAmongTheWaypoints) {
  Add(1000, 1000);
  Add(2000, 2000, tWaypointKind::MapObject);
  Draw(DrawWaypoints);
  EXPECT_NE(At(1000, 1000), kPaper);
  EXPECT_EQ(At(2000, 2000), kPaper);
  Draw([](tLayerDrawRequest& request) { DrawListedWaypoints(request, std::array{1, 99}); });
  EXPECT_NE(At(2000, 2000), kPaper);
}

TEST_F(Layers, TheLegUnderWayStandsOutOfItsRoute) {
  int route = kNoItem;
  store->AddRoute(route);
  for (int i = 0; i < 4; ++i) store->InsertRoutePoint(route, i, Add(2000, 500 + 1000 * i));
  kNavDestination.Save({.isActive = true,
                        .isRoute = true,
                        .legFrom = tLatLon(tMercatorPoint(2000, 1500)),
                        .legTo = tLatLon(tMercatorPoint(2000, 2500)),
                        .routeId = route,
                        .legIndex = 2});
  const tPixel leg = tDisplay::LogicalPixel(kColourRouteLeg);
  struct {
    tMapMode mode;
    std::array<tPixel, 3> legs;
  } const cases[] = {
      {tMapMode::Normal, {leg, tDisplay::LogicalPixel(kColourCourse), leg}},
      {tMapMode::ViewRoute, {leg, leg, leg}},
      {tMapMode::PlanRoute, {kPaper, leg, leg}},
      {tMapMode::FindWaypoint, {kPaper, kPaper, kPaper}},
  };
  for (const auto& c : cases) {
    tMapViewState map;
    map.mode = c.mode;
    map.route = route;
    map.insertPosition = 1;
    kMapViewState.Save(map);
    Draw(DrawRoutes);
    EXPECT_EQ((std::array{At(2000, 1000), At(2000, 2000), At(2000, 3000)}), c.legs) << int(c.mode);
  }
}

TEST(GreatCircleLeg, BendsFromTwentyFiveMilesOn) {
  for (const auto& [miles, pieces] : {std::pair{24.9, 1}, {25.1, 3}, {250, 5}, {1001, 21}}) {
    const tLatLon from = tLatLon::Degrees(50, 179);
    tLatLon to = from;
    to.Offset(miles, 1.4);
    const auto corners = GreatCircleLeg(tMercatorPoint(from), tMercatorPoint(to));
    ASSERT_EQ(std::ssize(corners), pieces + 1);
    for (int i = 0; i <= pieces; ++i) {
      tLatLon on = from;
      on.Offset(miles * i / pieces, 1.4);
      EXPECT_NEAR(corners[i].y, tMercatorPoint(on).y, 5);
      EXPECT_NEAR(corners[i].x, tMercatorPoint(on).x, 5);
    }
  }
}

TEST_F(Layers, TrailsAreWholeButWhereThePenWasLifted) {
  int trail = kNoItem;
  store->AddTrail(trail);
  store->SetTrailMaxPoints(trail, 5000);
  tTrailPoints points;
  for (int i = 0; i < 2500; ++i) points.Append({2000, 200 + i + i / 1000 * 500}, i != 2000);
  store->AppendTrailPoints(trail, points);
  const tPixel ink = tDisplay::PalettePixel(DefaultTrailColor());

  Draw(DrawTrails);
  EXPECT_EQ(At(2000, 1450), ink) << "from one batch to the next";
  EXPECT_EQ(At(2000, 2950), kPaper);
  EXPECT_EQ(At(2020, 3700), ink) << "the disc at its end";
  Draw(DrawTrails, kSteeringMapWindow);
  EXPECT_EQ(At(2000, 1450), kPaper);

  kActiveTrail.Save({trail});
  Draw(DrawTrails, kSteeringMapWindow);
  EXPECT_EQ(At(2000, 3690), ink);
  EXPECT_NE(At(2020, 3700), ink) << "it goes on";

  store->SetTrailVisible(trail, false);
  Draw(DrawTrails);
  EXPECT_EQ(At(2000, 1450), kPaper);
}

TEST_F(Layers, TrailsComeBackIntoSightWithoutADisc) {
  int trail = kNoItem;
  store->AddTrail(trail);
  tTrailPoints points;  // out to the east at 1000, and home again at 3000
  for (int i = 0; i < 1000; ++i) {
    points.Append({i < 500 ? 1000 : 3000, 500 * (i < 500 ? i : 999 - i)}, true);
  }
  store->AppendTrailPoints(trail, points);
  Draw(DrawTrails);
  const tPixel ink = tDisplay::PalettePixel(DefaultTrailColor());
  for (const int x : {200, 2000, 3990}) {
    EXPECT_EQ((std::array{At(1000, x), At(2000, x), At(3000, x)}), (std::array{ink, kPaper, ink}));
    EXPECT_EQ((std::array{At(1030, x), At(3030, x)}), (std::array{kPaper, kPaper}));
  }
}

TEST_F(Layers, TracksOfRadarTargetsGoRoundTheirRing) {
  struct : tRadarOnMap {
    std::vector<tRadarTarget> GetTargets() override {
      tRadarTarget target;
      target.oldest = 199;
      target.newest = 1;
      target.track[199] = {1000, 1000}, target.track[0] = {1000, 3000};
      target.track[1] = {3000, 3000};
      return {target};
    }
  } radar;
  SetRadarOnMap(&radar);
  Draw(DrawRadarTargets);
  SetRadarOnMap(nullptr);
  EXPECT_NE(At(1000, 2000), kPaper);
  EXPECT_NE(At(2000, 3000), kPaper);
  EXPECT_EQ(At(2000, 2000), kPaper);
}

TEST_F(Layers, GridLinesLieOnRoundMinutes) {
  kMapLayers.Save({.grid = true});
  Draw(DrawPositionGrid);
  const int line = tMercatorPoint(tLatLon::Degrees(2 / 60.0, 0)).y;
  EXPECT_NE(At(line, 500), kPaper);
  EXPECT_NE(At(500, line), kPaper);
  EXPECT_EQ(At(line / 2, 500), kPaper);
  EXPECT_EQ(GridStep(DegreesMinutes, 60, 600), 30);
  EXPECT_EQ(GridStep(Degrees, 0.001, 600), 0.06);
  EXPECT_EQ(GridLabelAngle(180), 0);
  EXPECT_EQ(GridLabelAngle(270), 90);
}

TEST_F(Layers, GridLinesAreRoundInTheUsersDatum) {
  constexpr int kTokyo = 181;  // its equator lies some 700 m further north
  kMapLayers.Save({.grid = true});
  tPositionSettings settings;
  settings.datum = kTokyo;
  kPositionSettings.Save(settings);
  Draw(DrawPositionGrid);
  kPositionSettings.Save({});
  tLatLon equator;
  DatumToWgs84(kTokyo, equator);
  const int line = tMercatorPoint(equator).y;
  ASSERT_GT(line, 500);
  EXPECT_NE(At(line, 1500), kPaper);
  EXPECT_EQ(At(line - 100, 1500), kPaper);
}

TEST(GridLabel, HasNoIdleZeros) {
  struct {
    tPositionNotation notation;
    const char *text, *label;
  } const cases[] = {
      {Degrees, "N  41.00000°", "41°"},
      {Degrees, "W 141.25000°", "141.25°"},
      {DegreesMinutes, "N   4°00.000'", "4°"},
      {DegreesMinutes, "N  41°30.000'", "41°30'"},
      {DegreesMinutes, "N  41°00.500'", "41°00.5'"},
      {DegreesMinutesSeconds, "N  41°00'00.0\"", "41°"},
      {DegreesMinutesSeconds, "N  41°30'00.0\"", "41°30'"},
      {DegreesMinutesSeconds, "N  41°30'15.0\"", "41°30'15\""},
      {DegreesMinutesSeconds, "N 4", "N 4"},
  };
  for (const auto& c : cases) EXPECT_EQ(TrimGridLabel(c.text, c.notation), c.label);
}

TEST(ImageOverlay, ShowsTheTilesThatSuitTheView) {
  constexpr tPixel kRed555 = 0x7C00, kGreen555 = 0x03E0, kBlue555 = 0x001F;
  const unsigned changes = tDisplay::Changes();
  EXPECT_EQ(DrawOverlayFile(OverlayFile(53), 10).Row(2)[7], kRed555);
  const tPixmap close = DrawOverlayFile(OverlayFile(53), 100);
  EXPECT_EQ(close.Row(75)[25], kGreen555);
  EXPECT_EQ(close.Row(25)[75], kBlue555);
  const tPixmap southUp = DrawOverlayFile(OverlayFile(53), 100, 180);
  EXPECT_EQ(southUp.Row(25)[75], kGreen555);
  EXPECT_EQ(southUp.Row(75)[25], kBlue555);
  EXPECT_EQ(tDisplay::Changes(), changes) << "the palette is everybody's";

  for (const int east : {29 /* the root again */, -5, 75, 1 << 30}) {
    EXPECT_EQ(DrawOverlayFile(OverlayFile(east), 100).Row(75)[25], kGreen555) << east;
  }
  EXPECT_FALSE(DrawOverlayFile(OverlayFile(53).substr(0, 40), 100));
  EXPECT_FALSE(DrawOverlayFile("\xFF\xFF\xFF\x7F" + OverlayFile(53).substr(4), 100))
      << "beyond the pole";
}

}  // namespace

#include <gtest/gtest.h>

#include <sstream>

#include "core/yardstick.h"
#include "graphics/display.h"
#include "graphics/draw_state.h"
#include "graphics/graphics.h"
#include "nav/present.h"
#include "pages/data_panels.h"
#include "pages/map/exit_box.h"
#include "pages/map/heading_line.h"
#include "pages/map/map_cursor.h"
#include "pages/map/map_picture.h"
#include "pages/map/map_scale.h"
#include "pages/map/north_indicator.h"
#include "pages/map/range_rings.h"
#include "pages/map/speedometer.h"
#include "pages/map/steering_data.h"
#include "services/plotjobs/draw_job_tracker.h"
#include "ui/toolkit/window_factory.h"

namespace {

constexpr double kMile = 1609.344;
constexpr tPixel kPaper = 0x1234;
constexpr tUnitSettings kStatute{.heading = tHeadingReference::True};
constexpr tUnitSettings kMetric{.distance = tDistanceUnit::Metric};

TEST(MapScale, StepsThroughRoundRanges) {
  struct {
    double metres;
    tZoom zoom;
    double latitude;
    const tUnitSettings& units;
    const char* shown;
  } const cases[] = {
      {kMile, tZoom::In, 0, kStatute, "0.8"},
      {kMile, tZoom::Out, 0, kStatute, "1.5"},
      {2499, tZoom::Keep, 0, kMetric, "2"},
      {2501, tZoom::Keep, 0, kMetric, "3"},
      {100000, tZoom::Keep, 0, kMetric, "100"},
      {4000 * kMile, tZoom::Out, 0, kStatute, "4000"},
      {4000 * kMile, tZoom::Keep, 60, kStatute, "2000"},  // a sixth of the earth at most
      {100, tZoom::In, 0, kMetric, "0.1"},                // and 100 map metres at least
      {100, tZoom::In, 60, kMetric, "0.08"},
  };
  for (const auto& c : cases) {
    const tMercatorPoint centre(tLatLon::Degrees(c.latitude, 0));
    EXPECT_EQ(tMapScale{c.metres}.Stepped(c.zoom, centre, c.units).Text(c.units), c.shown);
  }

  // The steps of a chart, each of which must read unlike the next.
  const std::pair<double, const char*> steps[] = {{0.25, "1/4"}, {0.6, "0.6"}, {1.07, "1"},
                                                  {1.2, "1.2"},  {2.4, "2"},   {4.8, "5"}};
  for (const auto& [miles, shown] : steps)
    EXPECT_EQ((tMapScale{miles / 0.0001740918661021294, 0, true}.Text(kStatute)), shown);
}

TEST(MapCursor, GathersSpeedAndKeepsItRoundACorner) {
  const tRect room{0, 0, 799, 599};
  tMapCursor cursor;
  cursor.at = {51, 300};
  EXPECT_FALSE(cursor.Move(tArrow::Left, room));
  EXPECT_TRUE(cursor.Move(tArrow::Left, room));
  cursor.Release(tArrow::Left);
  for (int i = 0; i < 9; ++i) cursor.Move(tArrow::Right, room);
  EXPECT_EQ(cursor.at.x, 49 + 4 * 1 + 4 * 2 + 3);
  for (int i = 0; i < 40; ++i) cursor.Move(tArrow::Right, room);
  cursor.Move(tArrow::Up, room);
  cursor.Release(tArrow::Right);
  cursor.Move(tArrow::Up, room);
  EXPECT_EQ(cursor.at.y, 280);
}

TEST(MapFrame, PlacesLieWhereProjPutsThem) {
  std::vector<std::string> places;
  for (const auto& [lon, lat] : {std::pair{-71.33, 41.48}, {-71.36, 41.465}, {-71.301, 41.497}}) {
    places.push_back(std::to_string(lon) + " " + std::to_string(lat));
  }
  const auto answers = AskYardstick("proj +proj=merc +R=6356752.3142", places);
  const auto pair = [](const std::string& line) {
    std::array<double, 2> v{};
    std::istringstream(line) >> v[0] >> v[1];
    return v;
  };
  const auto onMap = [&](int i) {
    return tMercatorPoint(tLatLon::Degrees(pair(places[i])[1], pair(places[i])[0]));
  };
  const tMapAim aim{.centre = onMap(0), .anchor = {395, 296}, .worldWidth = 8592};
  const tViewTransform view = aim.View({790, 592}, {851, 633}, {30, 20});
  const tMapFrame frame{view, {30, 20}, {5, 5, 794, 596}};
  for (int i = 0; i < 3; ++i) {
    const auto at = frame.ToScreen(onMap(i));
    EXPECT_NEAR(at->x, 400 + (pair(answers[i])[0] - pair(answers[0])[0]) * 789 / 8592, 1);
    EXPECT_NEAR(at->y, 301 - (pair(answers[i])[1] - pair(answers[0])[1]) * 789 / 8592, 1);
  }
}

TEST(MapWording, TheWayToTheCursorIsThatOfGeodSolve) {
  const tLatLon boat = tLatLon::Degrees(41.48, -71.33);
  const tMapWording wording{kStatute, tPositionFormat()};
  // The sphere on which a minute of arc is a nautical mile.
  const auto answers = AskYardstick("GeodSolve -i -e 6366707.0195 0",
                                    {"41.48 -71.33 41.7 -70.1", "41.48 -71.33 38.7 -9.1"});
  int i = 0;
  for (const tLatLon& to : {tLatLon::Degrees(41.7, -70.1), tLatLon::Degrees(38.7, -9.1)}) {
    double bearing = 0, ignored = 0, metres = 0, miles = 0, degrees = 0;
    std::string unit;
    std::istringstream(answers[i++]) >> bearing >> ignored >> metres;
    std::istringstream(wording.WayText(boat, to, 0).ToUtf8()) >> miles >> unit >> degrees;
    EXPECT_NEAR(miles * kMile / metres, 1, 0.0005);
    EXPECT_NEAR(degrees, bearing, 0.5);
  }
  tLatLon close = boat;
  close.Offset(0.06, kHalfPi);
  EXPECT_EQ(wording.WayText(boat, close, 0), "365 ft\n90° true");
  const tLatLon cape = tLatLon::Degrees(-41.3, 108.67);
  EXPECT_EQ(wording.WayText(boat, cape, 0).Mid(0, 7), "12416 mi");
}

/** A picture of 640 x 480 pixels, one for a metre, whose jobs are done when the test says so. */
class MapPicture : public testing::Test, tPlotPainter {
 protected:
  MapPicture() {
    DrawJobs().SetPainter(this);
    picture.Begin({640, 480});
    Look(0);
    Finish();
  }
  ~MapPicture() override { DrawJobs().SetPainter(nullptr); }

  void Draw(int number, const tPlotRequest& request, const tMailAddress&) override {
    ++orders, job = number, last = request;
  }
  void Cancel(int, const tSharedHandle&) override { ++cancels; }
  void Look(int east, bool isUrgent = false) {
    picture.Request(
        {.centre = {0, east}, .anchor = {320, 240}, .worldWidth = 639, .isUrgent = isUrgent});
  }
  void Finish() {
    DrawJobs().OnDone({job, 0});
    picture.OnDone();
    picture.OnIdle();
  }

  tMapPicture picture{0};
  tPlotRequest last;
  int orders = 0, cancels = 0, job = 0;
};

TEST_F(MapPicture, IsShiftedAsLongAsItsMarginLasts) {
  EXPECT_EQ(last.view.screenSize, tScreenPoint(701, 521));
  Look(8);
  EXPECT_EQ(picture.Frame({}).scroll, tScreenPoint(38, 20));
  EXPECT_EQ(orders, 1);
  Look(9);
  Look(12);
  EXPECT_EQ(orders, 2) << "the coming one covers it";
  Finish();
  EXPECT_TRUE(picture.IsSettled());

  Look(340);
  EXPECT_FALSE(last.isFromScratch);
  Finish();
  Look(340 + 730);
  EXPECT_TRUE(last.isFromScratch) << "next to nothing is left of the old one";
  Finish();
}

TEST_F(MapPicture, OneThatWasGivenUpTooLateIsShownInItsOwnPlace) {
  Look(100, true);
  Look(200, true);
  EXPECT_EQ(cancels, 1);
  Finish();
  EXPECT_EQ(picture.Frame({}).scroll.x, 130);
  EXPECT_TRUE(picture.IsWanted());
  Look(200, true);
  Finish();
  EXPECT_EQ(picture.Frame({}).scroll.x, 30);
}

TEST(HeadingLine, IsMarkedAtRoundTimes) {
  EXPECT_EQ(HeadingLineTimes(1.2, 10), (std::vector{240, 120, 360}));
  EXPECT_EQ(HeadingLineTimes(1.2, 6), (std::vector{450, 225, 675}));
  EXPECT_EQ(HeadingLineTimes(1, 6), (std::vector{450, 225}));
  EXPECT_TRUE(HeadingLineTimes(1, 0).empty());
  EXPECT_EQ(FormatDuration(3725), "1:02:05");
  EXPECT_EQ(FormatDuration(59), "0:59");
}

TEST(HeadingLine, IsAsLongAsTheUserWantsIt) {
  const tViewTransform view({0, 0}, {8000, 8000}, {801, 801}, 0, {});
  const tSharedHandle surface = tGraphics::CreateSurface({801, 801});
  const tPixmap picture = tDrawState::Of(surface)->pixmap;
  tBoat boat;
  boat.place = {1000, 2000};
  boat.position = tLatLon(boat.place);
  const std::pair<const tUnitSettings&, double> cases[] = {{kMetric, 5}, {kStatute, 3}};
  for (const auto& [units, length] : cases) {
    picture.Fill(kPaper);
    tCanvas canvas;
    canvas.Attach(surface);
    tMapOptions options{.headingLineTicks = false, .headingLineTimes = false};
    options.headingLineLength = static_cast<float>(length);
    DrawHeadingLine(canvas, {view, {0, 0}, {0, 0, 800, 800}}, boat, options, units);
    int end = 0;
    while (end < 700 && picture.Row(end)[200] == kPaper) ++end;
    EXPECT_NEAR(700 - end, length * (&units == &kMetric ? 100 : kMile / 10), 2);
  }
}

TEST(MapMarks, RingsNorthAndExits) {
  const std::pair<double, std::array<tString, 4>> rings[] = {
      {0.3, {"396", "792", "1188", "1584"}},
      {0.6, {"0.15", "0.30", "0.45", "0.60"}},
      {5, {"1.25", "2.50", "3.75", "5.00"}},
      {6, {"1.5", "3.0", "4.5", "6.0"}}};
  for (const auto& [miles, labels] : rings) {
    EXPECT_EQ(tRangeRings(miles * kMile, {kStatute, tPositionFormat()}).labels, labels) << miles;
  }
  tNorthIndicator north;
  north.Follow(10);
  EXPECT_EQ(north.Direction(), 0);
  north.Follow(20);
  EXPECT_EQ(north.Direction(), 15);
  EXPECT_EQ(ShownServices({"", "", {1, 2, 1, 3, 4, 5, 6}, {}}),
            std::pair(std::vector{1, 2, 3, 4}, true));
}

TEST(CourseDeviation, TheNeedleIsTheCourseBesideTheBoat) {
  AddDataPanels();
  Present().hasLeg = Present().nav.fix.valid = true;
  Present().nav.crossTrackError = 0.1;  // to starboard
  const auto canvas = MakeRef<tCanvas>();
  canvas->Attach(tGraphics::CreateSurface({400, 100}));
  const auto page = MakeWindow({.key = kCdiPage, .place = {0, 0, 399, 99}, .canvas = canvas});
  page->SendCode(kOpenWindow);
  page->SendCode(kShowInFront);
  Present() = {};
  const tPixel* row = tDrawState::Of(canvas->GetSurface())->pixmap.Row(60);
  const auto needle = std::find(row, row + 400, tDisplay::PalettePixel(kLightRed)) - row;
  EXPECT_GT(needle, 20);
  EXPECT_LT(needle, 180);
}

TEST(Speedometer, ScaleGoesByTicks) {
  for (const auto& [from, to] :
       {std::pair{1000, 990}, {2500, 2300}, {200, 190}, {110, 100}, {10, 10}}) {
    EXPECT_EQ(SmallerSpeedScale(from), to);
  }
  for (const auto& [from, to] : {std::pair{80, 90}, {90, 100}, {290, 300}, {300, 300}}) {
    EXPECT_EQ(LargerSpeedScale(from), to);
  }
}

TEST(Steering, TheLegLiesWhereTheBoatMustTurn) {
  tPresent present;
  present.hasLeg = true;
  present.nav.crossTrackError = 0.1;  // to starboard
  present.nav.distance = 0.4;
  EXPECT_DOUBLE_EQ(tSteeringData(present, 0.2, 400, kStatute).leg->toTrack, -50);
  EXPECT_EQ(tSteeringData(present, 0.2, 400, kStatute).leg->toDestination, 200);
  const tSteeringData zeroed(present, 0, 300, kStatute);
  EXPECT_EQ(zeroed.limitText, "0.01");
  EXPECT_EQ(zeroed.leg->toTrack, -200);
  EXPECT_FALSE(zeroed.leg->toDestination);
  present.nav.fix.latitude = kHalfPi;
  EXPECT_FALSE(tSteeringData(present, 0.2, 400, kStatute).view);

  EXPECT_EQ(NarrowerLimit(10), 9);
  EXPECT_EQ(NarrowerLimit(9.001), 8);
  EXPECT_EQ(WiderLimit(0.199), 0.3);
  EXPECT_FALSE(WiderLimit(9) || NarrowerLimit(0.01));
}

}  // namespace

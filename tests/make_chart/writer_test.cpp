#include <fstream>

#include "made_chart.h"
#include "make_chart/shapes/aids.h"
#include "map/chart_engine/legacy/paint_tile.h"
#include "map/chart_engine/tides/predictions.h"

using namespace chart;

namespace {

std::string WriteCell(const std::string& lines) {
  const std::string path = testing::TempDir() + "cell-" + std::to_string(getpid()) + ".geojsonl";
  std::ofstream(path) << lines;
  return path;
}

TEST(MakeChart, WritesWhatLightsAndBuoysAreCalled) {
  const struct {
    chartmaker::tAttributes buoy, light;
    std::string character, label, legacy;
  } cases[] = {{{{"COLOUR", "4"}, {"OBJNAM", "Channel Buoy 9A"}},
                {{"LITCHR", "2"},
                 {"SIGGRP", "(1)"},
                 {"COLOUR", "4"},
                 {"SIGPER", "2.5"},
                 {"HEIGHT", "4.5"},
                 {"VALNMR", "4.0"}},
                "Fl G 2.5s 4.5m 4M",
                "G \"9A\" Fl G 2.5s",
                "G FL G 2.5S 9A"},
               {{{"COLOUR", "6,2"}, {"OBJNAM", "South Buoy"}},
                {{"LITCHR", "25"}, {"SIGGRP", "(6)(1)"}, {"COLOUR", "1"}, {"SIGPER", "15"}},
                "Q(6)+LFl 15s",
                "Q(6)+LFl 15s",
                "YB Q(6) W 15S"}};
  for (const auto& c : cases) {
    const chartmaker::tMap map{10000,
                               {0, 0, 9, 9},
                               {{"LIGHTS", tShape::Point, {{{5, 5}}}, c.light},
                                {"BOYLAT", tShape::Point, {{{5, 5}}}, c.buoy}}};
    const chartmaker::tAid aid = chartmaker::AidsOf(map).at(0);
    EXPECT_EQ(aid.parts.at(1).attributes.Text("abrchr"), c.character);
    EXPECT_EQ(aid.Label(), c.label);
    EXPECT_EQ(aid.LegacyText(), c.legacy);
  }
}

TEST(MakeChart, TellsOfTheLightThatReachesFarthest) {
  const chartmaker::tAttributes main{
      {"LITCHR", "2"}, {"SIGGRP", "(2)"}, {"SIGPER", "10"}, {"COLOUR", "1"}, {"VALNMR", "20"}},
      lower{{"LITCHR", "1"}, {"COLOUR", "3"}, {"VALNMR", "8"}},
      flashing{{"LITCHR", "13"}, {"SIGGRP", "()(3)"}, {"COLOUR", "1"}};
  chartmaker::tAttributes sector = main;
  sector["COLOUR"] = "3";
  sector["VALNMR"] = "15";
  const struct {
    std::vector<chartmaker::tAttributes> lights;
    std::string label, legacy;
  } cases[] = {{{main, lower}, "Fl(2) 10s", "FL(2) W 10S"},
               {{lower, main}, "Fl(2) 10s", "FL(2) W 10S"},
               {{lower, main, sector}, "Fl(2) WR 10s", "FL(2) WR 10S"},
               {{flashing}, "FFl(3)", "FL(3) W"}};
  for (const auto& c : cases) {
    chartmaker::tAid aid;
    for (const auto& light : c.lights)
      aid.parts.push_back({"LIGHTS", tShape::Point, {{{5, 5}}}, light});
    EXPECT_EQ(aid.Label(), c.label);
    EXPECT_EQ(aid.LegacyText(), c.legacy);
  }
}

TEST(MakeChart, ReplacesAChartThatIsBeingRead) {
  const std::string folder = testing::TempDir() + "charts-" + std::to_string(getpid());
  const std::string path = folder + "/Old.nv2";
  std::filesystem::create_directory(folder);
  chartmaker::SaveChart(tMadeChart::Island().source, path);
  const auto size = std::filesystem::file_size(path);
  std::ifstream reader(path, std::ios::binary);
  chartmaker::SaveChart({.title = "New", .maps = {{.scale = 10000, .bounds = {0, 0, 900, 900}}}},
                        path);
  EXPECT_LT(std::filesystem::file_size(path), size);
  EXPECT_EQ(reader.seekg(0, std::ios::end).tellg(), std::streamoff(size));
  EXPECT_THROW(chartmaker::SaveChart({}, folder + "/none/New.nv2"), std::runtime_error);
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1);
  std::filesystem::remove_all(folder);
}

TEST(MakeChart, IsCalledAfterAFileWhoseLettersItCanHave) {
  const std::string folder = testing::TempDir() + "titles-" + std::to_string(getpid());
  std::filesystem::create_directory(folder);
  for (const auto& [name, title] : {std::pair("Świnoujście", "Swinoujscie"), {"Чесапик", ""}}) {
    const std::string path = folder + "/" + name + ".nav";
    chartmaker::SaveChart({.title = "", .maps = {{.scale = 10000, .bounds = {0, 0, 900, 900}}}},
                          path);
    std::ifstream file(path, std::ios::binary);
    std::string start(512, 0);
    file.read(start.data(), std::ssize(start));
    EXPECT_EQ(start.substr(4, start[2]), title);
  }
  std::filesystem::remove_all(folder);
}

TEST(MakeChart, TakesACellAcrossTheDateLine) {
  const std::string path = WriteCell(
      R"({"properties":{"class":"LNDARE"},"geometry":{"type":"MultiPolygon","coordinates":[[[[179.99,-17],[-179.99,-17],[-179.99,-16.98],[179.99,-17]]]]}})");
  const tMadeChart made(chartmaker::ReadChart({path}));
  std::filesystem::remove(path);
  EXPECT_NEAR(made.nv2->Maps().at(0).bounds.Width(), 2226, 10);
  const auto land = chartmaker::PlaceOf(-16.995, -179.995);
  tPicture picture(*made.nv2, 0, 0, land, {600, 600}), tile(*made.legacy, 0, 0, land, {600, 600});
  picture.Paint(PaintMap);
  tile.Paint(PaintTileLand);
  EXPECT_EQ(picture.surface.At({300, 300}), kLand);
  EXPECT_EQ(tile.surface.At({300, 300}), kTileLand);
}

TEST(MakeChart, SaysWhatIsWrongWithACell) {
  for (const char* lines :
       {"", "{\"properties\":",
        R"({"properties":{"class":"WRECKS"},"geometry":{"type":"Point","coordinates":[0,88]}})"}) {
    const std::string path = WriteCell(lines);
    EXPECT_THROW(chartmaker::ReadChart({path}), std::runtime_error) << lines;
    std::filesystem::remove(path);
  }
}

TEST(PracticeChart, HasAPortAndStationsThatAllPredict) {
  const tOccasion occasion{StartOfYear(2027) + 40 * kDay, -5 * kHour};
  for (const auto* file : {&tMadeChart::Island().nv2, &tMadeChart::Island().legacy}) {
    const tObjectTables& tables = *(*file)->Tables();
    const auto services = tables.Services(tables.Objects({tObjectKind::Port}).at(0).number);
    ASSERT_EQ(services.size(), 5u);
    EXPECT_EQ(services[1].name, "Fuel");
    EXPECT_EQ(services[1].members.at(0).name, "Diesel");

    const auto expectAll = [&](tObjectKind kind, auto predictionOf, size_t events) {
      EXPECT_EQ(tables.Objects({kind}).size(), 5u);
      for (const tChartObject& station : tables.Objects({kind})) {
        auto prediction = predictionOf(tables, station.number, occasion).value();
        for (tMoment day = occasion.local; day < occasion.local + 15 * kDay; day += kDay) {
          EXPECT_GE(prediction.Day(day).value().size(), events) << station.name;
          EXPECT_TRUE(prediction.Series({day, kHour, 25})) << station.name;
        }
      }
    };
    expectAll(tObjectKind::TideStation, tTide::Of, 3);
    expectAll(tObjectKind::CurrentStation, tCurrent::Of, 7);
  }
}

}  // namespace

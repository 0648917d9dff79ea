#pragma once

#include "make_chart/make_chart.h"
#include "make_chart/source/stations.h"
#include "map/chart_engine/file/chart_file.h"
#include "map/chart_engine/tides/predictions.h"

/** A chart of nothing but stations, which are numbered from 1 as they are given. Each is named by
 *  its number. */
class tStationChart {
 public:
  using tFigures = chartmaker::tAttributes;
  using tStations = std::vector<std::pair<std::string_view, tFigures>>;

  static chartmaker::tChart Source(const tStations& stations) {
    static const chartmaker::tYearTable years = chartmaker::YearTable();
    chartmaker::tChart source{"Stations", {{10000, {0, 0, 4096, 4096}}}};
    source.years = years;
    for (const auto& [kind, figures] : stations) {
      auto& station = source.stations.emplace_back(*chartmaker::StationOf(kind, figures));
      station.name = std::to_string(source.stations.size());
      station.place = {static_cast<int>(200 * source.stations.size()), 2000};
    }
    return source;
  }

  /** One of each method. */
  static tStations OfEachMethod() {
    const tFigures port{{"levels", "4,3,1,0"}, {"mean", "2"}, {"gM2", "40"},
                        {"HM2", "1.5"},        {"gS2", "80"}, {"HS2", "0.5"}};
    return {
        {"tide", {{"mean", "1"}, {"M2", "1,40"}, {"K1", "0.2,100"}}},
        {"secondary-tide", {{"of", "1"}, {"high", "40,0.5,1"}, {"low", "-20,1.5,-1"}}},
        {"standard-port", port},
        {"monthly-port", port},
        {"secondary-port",
         {{"of", "3"}, {"high", "0,40,360,40"}, {"low", "0,10,360,10"}, {"heights", "1,1,0,0"}}},
        {"current", {{"flood", "90"}, {"ebb", "280"}, {"M2", "2,40"}}},
        {"secondary-current", {{"of", "6"}, {"later", "10,20,30,40"}, {"ratios", "0.5,0.25"}}},
        {"rotary-current", {{"flood", "0"}, {"ebb", "180"}, {"M2", "2,40"}, {"M2'", "0.5,130"}}},
        {"secondary-current",
         {{"of", "8"},
          {"later", "30,30,30,30"},
          {"ratios", "0.5,0.25"},
          {"flood", "90"},
          {"ebb", "270"}}},
        {"stream-table",
         {{"of", "3"},
          {"sets", "300,340,350,10,20,40,90,160,170,180,190,200,250"},
          {"springs", "0.2,1,2,3,2,1,0.1,1,2,4,2,1,0.3"},
          {"neaps", "0.1,0.5,1,1.5,1,0.5,0.05,0.5,1,2,1,0.5,0.15"}}}};
  }

  explicit tStationChart(const chartmaker::tChart& source)
      : file(chart::tChartFile::Open(
            std::make_unique<chart::tMemorySource>(chartmaker::Nv2File(source)),
            chart::tFormat::Nv2)) {}
  explicit tStationChart(const tStations& stations = OfEachMethod())
      : tStationChart(Source(stations)) {}

  std::optional<chart::tTide> Tide(int object, chart::tMoment when, int zone = 0) const {
    return chart::tTide::Of(*file->Tables(), object, {when, zone});
  }
  std::optional<chart::tCurrent> Current(int object, chart::tMoment when, int zone = 0) const {
    return chart::tCurrent::Of(*file->Tables(), object, {when, zone});
  }

 private:
  std::unique_ptr<chart::tChartFile> file;
};

#pragma once

#include <gtest/gtest.h>

#include <filesystem>

#include "bench/project_file.h"
#include "make_chart/make_chart.h"
#include "map/chart_engine/drawing/paint_map.h"

/** A source, and both files that are made from it. */
struct tMadeChart {
  explicit tMadeChart(chartmaker::tChart from)
      : source(std::move(from)),
        nv2(Open(chartmaker::Nv2File(source), chart::tFormat::Nv2)),
        legacy(Open(chartmaker::LegacyFile(source), chart::tFormat::Legacy)) {}

  static std::unique_ptr<chart::tChartFile> Open(const std::vector<uint8_t>& bytes,
                                                 chart::tFormat format) {
    return chart::tChartFile::Open(std::make_unique<chart::tMemorySource>(bytes), format);
  }

  static const tMadeChart& Island() {
    static const tMadeChart island(
        chartmaker::ReadChart({bench::ProjectFile("assets/maps/practice_chart.txt")}));
    return island;
  }
  /** The harbour and the bay; null where they are missing. */
  static const tMadeChart* Real() {
    const std::string folder = SHARED_DATA "/charts/";
    if (!std::filesystem::exists(folder)) return nullptr;
    static const tMadeChart real(
        chartmaker::ReadChart({folder + "US5MD1MC.geojsonl.gz", folder + "US4MD81M.geojsonl.gz"}));
    return &real;
  }

  const chartmaker::tChart source;
  const std::unique_ptr<chart::tChartFile> nv2, legacy;
};

/** One picture of a map. */
struct tPicture {
  static constexpr chart::tColour kGround = chart::kWhite;

  tPicture(chart::tChartFile& file, size_t map, int level, chartmaker::tPoint centre,
           chart::tPoint size, double rotation = 0)
      : file(file),
        view(file.Maps().at(map), chart::tMap::kNativeZoom + level, {centre.x, centre.y}, size),
        viewport(chart::tViewport::At(view, {centre.x, centre.y}, size, rotation)),
        surface(size, kGround) {}

  chart::tLens Lens() const { return {view, viewport}; }
  chart::tPoint PixelOf(chartmaker::tPoint place) const {
    return Lens().FromMetres({place.x, place.y});
  }

  void ShowOnly(std::initializer_list<chart::tGroup> groups, chart::tShape shape) {
    view.hiddenLayers.set();
    for (const auto group : groups) view.hiddenLayers.reset(4 * int(group) + int(shape));
  }
  void Paint(auto painter) {
    tPace pace(file.Bytes().Size());
    painter(chart::tPainting{file, Lens(), options, surface, pace});
    EXPECT_FALSE(pace.HasLosses());
  }

  chart::tChartFile& file;
  chart::tChartView view;
  chart::tViewport viewport;
  chart::tOptions options;
  chart::tSurface surface;
};

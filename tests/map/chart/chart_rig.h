#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <span>

#include "graphics/draw_state.h"
#include "graphics/graphics.h"
#include "kernel/start.h"
#include "map/chart/chart_places.h"
#include "map/chart/start.h"
#include "map/database/map_database.h"
#include "map/database/vector_charts.h"
#include "storage/volume_manager.h"
#include "userdata/chart_layers.h"
#include "userdata/data_storage_proxy.h"

/** A unit's map database without its tasks, whose user has chosen charts and shows all their layers. */
class tChartRig {
 public:
  tChartRig() {
    StartCharts();
    const tDataStorageProxy store;
    store->RegisterLayerGroup(kChartLayerGroup, true, false);
    for (const char* layer : kChartLayerNames) {
      store->RegisterLayer(kChartLayerGroup, layer, true, false);
      store->SetLayerVisible(kChartLayerGroup, layer, true);
    }
    Choose("");
  }
  ~tChartRig() { PullCard(); }

  /** The drives stay for the whole program, and their folder with them. */
  static const std::string& Folder() {
    static const std::string folder = [] {
      char name[] = "/tmp/charts_XXXXXX";
      const std::string made = mkdtemp(name);
      SetProgramPath(made + "/unit");
      std::atexit([] { std::filesystem::remove_all(HostFiles().folder); });
      return made;
    }();
    return folder;
  }
  static void WriteFile(const std::string& name, std::span<const std::uint8_t> bytes) {
    std::ofstream(Folder() + "/" + name)
        .write(reinterpret_cast<const char*>(bytes.data()), std::ssize(bytes));
  }
  /** With some files of the folder on it. */
  bool InsertCard(const std::string& names) {
    PullCard();
    const bool made = Shell(
        "/usr/sbin/mkfs.fat -C card.img 32768 >/dev/null && mcopy -i card.img " + names + " ::");
    VolumeManager().MediaCheck();
    VectorCharts().ReloadCharts();
    return made;
  }
  /** The map database is not told. */
  void PullCard() {
    std::filesystem::remove(Folder() + "/card.img");
    VolumeManager().MediaCheck();
  }
  static bool Shell(const std::string& command) {
    return std::system(("cd " + Folder() + " && " + command).c_str()) == 0;
  }

  void Choose(const tString& chart) {
    tMapData mapData;
    mapData.source = kVectorCharts;
    mapData.chart = chart;
    kMapData.Save(mapData);
  }

  /** A whole picture, which takes the place of the last. False when no chart shows there. */
  bool Draw(const tMercatorPoint& centre, double metresPerPixel, int rotation = 0) {
    const auto across = [&](int pixels) {
      return static_cast<int>(std::lround((pixels - 1) * metresPerPixel));
    };
    const int width = across(kSize.width), height = across(kSize.height);
    const tMercatorPoint low{centre.y - height / 2, centre.x - width / 2};
    view = tViewTransform(low, {low.y + height, low.x + width}, {kSize.width, kSize.height},
                          rotation, centre);
    for (const std::int16_t layer : {-1, 277, 398, 900, 901, 902}) {
      tMapDrawJob job({.ticket = {0, layer}, .backBuffer = surface, .view = view});
      flags = MapDatabase().Draw(job);
    }
    return MapDatabase().Slot(0).showsCharts;
  }
  const tPixmap& Picture() const { return tDrawState::Of(surface)->pixmap; }
  tPixel PixelAt(const tMercatorPoint& place) const {
    const tScreenPoint pixel = view.WorldToScreen(place);
    return Picture().Row(pixel.y)[pixel.x];
  }
  tCursorAnswer Ask(const tMercatorPoint& cursor) const {
    return GetObjectInfoAtCursor({.view = view, .cursor = cursor, .pointRadius = 10});
  }

  static constexpr tSize kSize{800, 600};
  const tSharedHandle surface = tGraphics::CreateSurface(kSize);
  tViewTransform view;
  std::uint8_t flags = 0;
};

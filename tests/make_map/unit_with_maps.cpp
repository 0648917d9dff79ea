#include "make_map/unit_with_maps.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "bench/factory_files.h"
#include "bench/task_bench.h"
#include "graphics/draw_state.h"
#include "graphics/graphics.h"
#include "instrument/start_up.h"
#include "instrument/task_table.h"
#include "make_map/shapes/plane.h"
#include "map/database/atlas_catalogue.h"
#include "map/database/cursor_query.h"
#include "map/database/map_database.h"
#include "map/database/map_read_lock.h"

namespace bench {
namespace {

constexpr int kNoticesDrivesMs = 3000;

const std::filesystem::path& StartedUnit() {
  static const std::filesystem::path folder = [] {
    const auto made = UnitFolder();
    SetProgramPath(made / "Mareva-10D");
    Boot(TaskTable(), PrepareUnit);
    Wait(kNoticesDrivesMs);
    return made;
  }();
  return folder;
}

}  // namespace

void WithMap(const std::string& name, const tMapCheck& check) {
  StartedUnit();
  Run([&] {
    tRef<tAT5Library> found;
    {
      const tMapReadGuard guard;
      for (const auto& library : MapDatabase().Catalogue().atlases) {
        if (library->name.ToUtf8() == name) found = library;
      }
    }
    tAT5Reader in;
    ASSERT_TRUE(found && found->OpenReader(in)) << "the unit has no map " << name;
    check(*found, in);
  });
}

void WithMap(const mapmaker::tMap& map, const tMapCheck& check) {
  static int made = 0;
  const auto path = StartedUnit() / "Maps0" / (std::to_string(++made) + ".at5");
  SaveMap(map, path);
  Wait(kNoticesDrivesMs);
  WithMap(map.name, check);
  std::filesystem::remove(path);
  Wait(kNoticesDrivesMs);
}

tViewTransform ViewOf(mapmaker::tPoint centre, double groundMetresPerPixel, int rotation) {
  const double metres = groundMetresPerPixel * StretchAt(centre);
  const int east = static_cast<int>(400 * metres), north = static_cast<int>(300 * metres);
  return {{centre.y - north, tMercatorPoint::Wrapped(centre.x - east)},
          {centre.y + north, tMercatorPoint::Wrapped(centre.x + east)},
          {801, 601},
          rotation,
          {centre.y, centre.x}};
}

std::vector<tPixel> DrawMaps(const tViewTransform& view, int endLayer) {
  const tSharedHandle surface = tGraphics::CreateSurface({view.screenSize.x, view.screenSize.y});
  const auto draw = [&](int layer) {
    tLayerOrder order{.window = kMapWindow, .backBuffer = surface, .view = view};
    order.ticket.layer = layer;
    tMapDrawJob job(order);
    MapDatabase().Draw(job);
  };
  draw(kPrepareViewLayer);
  for (const tAT5Layer& layer : MapDatabase().Catalogue().drawLayers) {
    if (layer.code < endLayer) draw(layer.code);
  }
  const tPixmap& picture = tDrawState::Of(surface)->pixmap;
  std::vector<tPixel> pixels;
  for (int y = 0; y < picture.height; ++y) {
    pixels.insert(pixels.end(), picture.Row(y), picture.Row(y) + picture.width);
  }
  return pixels;
}

mapmaker::tPath PathOf(const tAT5VertexBlock& block) {
  mapmaker::tPath path;
  tMercatorPoint at;
  for (int i = 0; i < block.Count(); ++i) {
    at = block.Advance(at, i);
    path.push_back({at.x, at.y});
  }
  return path;
}

std::string NameAt(mapmaker::tPoint point) {
  const tViewTransform view = ViewOf(point, 0.5);
  DrawMaps(view);
  const std::string lines =
      GetObjectInfoAtCursor({kMapWindow, view, {point.y, point.x}, {}, 3, 3}).name.ToUtf8();
  return lines.substr(0, lines.find('\n'));
}

}  // namespace bench

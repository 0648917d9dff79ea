#include "map/database/bench_maps/map_bench.h"

#include <fstream>

#include "graphics/display.h"
#include "graphics/graphics.h"
#include "kernel/start.h"
#include "map/database/map_database.h"
#include "storage/volume_manager.h"
#include "userdata/data_storage_proxy.h"

namespace fs = std::filesystem;

namespace map_bench {

const fs::path& Folder() {
  static const fs::path& folder = *[] {
    char name[] = "/tmp/maps_XXXXXX";
    const auto* made = new fs::path(fs::path(mkdtemp(name)) / "unit");
    SetProgramPath(*made / "unit");
    fs::create_directories(*made / "Maps0");
    std::atexit([] { fs::remove_all(Folder().parent_path()); });
    return made;
  }();
  return folder;
}

void PutFile(const std::string& name, const std::string& bytes) {
  std::ofstream(Folder() / "Maps0" / name, std::ios::binary) << bytes;
}

void Reset() {
  fs::remove_all(Folder());
  fs::create_directories(Folder());
  VolumeManager().MediaCheck();
  fs::create_directories(Folder() / "Maps0");
  tDataStorageProxy::SetStore(nullptr);
  MapDatabase().SetRouteObjects({});
}

void Rescan() {
  Folder();
  VolumeManager().MediaCheck();
  for (const int drive : {1, 3}) VolumeManager().Volume(drive)->Mount();
  MapDatabase().Rescan();
}

tViewTransform ViewOf(const tMercatorPoint& centre, double scale, int rotation) {
  const auto corner = [&](double up, double right) {
    return tMercatorPoint(centre.y + int(up * scale),
                          tMercatorPoint::Wrapped(centre.x + int(right * scale)));
  };
  return {corner(-299, -400), corner(300, 399), {800, 600}, rotation, centre};
}

tPicture::tPicture(const tViewTransform& view, bool isDrawn)
    : view(view), surface(tGraphics::CreateSurface({800, 600})) {
  if (isDrawn) Draw();
}

void tPicture::Draw() {
  Pixels().Fill(tDisplay::PalettePixel(kDarkGray));
  for (const auto& [layer, handler] : PlotLayers().Handlers()) DrawLayer(layer);
}

void tPicture::DrawLayer(int layer) {
  tMapDrawJob job({.ticket = {0, std::int16_t(layer)}, .backBuffer = surface, .view = view});
  flags |= MapDatabase().Draw(job);
}

const tPixmap& tPicture::Pixels() const { return tDrawState::Of(surface)->pixmap; }

tPixel tPicture::At(const tMercatorPoint& point) const {
  const tScreenPoint pixel = view.WorldToScreen(point);
  return Pixels().Row(std::clamp<int>(pixel.y, 0, 599))[std::clamp<int>(pixel.x, 0, 799)];
}

int tPicture::ColourAt(int east, int north) const {
  for (std::uint8_t colour = kBlack; colour <= kWhite; ++colour) {
    if (At({north, east}) == tDisplay::PalettePixel(colour)) return colour;
  }
  return -1;
}

int tPicture::Count(int colour) const {
  return int(
      std::count(Pixels().Row(0), Pixels().Row(600), tDisplay::PalettePixel(std::uint8_t(colour))));
}

tCursorAnswer tPicture::Ask(const tMercatorPoint& cursor) const {
  return GetObjectInfoAtCursor({.view = view, .cursor = cursor, .pointRadius = 8, .lineRadius = 4});
}

}  // namespace map_bench

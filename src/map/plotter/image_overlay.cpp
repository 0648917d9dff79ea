#include "map/plotter/image_overlay.h"

#include <cmath>

#include "graphics/display.h"
#include "map/database/view_raster.h"
#include "storage/file_reader.h"
#include "storage/flash_proxy.h"

namespace {

constexpr int kImageOverlayFile = 14;
constexpr int kTileHeadSize = 16;
constexpr int kMostTiles = 100000, kDeepest = 16, kMostPixels = 2048 * 2048;

std::int64_t BytesLeft(const tFileReader& file) {
  return file.IsClosed() ? 0 : std::int64_t{file.Size()} - file.Position();
}

double Width(const tMercatorRect& place) { return double(place.x1) - place.x0; }
double Height(const tMercatorRect& place) { return double(place.y1) - place.y0; }

/** Perhaps across the date line. */
bool IsOnEarth(const tMercatorRect& place) {
  return Width(place) > 0 && Height(place) > 0 && place.x0 >= -kMercatorPeriod &&
         place.x1 <= kMercatorPeriod && place.y0 >= -kMercatorPoleY && place.y1 <= kMercatorPoleY;
}

/** A byte below 128 is a pixel; any other repeats the last one as often as its low bits say. */
std::vector<std::uint8_t> Expand(std::span<const std::uint8_t> coded, std::size_t count) {
  constexpr std::uint8_t kRun = 0x80;
  std::vector<std::uint8_t> pixels;
  pixels.reserve(count);
  std::uint8_t value = kRun;
  for (const std::uint8_t byte : coded) {
    if (pixels.size() >= count) break;
    if (byte < kRun) value = byte;
    pixels.insert(pixels.end(), byte < kRun ? 1 : byte - kRun, value);
  }
  pixels.resize(count, value);
  return pixels;
}

}  // namespace

std::optional<tImageOverlay> tImageOverlay::Read(tFileReader& file, std::int32_t fileId) {
  tImageOverlay overlay;
  overlay.fileId = fileId;
  tMercatorRect& place = overlay.root.place;
  std::int32_t count = 0;
  file.ReadInt32(place.y1).ReadInt32(place.x1).ReadInt32(place.y0).ReadInt32(place.x0);
  file.ReadInt32(count);
  if (!IsOnEarth(place) || count < 0) return std::nullopt;
  if (std::int64_t{count} * 3 + kTileHeadSize > BytesLeft(file)) return std::nullopt;

  const std::int32_t rootOffset = file.Position() + count * 3;
  overlay.colours.resize(std::min(count, 256));
  for (tRgb& colour : overlay.colours) {
    file.ReadUInt8(colour.red).ReadUInt8(colour.blue).ReadUInt8(colour.green);
  }
  file.Seek(rootOffset);
  int budget = std::min(file.Size() / kTileHeadSize, kMostTiles);
  ReadTile(file, overlay.root, 0, budget);
  return overlay;
}

void tImageOverlay::ReadTile(tFileReader& file, tTile& tile, int depth, int& budget) {
  KernelSafePoint();
  if (BytesLeft(file) < kTileHeadSize) return;
  int columns = 0, rows = 0;
  file.ReadInt16(tile.size.width).ReadInt16(tile.size.height);
  file.ReadInt32(tile.dataOffset).ReadInt32(tile.storedSize).ReadInt16(columns).ReadInt16(rows);
  if (columns <= 0 || rows <= 0 || columns * rows > budget || depth >= kDeepest) return;
  if (columns * rows * 4 > BytesLeft(file)) return;
  budget -= columns * rows;

  std::vector<std::int32_t> offsets(columns * rows);
  for (std::int32_t& offset : offsets) file.ReadInt32(offset);
  const auto width = static_cast<std::int64_t>(Width(tile.place) / columns);
  const auto height = static_cast<std::int64_t>(Height(tile.place) / rows);
  const auto y = [&](int row) { return static_cast<std::int32_t>(tile.place.y0 + row * height); };
  const auto x = [&](int n) { return static_cast<std::int32_t>(tile.place.x0 + n * width); };
  for (int i = 0; i < columns * rows; ++i) {
    if (offsets[i] < 0 || offsets[i] >= file.Size()) continue;
    const int row = i / columns, column = i % columns;
    tile.children.push_back({{y(row), x(column), y(row + 1), x(column + 1)}});
    file.Seek(offsets[i]);
    ReadTile(file, tile.children.back(), depth + 1, budget);
  }
}

std::vector<std::uint8_t> tImageOverlay::ReadPixels(tFileReader& file, const tTile& tile) {
  const int count = tile.size.width * tile.size.height;
  if (count > kMostPixels || tile.dataOffset < 0 || tile.storedSize <= 0) return {};
  if (std::int64_t{tile.dataOffset} + tile.storedSize > file.Size()) return {};
  std::vector<std::uint8_t> stored(std::min(tile.storedSize, 2 * kMostPixels));
  file.Seek(tile.dataOffset);
  file.ReadBytes(stored);
  if (file.IsClosed()) return {};
  return tile.storedSize == count ? stored : Expand(stored, count);
}

void tImageOverlay::Choose(const tTile& tile, const tViewTransform& view,
                           std::vector<const tTile*>& chosen) {
  if (!view.IsRectVisibleWrapped(tile.place)) return;
  const bool isCoarse = Width(tile.place) * view.scaleX >= tile.size.width &&
                        Height(tile.place) * view.scaleY >= tile.size.height;
  if (!tile.children.empty() && (isCoarse || tile.size.IsEmpty())) {
    for (const tTile& child : tile.children) Choose(child, view, chosen);
  } else if (!tile.size.IsEmpty()) {
    // Tiles that are specks in this view are not worth reading.
    constexpr double kMostSamplesAcross = 32767;
    const double across = view.worldSize.width * (tile.size.width / Width(tile.place));
    if (across <= kMostSamplesAcross) chosen.push_back(&tile);
  }
}

void tImageOverlay::Draw(tCanvas& canvas, const tViewTransform& view) const {
  tFileReader file;
  if (view.IsRectVisibleWrapped(root.place) && file.Open(fileId)) Draw(canvas, view, file);
}

void tImageOverlay::Draw(tCanvas& canvas, const tViewTransform& view, tFileReader& file) const {
  const tDrawState* surface = tDrawState::Of(canvas.GetSurface());
  if (!surface) return;
  const tPixmap& picture = surface->pixmap;
  std::vector<tPixel> shown;
  for (const tRgb& colour : colours) shown.push_back(tDisplay::Shown(colour));

  std::vector<const tTile*> tiles;
  Choose(root, view, tiles);
  // A sound file has a few screens of pixels for a view; a damaged one may claim gigabytes.
  std::int64_t budget = 16 * std::int64_t{kMostPixels};
  for (const tTile* tile : tiles) {
    const auto pixels = ReadPixels(file, *tile);
    if ((budget -= std::ssize(pixels)) < 0) return;
    tRasterWalk(view, tile->place, tile->size)
        .Fill(std::span(pixels), picture.pixels, picture.Size(), picture.stride,
              [&](tPixel& pixel, std::uint8_t index) {
                if (index < shown.size()) pixel = shown[index];
              });
  }
}

std::vector<std::shared_ptr<const tImageOverlay>> FindImageOverlays() {
  std::vector<std::shared_ptr<const tImageOverlay>> overlays;
  for (const tFileInfo& info : tFlashProxy().Files()) {
    tFileReader file;
    if (info.fileType != kImageOverlayFile || info.busy || !file.Open(info.fileId)) continue;
    if (auto overlay = tImageOverlay::Read(file, info.fileId)) {
      overlays.push_back(std::make_shared<tImageOverlay>(std::move(*overlay)));
    }
  }
  return overlays;
}

#pragma once

#include <filesystem>
#include <string>

#include "graphics/canvas.h"
#include "map/database/cursor_query.h"

/** The map database on the drives of a folder of its own, called directly: no task runs. */
namespace map_bench {

const std::filesystem::path& Folder();
/** Into drive B. */
void PutFile(const std::string& name, const std::string& bytes);
/** Empty drives and fresh settings. */
void Reset();
/** Mounts what has changed, and opens the maps. */
void Rescan();

/** 800 x 600 pixels about a point, at so many map metres each. */
tViewTransform ViewOf(const tMercatorPoint& centre, double scale, int rotation = 0);

/** A picture of window 0, as the `Plotter` would have it drawn. */
struct tPicture {
  /** Without `isDrawn`, layers are drawn by hand. */
  explicit tPicture(const tViewTransform& view, bool isDrawn = true);

  void Draw();
  void DrawLayer(int layer);
  tPixel At(const tMercatorPoint& point) const;
  /** The palette index below 16 that is at so many metres east and north of (0, 0), or -1. */
  int ColourAt(int east, int north) const;
  int Count(int colour) const;
  tCursorAnswer Ask(const tMercatorPoint& cursor) const;
  const tPixmap& Pixels() const;

  tViewTransform view;
  tSharedHandle surface;
  /** Of all layers. */
  std::uint8_t flags = 0;
};

}  // namespace map_bench

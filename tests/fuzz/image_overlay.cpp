// links: map_plotter
#include "fuzz/fuzz.h"
#include "map/plotter/overlay_file.h"

bool FuzzImageOverlay(std::span<const std::uint8_t> bytes) {
  DrawOverlayFile(bytes, 8);
  DrawOverlayFile(bytes, 64);
  return true;
}
FUZZ(FuzzImageOverlay, {OverlayFile(53), OverlayFile(29)})

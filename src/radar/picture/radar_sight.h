#pragma once

#include "graphics/pixmap.h"
#include "radar/link/scanner_status.h"

/** The radar at one moment. The echoes are shared with it, and it paints on in them. */
struct tRadarSight : tRadarSettings {
  tScannerStatus scanner;
  bool isPlaying = false;
  tBitmap echoes;  // a tEchoPicture's, of the square about the circle; may be empty
};

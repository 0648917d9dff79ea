#pragma once

#include "graphics/pixmap.h"
#include "radar/link/scanner_status.h"

/** The radar at one moment. The echoes are shared with it, and it paints on in them. */
struct tRadarSight : tRadarSettings {
  tScannerStatus scanner;
  bool isPlaying = false;
  tPixmap echoes;  // of the square about the picture's circle; may be empty
};

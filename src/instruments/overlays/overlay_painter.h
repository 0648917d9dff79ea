#pragma once

#include "core/geo/position_format.h"
#include "instruments/overlays/overlay.h"
#include "n2k/data/value_units.h"

class tCanvas;

/** Turns data boxes into pixels, in the units and formats that were set when it was made. */
class tOverlayPainter {
 public:
  tOverlayPainter();

  /** Reads the box's value, and gives the box the size that it needs for it. A figure that is not
   *  valid keeps its room, and is drawn only with `showsStale`. */
  void Measure(tOverlay& box, bool showsStale);
  /** As it was last measured, within the canvas's clip rectangle. Changes the canvas's colours. */
  void Draw(tCanvas& canvas, const tOverlay& box) const;

 private:
  void MeasureFigure(tOverlay& box, const tDeviceDataIdent& source, bool showsStale) const;
  void MeasurePosition(tOverlay& box, const tDeviceIdent& source, bool showsStale) const;
  void MeasureGauge(tOverlay& box, const tDeviceDataIdent& source) const;
  void MeasureTrimTabs(tOverlay& box) const;
  /** The item's name, abbreviated when it is wider than this. */
  tString NameOf(const tDataValue& reading, int room) const;

  tValueStyle style;
  tPositionFormat positionFormat;
};

/** How far to turn for the destination, in degrees to the right; nothing without one, or without a
 *  fix. */
std::optional<int> SteerDegrees();

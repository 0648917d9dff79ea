#pragma once

#include <optional>
#include <span>

#include "graphics/pixmap.h"
#include "radar/radar_settings.h"
#include "services/sensors/radar_events.h"

/** How strong the echoes are: a byte for each place, from 0 for none to 3. */
class tEchoPicture {
 public:
  static constexpr int kRadius = 240;
  static constexpr int kSide = 2 * kRadius;

  /** Paints the wedge from the spoke before to this one, about where the range puts the boat and at
   *  that range, whatever the spoke was recorded at. Angles run clockwise from the right. */
  void PaintSpoke(const tRadarSpoke& spoke, const tRadarRange& range);
  /** A sample for every place, row by row. */
  void PaintImage(std::span<const std::uint8_t> samples);
  void Clear();

  /** Empty while there is nothing in it: the memory is only taken for a radar that runs. */
  const tBitmap& Echoes() const { return echoes; }

 private:
  bool MakeRoom();

  tBitmap echoes;
  std::optional<int> lastDegree;
};

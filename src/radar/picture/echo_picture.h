#pragma once

#include <optional>
#include <span>

#include "graphics/pixmap.h"
#include "radar/radar_settings.h"
#include "services/sensors/radar_events.h"

/** The echoes in their colours, transparent where there are none. They keep the colour that they were
 *  painted in until the sweep comes round again. */
class tEchoPicture {
 public:
  static constexpr int kRadius = 240;
  static constexpr int kSide = 2 * kRadius;

  /** Paints the wedge from the spoke before to this one, about where the range puts the boat and at
   *  that range, whatever the spoke was recorded at. Angles run clockwise from the right. */
  void PaintSpoke(const tRadarSpoke& spoke, const tRadarRange& range,
                  const tRadarColourScheme& scheme);
  /** A sample for every pixel, row by row. */
  void PaintImage(std::span<const std::uint8_t> samples, const tRadarColourScheme& scheme);
  void Clear();

  /** Empty while there is nothing in it: the memory is only taken for a radar that runs. */
  const tPixmap& Pixmap() const { return pixmap; }

 private:
  bool MakeRoom();

  tPixmap pixmap;
  std::optional<int> lastDegree;
};

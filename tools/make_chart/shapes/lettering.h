#pragma once

#include "make_chart/shapes/aids.h"
#include "make_chart/shapes/raster.h"

/** The unit draws every text and sounding that it is given, so the chart has to say which of them
 *  have room at each level, and where. */
namespace chartmaker {

struct tLabel {
  struct tSpot {
    /** Which end of the text lies on the offset, at half its height. */
    enum tEnd { Left, Middle, Right } end;
    tPoint offsetPixels;
  };

  std::string text;
  tPoint place;
  bool isLarge = false;
  /** By level; nothing where it has no room. */
  std::vector<std::optional<tSpot>> spots = {};

  /** In pixels from its place. */
  tBox BoxAt(const tSpot& spot) const;
};

struct tLettering {
  std::vector<tLabel> labels;
  /** By the highest level at which they show. Level 0 shows all; above it the shoalest stay. */
  std::vector<std::vector<tSounding>> soundings;
};

/** Whether its name is written on the chart, as far as there is room. */
bool IsNamed(const tFeature& feature);

tLettering LetteringOf(const tMap& map, const tRaster& raster, const std::vector<tAid>& aids);

}  // namespace chartmaker

#pragma once

#include <string>
#include <vector>

#include "make_map/writer/map.h"

/** The renderer draws every name that it is given, so the map has to say from which scale on each
 *  one has room. Scales go in steps; a point's priority tells the widest step that shows it. */
namespace mapmaker {

struct tLabel {
  int definition = 0;  // of a point, with the bands of ThinnedBands()
  tPointRecord point{};
  double rank = 0;  // the lower is served first
  /** Not at scales where the text is longer than so many map metres. */
  double roomMetres = 1e9;
  /** One of many places for its name, such as a street's: it keeps away from the others, and is
   *  left out if it never finds room. All other labels show at the closest scales in any case. */
  bool isRepeated = false;
  /** While it waits for room, no lesser one may settle where it will stand. */
  bool keepsItsPlace = false;
};

/** The bands in which points look like `style`, from the step at or below `largest` down to 0. */
std::vector<tBand<tPointStyle>> ThinnedBands(tPointStyle style, double largest);

/** Gives each point its priority, so that labels keep `gapPixels` apart. */
void ThinLabels(std::vector<tLabel>& labels, const tMap& map, int gapPixels);

/** The widest scale at which a point of that priority shows. */
double ScaleOfPriority(int priority);

}  // namespace mapmaker

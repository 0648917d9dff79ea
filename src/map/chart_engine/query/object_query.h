#pragma once

#include <string>
#include <vector>

#include "map/chart_engine/catalogue/names.h"
#include "map/chart_engine/file/chart_file.h"
#include "map/chart_engine/view/lens.h"

namespace chart {

/** One value of an attribute, in words. An attribute with several values has several. */
struct tInfoLine {
  tAttribute attribute;
  std::string text;

  bool operator==(const tInfoLine&) const = default;
};

/** What a chart says about a feature. Texts are ISO 8859-1. */
struct tFeatureInfo {
  tClass objectClass;
  /** That of its class. */
  std::string name;
  std::vector<tInfoLine> lines;
};

struct tQuery {
  tPoint metres;
  /** For depths, heights and lengths; but feet for the latter when it is fathoms. */
  tUnit depthUnit = tUnit::Metres;
  bool soundings = true;
  bool otherPoints = true;
  bool lines = true;
  bool areas = true;
  /** Also the attributes that are "Data not available" or "Unknown". */
  bool withoutValueToo = false;
  /** "[ACHARE]: An area in which..." in place of the name of a class. */
  bool definitions = false;
};

/** What lies at a place of an nv2 map: the points within 9 pixels, the lines within 4, then the
 *  areas. What only serves the drawing is left out, and so is any coastline but the first. */
std::vector<tFeatureInfo> QueryObjects(tChartFile& file, const tLens& lens, const tQuery& query);

}  // namespace chart

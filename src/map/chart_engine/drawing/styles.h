#pragma once

#include <optional>
#include <vector>

#include "map/chart_engine/drawing/options.h"
#include "map/chart_engine/features/attributes.h"
#include "map/chart_engine/surface/area_mask.h"
#include "map/chart_engine/surface/pen.h"

/** How areas and lines look. */
namespace chart {

constexpr tTexture kHatch{1, 0};

struct tAreaStyle {
  std::optional<tStroke> outline;
  /** One over the other; at most 15. */
  std::vector<tFill> fills;
};

/** False when no feature of the layer is ever drawn. */
bool HasStyle(const tLayer& layer);

tAreaStyle AreaStyle(const tLayer& layer, tClass objectClass, tAttributes& attributes,
                     const tOptions& options);
/** One over the other. */
std::vector<tStroke> LineStyle(const tLayer& layer, tClass objectClass, tAttributes& attributes,
                               const tOptions& options);

/** Whether the user wants to see such lines and points. He can hide what his choices name, and
 *  nothing else: a pier is no depth contour, and a wreck no aid to navigation. */
bool IsShown(tClass objectClass, const tOptions& options);

}  // namespace chart

#pragma once

#include <optional>
#include <string>

#include "map/chart_engine/features/attributes.h"
#include "map/chart_engine/file/chart_texts.h"
#include "map/chart_engine/symbols/symbol.h"

namespace chart {

struct tPointLook {
  std::optional<tSymbol> symbol = {};
  std::string label = {};
};

/** How a point feature is shown that is neither a sounding nor an aid to navigation. */
tPointLook LookOfPoint(const tLayer& layer, tClass objectClass, tAttributes& attributes,
                       const tChartTexts& texts, const tSymbolStyle& style);

}  // namespace chart

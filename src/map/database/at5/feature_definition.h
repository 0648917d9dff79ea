#pragma once

#include <memory>
#include <variant>
#include <vector>

#include "map/database/at5/area_feature.h"
#include "map/database/at5/point_feature.h"
#include "map/database/at5/raster_tile.h"
#include "map/database/at5/road_feature.h"

enum class tAT5FeatureType { Point = 1, Road = 2, Area = 3, Grid = 4, Tile = 6 };

/** For each symbol of a map, its icon in kAtlasIconSet. */
using tAT5SymbolMap = std::vector<std::int16_t>;

/** What all features of one kind have in common. Never changes once it is read; maps share it. */
struct tAT5FeatureDefinition {
  enum tUse : std::uint8_t { kOffered = 0x1, kSearchable = 0x2, kSearchableLine = 0x4 };
  enum tShow : std::uint8_t {
    kNeverDrawn = 0x1,
    kGroupStartsHidden = 0x2,
    kLayerStartsHidden = 0x10
  };

  tAT5FeatureType type = {};
  /** As the user shows and hides it, and finds it. */
  tString category, subcategory;
  /** Scales are metres on the ground for a pixel: tViewTransform::groundMetresPerPixel. */
  float largestScale = 0, smallestScale = 0;
  int layer = 0, lowestLayer = 0, subLevels = 0;
  std::uint8_t uses = 0, show = 0;
  std::variant<std::monostate, tAT5PointFeature, tAT5RoadFeature, tAT5AreaFeature, tAT5RasterTile>
      pattern;
  /** Of the map that it was read from. */
  std::shared_ptr<const tAT5SymbolMap> symbols;

  /** What its features are read with, by a copy. Null for one of another type. */
  template <class T>
  const T* Template() const {
    return std::get_if<T>(&pattern);
  }
  bool IsDrawnAt(float scale) const { return smallestScale < scale && scale <= largestScale; }
};

tAT5FeatureDefinition ReadFeatureDefinition(tAT5Reader& in);

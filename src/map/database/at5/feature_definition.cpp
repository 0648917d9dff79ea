#include "map/database/at5/feature_definition.h"

tAT5FeatureDefinition ReadFeatureDefinition(tAT5Reader& in) {
  tAT5FeatureDefinition definition;
  definition.type = tAT5FeatureType{in.UInt16()};
  definition.category = in.Text();
  definition.subcategory = in.Text();
  definition.largestScale = in.Fixed24_8();
  definition.smallestScale = in.Fixed24_8();
  definition.layer = in.Int16();
  definition.lowestLayer = in.Int16();
  in.UInt16();
  definition.subLevels = in.Byte();
  definition.uses = in.Byte();
  if (in.version >= 6) definition.show = in.Byte();

  auto& pattern = definition.pattern;
  switch (definition.type) {
    case tAT5FeatureType::Point:
      ReadObject(in, pattern.emplace<tAT5PointFeature>());
      break;
    case tAT5FeatureType::Road:
      ReadObject(in, pattern.emplace<tAT5RoadFeature>());
      break;
    case tAT5FeatureType::Area:
      ReadObject(in, pattern.emplace<tAT5AreaFeature>());
      break;
    case tAT5FeatureType::Tile:
      ReadObject(in, pattern.emplace<tAT5RasterTile>());
      break;
    default:
      break;
  }
  return definition;
}

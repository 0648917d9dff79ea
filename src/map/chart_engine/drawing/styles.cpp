#include "map/chart_engine/drawing/styles.h"

#include <algorithm>

#include "map/chart_engine/catalogue/catalogue.h"
#include "map/chart_engine/util/depth.h"

namespace chart {
namespace {

using enum tDash;

/** The pictures of assets/fills. */
constexpr tTexture kTint{1, 5};
constexpr tTexture kAnchorage{3, 0}, kQuarantine{3, 1}, kSeaplaneAnchorage{3, 2},
    kNoAnchoring{3, 3}, kNoDiving{3, 4}, kNoEntry{3, 5}, kNoFishing{3, 6}, kExplosives{3, 7},
    kMines{3, 8}, kNatureReserve{3, 9}, kSeaplaneLanding{3, 10}, kSubmarines{3, 11};

struct tGroupStyle {
  tGroup group;
  std::optional<tStroke> line;
  std::optional<tStroke> outline = {};
  std::optional<tFill> fill = {};
};

constexpr tStroke Line(tColour colour, tDash dash = Solid, int width = 1) {
  return {tInk(colour), dash, width};
}

constexpr tGroupStyle kGroupStyles[] = {
    {tGroup::Boundaries, Line(kViolet), Line(kViolet)},
    {tGroup::Anchorages, Line(kGreen), Line(kGreen, Long), tFill{kViolet, kAnchorage}},
    {tGroup::Buildings, Line(kBlack), {}, tFill{kBlack}},
    {tGroup::Cables, Line(kRed, Long), Line(kViolet, Wavy)},
    {tGroup::ControlPoints, Line(kRed)},
    {tGroup::BuiltUp, Line(kGrey), {}, tFill{kGrey}},
    {tGroup::Depths, Line(kGrey), {}, tFill{kWhite}},
    {tGroup::TrafficAreas, Line(kViolet), {}, tFill{kViolet, kHatch}},
    {tGroup::Ferries, Line(kViolet, Short), {}, tFill{kViolet, kHatch}},
    {tGroup::Fishing, Line(kRed, Long), Line(kRed, Long)},
    {tGroup::Lakes, Line(kShallow), {}, tFill{kBrightBlue}},
    {tGroup::Land, Line(kBlack), {}, tFill{kLand}},
    {tGroup::Landmarks, Line(kGrey), {}, tFill{kGrey, kHatch}},
    {tGroup::Magnetism, Line(kViolet), {}, tFill{kViolet}},
    {tGroup::Manoeuvres, Line(kViolet), {}, tFill{kViolet, kHatch}},
    {tGroup::Military, Line(kRed), Line(kRed, Long)},
    {tGroup::Seabed, Line(kBlack, Dotted), Line(kBlack, Dotted)},
    {tGroup::Aids, Line(kBlack)},
    {tGroup::Obstructions, Line(kBlack, Dotted), Line(kBlack, Dotted)},
    {tGroup::Offshore, Line(kBlack), Line(kBlack, Long)},
    {tGroup::Pipelines, Line(kBlack, Long), Line(kBlack, Long)},
    {tGroup::Harbour, Line(kGrey), {}, tFill{kGrey}},
    {tGroup::Railways, Line(kBlack, Long)},
    {tGroup::Elevations, Line(kLightGrey)},
    {tGroup::Restricted, Line(kRed), Line(kRed, Long)},
    {tGroup::Roads, Line(kBlack)},
    {tGroup::Rocks, Line(kBlack, Dotted), Line(kBlack, Dotted)},
    {tGroup::Stations, Line(kViolet), Line(kViolet, Long)},
    {tGroup::Settlements, Line(kGrey), {}, tFill{kGrey}},
    {tGroup::Shoreline, Line(kPierLine), Line(kPierLine), tFill{kGrey}},
    {tGroup::Streams, Line(kViolet), Line(kViolet, Long)},
    {tGroup::Routeing, Line(kViolet), Line(kViolet)},
    {tGroup::Transport, Line(kBlack)},
    {tGroup::Unsurveyed, Line(kBlack, Long), Line(kBlack, Long)},
    {tGroup::Regions, Line(kBlack), Line(kBlack, Long)},
    {tGroup::Vegetation, Line(kGreen), {}, tFill{kGreen}},
    {tGroup::Dumping, Line(kRed), Line(kRed, Long)},
    {tGroup::Waterways, Line(kBrightBlue), {}, tFill{kBrightBlue}},
    {tGroup::Wrecks, Line(kBlack, Long), Line(kBlack, Long)},
    {tGroup::Swept, {}, Line(kViolet, Long)},
};

tGroupStyle StyleOf(tGroup group) {
  const auto style = std::ranges::find(kGroupStyles, group, &tGroupStyle::group);
  return style == std::end(kGroupStyles) ? tGroupStyle{group, {}} : *style;
}

/** The signs that are strewn over an area for the values of an attribute. */
struct tSign {
  int value;
  tTexture texture;
  uint8_t colour = kViolet;
};
constexpr tSign kRestrictionSigns[] = {
    {1, kNoAnchoring}, {3, kNoFishing}, {7, kNoEntry, kRed}, {11, kNoDiving}};
constexpr tSign kAnchorageSigns[] = {
    {1, kAnchorage}, {4, kExplosives}, {5, kQuarantine}, {6, kSeaplaneAnchorage}};
constexpr tSign kPracticeSigns[] = {{3, kSubmarines}, {4, kExplosives}, {5, kMines}};
constexpr tSign kReserveSigns[] = {{4, kNatureReserve}, {5, kNatureReserve},  {6, kNatureReserve},
                                   {7, kNatureReserve}, {22, kNatureReserve}, {23, kNatureReserve},
                                   {9, kExplosives},    {14, kMines}};

void AddSigns(tAreaStyle& style, std::span<const uint8_t> values, std::span<const tSign> signs) {
  constexpr size_t kMostFills = 15;
  for (const int value : values) {
    const auto sign = std::ranges::find(signs, value, &tSign::value);
    if (sign != signs.end() && style.fills.size() < kMostFills)
      style.fills.push_back({sign->colour, sign->texture});
  }
}

tColour DepthColour(const tLayer& band, tOptions::tShading shading) {
  if (band.greatestTenths.value_or(1) < 1) return kDrying;
  if (shading == tOptions::tShading::None) return kWhite;
  if (!band.leastTenths) return kShallow;
  // In tenths of feet.
  const bool five = shading == tOptions::tShading::FiveMetres;
  const double shallow = five ? 35 : 109, middling = five ? 164 : 320;
  const double least = ConvertDepth(*band.leastTenths, band.unit, tUnit::Feet);
  return least <= shallow ? kShallow : least <= middling ? kMiddling : kWhite;
}

std::vector<tStroke> RoadStyle(int kind) {
  switch (kind) {
    case 1:
      return {Line(kBlue, Solid, 4), Line(kWhite)};
    case 2:
      return {Line(kRed, Solid, 3), Line(kYellow)};
    case 3:
      return {Line(kBlack, Solid, 2), Line(kRed)};
    case 4:
      return {Line(kBlack, Solid, 2), Line(kWhite)};
    default:
      return {Line(kBlack)};
  }
}

bool IsWhiteAtNight(tGroup group) {
  using enum tGroup;
  constexpr tGroup kGroups[] = {Depths, Land,      Seabed,     Obstructions, Offshore, Pipelines,
                                Rocks,  Shoreline, Unsurveyed, Regions,      Wrecks};
  return std::ranges::count(kGroups, group) != 0;
}

}  // namespace

bool HasStyle(const tLayer& layer) {
  const tGroupStyle style = StyleOf(layer.Group());
  return layer.Shape() == tShape::Line ? style.line.has_value() : style.outline || style.fill;
}

tAreaStyle AreaStyle(const tLayer& layer, tClass objectClass, tAttributes& attributes,
                     const tOptions& options) {
  constexpr int kParkland = 11;
  const tGroupStyle group = StyleOf(layer.Group());
  tAreaStyle style{group.outline, {}};
  if (group.fill) style.fills = {*group.fill};
  const auto addSigns = [&](tAttribute attribute, std::span<const tSign> signs) {
    AddSigns(style, attributes.Choices(tAttribute::Restriction), kRestrictionSigns);
    AddSigns(style, attributes.Choices(attribute), signs);
  };

  switch (layer.Group()) {
    case tGroup::Anchorages:
      if (objectClass == tClass::SeaplaneLanding) style.fills = {{kViolet, kSeaplaneLanding}};
      addSigns(tAttribute::AnchorageKind, kAnchorageSigns);
      break;
    case tGroup::Depths:
      if (objectClass == tClass::DredgedArea) style.outline = Line(kBlack, Long);
      style.fills = {{DepthColour(layer, options.shading)}};
      // Deep water is the paper itself.
      if (style.fills[0].ink.colour == kWhite) style.fills.assign(options.night, {kBlack});
      break;
    case tGroup::Military:
      addSigns(tAttribute::PracticeKind, kPracticeSigns);
      break;
    case tGroup::Restricted:
      if (objectClass == tClass::RestrictedArea)
        addSigns(tAttribute::RestrictedKind, kReserveSigns);
      break;
    case tGroup::Routeing:
      if (objectClass == tClass::SeparationZone) style.fills = {{kViolet, kTint}};
      break;
    case tGroup::Regions:
      if (objectClass != tClass::LandRegion) break;
      style = {};
      if (attributes.Choice(tAttribute::LandKind) == kParkland) style.fills = {{kGreen}};
      break;
    default:
      break;
  }
  if (options.night && style.outline && style.outline->ink.colour == kBlack)
    style.outline->ink = kWhite;
  return style;
}

std::vector<tStroke> LineStyle(const tLayer& layer, tClass objectClass, tAttributes& attributes,
                               const tOptions& options) {
  switch (objectClass) {
    case tClass::OverheadCable:
    case tClass::Conveyor:
      return {Line(kRed)};
    case tClass::SubmarineCable:
      return {Line(kViolet, Wavy)};
    case tClass::DepthArea:
    case tClass::DepthContour:
      return {Line(options.night ? kWhite : kGrey)};
    case tClass::OverheadPipeline:
      return {Line(options.night ? kWhite : kBlack)};
    case tClass::Road:
      return RoadStyle(attributes.Choice(tAttribute::RoadKind));
    default:
      break;
  }
  std::optional<tStroke> line = StyleOf(layer.Group()).line;
  if (!line) return {};
  if (options.night && IsWhiteAtNight(layer.Group())) line->ink = kWhite;
  return {*line};
}

bool IsShown(tClass objectClass, const tOptions& options) {
  if (objectClass == tClass::Coastline) return options.coastline;
  switch (InfoOf(objectClass).group) {
    case tGroup::Depths:
      return options.contours;
    case tGroup::Aids:
      return options.aids;
    case tGroup::Soundings:
      return options.soundings;
    default:
      return true;
  }
}

}  // namespace chart

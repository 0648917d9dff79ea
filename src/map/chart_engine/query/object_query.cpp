#include "map/chart_engine/query/object_query.h"

#include <algorithm>

#include "core/lengths.h"
#include "map/chart_engine/catalogue/catalogue.h"
#include "map/chart_engine/features/attributes.h"
#include "map/chart_engine/query/picker.h"
#include "map/chart_engine/util/texts.h"

namespace chart {
namespace {

/** Only a damaged chart has more to say about one place. */
constexpr size_t kMostLines = 1000;

std::string MeasureText(const tValue& value, tUnit shown) {
  const auto metresIn = [](tUnit unit) {
    return unit == tUnit::Metres    ? 1
           : unit == tUnit::Feet    ? kMetresPerFoot
           : unit == tUnit::Fathoms ? 1.8288
                                    : 0;
  };
  // Nobody gives a height or a width in fathoms.
  if (shown == tUnit::Fathoms &&
      InfoOf(value.attribute).measure == tAttributeInfo::tMeasure::Height)
    shown = tUnit::Feet;
  const bool isLength = metresIn(value.unit) != 0 && metresIn(shown) != 0;
  const double factor = isLength ? metresIn(value.unit) / metresIn(shown) : 1;
  const std::string_view unit = UnitName(isLength ? shown : value.unit);
  return FormatNumber(value.number * factor, 2).append(unit.empty() ? "" : " ").append(unit);
}

std::string PlacementText(const tPlacement& placement, int level) {
  using std::to_string;
  return std::string("[zlvl") + FormatNumber(level, 0, 2, '0') +
         "]: R:" + to_string(placement.rotation) + ",S:" + to_string(placement.size == 1) +
         ",D:" + to_string(placement.dotted) + ",X:" + to_string(placement.offset.x) +
         ",Y:" + to_string(placement.offset.y);
}

class tDescriber {
 public:
  tDescriber(tChartFile& file, const tQuery& query)
      : texts(file.Texts()), query(query), attributes(file.Bytes()) {}

  void Add(const tPick& pick) {
    const tClass objectClass = pick.feature.objectClass;
    if (room == 0 || !IsWorthShowing(objectClass)) return;
    const tClassInfo& info = InfoOf(objectClass);
    std::string name(info.name);
    if (query.definitions)
      name = std::string("[").append(info.acronym).append("]: ").append(info.definition);
    found.push_back({objectClass, std::move(name), {}});
    --room;
    if (pick.feature.depth)
      Add({.attribute = tAttribute::Depth,
           .number = *pick.feature.depth,
           .unit = pick.layer->unit == tUnit::None ? tUnit::Metres : pick.layer->unit},
          pick.feature);
    attributes.Use(*pick.layer, pick.feature);
    for (const tValue& value : attributes.All()) Add(value, pick.feature);
  }

  std::vector<tFeatureInfo> found;

 private:
  bool IsWorthShowing(tClass objectClass) const {
    const std::string_view name = InfoOf(objectClass).name;
    if (objectClass == tClass::Coastline)
      return std::ranges::count(found, objectClass, &tFeatureInfo::objectClass) == 0;
    return name != "Coverage" && name != "Line" && name != "Annotation";
  }

  void Add(const tValue& value, const tFeature& feature) {
    const auto line = [&](std::string_view text) {
      if (room == 0) return;
      found.back().lines.push_back({value.attribute, std::string(text)});
      --room;
    };
    if (value.state != tValue::tState::Known) {
      if (query.withoutValueToo)
        line(value.state == tValue::tState::Unknown ? kUnknownText : kNotAvailableText);
      return;
    }
    const char type = InfoOf(value.attribute).type;
    const auto isOneOf = [&](std::string_view types) { return types.find(type) != types.npos; };
    if (isOneOf("EL")) {
      for (const uint8_t choice : value.bytes) {
        const std::string_view text = ValueText(value.attribute, choice);
        line(text.empty() ? "UNAVAILABLE" : text);
      }
    } else if (isOneOf("TB")) {
      if (const auto text = texts.Find(static_cast<uint16_t>(value.number))) line(*text);
    } else if (isOneOf("HJKM")) {
      line(MeasureText(value, query.depthUnit));
    } else if (isOneOf("INOP")) {
      line(FormatNumber(value.number, 0));
    } else if (isOneOf("D")) {
      int level = feature.highestLevel;
      for (const tPlacement& placement : attributes.Placements())
        line(PlacementText(placement, level--));
    }
  }

  const tChartTexts& texts;
  const tQuery& query;
  tAttributes attributes;
  size_t room = kMostLines;
};

}  // namespace

std::vector<tFeatureInfo> QueryObjects(tChartFile& file, const tLens& whole, const tQuery& query) {
  constexpr int kPointReach = 9, kLineReach = 4;
  // Nothing farther away can count, so only this much of the map is read.
  constexpr tPoint kMiddle{kPointReach + 1, kPointReach + 1};
  const tLens lens(whole.View(), whole.Viewport().Part(whole.FromMetres(query.metres) - kMiddle,
                                                       kMiddle + kMiddle));
  tPace pace(file.Bytes().Size());
  tPicker picker(file.Bytes(), lens, pace);
  const tPickFilter filter{.soundings = query.soundings, .otherPoints = query.otherPoints};
  tDescriber describer(file, query);
  const auto describe = [&](tShape shape, int reach) {
    for (const tPick& pick : picker.Pick(shape, query.metres, filter)) {
      const tPoint away = pick.nearest - kMiddle;
      if (std::max(std::abs(away.x), std::abs(away.y)) <= reach) describer.Add(pick);
    }
  };
  describe(tShape::Point, kPointReach);
  if (query.lines) describe(tShape::Line, kLineReach);
  if (query.areas) describe(tShape::Area, kLineReach);
  return std::move(describer.found);
}

}  // namespace chart

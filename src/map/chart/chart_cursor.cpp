#include "map/chart/chart_cursor.h"

#include "core/text/translate.h"
#include "map/chart/chart_objects.h"
#include "map/chart_engine/catalogue/catalogue.h"
#include "map/chart_engine/query/object_query.h"

namespace {

using chart::tAttribute;

struct tFeaturesInfo : tChartObjectInfo {
  using tChartObjectInfo::tChartObjectInfo;

  std::vector<chart::tFeatureInfo> features;
};

/** Sea and land themselves, which lie everywhere. */
bool IsGround(const chart::tFeatureInfo& feature) {
  const chart::tGroup group = chart::InfoOf(feature.objectClass).group;
  return group == chart::tGroup::Depths || group == chart::tGroup::Soundings ||
         group == chart::tGroup::Land || feature.objectClass == chart::tClass::NamedWater;
}

bool IsDanger(const chart::tFeatureInfo& feature) {
  const chart::tGroup group = chart::InfoOf(feature.objectClass).group;
  return group == chart::tGroup::Obstructions || group == chart::tGroup::Rocks ||
         group == chart::tGroup::Wrecks;
}

/** A danger comes before the depths round it, but not before the buoy that marks it. */
void PutDangerFirst(std::vector<chart::tFeatureInfo>& features) {
  const auto danger = std::ranges::find_if(features, IsDanger);
  if (danger != features.end() && IsGround(features.front()))
    std::rotate(features.begin(), danger, danger + 1);
}

/** The class of the first feature with its depths; and, when there is an object to tell of, with its
 *  use, its light and three dots. */
struct tTitle {
  explicit tTitle(std::span<const chart::tFeatureInfo> features) : text(features.front().name) {
    const std::span lines = features.front().lines;
    std::ptrdiff_t said = 0;
    const auto say = [&](tAttribute attribute, const char* before = "\n") {
      const auto line = std::ranges::find(lines, attribute, &chart::tInfoLine::attribute);
      if (line == lines.end()) return false;
      text.append(before).append(line->text);
      ++said;
      return true;
    };
    say(tAttribute::GreatestDepth, say(tAttribute::LeastDepth) ? " - " : "\n");
    say(tAttribute::ContourDepth);
    say(tAttribute::Depth);
    // Right behind the depths stands their own datum; further down, that of something else.
    if (said < std::ssize(lines) && lines[said].attribute == tAttribute::VerticalDatum)
      say(tAttribute::VerticalDatum);
    saysAll = std::ranges::all_of(features, IsGround) ||
              (said == std::ssize(lines) && features.size() == 1);
    if (saysAll) return;
    say(tAttribute::Function);
    say(tAttribute::Abbreviation);
    text += "...";
  }

  std::string text;
  /** The user then wants the place, not a list of what is there. */
  bool saysAll;
};

tRef<tChartObjectInfo> FeaturesAt(chart::tChartFile& file, const tChartWindow& window,
                                  const tMercatorPoint& cursor) {
  const auto place = ToChart(cursor);
  if (!place) return {};
  const chart::tLens* const map = window.MapAt(*place);
  if (!map) return {};
  auto features =
      chart::QueryObjects(file, *map, {.metres = *place, .depthUnit = window.options.depthUnit});
  if (features.empty()) return {};
  PutDangerFirst(features);
  const tTitle title(features);
  const auto info = MakeRef<tFeaturesInfo>(title.saysAll ? tMapObjectKind::ChartTitle
                                                         : tMapObjectKind::ChartList);
  if (!info) return {};
  info->name = FromChartText(title.text);
  info->position = cursor;
  if (!title.saysAll) info->features = std::move(features);
  return info;
}

/** Narrows `within` down to its distance. */
tRef<tChartObjectInfo> AidNear(const tChartWindow& window, const tViewTransform& view,
                               tScreenPoint cursor, int& within) {
  const tChartWindow::tAid* nearest = nullptr;
  for (const tChartWindow::tAid& aid : window.aids) {
    const int distance = DistanceSquared(aid.pixel, cursor);
    if (distance > within) continue;
    nearest = &aid;
    within = distance;
  }
  const auto info =
      nearest ? MakeRef<tChartSymbolInfo>(tMapObjectKind::ChartLabel) : tRef<tChartSymbolInfo>();
  if (!info) return {};
  info->name = nearest->text;
  info->position = view.ScreenToWorld(nearest->pixel);
  info->pixel = nearest->pixel;
  info->iconSet = kMapIconSet;
  info->icon = nearest->icon;
  return info;
}

/** A figure is told with its name: a bridge has its width among its heights. */
tString TextOf(const chart::tInfoLine& line) {
  const std::string_view caption = chart::InfoOf(line.attribute).caption;
  if (!caption.empty()) return Tr("%s: %s", {Tr(caption), FromChartText(line.text)});
  // The chart itself writes "1AH", and in a light's character 4m is its height and 4M its reach.
  const bool keepsCase = line.attribute == tAttribute::Name ||
                         line.attribute == tAttribute::Abbreviation ||
                         line.attribute == tAttribute::CallSign;
  return keepsCase ? FromChartText(line.text) : TitleFromChartText(line.text);
}

}  // namespace

tCursorAnswer ChartAtCursor(const tOpenChart& chart, const tChartWindow& window,
                            const tCursorQuery& query) {
  const tScreenPoint cursor = query.view.WorldToScreen(query.cursor);
  int within = query.pointRadius * query.pointRadius;
  tRef<tChartObjectInfo> info = AidNear(window, query.view, cursor, within);
  if (const auto object = ChartObjectNear(chart, window, query.view, cursor, within)) info = object;
  if (!info && chart.File()->Format() == chart::tFormat::Nv2)
    info = FeaturesAt(*chart.File(), window, query.cursor);
  if (!info) return {};
  info->chart = chart.Id();
  tCursorAnswer answer;
  answer.object = tSharedHandle(info);
  answer.kind = info->kind;
  answer.name = info->name;
  return answer;
}

std::optional<tChartDetails> FeatureDetails(const tSharedHandle& object) {
  const auto* info = InfoOf<tFeaturesInfo>(object);
  if (!info || info->features.empty()) return {};
  tChartDetails details{Tr("Point Objects"), info->position, {}};
  for (const chart::tFeatureInfo& feature : info->features) {
    details.groups.push_back({TitleFromChartText(feature.name), {}});
    for (const chart::tInfoLine& line : feature.lines)
      details.groups.back().lines.push_back(TextOf(line));
  }
  return details;
}

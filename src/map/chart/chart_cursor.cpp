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

/** The class of the first feature with its depths; and, when there is more to say, with its use, its
 *  light and three dots. */
struct tTitle {
  explicit tTitle(std::span<const chart::tFeatureInfo> features) : text(features.front().name) {
    const std::span all = features.front().lines;
    std::span rest = all;
    const auto take = [&](tAttribute attribute, const char* before) {
      if (rest.empty() || rest.front().attribute != attribute) return false;
      text.append(before).append(rest.front().text);
      rest = rest.subspan(1);
      return true;
    };
    take(tAttribute::GreatestDepth, take(tAttribute::LeastDepth, "\n") ? " - " : "\n");
    take(tAttribute::ContourDepth, "\n");
    take(tAttribute::Depth, "\n");
    take(tAttribute::VerticalDatum, "\n");
    saysAll = rest.empty() && features.size() == 1;
    if (saysAll) return;
    for (const tAttribute attribute : {tAttribute::Function, tAttribute::Abbreviation}) {
      const auto line = std::ranges::find(all, attribute, &chart::tInfoLine::attribute);
      if (line != all.end()) text.append("\n").append(line->text);
    }
    text += "...";
  }

  std::string text;
  bool saysAll;
};

tRef<tChartObjectInfo> FeaturesAt(chart::tChartFile& file, const tChartWindow& window,
                                  const tMercatorPoint& cursor) {
  const auto place = ToChart(cursor);
  if (!place) return {};
  const auto lens =
      window.lens.View().Map().bounds.Contains(*place) ? window.lens : window.LensAt(file, *place);
  if (!lens) return {};
  auto features =
      chart::QueryObjects(file, *lens, {.metres = *place, .depthUnit = window.options.depthUnit});
  if (features.empty()) return {};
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
  const bool keepsCase =
      line.attribute == tAttribute::Name || line.attribute == tAttribute::Abbreviation;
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

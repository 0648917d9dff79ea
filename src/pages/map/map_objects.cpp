#include "pages/map/map_objects.h"

#include <cmath>
#include <numbers>

#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/text/translator.h"
#include "map/database/database_proxy.h"

namespace {

/** What follows the name of a point. */
tString Remarks(const tMapObjectInfo& info) {
  tString text;
  if (info.elevation != tMapObjectInfo::kNoElevation) {
    const tMeasure& unit = kUnitSettings.Load().Altitude();
    text = "\n" + Tr("Elevation") + " " + DecimalText(unit.Shown(info.elevation), 0) + " " +
           Tr(unit.name);
  }
  if (!info.IsCity()) return text;
  const tString region = info.place.state.Length() == 2
                             ? info.place.state
                             : Translator().TranslateName(info.place.country);
  return region.IsEmpty() ? text : ", " + region + text;
}

}  // namespace

std::optional<tMapFeature> DescribeObject(const tObjectAtCursor& found) {
  const auto info = tDatabaseProxy().GetObjectInfo(found.object);
  if (!info || (info->kind == tMapObjectKind::Exit && !found.exit)) return std::nullopt;
  tMapFeature feature{found, info->kind, found.name, std::nullopt, info->IsCity()};
  if (info->kind == tMapObjectKind::Point || info->kind == tMapObjectKind::Exit) {
    feature.place = info->position;
    feature.description += Remarks(*info);
  }
  return feature;
}

void DrawMapObject(tCanvas& canvas, const tMapFrame& frame, int window, const tSharedHandle& object,
                   bool outlined) {
  canvas.PushState();
  tDatabaseProxy().DrawObjectNow(window, canvas.GetSurface(), frame.Corner() - frame.scroll,
                                 frame.view, object, outlined);
  canvas.PopState();
  canvas.SelectIconSet(0);
}

std::optional<tMapScale> AskChartScale(const tMapScale& now, tZoom zoom,
                                       const tMercatorPoint& centre, int areaWidth,
                                       const tUnitSettings& units) {
  // Metres across the area for each map metre of a pixel.
  const double across = (areaWidth - 1) * std::cos(tLatLon(centre).lat);
  tChartZoomQuery query{centre, now.rangeMetres / across, 0,
                        static_cast<tChartZoomQuery::tStep>(zoom)};
  if (zoom == tZoom::In && !now.isChartNative) {
    const int index = ZoomIndexOfRange(now.rangeMetres, units);
    const double midway =
        (RangeOfZoomIndex(index - 2, units) + RangeOfZoomIndex(index - 1, units)) / 2;
    query.minimum = midway / (across * std::numbers::sqrt2);
  }
  const auto metresPerPixel = tDatabaseProxy().GetChartZoom(query);
  if (!metresPerPixel) return std::nullopt;
  return tMapScale{*metresPerPixel * across, RoundToInt32(*metresPerPixel * (areaWidth - 1)) & ~1,
                   true};
}

bool MapsHaveAddresses() { return tDatabaseProxy().HasAddressData(); }

#include "map/database/search/point_info.h"

#include "core/text/number_text.h"
#include "map/database/atlas_catalogue.h"
#include "map/database/map_database.h"
#include "map/database/render/shown_points.h"
#include "map/database/road_names.h"
#include "map/database/station_state.h"

namespace {

using tPoint = tAT5PointFeature;

tRef<tAT5InfoRecord> DescribeStation(const tPoint& point, const tAT5StationSource& source) {
  if (point.Has(tPoint::kTideStation)) {
    const auto tide = MakeRef<tTideStationInfo>();
    if (tide) tide->source = source, tide->gauge = TideNowAt(source).value_or(tTideGauge());
    return tide;
  }
  const auto current = MakeRef<tCurrentStationInfo>();
  if (!current) return nullptr;
  current->source = source;
  current->arrow = CurrentNowAt(source).value_or(tCurrentArrow());
  return current;
}

tRef<tAT5PointInfo> NewPointInfo(const tPointOfMap& found) {
  if (!found.point.Has(tPoint::kExit)) return MakeRef<tAT5PointInfo>();
  const auto exit = MakeRef<tAT5ExitInfo>();
  if (!exit) return nullptr;
  exit->map = found.library.index;
  exit->scan = MapDatabase().Catalogue().scan;
  exit->street = found.point.street;
  exit->feature = found.feature;
  exit->filePosition = found.filePosition;
  return exit;
}

tRef<tAT5InfoRecord> DescribePlainPoint(const tPointOfMap& found, tAT5Reader& in,
                                        const tAT5PointStyleAttributes* style) {
  const tRef<tAT5PointInfo> info = NewPointInfo(found);
  if (!info) return nullptr;
  const auto& [library, feature, point, filePosition, vertex] = found;
  if (!style) style = library.TemplateOf<tPoint>(feature)->styles.Closest();
  if (style) info->style = *style;
  info->iconSet = kAtlasIconSet;
  info->symbol = IconOf(library, feature, point, info->style);
  info->turnsWithView = point.TurnsWithView();
  info->angle = point.vertices.Angle(vertex);
  info->elevation = point.vertices.Value(vertex);
  if (point.Has(tPoint::kPlace)) info->place = library.ReadRoadPlace(in, point.place);
  if (point.Has(tPoint::kContact)) {
    info->roadName = GetRoadName(library.index, point.contact.lineId);
    FormatAddressAndPhone(*info, library.index, point.contact);
  }
  info->hasOtherNames = point.Has(tPoint::kOtherNameIds);
  if (info->hasOtherNames) info->roadName += BuildPointAltName(point, library.index);
  if (point.Has(tPoint::kPhoneText)) info->phone = point.phoneText;
  if (point.Has(tPoint::kAddressText)) info->address = point.addressText;
  return info;
}

void AppendWord(tString& text, const tString& word) {
  if (!text.IsEmpty() && !word.IsEmpty()) text += tUnit(' ');
  text += word;
}

}  // namespace

tRef<tAT5InfoRecord> DescribePoint(const tPointOfMap& found, tAT5Reader& in,
                                   const tAT5PointStyleAttributes* style) {
  const std::optional<tAT5StationSource> station = StationOf(found.library, found.point);
  const tRef<tAT5InfoRecord> info =
      station ? DescribeStation(found.point, *station) : DescribePlainPoint(found, in, style);
  if (!info) return nullptr;
  info->name = BuildPointLabel(found.point, found.library.index);
  const tAT5FeatureDefinition& definition = *found.library.FindDefinition(found.feature);
  info->category = definition.category;
  info->subcategory = definition.subcategory;
  const tAT5VertexBlock& vertices = found.point.vertices;
  for (int i = 0; i <= found.vertex && i < vertices.Count(); ++i) {
    info->position = vertices.Advance(info->position, i);
  }
  return info;
}

void FormatAddressAndPhone(tPointDetails& details, int map, const tAT5Contact& contact) {
  constexpr int kNoNumber = -1, kPhoneIsText = -2;
  details.address.Clear();
  if (contact.houseNumber == kPhoneIsText) {
    details.phone = GetRoadName(map, static_cast<std::int32_t>(contact.phone));
  }
  if (contact.houseNumber < kNoNumber) return;
  details.address = GetRoadName(map, contact.beforeNumberId);
  if (contact.houseNumber != kNoNumber) AppendWord(details.address, IntText(contact.houseNumber));
  AppendWord(details.address, GetRoadName(map, contact.afterNumberId));
  const std::int64_t digits = contact.phone;
  details.phone = digits == 0 ? tString()
                              : PaddedIntText(digits / 10'000'000, 3) + "-" +
                                    PaddedIntText(digits / 10'000 % 1000, 3) + "-" +
                                    PaddedIntText(digits % 10'000, 4);
}

bool MatchName(const tString& name, const tString& text, bool isWhole) {
  return name.ComparePrefix(text, isWhole ? tString::kMaxLength : text.Length(),
                            MapDatabase().Catalogue().hasModernMaps) == 0;
}

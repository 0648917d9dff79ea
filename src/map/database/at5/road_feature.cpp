#include "map/database/at5/road_feature.h"

#include <cmath>
#include <string>

#include "core/geo/rounding.h"
#include "core/kernel_lock.h"
#include "map/database/at5/library.h"
#include "map/database/road_names.h"
#include "nav/gps/position_report.h"

namespace {

constexpr int kMostLinks = 255;

/** Both halves in one byte where they fit. */
tMercatorPoint ReadPointDelta(tAT5Reader& in) {
  constexpr std::uint8_t kEscape = 0x88;
  const std::uint8_t both = in.Byte();
  if (both == kEscape) return in.Step();
  return {static_cast<std::int8_t>(both) >> 4, static_cast<std::int8_t>(both << 4) >> 4};
}

}  // namespace

void tAT5RoadFeature::Read(tAT5Reader& in, std::uint32_t flags) {
  ReadHead(in, flags);
  if (flags & kVertices) vertices.ReadBlock(in);
  ReadExtras(in, flags);
  if (IsReadAgain()) return;
  if (flags & kLinks) {
    const int count = in.Count(1);
    if (count > kMostLinks) return in.Fail();
    links.resize(count);
    for (tAT5RoadLink& link : links) link.feature = in.Packed();
  }
  if (flags & kTrailer) in.UInt16();
}

void tAT5RoadFeature::ReadFeature(tAT5Reader& in, const tAT5Library& library) {
  Read(in, mask);
  if (!Has(kVertices)) ReadSmallSteps(in);
  if (Has(kLinks)) ReadLinkFields(in, library);
  if (Has(kTrailer)) in.UInt16();
}

void tAT5RoadFeature::ReadHead(tAT5Reader& in, std::uint32_t flags) {
  if (flags & kName) skipsName ? in.SkipText() : void(name = in.Text());
  if (flags & kStreet) street = in.Packed();
  if (flags & kStreets) {
    in.ReadIds(streets);
    if (flags & kDropsIds) streets.clear();
  }
  if (flags & kHeight) height = ReadHeight(in);
  if (flags & kStyles) styles.Read(in);
}

void tAT5RoadFeature::ReadExtras(tAT5Reader& in, std::uint32_t flags) {
  if (flags & kSidePlaces) {
    leftPlace = in.Packed();
    rightPlace = in.Packed();
  } else if (flags & kPlace) {
    place = in.Packed();
  }
  if (flags & kNameId) {
    const std::int32_t id = in.Packed();
    if (!(flags & kDropsIds)) nameIds.assign(1, id);
  }
  if (flags & kNameIds) in.ReadIds(nameIds);
  if (flags & kScale) vertices.scale = in.UInt16();
}

void tAT5RoadFeature::ReadSmallSteps(tAT5Reader& in) {
  vertices.points.clear();
  for (int left = in.Count(1); left > 0; --left) {
    KernelSafePoint();
    vertices.points.push_back(vertices.points.empty() ? in.Point() : ReadPointDelta(in));
  }
}

void tAT5RoadFeature::ReadLinkFields(tAT5Reader& in, const tAT5Library& library) {
  using tPoint = tAT5PointFeature;
  for (tAT5RoadLink& link : links) {
    const tPoint* point = library.TemplateOf<tPoint>(link.feature);
    if (!point) continue;
    if (point->Has(tPoint::kName)) skipsName ? in.SkipText() : void(link.name = in.Text());
    if (point->Has(tPoint::kSymbol)) link.symbol = SymbolReference(in.Packed());
    if (point->Has(tPoint::kNameId)) link.nameIds.assign(1, in.Packed());
    if (point->Has(tPoint::kNameIds)) in.ReadIds(link.nameIds);
  }
}

tString BuildRoadLabel(const tAT5RoadFeature& road, int map, tAltitudeUnit unit) {
  if (!road.name.IsEmpty()) return road.name;
  if (!road.HasHeightValue()) return JoinRoadNames(map, road.nameIds);
  return std::to_string(unit == tAltitudeUnit::Meters ? RoundToInt32(std::floor(road.height + 0.5))
                                                      : RoundToInt32(road.height * kFeetPerMetre));
}

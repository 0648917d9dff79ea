#include "map/database/at5/point_feature.h"

#include <string>

#include "core/text/translator.h"
#include "map/database/road_names.h"

void tAT5PointFeature::Read(tAT5Reader& in, std::uint32_t flags) {
  if (flags & kName) name = in.Text();
  if (flags & kSymbol) symbol = SymbolReference(in.Packed());
  if (flags & kStyles) styles.Read(in);
  if (flags & kVertices) vertices.ReadBlock(in);
  if (flags & kOneVertex) {
    vertices.IsReadAgain() ? vertices.ReadVertices(in, 1) : ReadObject(in, vertices);
  }
  if (flags & kPlace) place = in.Packed();
  if (flags & kStreet) street = in.Packed();
  if (flags & kContact) {
    contact = {in.Packed(), in.UInt40(), in.Packed(), in.PackedSigned(), in.Packed()};
  }
  if (flags & kExit) ReadExit(in);
  if (flags & kNameId) nameIds.assign(1, in.Packed());
  if (flags & kNameIds) in.ReadIds(nameIds);
  if (flags & kOtherNameIds) in.ReadIds(otherNameIds);
  if (flags & kTideStation) tideStation = in.Packed();
  if (flags & kCurrentStation) currentStation = in.Packed();
  if (flags & kNameFlags) {
    const std::int32_t nameFlags = in.Int32();
    isNameTranslated = nameFlags > 0 && nameFlags & 1;
  }
  if (flags & kAddressText) addressText = in.Text();
  if (flags & kPhoneText) phoneText = in.Text();
}

void tAT5PointFeature::ReadExit(tAT5Reader& in) {
  constexpr int kShortestService = 5;
  exit.name = in.Text();
  exit.leadsTo = in.Text();
  exit.mile = in.Packed();
  exit.order = in.Packed();
  exit.services.clear();
  for (int left = in.Count(kShortestService); left > 0 && in.IsGood(); --left) {
    tAT5ExitService& service = exit.services.emplace_back();
    in.ReadIds(service.nameIds);
    service.direction = in.Int8();
    service.kindId = in.Packed();
    in.ReadIds(service.amenityIds);
    service.symbol = SymbolReference(in.Packed());
  }
}

tString BuildPointName(const tAT5PointFeature& point, int map, bool translated) {
  translated = translated && point.isNameTranslated;
  if (point.name.IsEmpty()) return JoinRoadNames(map, point.nameIds, translated);
  return translated ? Translator().TranslateName(point.name) : point.name;
}

tString BuildPointAltName(const tAT5PointFeature& point, int map) {
  return JoinRoadNames(map, point.otherNameIds);
}

tString ComposeExitLabel(const tAT5Exit& exit) {
  if (exit.name.IsEmpty()) return "Mile " + std::to_string(exit.mile);
  return tString("Exit ") + exit.name;
}

tString ExitPlaceName(const tString& highway, const tString& label) {
  return highway + " " + label;
}

tString BuildPointLabel(const tAT5PointFeature& point, int map, bool translated) {
  if (point.Has(tAT5PointFeature::kExit)) return ComposeExitLabel(point.exit);
  return BuildPointName(point, map, translated);
}

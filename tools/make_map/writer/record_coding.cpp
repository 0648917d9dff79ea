#include "make_map/writer/record_coding.h"

#include <cstdlib>

namespace mapmaker {
namespace {

class tRecordWriter {
 public:
  tRecordWriter(tBytes& out, const tDefinition& definition, const tMap& map, tNameTables& names)
      : out(out), definition(definition), map(map), names(names) {}

  void operator()(const tPointRecord& point) {
    if (Has(kPointName)) out.Text(point.name);
    if (Has(kPointSymbol)) out.Packed(point.symbol);
    if (Has(kPointVertices)) out.Packed(point.at.size());
    if (Has(kPointVertices | kPointVertex)) WriteVertices(point);
    if (Has(kPointPlace)) out.Packed(names.PlaceIndex(*point.place));
    if (Has(kPointHighway)) out.Packed(names.StreetNumber(point.exit->highway));
    if (Has(kPointNumbers)) WriteNumbers(*point.numbers);
    if (Has(kPointExit)) WriteExit(*point.exit);
    if (Has(kPointNameId)) out.Packed(names.StringId(point.name));
    if (Has(kPointNameIds)) out.PackedList(names.WordIds(point.name));
    if (Has(kPointSecondNameIds)) out.PackedList(names.WordIds(point.secondName));
    if (Has(kPointTideStation | kPointCurrentStation)) out.Packed(point.station);
    if (Has(kPointAddressLine)) out.Text(point.addressLine);
    if (Has(kPointPhoneLine)) out.Text(point.phoneLine);
  }

  void operator()(const tRoadRecord& road) {
    if (Has(kRoadName)) out.Text(road.name);
    if (Has(kRoadStreet)) out.Packed(names.StreetNumber(road.name));
    if (Has(kRoadStreets)) out.Packed(1).Packed(names.StreetNumber(road.name));
    if (Has(kRoadHeight)) out.Fixed16_8(road.heightMetres);
    if (Has(kRoadVertices)) WriteVertices(road);
    if (Has(kRoadPlace | kRoadPlaces)) out.Packed(names.PlaceIndex(*road.place));
    if (Has(kRoadPlaces)) out.Packed(names.PlaceIndex(*road.placeOnTheRight));
    if (Has(kRoadNameId)) out.Packed(names.StringId(road.name));
    if (Has(kRoadNameIds)) out.PackedList(names.WordIds(road.name));
    if (!Has(kRoadVertices)) WriteShortSteps(road.path);
    if (!Has(kRoadSymbols)) return;
    for (int link : definition.roadSymbols) {
      tDefinition sign = map.definitions.at(link);
      sign.fields &= kPointName | kPointSymbol | kPointNameId | kPointNameIds;
      tRecordWriter(out, sign, map, names)(tPointRecord{.name = road.name});
    }
  }

  void operator()(const tAreaRecord& area) {
    if (Has(kAreaName)) out.Text(area.name);
    out.Packed(area.rings.size());
    for (const tPath& ring : area.rings) {
      out.Packed(ring.size());
      for (size_t i = 0; i < ring.size(); ++i) WritePosition(ring, i);
    }
    if (Has(kAreaHeight)) out.Fixed16_8(area.heightMetres);
    if (Has(kAreaPlace)) out.Packed(names.PlaceIndex(*area.place));
  }

  void operator()(const tTileRecord& tile) {
    const bool isPicture = tile.coding == tTileCoding::Jpeg2000;
    out.U32(isPicture).U32(static_cast<int>(tile.coding)).U16(tile.width).U16(tile.height);
    out.U32(tile.lowestMetres).U32(tile.highestMetres);
    if (Has(kTileWeights)) out.U32(tile.weights.size()).Append(tile.weights);
    if (Has(kTileData)) out.U32(tile.data.size()).Append(tile.data);
    if (Has(kTileMask)) out.U32(tile.mask.size()).Append(tile.mask);
  }

 private:
  bool Has(uint32_t field) const { return definition.fields & field; }
  bool VerticesHave(uint32_t field) const { return definition.vertexFields & field; }

  void WritePosition(const tPath& path, size_t i) {
    if (i == 0) {
      out.Point(path.at(0));
    } else {
      out.Step(int64_t{path[i].x} - path[i - 1].x).Step(int64_t{path[i].y} - path[i - 1].y);
    }
  }

  void WriteVertices(const tPointRecord& point) {
    for (size_t i = 0; i < (Has(kPointVertices) ? point.at.size() : 1); ++i) {
      WritePosition(point.at, i);
      if (VerticesHave(kVertexHeight)) i == 0 ? out.Fixed24_8(point.heightMetres) : out.Packed(0);
      if (VerticesHave(kVertexAngle)) out.U8(point.angleDegrees);
      if (VerticesHave(kVertexPriority)) out.U8(point.priority);
    }
  }

  void WriteVertices(const tRoadRecord& road) {
    out.Packed(road.path.size());
    size_t runs = 0, runBegins = 0;
    for (size_t i = 0; i < road.path.size(); ++i) {
      WritePosition(road.path, i);
      if (!VerticesHave(kVertexHouses) || i != runBegins) continue;
      if (road.houses.empty()) {
        out.U8(0);
      } else if (i == 0 || i + 1 < road.path.size()) {
        const tHouseRun& run = road.houses.at(runs);
        WriteHouses(run, runs > 0 ? road.houses[runs - 1] : tHouseRun{});
        runBegins += run.steps;
        ++runs;
      }
    }
  }

  void WriteHouses(const tHouseRun& run, const tHouseRun& before) {
    constexpr int kKinds[2][2] = {{1, 3}, {2, 8}};  // by which sides have odd and even numbers
    constexpr int kLongRun = 15;
    out.U8(kKinds[run.left.oddAndEven][run.right.oddAndEven] << 4 | std::min(run.steps, kLongRun));
    if (run.steps >= kLongRun) out.U8(run.steps);
    for (const auto side : {&tHouseRun::left, &tHouseRun::right}) {
      out.PackedSigned((run.*side).first - (before.*side).last);
      out.PackedSigned((run.*side).last - (run.*side).first);
    }
  }

  void WriteShortSteps(const tPath& path) {
    constexpr int kLongStep = 0x88;
    out.Packed(path.size());
    for (size_t i = 0; i < path.size(); ++i) {
      const int dx = i > 0 ? path[i].x - path[i - 1].x : 0;
      const int dy = i > 0 ? path[i].y - path[i - 1].y : 0;
      if (i > 0 && std::abs(dx) < 8 && std::abs(dy) < 8) {
        out.U8((dy & 0xF) << 4 | (dx & 0xF));
        continue;
      }
      if (i > 0) out.U8(kLongStep);
      WritePosition(path, i);
    }
  }

  void WriteNumbers(const tNumbers& numbers) {
    out.Packed(names.StringId(numbers.line)).U40(numbers.phone);
    out.Packed(names.StringId(numbers.beforeNumber)).PackedSigned(numbers.houseNumber);
    out.Packed(names.StringId(numbers.afterNumber));
  }

  void WriteExit(const tExit& exit) {
    out.Text(exit.number).Text(exit.leadsTo).Packed(exit.mile).Packed(exit.order);
    out.Packed(exit.services.size());
    for (const tExitService& service : exit.services) {
      out.Packed(1).Packed(names.StringId(service.name));
      out.U8(service.side).Packed(names.StringId(service.kind)).Packed(service.amenities.size());
      for (const std::string& amenity : service.amenities) out.Packed(names.StringId(amenity));
      out.Packed(service.symbol);
    }
  }

  tBytes& out;
  const tDefinition& definition;
  const tMap& map;
  tNameTables& names;
};

}  // namespace

void WriteRecord(tBytes& out, const tRecord& record, const tDefinition& definition, const tMap& map,
                 tNameTables& names) {
  std::visit(tRecordWriter(out, definition, map, names), record);
}

}  // namespace mapmaker

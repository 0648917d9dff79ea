#include "make_chart/source/cell.h"

#include <zlib.h>

#include <memory>
#include <nlohmann/json.hpp>

#include "make_chart/shapes/areas.h"
#include "map/chart_engine/catalogue/catalogue.h"
#include "map/chart_engine/geo/mercator.h"

namespace chartmaker {
namespace {

using nlohmann::json;

/** Of a cell that does not tell its own. */
constexpr double kUsualScale = 25000;

std::string Unzipped(const std::string& path) {
  const std::unique_ptr<gzFile_s, int (*)(gzFile)> file(gzopen(path.c_str(), "rb"), gzclose);
  if (!file) throw std::runtime_error("cannot read " + path);
  std::string text;
  char piece[1 << 16];
  for (int size; (size = gzread(file.get(), piece, sizeof piece)) > 0;) text.append(piece, size);
  int status = Z_OK;
  gzerror(file.get(), &status);
  if (status != Z_OK) throw std::runtime_error(path + " is damaged");
  return text;
}

std::string AsText(const json& value) {
  if (value.is_string()) return value;
  if (!value.is_array()) return value.dump();
  std::string list;
  for (const json& item : value) list += (list.empty() ? "" : ",") + AsText(item);
  return list;
}

class tCellReader {
 public:
  void Take(const json& line) {
    tFeature feature;
    for (const auto& [name, value] : line.at("properties").items()) {
      if (!value.is_null()) feature.attributes[name] = AsText(value);
    }
    feature.kind = feature.attributes.Text("class");
    map.scale = feature.attributes.Number("DSPM_CSCL").value_or(map.scale);
    const json& geometry = line.at("geometry");
    if (geometry.is_null()) return;
    if (feature.kind == "ROADWY" && geometry.at("type") == "LineString") feature.kind = "roaedg";
    if (chart::FindClass(feature.kind)) return AddGeometry(feature, geometry);
    if (!feature.kind.starts_with("M_")) map.leftOut.insert(feature.kind);
  }

  tMap Finish() {
    map.bounds = map.coverage.empty() ? everything : BoxOf(map.coverage);
    if (map.bounds.IsEmpty()) throw std::runtime_error("it holds no features");
    return std::move(map);
  }

 private:
  /** On the same side of the 180th meridian as the cell's first point. */
  tPoint Place(const json& position) {
    tPoint place = PlaceOf(position.at(1), position.at(0));
    if (!everything.IsEmpty()) place.x = everything.x0 + chart::FoldX(place.x - everything.x0);
    everything.Add(place);
    return place;
  }

  tPath Path(const json& positions) {
    tPath path;
    for (const json& position : positions) path.push_back(Place(position));
    return path;
  }

  void AddGeometry(const tFeature& feature, const json& geometry) {
    const std::string type = geometry.at("type");
    if (type == "GeometryCollection") {
      for (const json& part : geometry.at("geometries")) AddGeometry(feature, part);
    } else if (type.starts_with("Multi")) {
      for (const json& part : geometry.at("coordinates")) Add(feature, type, part);
    } else {
      Add(feature, type, geometry.at("coordinates"));
    }
  }

  void AddSounding(const tFeature& feature, const json& position) {
    const auto metres =
        position.size() > 2 ? position[2].get<double>() : feature.attributes.Number("DEPTH");
    if (!metres) throw std::runtime_error("a sounding has no depth");
    map.soundings.push_back({Place(position), *metres});
  }

  void Add(tFeature feature, const std::string& type, const json& coordinates) {
    if (coordinates.empty()) return;
    if (feature.kind == "SOUNDG") return AddSounding(feature, coordinates);
    if (type.ends_with("Point")) {
      feature.paths = {{Place(coordinates)}};
    } else if (type.ends_with("LineString")) {
      feature.shape = tShape::Line;
      feature.paths = {Path(coordinates)};
    } else {
      feature.shape = tShape::Area;
      for (const json& ring : coordinates) feature.paths.push_back(Path(ring));
      std::erase(feature.paths, tPath());
      if (feature.paths.empty()) return;
    }
    if (feature.kind == "M_COVR") return AddCoverage(feature);
    const bool coversAll = feature.kind == "MAGVAR" && feature.shape == tShape::Area;
    if (feature.Group() == chart::tGroup::Meta || coversAll) return;
    map.features.push_back(std::move(feature));
  }

  void AddCoverage(const tFeature& coverage) {
    constexpr int kHasData = 1;
    if (coverage.shape != tShape::Area || coverage.attributes.Number("CATCOV") != kHasData) return;
    map.coverage = United(std::vector{map.coverage, coverage.paths});
  }

  tMap map{kUsualScale, {}};
  tBox everything;
};

}  // namespace

tMap ReadCell(const std::string& path) {
  std::istringstream lines(Unzipped(path));
  tCellReader reader;
  int number = 0;
  try {
    for (std::string line; std::getline(lines, line);) {
      ++number;
      // A sequence of features may have a record separator before each.
      if (const size_t start = line.find('{'); start != std::string::npos) {
        reader.Take(json::parse(line.substr(start)));
      }
    }
    return reader.Finish();
  } catch (const std::exception& error) {
    const bool isOther = dynamic_cast<const json::exception*>(&error) != nullptr;
    throw std::runtime_error(path + ":" + std::to_string(number) + ": " +
                             (isOther ? "this line is no GeoJSON feature" : error.what()));
  }
}

}  // namespace chartmaker

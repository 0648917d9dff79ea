#include "make_chart/source/description.h"

#include <filesystem>
#include <numbers>

#include "core/geo/mercator.h"
#include "make_chart/shapes/areas.h"
#include "make_chart/source/seabed.h"
#include "make_chart/source/stations.h"
#include "make_map/shapes/plane.h"
#include "make_map/town/sketch.h"
#include "map/chart_engine/catalogue/catalogue.h"

namespace chartmaker {
namespace {

using mapmaker::tSketchLine;

/** The distance between soundings on the paper, in metres. */
constexpr double kSoundingSpacing = 0.011;

tAttributes AttributesOf(const tSketchLine& line, std::string_view textIs) {
  tAttributes attributes(line.settings.begin(), line.settings.end());
  if (!line.Text(0).empty()) attributes.emplace(textIs, line.Text(0));
  return attributes;
}

class tDescriptionReader {
 public:
  explicit tDescriptionReader(std::filesystem::path folder) : folder(std::move(folder)) {}

  void Take(const std::string& word, const tSketchLine& line) {
    if (word == "chart") {
      ReadIsland(line);
    } else if (word == "map") {
      tMap& map = chart.maps.emplace_back(line.numbers.at(0));
      map.bounds.Add(Path(line.points));
    } else if (word == "shoal") {
      shoals.push_back(Ring(line));
    } else if (word == "depth") {
      AddContour(line);
    } else if (word == "port") {
      chart.ports.push_back({line.Text(0), Place(line.points.at(0))});
    } else if (word == "services") {
      if (chart.ports.empty()) throw std::runtime_error("services without a port");
      chart.ports.back().services.push_back(
          {line.texts.at(0), {line.texts.begin() + 1, line.texts.end()}});
    } else if (auto station = StationOf(word, AttributesOf(line, "name"))) {
      station->place = Place(line.points.at(0));
      chart.stations.push_back(*station);
    } else {
      AddFeatures(word, line);
    }
  }

  tChart Finish() {
    for (tMap& map : chart.maps) Fill(map);
    if (!chart.stations.empty()) chart.years = YearTable();
    return std::move(chart);
  }

 private:
  /** The very spot where the island's map has it. */
  tPoint Place(mapmaker::tGround point) const {
    point *= mapmaker::StretchAt(centre);
    return PlaceOf(mapmaker::LatitudeAt(centre.y + point.imag()),
                   (centre.x + point.real()) / kMercatorRadius * 180 / std::numbers::pi);
  }

  tPath Path(const std::vector<mapmaker::tGround>& points) const {
    tPath path;
    for (const auto& point : points) path.push_back(Place(point));
    return path;
  }

  tPath Ring(tSketchLine line) const {
    line.points.push_back(line.points.at(0));
    return Path(line.Course());
  }

  void ReadIsland(const tSketchLine& line) {
    chart.title = line.texts.at(0);
    mapmaker::ReadSketch(folder / line.texts.at(1), [&](const std::string& word, tSketchLine it) {
      if (word == "map") centre = mapmaker::Projected(it.numbers.at(0), it.numbers.at(1));
      if (word == "shore") seabed.AddShore(Ring(it));
      island.emplace(word, std::move(it));
    });
  }

  void AddContour(const tSketchLine& line) {
    if (!line.points.empty()) shoals.push_back(Ring(line));
    seabed.AddContour(line.numbers.at(0), line.numbers.at(1) * mapmaker::StretchAt(centre), shoals);
    shoals.clear();
  }

  void AddFeatures(const std::string& kind, const tSketchLine& line) {
    const tAttributes attributes = AttributesOf(line, "OBJNAM");
    for (const auto& [name, value] : attributes) {
      const bool isOurs = name == "as" || name == "line" || name == "ring" || name == "SCAMIN";
      if (!isOurs && !chart::FindAttribute(name)) throw std::runtime_error("no such word: " + name);
    }
    if (!attributes.contains("as")) return AddFeature({kind, {}, {}, attributes}, line);
    const auto [first, last] = island.equal_range(attributes.Text("as"));
    if (first == last) throw std::runtime_error("the island has no " + attributes.Text("as"));
    for (auto it = first; it != last; ++it) {
      tFeature feature{kind, {}, {}, AttributesOf(it->second, "OBJNAM")};
      feature.attributes.insert(attributes.begin(), attributes.end());
      AddFeature(std::move(feature), it->second);
    }
  }

  void AddFeature(tFeature feature, const tSketchLine& line) {
    const bool mayBeArea = chart::InfoOf(feature.Class()).shapes.ends_with('A');
    if (line.points.empty()) {
      if (features.empty()) throw std::runtime_error("no place");
      feature.paths = {{features.back().Place()}};
    } else if (line.points.size() == 1) {
      feature.paths = {Path(line.points)};
    } else {
      feature.shape =
          mayBeArea && !feature.attributes.contains("line") ? tShape::Area : tShape::Line;
      const bool isRing = feature.shape == tShape::Area || feature.attributes.contains("ring");
      feature.paths = {isRing ? Ring(line) : Path(line.Course())};
    }
    features.push_back(std::move(feature));
  }

  void Fill(tMap& map) const {
    map.features = seabed.Features(map.bounds);
    for (const tFeature& feature : features) {
      if (feature.attributes.Number("SCAMIN").value_or(map.scale) < map.scale) continue;
      map.features.push_back(feature);
    }
    const int spacing =
        static_cast<int>(map.scale * kSoundingSpacing * mapmaker::StretchAt(centre));
    map.soundings = seabed.Soundings(map.bounds, spacing);
    std::erase_if(map.soundings, [&](const tSounding& sounding) {
      return std::ranges::any_of(map.features, [&](const tFeature& feature) {
        if (feature.kind == "DRGARE") return Covers(feature.paths, sounding.place);
        return feature.shape == tShape::Point &&
               mapmaker::Distance(feature.Place(), sounding.place) < spacing / 4;
      });
    });
  }

  std::filesystem::path folder;
  std::multimap<std::string, tSketchLine> island;
  tPoint centre;  // on the island's map
  tSeabed seabed;
  tPaths shoals;  // of the contour to come
  std::vector<tFeature> features;
  tChart chart;
};

}  // namespace

tChart ReadDescription(const std::string& path) {
  tDescriptionReader reader(std::filesystem::path(path).parent_path());
  mapmaker::ReadSketch(path, [&](const auto& word, const auto& line) { reader.Take(word, line); });
  return reader.Finish();
}

}  // namespace chartmaker

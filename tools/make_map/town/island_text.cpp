#include "make_map/town/island_text.h"

#include <cmath>
#include <stdexcept>

#include "make_map/shapes/plane.h"
#include "make_map/town/lake_names.h"
#include "make_map/town/sketch.h"
#include "make_map/town/terrain.h"

namespace mapmaker {
namespace {

constexpr double kPlotMetres = 25;  // from one house to the next
constexpr double kSetBackMetres = 19;
constexpr tGround kHalfHouse{7, 5};
constexpr int kSeaAroundMetres = 300;

class tIslandReader {
 public:
  void Take(const std::string& word, tSketchLine line) {
    if (word == "map") {
      town.name = line.texts.at(0);
      town.source = line.Text(1);
      centre = Projected(line.numbers.at(0), line.numbers.at(1));
    } else if (word == "place") {
      town.place = {line.Text(0), line.Text(1), line.Text(2), line.Text(3), line.Text(4)};
      if (!home) home = town.place;
    } else if (word == "shore") {
      shores.push_back(Ring(line));
      contours.push_back({0, shores.back()});
    } else if (word == "contour") {
      contours.push_back({line.numbers.at(0), Ring(line)});
      town.ways.push_back({KindOf(WayKinds(), word), "", Ring(line), "", line.numbers[0]});
    } else if (word == "exit") {
      town.exits.push_back({line.Text(0), line.Text(1), OnMap(line.points.at(0)),
                            static_cast<int>(line.numbers.at(0))});
    } else if (const tAreaKind* kind = KindOf(AreaKinds(), word)) {
      town.areas.push_back({kind, line.Text(0), {Ring(line)}});
    } else if (const tWayKind* kind = KindOf(WayKinds(), word)) {
      town.ways.push_back({kind, line.Text(0), Path(line), line.Text(1)});
      if (!line.numbers.empty()) AddHouses(line);
    } else if (const tPointKind* kind = KindOf(PointKinds(), word)) {
      AddPoint(kind, line);
    } else {
      throw std::runtime_error("no such thing: " + word);
    }
  }

  tTown Finish() {
    if (shores.empty()) throw std::runtime_error("an island needs a shore");
    town.place = home.value_or(tPlace{});
    town.terrain = TerrainOf(contours);
    town.box = town.terrain->box.Widened(kSeaAroundMetres);
    for (tTownArea& area : town.areas) {
      if (area.kind->word != "shallows") continue;
      area.rings.insert(area.rings.end(), shores.begin(), shores.end());
    }
    // The terrain is a rectangle, so the sea is painted anew round the shores.
    town.areas.push_back({KindOf(AreaKinds(), "ground"), "", shores});
    shores.push_back(town.box.Ring());
    town.areas.push_back({KindOf(AreaKinds(), "sea"), "", shores});
    RemoveHousesOnRoads();
    PlaceLakeNames(town);
    return std::move(town);
  }

 private:
  tPoint OnMap(tGround point) const {
    point *= StretchAt(centre);
    return {centre.x + static_cast<int>(std::lround(point.real())),
            centre.y + static_cast<int>(std::lround(point.imag()))};
  }

  tPath Path(const tSketchLine& line) const {
    tPath path;
    for (tGround point : line.Course()) path.push_back(OnMap(point));
    return path;
  }

  tPath Ring(tSketchLine line) const {
    line.points.push_back(line.points.at(0));
    return Path(line);
  }

  /** Odd numbers on the left, even ones on the right, from the first to the last that is named. */
  void AddHouses(const tSketchLine& line) {
    const std::vector<tGround> course = line.Course();
    int number = static_cast<int>(line.numbers.at(0));
    double along = kPlotMetres / 2;
    for (size_t i = 1; i < course.size(); ++i) {
      const double length = std::abs(course[i] - course[i - 1]);
      const tGround ahead = (course[i] - course[i - 1]) / length;
      for (; along < length; along += kPlotMetres) {
        for (int side = 0; side < 2 && number <= line.numbers.at(1); ++side, ++number) {
          const tGround plot(along, number % 2 ? kSetBackMetres : -kSetBackMetres);
          AddHouse(line.Text(0), number, course[i - 1] + plot * ahead, ahead);
        }
      }
      along -= length;
    }
  }

  void AddHouse(const std::string& street, int number, tGround at, tGround ahead) {
    town.houses.push_back({street, number, OnMap(at), town.place});
    const tGround half = kHalfHouse + tGround(number * 7 % 3, number * 5 % 4 - 1);
    tPath& walls = buildings.emplace_back();
    for (tGround corner : {half, std::conj(half), -half, -std::conj(half), half}) {
      walls.push_back(OnMap(at + corner * ahead));
    }
  }

  /** Every number can be found, but a house stands only where there is room for it. */
  void RemoveHousesOnRoads() {
    const double room = StretchAt(centre) * (kSetBackMetres - 2);
    std::vector<tPoint> standing;
    for (const tPath& walls : buildings) {
      const tPoint middle = MiddleOf(walls);
      const auto isOn = [&](const tWay& way) {
        return way.kind->use != tWayUse::Contour && Nearest(way.path, middle).distance < room;
      };
      const auto isNear = [&](tPoint other) { return Distance(other, middle) < 1.2 * room; };
      if (std::ranges::any_of(town.ways, isOn) || std::ranges::any_of(standing, isNear)) continue;
      standing.push_back(middle);
      town.areas.push_back({KindOf(AreaKinds(), "building"), "", {walls}});
    }
  }

  void AddPoint(const tPointKind* kind, const tSketchLine& line) {
    constexpr size_t kFirstAmenity = 3;
    tTownPoint point{kind, line.texts.at(0), {}, town.place, line.Text(1), line.Text(2)};
    const auto house = std::ranges::find_if(town.houses, [&](const tHouse& h) {
      return std::to_string(h.number) + ' ' + h.street == point.address;
    });
    if (house != town.houses.end()) {
      point.at = house->at;
      point.place = house->place;
    } else if (line.points.empty()) {
      throw std::runtime_error("no such house: " + point.address);
    }
    if (!line.points.empty()) point.at = OnMap(line.points[0]);
    for (size_t i = kFirstAmenity; i < line.texts.size(); ++i) {
      point.amenities.push_back(line.texts[i]);
    }
    town.points.push_back(std::move(point));
  }

  tTown town;
  tPoint centre;
  std::optional<tPlace> home;
  tPaths shores, buildings;
  std::vector<tContour> contours;
};

}  // namespace

tTown ReadIsland(const std::string& path) {
  tIslandReader reader;
  ReadSketch(path, [&](const auto& word, const auto& line) { reader.Take(word, line); });
  return reader.Finish();
}

}  // namespace mapmaker

#include "make_map/town/island_text.h"

#include <cmath>
#include <complex>
#include <fstream>
#include <iomanip>
#include <sstream>

#include "make_map/shapes/plane.h"
#include "make_map/town/terrain.h"

namespace mapmaker {
namespace {

/** Metres on the ground, east and north of the centre. */
using tGround = std::complex<double>;

constexpr double kPlotMetres = 25;  // from one house to the next
constexpr double kSetBackMetres = 19;
constexpr tGround kHalfHouse{7, 5};
constexpr int kSeaAroundMetres = 300;

/** What stands after a line's first word. */
struct tLine {
  std::vector<std::string> texts;
  std::vector<double> numbers;
  std::vector<tGround> points;
  bool isCurved = false;

  explicit tLine(std::istream& words) {
    for (std::string word; words >> std::ws && !words.eof();) {
      const bool isText = words.peek() == '"';
      words >> std::quoted(word);
      if (isText) {
        texts.push_back(word);
      } else if (word == "~") {
        isCurved = true;
      } else if (const size_t comma = word.find(','); comma != std::string::npos) {
        points.emplace_back(std::stod(word), std::stod(word.substr(comma + 1)));
      } else {
        numbers.push_back(std::stod(word));
      }
    }
  }

  std::string Text(size_t i) const { return i < texts.size() ? texts[i] : ""; }
};

/** A curve through all the points, after Catmull and Rom. */
std::vector<tGround> Curved(const std::vector<tGround>& points) {
  constexpr double kStepMetres = 25;
  const int last = static_cast<int>(points.size()) - 1;
  const bool isRing = points.front() == points.back();
  const auto at = [&](int i) {
    return points[isRing ? (i + last) % last : std::clamp(i, 0, last)];
  };
  std::vector<tGround> curve;
  for (int i = 0; i < last; ++i) {
    const tGround a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
    const int steps = static_cast<int>(std::abs(c - b) / kStepMetres) + 2;
    for (int step = 0; step < steps; ++step) {
      const double t = double(step) / steps;
      const tGround bend = 2. * a - 5. * b + 4. * c - d + t * (3. * (b - c) + d - a);
      curve.push_back(b + 0.5 * t * (c - a + t * bend));
    }
  }
  curve.push_back(points.back());
  return curve;
}

class tIslandReader {
 public:
  void Take(const std::string& word, tLine line) {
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
      town.exits.push_back({line.Text(0), line.Text(1), OnMap(line.points.at(0))});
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
    return std::move(town);
  }

 private:
  tPoint OnMap(tGround point) const {
    point *= StretchAt(centre);
    return {centre.x + static_cast<int>(std::lround(point.real())),
            centre.y + static_cast<int>(std::lround(point.imag()))};
  }

  static std::vector<tGround> Course(const tLine& line) {
    if (line.points.size() < 2) throw std::runtime_error("too few points");
    return line.isCurved ? Curved(line.points) : line.points;
  }

  tPath Path(const tLine& line) const {
    tPath path;
    for (tGround point : Course(line)) path.push_back(OnMap(point));
    return path;
  }

  tPath Ring(tLine line) const {
    line.points.push_back(line.points.at(0));
    return Path(line);
  }

  /** Odd numbers on the left, even ones on the right, from the first to the last that is named. */
  void AddHouses(const tLine& line) {
    const std::vector<tGround> course = Course(line);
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

  void AddPoint(const tPointKind* kind, const tLine& line) {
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
  std::ifstream file(path);
  if (!file) throw std::runtime_error("cannot read " + path);
  tIslandReader reader;
  int number = 0;
  for (std::string line; std::getline(file, line);) {
    ++number;
    for (std::string more; file.peek() == ' ' && std::getline(file, more); ++number) line += more;
    std::istringstream words(line);
    std::string word;
    if (!(words >> word) || word.starts_with('#')) continue;
    try {
      reader.Take(word, tLine(words));
    } catch (const std::exception& error) {
      throw std::runtime_error(path + ":" + std::to_string(number) + ": " + error.what());
    }
  }
  return reader.Finish();
}

}  // namespace mapmaker

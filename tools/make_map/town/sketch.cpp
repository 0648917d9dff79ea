#include "make_map/town/sketch.h"

#include <algorithm>
#include <fstream>
#include <iomanip>
#include <sstream>

namespace mapmaker {
namespace {

void ReadSetting(std::istream& words, tSketchLine& line) {
  std::string name;
  while (std::isgraph(words.peek()) && words.peek() != '=') name += static_cast<char>(words.get());
  std::string& value = line.settings[name];
  if (words.get() == '=') words >> std::quoted(value);
}

tSketchLine ReadLine(std::istream& words) {
  tSketchLine line;
  for (std::string word; words >> std::ws && !words.eof();) {
    if (std::isalpha(words.peek())) {
      ReadSetting(words, line);
    } else if (words.peek() == '"') {
      words >> std::quoted(line.texts.emplace_back());
    } else if (words >> word; word == "~") {
      line.isCurved = true;
    } else if (const size_t comma = word.find(','); comma != std::string::npos) {
      line.points.emplace_back(std::stod(word), std::stod(word.substr(comma + 1)));
    } else {
      line.numbers.push_back(std::stod(word));
    }
  }
  return line;
}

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

}  // namespace

std::vector<tGround> tSketchLine::Course() const {
  if (points.size() < 2) throw std::runtime_error("too few points");
  return isCurved ? Curved(points) : points;
}

void ReadSketch(const std::string& path,
                const std::function<void(const std::string&, const tSketchLine&)>& take) {
  std::ifstream file(path);
  if (!file) throw std::runtime_error("cannot read " + path);
  int number = 0;
  for (std::string line; std::getline(file, line);) {
    ++number;
    for (std::string more; file.peek() == ' ' && std::getline(file, more); ++number) line += more;
    std::istringstream words(line);
    std::string word;
    if (!(words >> word) || word.starts_with('#')) continue;
    try {
      take(word, ReadLine(words));
    } catch (const std::exception& error) {
      throw std::runtime_error(path + ":" + std::to_string(number) + ": " + error.what());
    }
  }
}

}  // namespace mapmaker

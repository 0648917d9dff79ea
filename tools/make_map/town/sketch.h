#pragma once

#include <complex>
#include <functional>
#include <map>
#include <string>
#include <vector>

/** The texts in assets/maps that describe a made-up place. */
namespace mapmaker {

/** Metres on the ground, east and north of the centre. */
using tGround = std::complex<double>;

/** What stands after a line's first word. */
struct tSketchLine {
  std::vector<std::string> texts;
  std::vector<double> numbers;
  std::vector<tGround> points;
  /** NAME=VALUE, or a word alone. */
  std::map<std::string, std::string> settings;
  bool isCurved = false;

  std::string Text(size_t i) const { return i < texts.size() ? texts[i] : ""; }
  /** Through its points, of which there must be two. */
  std::vector<tGround> Course() const;
};

/** Whatever `take` throws is thrown again with the number of the line. */
void ReadSketch(const std::string& path,
                const std::function<void(const std::string& word, const tSketchLine&)>& take);

}  // namespace mapmaker

#pragma once

#include <string>
#include <vector>

namespace mapmaker {

struct tDegrees {
  double latitude, longitude;
};

struct tShape {
  std::vector<std::vector<tDegrees>> parts;
  std::vector<std::string> values;  // of the columns asked for; empty where the file has none
};

/** A theme of Natural Earth, such as "land", at the scale "10m", "50m" or "110m". */
std::vector<tShape> NaturalEarth(const std::string& scale, const std::string& theme,
                                 const std::vector<const char*>& columns = {});

}  // namespace mapmaker

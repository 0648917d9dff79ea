#pragma once

#include <string>
#include <vector>

namespace mapmaker {

/** One of the even waves that a tide is the sum of, and what the harmonic method needs to know of the
 *  sky for it. */
struct tConstituent {
  static constexpr int kFirstYear = 1970, kLastYear = 2070;
  struct tYear {
    float argumentDegrees, nodeFactor;
  };
  std::string name;
  double degreesAnHour;
  std::vector<tYear> years;
};

const std::vector<tConstituent>& Constituents();
/** Throws when there is none of that name. */
const tConstituent& ConstituentOf(const std::string& name);

}  // namespace mapmaker

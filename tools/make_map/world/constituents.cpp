#include "make_map/world/constituents.h"

#include <algorithm>
#include <stdexcept>

#include "assets/tables.h"

namespace mapmaker {

const std::vector<tConstituent>& Constituents() {
  static const auto constituents = [] {
    std::vector<tConstituent> all;
    for (const auto& row : ReadTable(TIDES "/constituents.tsv", 3)) {
      tConstituent& constituent = all.emplace_back(row[0], std::stod(row[1]));
      std::istringstream figures(row[2]);
      for (int year = tConstituent::kFirstYear; year <= tConstituent::kLastYear; ++year) {
        auto& [argument, factor] = constituent.years.emplace_back();
        if (!(figures >> argument >> factor)) {
          throw std::runtime_error("no figures of " + std::to_string(year) + " for " + row[0]);
        }
      }
    }
    return all;
  }();
  return constituents;
}

const tConstituent& ConstituentOf(const std::string& name) {
  const auto found = std::ranges::find(Constituents(), name, &tConstituent::name);
  if (found == Constituents().end()) throw std::runtime_error("no such constituent: " + name);
  return *found;
}

}  // namespace mapmaker

#include "make_chart/source/chart.h"

#include <cmath>
#include <sstream>
#include <stdexcept>

#include "map/chart_engine/catalogue/catalogue.h"
#include "map/chart_engine/geo/mercator.h"

namespace chartmaker {

std::string tAttributes::Text(std::string_view acronym) const {
  const auto found = find(acronym);
  return found == end() ? "" : found->second;
}

std::optional<double> tAttributes::Number(std::string_view acronym) const {
  const std::vector<double> list = List(acronym);
  if (list.empty() || std::isnan(list[0])) return {};
  return list[0];
}

std::vector<double> tAttributes::List(std::string_view acronym) const {
  std::vector<double> list;
  std::istringstream items(Text(acronym));
  for (std::string item; std::getline(items, item, ',');) {
    char* end = nullptr;
    const double number = std::strtod(item.c_str(), &end);
    list.push_back(end == item.c_str() ? NAN : number);
  }
  return list;
}

chart::tClass tFeature::Class() const {
  const auto found = chart::FindClass(kind);
  if (!found) throw std::runtime_error("no such class: " + kind);
  return *found;
}

chart::tGroup tFeature::Group() const { return chart::InfoOf(Class()).group; }

tPoint PlaceOf(double latitude, double longitude) {
  const auto place = chart::ToMetres({latitude, longitude});
  if (!place) throw std::runtime_error("a position lies where no chart can show it");
  return {place->x, place->y};
}

}  // namespace chartmaker

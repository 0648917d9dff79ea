#include <filesystem>
#include <fstream>

#include "make_chart/make_chart.h"
#include "make_chart/shapes/gaps.h"
#include "make_chart/source/cell.h"
#include "make_chart/source/description.h"

namespace chartmaker {

tChart ReadChart(const std::vector<std::string>& paths) {
  if (paths.size() == 1 && paths[0].ends_with(".txt")) return ReadDescription(paths[0]);
  tChart chart;
  for (const std::string& path : paths) chart.maps.push_back(ReadCell(path));
  for (tMap& map : chart.maps) KeepSmallDangers(map);
  FillRectangles(chart.maps);
  return chart;
}

void SaveChart(tChart chart, const std::string& path) {
  if (!path.ends_with(".nv2") && !path.ends_with(".nav")) {
    throw std::runtime_error("the name of a chart ends in .nv2 or .nav: " + path);
  }
  if (chart.title.empty()) chart.title = std::filesystem::path(path).stem();
  const std::vector<uint8_t> bytes = path.ends_with(".nv2") ? Nv2File(chart) : LegacyFile(chart);
  // By a name that is not a chart's, or the unit would list it.
  const std::filesystem::path fresh = path + ".new";
  std::ofstream file(fresh, std::ios::binary);
  file.write(reinterpret_cast<const char*>(bytes.data()), std::ssize(bytes));
  file.close();
  std::error_code error;
  if (file) std::filesystem::rename(fresh, path, error);
  if (file && !error) return;
  std::filesystem::remove(fresh, error);
  throw std::runtime_error("cannot write " + path);
}

}  // namespace chartmaker

#include <filesystem>

#include "make_chart/make_chart.h"
#include "make_chart/shapes/gaps.h"
#include "make_chart/source/cell.h"
#include "make_chart/source/description.h"
#include "make_chart/writer/bytes.h"
#include "make_map/writer/replace_file.h"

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
  // In place of a title that can't be written, the unit lists the file's name.
  const std::string name = std::filesystem::path(path).stem();
  if (chart.title.empty() && Latin1(name).find('?') == std::string::npos) chart.title = name;
  mapmaker::ReplaceFile(path, path.ends_with(".nv2") ? Nv2File(chart) : LegacyFile(chart));
}

}  // namespace chartmaker

#pragma once

#include "make_chart/source/chart.h"

/** Makes the files of docs/chart_files.md. Whatever goes wrong throws, with words for the user. */
namespace chartmaker {

/** From S-57 cells as GDAL writes them in GeoJSON lines, gzipped or not, each of which becomes one
 *  map; or from one description (".txt") such as assets/maps/practice_chart.txt. */
tChart ReadChart(const std::vector<std::string>& paths);

std::vector<uint8_t> Nv2File(const tChart& chart);
std::vector<uint8_t> LegacyFile(const tChart& chart);
/** The classes of a map of which a legacy chart does not show everything. */
std::set<std::string> LeftOutOfLegacy(const tMap& map);

/** In the format that the name tells: ".nv2", or ".nav" for legacy. A chart without a title is called
 *  after its file, which is replaced at once: a unit that shows it never reads half of it. */
void SaveChart(tChart chart, const std::string& path);

}  // namespace chartmaker

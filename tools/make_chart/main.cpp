#include <cstdio>
#include <exception>

#include "make_chart/make_chart.h"

int main(int argc, char** argv) try {
  if (argc < 3) {
    std::puts(
        "make_chart FILE... OUT.nv2|OUT.nav\n"
        "  FILE.geojsonl[.gz]  an S-57 cell as GeoJSON lines; each becomes one map of the chart\n"
        "  FILE.txt            a made-up chart from its description");
    return 2;
  }
  const std::string path = argv[argc - 1];
  const chartmaker::tChart chart = chartmaker::ReadChart({argv + 1, argv + argc - 1});
  chartmaker::SaveChart(chart, path);
  const bool isFromCells = !std::string_view(argv[1]).ends_with(".txt");
  for (size_t i = 0; isFromCells && i < chart.maps.size(); ++i) {
    std::set<std::string> leftOut = chart.maps[i].leftOut;
    if (path.ends_with(".nav")) leftOut.merge(chartmaker::LeftOutOfLegacy(chart.maps[i]));
    std::string kinds;
    for (const std::string& kind : leftOut) kinds += ' ' + kind;
    if (!kinds.empty())
      std::fprintf(stderr, "make_chart: %s: left out all or some features of%s\n", argv[1 + i],
                   kinds.c_str());
  }
} catch (const std::exception& error) {
  std::fprintf(stderr, "make_chart: %s\n", error.what());
  return 1;
}

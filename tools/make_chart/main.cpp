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
  const chartmaker::tChart chart = chartmaker::ReadChart({argv + 1, argv + argc - 1});
  chartmaker::SaveChart(chart, argv[argc - 1]);
  for (size_t i = 0; i < chart.maps.size(); ++i) {
    for (const std::string& kind : chart.maps[i].leftOut)
      std::fprintf(stderr, "make_chart: %s: left out the class \"%s\"\n", argv[1 + i],
                   kind.c_str());
  }
} catch (const std::exception& error) {
  std::fprintf(stderr, "make_chart: %s\n", error.what());
  return 1;
}

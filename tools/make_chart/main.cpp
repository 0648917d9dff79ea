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
  chartmaker::SaveChart(chartmaker::ReadChart({argv + 1, argv + argc - 1}), argv[argc - 1]);
} catch (const std::exception& error) {
  std::fprintf(stderr, "make_chart: %s\n", error.what());
  return 1;
}

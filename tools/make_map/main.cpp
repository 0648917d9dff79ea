#include <cstdio>
#include <exception>

#include "make_map/town/island_text.h"
#include "make_map/town/osm_file.h"
#include "make_map/world/world.h"

int main(int argc, char** argv) try {
  using namespace mapmaker;
  const std::string what = argc > 1 ? argv[1] : "";
  if (what == "world" && argc == 3) {
    SaveMap(WorldMap(), argv[2]);
  } else if (what == "island" && argc == 4) {
    SaveMap(TownMap(ReadIsland(argv[2])), argv[3]);
  } else if (what == "town" && argc == 4) {
    SaveMap(TownMap(ReadOsmTown(argv[2])), argv[3]);
  } else {
    std::puts(
        "make_map town FILE.osm.pbf OUT.at5   a town from an extract of OpenStreetMap\n"
        "make_map island FILE.txt OUT.at5     a made-up island from its description\n"
        "make_map world OUT.at5               the built-in map");
    return 2;
  }
} catch (const std::exception& error) {
  std::fprintf(stderr, "make_map: %s\n", error.what());
  return 1;
}

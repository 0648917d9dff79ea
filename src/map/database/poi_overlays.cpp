#include "map/database/poi_overlays.h"

#include <memory>
#include <vector>

#include "storage/fat/fat_files.h"
#include "storage/file_reader.h"
#include "storage/file_type.h"

namespace {

constexpr const char* kFolder = "A:\\MapData\\ov2 bmp files\\";

std::vector<std::string> ListFiles() {
  std::vector<std::string> paths;
  tFindData found;
  for (bool more = FatFindFirst(found, kFolder + std::string("*.*")); more;
       more = FatFindNext(found)) {
    if (!(found.attributes & (kFatFolder | kFatLabel))) paths.push_back(kFolder + FoundName(found));
  }
  FatFindClose(found);
  return paths;
}

}  // namespace

void tPoiOverlays::LoadOverlays() {
  points.Clear();
  for (const std::string& path : ListFiles()) {
    const int type = GetFileTypeOfName(path);
    if (type != kPointListFile && type != kPointBoxesFile) continue;
    tFileReader in;
    in.OpenFatHandle(FatOpen(path, kFatRead));
    if (in.IsClosed()) continue;

    const auto source = std::make_shared<tPoiSource>();
    source->path = path;
    source->picture.Load(path.substr(0, path.rfind('.')) + ".bmp");
    const auto read = type == kPointBoxesFile ? ReadPoiBoxes : ReadPoiCsv;
    read(in, [&](const tPoiRecord& point) { return points.Add(point, source); });
  }
}

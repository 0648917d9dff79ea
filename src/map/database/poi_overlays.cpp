#include "map/database/poi_overlays.h"

#include "core/kernel_lock.h"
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

// Lists of cameras have tens of thousands of points: too many to move or free in one go.

void Empty(std::vector<tPoiRecord>& points) {
  for (; !points.empty(); points.pop_back()) KernelSafePoint();
}

struct tPointList {
  std::shared_ptr<const tPoiSource> source;
  std::vector<tPoiRecord> points;
};

std::vector<tPoiRecord> Join(std::vector<tPointList> lists) {
  std::size_t count = 0;
  for (const tPointList& list : lists) count += list.points.size();
  std::vector<tPoiRecord> all;
  all.reserve(count);
  for (tPointList& list : lists) {
    for (tPoiRecord& point : list.points) {
      KernelSafePoint();
      all.emplace_back(std::move(point)).source = list.source;
    }
    Empty(list.points);
  }
  return all;
}

}  // namespace

void tPoiOverlays::LoadOverlays() {
  Empty(points);
  boxFiles.clear();
  std::vector<tPointList> lists;
  for (const std::string& path : ListFiles()) {
    const int type = GetFileTypeOfName(path);
    if (type != kPointListFile && type != kPointBoxesFile) continue;
    tFileReader in;
    in.OpenFatHandle(FatOpen(path, kFatRead));
    if (in.IsClosed()) continue;

    const auto source = std::make_shared<tPoiSource>();
    source->path = tString::FromMarkupText(path);
    source->picture.Load(path.substr(0, path.rfind('.')) + ".bmp");
    if (type == kPointBoxesFile) {
      boxFiles.push_back({source, ReadOverlayFile(in)});
    } else {
      lists.push_back({source, ReadPoiCsv(in)});
    }
  }
  points = Join(std::move(lists));
}

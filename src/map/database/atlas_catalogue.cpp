#include "map/database/atlas_catalogue.h"

#include <algorithm>
#include <array>
#include <map>

#include "core/date_time.h"
#include "graphics/graphics.h"
#include "kernel/host/device_model.h"
#include "map/database/map_draw_job.h"
#include "storage/file_type.h"
#include "storage/flash_proxy.h"
#include "storage/volume_type.h"
#include "ui/shell/groupmanager/shell_settings.h"

namespace {

constexpr std::size_t kMostDrawLayers = 60;
constexpr std::size_t kMostNotices = 40;

/** Editions from this one on bring all that older maps could find, and the world's roads and towns. */
constexpr int kCompleteEdition = 1002;
constexpr std::size_t kSupersededFeatures[] = {16, 19, 20, 21, 24, 26, 33, 34, 40, 51, 52, 53};
/** Background maps of these sizes are made for the shop. */
constexpr std::int32_t kShopMapSizes[] = {765630, 525600};

struct tMapChoice {
  int source = kMapData.Load().source;
  bool isDemo = kDemoModeSetting.Load().on;

  bool Allows(const tFileInfo& file, int volumeType) const {
    if (volumeType == VolumeTypeSdCard && GetModelMapOption() && source != kCardMaps) return false;
    if (file.fileType == kMapFile) return true;
    if (volumeType != VolumeTypeBackgroundMap && volumeType != VolumeTypeInternalFlash)
      return false;
    if (file.fileType == kDemoMapFile) return isDemo && source != kUsualMaps;
    return file.fileType == kBackgroundMapFile && source == kUsualMaps &&
           (isDemo || std::ranges::count(kShopMapSizes, file.size) == 0);
  }
};

/** A copy to a card may have been broken off; the unit's own drives pad their files. */
bool IsSoundMap(const tFileInfo& file, int volumeType) {
  tAT5Reader in;
  in.Open(file.fileId);
  const tAT5Header header = tAT5Header::Read(in);
  return header.isMap &&
         (header.isWhole || volumeType == VolumeTypeBackgroundMap ||
          volumeType == VolumeTypeInternalFlash || volumeType == VolumeTypeMapDirectory);
}

tRef<tAT5Library> OpenMap(const tFileInfo& file, tAT5SharedTables& shared) {
  const tRef<tAT5Library> library = MakeRef<tAT5Library>();
  if (!library) return nullptr;
  tString companionName = file.name;
  companionName.Truncate(std::max(file.name.Length() - 3, 0));
  const std::int32_t companion = tFileReader::FindFileId(file.volume, companionName + "hdr");
  const bool hasCompanion =
      companion != tFileInfo::kNoFile && library->Open(companion, shared, false, true);
  library->fileTime = file.time;
  return library->Open(file.fileId, shared, hasCompanion) ? library : nullptr;
}

/** Two editions: the edges of a map that was made anew may have moved a little. */
bool AreOfOneMap(const tAT5Library& a, const tAT5Library& b) {
  constexpr double kNearly = 0.9;
  const auto area = [](const tMercatorRect& place) {
    return std::max(double(place.x1) - place.x0, 0.0) * std::max(double(place.y1) - place.y0, 0.0);
  };
  const tMercatorRect both{std::max(a.place.y0, b.place.y0), std::max(a.place.x0, b.place.x0),
                           std::min(a.place.y1, b.place.y1), std::min(a.place.x1, b.place.x1)};
  return !a.name.IsEmpty() && a.name == b.name &&
         area(both) > kNearly * std::max(area(a.place), area(b.place));
}

/** Version, month, day and year. */
std::array<std::int32_t, 4> ParseTildeFields(tString text) {
  std::array<std::int32_t, 4> fields = {};
  for (std::int32_t& field : fields) {
    const int tilde = text.Find('~');
    field = (tilde < 0 ? text : text.Mid(0, tilde - 1)).ToInt();
    if (tilde < 0) break;
    text.Delete(0, tilde);
  }
  return fields;
}

}  // namespace

void tAtlasCatalogue::ScanAtlases() {
  *this = {.atlases = {},
           .drawLayers = {},
           .searchIndex = {},
           .newestMapDate = {},
           .hasOtherRegion = false,
           .hasModernMaps = hasModernMaps,
           .scan = scan + 1};
  tGraphics::ClearIconSet(kAtlasIconSet);
  const tMapChoice choice;
  const tFlashProxy flash;
  tAT5SharedTables shared;
  for (const tFileInfo& file : flash.Files()) {
    if (file.name.FindString(".bin") >= 0) ReadSearchIndexFile(file.fileId);
    const bool isMapType = file.fileType == kMapFile || file.fileType == kBackgroundMapFile ||
                           file.fileType == kDemoMapFile;
    if (file.busy || !isMapType) continue;
    const int volumeType = flash.GetVolumeInfo(file.volume).type;
    if (choice.Allows(file, volumeType) && IsSoundMap(file, volumeType)) Add(OpenMap(file, shared));
  }
  if (!hasEuropeRegion) hasOtherRegion = true;
  if (atlases.empty()) tGraphics::ClearIconSet(kAtlasIconSet);
  hasDetailedMaps = std::ranges::any_of(
      atlases, [](const auto& map) { return !map->isBackgroundMap && map->highways.count > 0; });
  if (newestMapVersion >= kCompleteEdition) RetireOlderMaps();
  Order();
  CollectDrawLayers();
}

void tAtlasCatalogue::Add(const tRef<tAT5Library>& library) {
  if (!library) return;
  if (library->version >= kModernMapVersion) hasModernMaps = true;
  if (library->isVersioned && !IsNewest(*library)) return;
  const auto other =
      std::ranges::find_if(atlases, [&](const auto& map) { return AreOfOneMap(*map, *library); });
  if (other == atlases.end()) {
    atlases.push_back(library);
  } else if (library->fileTime > (*other)->fileTime) {
    *other = library;
  }
}

/** Drops the older editions. */
bool tAtlasCatalogue::IsNewest(const tAT5Library& library) {
  const auto [edition, month, day, year] = ParseTildeFields(library.versionText);
  if (edition <= newestMapVersion) return edition == newestMapVersion;
  const auto within = [](int v, int first, int last) {
    return v >= first && v <= last ? v : first;
  };
  tDateTime date;
  date.month = within(month, 1, 12);
  date.day = within(day, 1, 31);
  date.year = within(year, 2000, 2065);
  newestMapVersion = edition;
  newestMapDate = date.ToSeconds();
  std::erase_if(atlases, [](const auto& map) { return map->isVersioned; });
  return true;
}

void tAtlasCatalogue::ReadSearchIndexFile(std::int32_t fileId) {
  tAT5Reader in;
  in.Open(fileId);
  const std::int32_t position = in.Int32();
  if (position <= 0 || position >= in.Size() || in.Text() != "V1.2.0") return;
  const tString region = in.Text();
  (region.FindString("EUROPE") >= 0 ? hasEuropeRegion : hasOtherRegion) = true;
  in.SeekTo(position);
  searchIndex = {fileId, position, in.Int32(), region};
}

void tAtlasCatalogue::RetireOlderMaps() {
  for (const tRef<tAT5Library>& library : atlases) {
    if (!library->isVersioned) library->streets.count = library->localities.count = 0;
    if (!library->isBuiltIn) continue;
    for (const std::size_t feature : kSupersededFeatures) {
      if (feature < library->definitions.size()) library->definitions[feature] = nullptr;
    }
  }
}

void tAtlasCatalogue::Order() {
  std::ranges::stable_sort(atlases, [](const auto& a, const auto& b) {
    return a->isBuiltIn != b->isBuiltIn ? b->isBuiltIn : a->priority > b->priority;
  });
  int index = 0;
  for (const tRef<tAT5Library>& library : atlases) library->index = index++;
}

void tAtlasCatalogue::CollectDrawLayers() {
  std::map<int, int> subLevels;
  for (const tRef<tAT5Library>& library : atlases) {
    for (const tAT5Section& section : library->sections) {
      for (const tAT5Layer& layer : section.layers) {
        if (subLevels.size() == kMostDrawLayers && !subLevels.contains(layer.code)) continue;
        subLevels[layer.code] = std::max(subLevels[layer.code], layer.subLevels);
      }
    }
  }
  for (const auto& [code, count] : subLevels) drawLayers.push_back({code, count});
}

tString tAtlasCatalogue::ReadNotices() const {
  struct tNotice {
    int priority;
    tString text;
  };
  std::vector<tNotice> notices;
  for (const tRef<tAT5Library>& library : atlases) {
    if (library->noticeSection == 0) continue;
    tAT5Reader in;
    library->OpenReader(in);
    in.SeekTo(library->noticeSection);
    for (int left = in.Count(3); left > 0 && notices.size() < kMostNotices; --left) {
      tNotice notice{in.UInt16(), in.Text()};
      if (!in.IsGood()) break;
      notices.push_back(std::move(notice));
    }
  }
  std::ranges::stable_sort(notices, std::greater(), &tNotice::priority);
  tString lines;
  for (std::size_t i = 0; i < notices.size(); ++i) {
    if (i > 0 && notices[i].text == notices[i - 1].text) continue;
    if (!lines.IsEmpty()) lines += tUnit('\n');
    lines += notices[i].text;
  }
  return lines;
}

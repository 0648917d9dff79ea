#include "storage/internal_flash_volume.h"

#include <algorithm>

#include "kernel/start.h"
#include "storage/file_type.h"

namespace {

struct tRegion {
  const char* name;
  int type;
  int32_t address;
  int32_t size;
};

constexpr tRegion kRegions[] = {
    {"Boot 1.bt1", kFirstBootFile, 0, 0x20000},
    {"Boot 2.bt2", kSecondBootFile, 0, 0},
    {"Main Program.vap", kProgramFile, 0x60000, 0x300000},
    {"User Data.dat", kDataStoreFile, 0xFC00000, 0x400000},
    {"Default Chart.slg", kUnknownFile, 0, 0},
    {"Background Map.at5", kBackgroundMapFile, 0x500000, 0xDC00000},
};

const tRegion& RegionOf(const tStoredFile& file) { return kRegions[file.place]; }

tStoredFile Describe(const tRegion& region) {
  tStoredFile file;
  file.name = region.name;
  file.fileType = region.type;
  file.size = region.size;
  file.place = static_cast<int>(&region - kRegions);
  return file;
}

}  // namespace

void tInternalFlashVolume::Mount() {
  Reset();
  const std::string& image = HostFiles().deviceImage;
  flash = host::tFile(image.substr(0, image.rfind('.')) + ".am" + std::to_string(instance),
                      host::tFile::tAccess::Create);
  for (const tRegion& region : kRegions) AddFile(Describe(region));
  present = mounted = true;
}

bool tInternalFlashVolume::UnlockWrites(uint32_t number) {
  if (number != kUnlockNumber) return false;
  locked = false;
  return true;
}

tVolumeResult tInternalFlashVolume::CreateFile(const tNewFile& wanted, int32_t& fileId) {
  const auto region = std::find_if(std::begin(kRegions), std::end(kRegions), [&](const tRegion& r) {
    return r.type == wanted.fileType && r.size > 0;
  });
  if (locked || region == std::end(kRegions)) return tVolumeResult::ReadOnly;
  if (wanted.size > region->size) return tVolumeResult::Full;
  const auto isOpen = [](const auto& file) { return file.second.IsOpen(); };
  if (std::any_of(files.begin(), files.end(), isOpen)) return tVolumeResult::Busy;
  std::erase_if(files, [&](const auto& file) { return &RegionOf(file.second) == region; });
  tStoredFile& file = AddFile(Describe(*region));
  file.size = 0;
  file.busy = true;
  fileId = file.fileId;
  incoming.clear();
  announced = wanted.size;
  return tVolumeResult::Done;
}

bool tInternalFlashVolume::Write(tStoredFile& file, int32_t offset, std::span<const uint8_t> data) {
  const size_t end = static_cast<size_t>(offset) + data.size();
  if (locked || end > static_cast<size_t>(RegionOf(file).size)) return false;
  incoming.resize(std::max(incoming.size(), end));
  std::copy(data.begin(), data.end(), incoming.begin() + offset);
  return true;
}

bool tInternalFlashVolume::CloseWriting(tStoredFile& file) {
  const std::vector<uint8_t> image = std::exchange(incoming, {});
  const bool isWhole = file.size == announced;
  file.size = RegionOf(file).size;
  return isWhole && flash.WriteAt(RegionOf(file).address, image.data(), image.size());
}

bool tInternalFlashVolume::Read(tStoredFile& file, int32_t offset, std::span<uint8_t> out) {
  std::fill(out.begin(), out.end(), uint8_t(0));  // the flash's file grows as it is written
  flash.ReadAt(int64_t(RegionOf(file).address) + offset, out.data(), out.size());
  return flash.IsOpen();
}

#include "storage/fat/fat_layout.h"

#include <algorithm>
#include <bit>
#include <iterator>

#include "core/little_endian.h"

namespace {

constexpr uint8_t kFatPartitionTypes[] = {0x01, 0x04, 0x06, 0x0B, 0x0C, 0x0D, 0x0E};

uint32_t HighestNumber(tFatType type) {
  return type == tFatType::Fat32 ? 0x0FFFFFEF : kMaxFat16Clusters + 1;
}

}  // namespace

uint32_t EntriesInFat(tFatType type, uint64_t sectorsPerFat) {
  const uint64_t bits = type == tFatType::Fat12 ? 12 : type == tFatType::Fat16 ? 16 : 32;
  return uint32_t(std::min<uint64_t>(sectorsPerFat * 512 * 8 / bits, UINT32_MAX));
}

bool HasSectorSignature(const uint8_t* sector) {
  return LoadLittle<uint16_t>(sector + 510) == 0xAA55;
}

std::optional<tFatPartition> FindFatPartition(const uint8_t* firstSector) {
  for (const uint8_t* entry = firstSector + 446; entry < firstSector + 510; entry += 16) {
    if (std::find(std::begin(kFatPartitionTypes), std::end(kFatPartitionTypes), entry[4]) !=
        std::end(kFatPartitionTypes))
      return tFatPartition{LoadLittle<uint32_t>(entry + 8), LoadLittle<uint32_t>(entry + 12)};
  }
  return std::nullopt;
}

std::optional<tFatLayout> ReadFatLayout(const uint8_t* boot, uint32_t availableSectors) {
  const uint32_t bytesPerSector = LoadLittle<uint16_t>(boot + 11);
  const uint32_t rootEntries = LoadLittle<uint16_t>(boot + 17);
  tFatLayout layout;
  layout.sectorsPerCluster = boot[13];
  layout.reservedSectors = LoadLittle<uint16_t>(boot + 14);
  layout.fatCount = boot[16];
  layout.totalSectors = LoadLittle<uint16_t>(boot + 19) ? LoadLittle<uint16_t>(boot + 19)
                                                        : LoadLittle<uint32_t>(boot + 32);
  layout.sectorsPerFat = LoadLittle<uint16_t>(boot + 22) ? LoadLittle<uint16_t>(boot + 22)
                                                         : LoadLittle<uint32_t>(boot + 36);
  layout.rootSectors = (rootEntries + 15) / 16;

  if (!HasSectorSignature(boot) || bytesPerSector != 512) return std::nullopt;
  if (!std::has_single_bit(layout.sectorsPerCluster) || layout.sectorsPerCluster > 128)
    return std::nullopt;
  if (layout.reservedSectors == 0 || layout.fatCount == 0 || layout.fatCount > 4)
    return std::nullopt;
  const uint64_t firstDataSector = layout.reservedSectors + layout.rootSectors +
                                   uint64_t(layout.fatCount) * layout.sectorsPerFat;
  if (layout.totalSectors > availableSectors || firstDataSector >= layout.totalSectors)
    return std::nullopt;

  const uint32_t clusters =
      (layout.totalSectors - uint32_t(firstDataSector)) / layout.sectorsPerCluster;
  if (clusters <= 1) return std::nullopt;
  // Only FAT32 has no fixed root folder; some formatters use it on small cards too.
  layout.type = rootEntries == 0 || clusters > kMaxFat16Clusters ? tFatType::Fat32
                : clusters > kMaxFat12Clusters                   ? tFatType::Fat16
                                                                 : tFatType::Fat12;
  const uint32_t entries = EntriesInFat(layout.type, layout.sectorsPerFat);
  if (entries < 3) return std::nullopt;
  layout.highestCluster = std::min({clusters + 1, HighestNumber(layout.type), entries - 1});

  if (layout.type == tFatType::Fat32) {
    layout.rootSectors = 0;
    layout.rootCluster = LoadLittle<uint32_t>(boot + 44);
    if (!layout.IsCluster(layout.rootCluster)) return std::nullopt;
  }
  return layout;
}

#pragma once

#include <cstdint>
#include <optional>

enum class tFatType { Fat12, Fat16, Fat32 };

/** Where the areas of a volume lie. Sector numbers count from the start of the volume. */
struct tFatLayout {
  tFatType type = tFatType::Fat12;
  uint32_t totalSectors = 0;
  uint32_t reservedSectors = 0;  // the first copy of the FAT follows them
  uint32_t fatCount = 0;
  uint32_t sectorsPerFat = 0;
  uint32_t sectorsPerCluster = 0;
  uint32_t rootSectors = 0;  // of the fixed root folder; 0 for FAT32
  uint32_t rootCluster = 0;  // of FAT32's root folder; 0 for the others
  uint32_t highestCluster = 0;

  uint32_t FirstRootSector() const { return reservedSectors + fatCount * sectorsPerFat; }
  uint32_t FirstDataSector() const { return FirstRootSector() + rootSectors; }
  uint32_t ClusterSector(uint32_t cluster) const {
    return FirstDataSector() + (cluster - 2) * sectorsPerCluster;
  }
  uint32_t ClusterBytes() const { return sectorsPerCluster * 512; }
  bool IsCluster(uint32_t cluster) const { return cluster >= 2 && cluster <= highestCluster; }
};

/** Clusters from which on a volume is of the next larger type. */
constexpr uint32_t kMaxFat12Clusters = 4084;
constexpr uint32_t kMaxFat16Clusters = 65524;

/** Clusters that a FAT of this length can tell of, the two that no volume has among them. */
uint32_t EntriesInFat(tFatType type, uint64_t sectorsPerFat);

/** Reads a boot sector of 512 bytes. Nothing when it describes no volume that fits into
 *  `availableSectors`: cards from other systems hold all sorts of things there. */
std::optional<tFatLayout> ReadFatLayout(const uint8_t* bootSector, uint32_t availableSectors);

/** The stretch of a device that a volume takes. */
struct tFatPartition {
  uint32_t firstSector = 0;
  uint32_t sectorCount = 0;
};

/** The first FAT partition of a partition table, or nothing when the sector holds no such table:
 *  the volume then begins at the device's own first sector. */
std::optional<tFatPartition> FindFatPartition(const uint8_t* firstSector);

bool HasSectorSignature(const uint8_t* sector);

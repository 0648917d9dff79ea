#include "storage/fat/fat_format.h"

#include <algorithm>
#include <cstring>
#include <optional>
#include <string_view>

#include "core/little_endian.h"
#include "host/clock.h"
#include "storage/devices/sector_device.h"
#include "storage/fat/fat_layout.h"
#include "storage/fat/fat_record.h"
#include "storage/fat/fat_sectors.h"

namespace {

using tSector = tFatSectors::tSector;

constexpr tFormatGeometry kCardGeometry = {2, 32};
constexpr tFormatGeometry kFlashGeometry = {16, 256};

/** Sectors in whole cylinders. */
uint32_t TotalSectors(tFormatGeometry geometry, uint32_t deviceSectors) {
  const uint32_t cylinder = geometry.heads * geometry.sectorsPerTrack;
  return deviceSectors / cylinder * cylinder;
}

/** The tracks of one cylinder and one more stay free. */
uint32_t UsableSectors(tFormatGeometry geometry, uint32_t deviceSectors) {
  const uint32_t total = TotalSectors(geometry, deviceSectors);
  return total - std::min(total, geometry.sectorsPerTrack * (geometry.heads + 1));
}

uint32_t SectorsPerCluster(uint32_t totalSectors) {
  constexpr struct {
    uint32_t upTo, sectorsPerCluster;
  } kSizes[] = {{524288, 8}, {1048576, 16}, {2097152, 32}, {UINT32_MAX, 64}};
  return std::find_if(std::begin(kSizes), std::end(kSizes),
                      [&](const auto& size) { return totalSectors <= size.upTo; })
      ->sectorsPerCluster;
}

constexpr std::string_view kLabel = "RARADI     ";

struct tPlan {
  tFormatGeometry geometry;
  tFatType type;
  uint32_t sectors;
  uint32_t sectorsPerCluster;
  uint32_t sectorsPerFat;
  uint32_t hiddenSectors;

  static constexpr uint32_t kRootSectors = 32;
  uint32_t ReservedSectors() const { return type == tFatType::Fat32 ? 32 : 1; }
};

tFatType TypeFor(uint32_t clusters) {
  return clusters <= kMaxFat12Clusters   ? tFatType::Fat12
         : clusters <= kMaxFat16Clusters ? tFatType::Fat16
                                         : tFatType::Fat32;
}

uint32_t ClustersOf(const tPlan& plan) {
  const uint32_t rootSectors = plan.type == tFatType::Fat32 ? 0 : tPlan::kRootSectors;
  return (plan.sectors - plan.ReservedSectors() - rootSectors - 2 * plan.sectorsPerFat) /
         plan.sectorsPerCluster;
}

/** Chooses the type by an estimate of the clusters, since the FAT itself takes some of them. Where
 *  that makes a volume that others would take for another type, or one with more clusters than its
 *  FAT can tell of, it gets a little smaller. */
std::optional<tPlan> PlanVolume(tFormatGeometry geometry, uint32_t deviceSectors) {
  tPlan plan{geometry,
             tFatType::Fat12,
             UsableSectors(geometry, deviceSectors),
             SectorsPerCluster(TotalSectors(geometry, deviceSectors)),
             0,
             geometry.sectorsPerTrack};
  for (; plan.sectors > 2 * (1 + tPlan::kRootSectors + plan.sectorsPerCluster);
       plan.sectors -= plan.sectorsPerCluster) {
    const uint32_t clusters = (plan.sectors - 1 - tPlan::kRootSectors) / plan.sectorsPerCluster;
    plan.type = clusters <= 4111    ? tFatType::Fat12
                : clusters <= 65528 ? tFatType::Fat16
                                    : tFatType::Fat32;
    plan.sectorsPerFat = plan.type == tFatType::Fat12   ? (clusters + 340) / 341
                         : plan.type == tFatType::Fat16 ? (clusters + 255) / 256
                                                        : (clusters + 127) / 128;
    const uint32_t exact = ClustersOf(plan);
    if (TypeFor(exact) == plan.type && exact + 2 <= EntriesInFat(plan.type, plan.sectorsPerFat))
      return plan;
  }
  return std::nullopt;
}

void PutText(uint8_t* at, std::string_view text) { std::memcpy(at, text.data(), text.size()); }

void Sign(tSector& sector) { StoreLittle<uint16_t>(&sector[510], 0xAA55); }

tSector BootSector(const tPlan& plan) {
  const bool isFat32 = plan.type == tFatType::Fat32;
  tSector boot{};
  boot[0] = 0xEB;
  boot[1] = isFat32 ? 0x58 : 0x3C;
  boot[2] = 0x90;
  PutText(&boot[3], "MSDOS5.0");
  StoreLittle<uint16_t>(&boot[11], 512);
  boot[13] = uint8_t(plan.sectorsPerCluster);
  StoreLittle<uint16_t>(&boot[14], uint16_t(plan.ReservedSectors()));
  boot[16] = 2;
  StoreLittle<uint16_t>(&boot[17], isFat32 ? 0 : tPlan::kRootSectors * 16);
  if (plan.sectors <= UINT16_MAX)
    StoreLittle<uint16_t>(&boot[19], uint16_t(plan.sectors));
  else
    StoreLittle<uint32_t>(&boot[32], plan.sectors);
  boot[21] = 0xF8;
  StoreLittle<uint16_t>(&boot[24], uint16_t(plan.geometry.sectorsPerTrack));
  StoreLittle<uint16_t>(&boot[26], uint16_t(plan.geometry.heads));
  StoreLittle<uint32_t>(&boot[28], plan.hiddenSectors);
  if (isFat32) {
    StoreLittle<uint32_t>(&boot[36], plan.sectorsPerFat);
    StoreLittle<uint32_t>(&boot[44], 2);
    StoreLittle<uint16_t>(&boot[48], 1);
    StoreLittle<uint16_t>(&boot[50], 6);
  } else {
    StoreLittle<uint16_t>(&boot[22], uint16_t(plan.sectorsPerFat));
  }
  uint8_t* names = &boot[isFat32 ? 64 : 36];
  names[0] = 0x80;
  names[2] = 0x29;
  StoreLittle<uint32_t>(names + 3, uint32_t(host::TheClock().Milliseconds()));
  PutText(names + 7, kLabel);
  PutText(names + 18, isFat32                        ? "FAT32   "
                      : plan.type == tFatType::Fat16 ? "FAT16   "
                                                     : "FAT12   ");
  Sign(boot);
  return boot;
}

tSector FirstFatSector(tFatType type) {
  tSector fat{};
  if (type == tFatType::Fat32) {
    StoreLittle<uint32_t>(&fat[0], 0x0FFFFFF8);
    StoreLittle<uint32_t>(&fat[4], 0x0FFFFFFF);
    StoreLittle<uint32_t>(&fat[8], 0x0FFFFFFF);  // the root folder
  } else {
    StoreLittle<uint32_t>(&fat[0], type == tFatType::Fat16 ? 0xFFFFFFF8 : 0x00FFFFF8);
  }
  return fat;
}

tSector PartitionTable(const tPlan& plan, uint32_t cylinders) {
  const uint32_t lastCylinder = std::min(cylinders - 2, 1023u);
  tSector table{};
  uint8_t* entry = &table[446];
  entry[0] = 0x80;
  entry[1] = 1;  // head, sector and cylinder of the start
  entry[2] = 1;
  entry[4] = plan.sectors >= 65536 ? 0x06 : plan.type == tFatType::Fat16 ? 0x04 : 0x01;
  entry[5] = uint8_t(plan.geometry.heads - 1);
  entry[6] = uint8_t((plan.geometry.sectorsPerTrack & 0x3F) | (lastCylinder >> 8) << 6);
  entry[7] = uint8_t(lastCylinder);
  StoreLittle<uint32_t>(entry + 8, plan.geometry.sectorsPerTrack);
  StoreLittle<uint32_t>(entry + 12, plan.sectors);
  Sign(table);
  return table;
}

/** The label stands in the root folder too: PCs complain about one without the other. */
tSector FirstRootSector() {
  tSector root{};
  PutText(&root[0], kLabel);
  root[11] = kFatLabel;
  StoreLittle<uint16_t>(&root[24], MakeFatStamp({}).date);
  return root;
}

/** What a FAT32 volume has besides: copies of its first sectors, and the count of free clusters. */
bool WriteFat32Extras(tFatSectors& sectors, const tSector& boot) {
  tSector summary{}, empty{};
  StoreLittle<uint32_t>(&summary[0], 0x41615252);
  StoreLittle<uint32_t>(&summary[484], 0x61417272);
  StoreLittle<uint32_t>(&summary[488], 0xFFFFFFFF);
  StoreLittle<uint32_t>(&summary[492], 0xFFFFFFFF);
  Sign(summary);
  Sign(empty);
  return sectors.Write(6, 1, boot.data()) && sectors.Write(1, 1, summary.data()) &&
         sectors.Write(7, 1, summary.data()) && sectors.Write(2, 1, empty.data()) &&
         sectors.Write(8, 1, empty.data()) && sectors.Write(12, 1, empty.data());
}

/** `sectors` begin where the volume does. */
bool WriteVolume(tFatSectors& sectors, const tPlan& plan) {
  const uint32_t reserved = plan.ReservedSectors();
  const uint32_t root = plan.type == tFatType::Fat32 ? plan.sectorsPerCluster : tPlan::kRootSectors;
  const tSector boot = BootSector(plan);
  const tSector fat = FirstFatSector(plan.type);
  // The last sector too: a card made of a file that ends before it grows to hold the whole volume.
  return sectors.WriteZeros(plan.sectors - 1, 1) &&
         sectors.WriteZeros(1, reserved - 1 + 2 * plan.sectorsPerFat + root) &&
         sectors.Write(0, 1, boot.data()) &&
         (plan.type != tFatType::Fat32 || WriteFat32Extras(sectors, boot)) &&
         sectors.Write(reserved, 1, fat.data()) &&
         sectors.Write(reserved + plan.sectorsPerFat, 1, fat.data()) &&
         sectors.Write(reserved + 2 * plan.sectorsPerFat, 1, FirstRootSector().data());
}

}  // namespace

std::optional<tFormatGeometry> FormatGeometry(tSectorDevice& device) {
  const uint32_t sectors = device.GetSectorCount();
  if (device.Type() != VolumeTypeSdCard && device.Type() != VolumeTypeNand) return std::nullopt;
  if (device.Type() == VolumeTypeNand && UsableSectors(kFlashGeometry, sectors) > 0)
    return kFlashGeometry;
  if (UsableSectors(kCardGeometry, sectors) > 0) return kCardGeometry;
  return std::nullopt;
}

tFatError FormatPartitioned(tSectorDevice& device) {
  const auto geometry = FormatGeometry(device);
  const auto plan = geometry ? PlanVolume(*geometry, device.GetSectorCount()) : std::nullopt;
  if (!plan || plan->type == tFatType::Fat32) return kFatInvalidDrive;

  tFatSectors sectors;
  sectors.Attach(&device);
  const uint32_t cylinders =
      device.GetSectorCount() / (geometry->heads * geometry->sectorsPerTrack);
  if (!sectors.Write(0, 1, PartitionTable(*plan, cylinders).data())) return kFatDeviceFailed;
  sectors.SetPartition({geometry->sectorsPerTrack, plan->sectors});
  return WriteVolume(sectors, *plan) ? kFatOk : kFatDeviceFailed;
}

tFatError FormatWhole(tSectorDevice& device, uint32_t hiddenSectors) {
  const auto geometry = FormatGeometry(device);
  auto plan = geometry ? PlanVolume(*geometry, device.GetSectorCount()) : std::nullopt;
  if (!plan) return kFatInvalidDrive;
  plan->hiddenSectors = std::max(plan->hiddenSectors, hiddenSectors);

  tFatSectors sectors;
  sectors.Attach(&device);
  return WriteVolume(sectors, *plan) ? kFatOk : kFatDeviceFailed;
}

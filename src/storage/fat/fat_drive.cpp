#include "storage/fat/fat_drive.h"

#include <algorithm>

#include "storage/devices/sector_device.h"
#include "storage/fat/fat_folder.h"

void tFatDrive::Attach(tSectorDevice* device) {
  Drop();
  sectors.Attach(device);
}

bool tFatDrive::IsWriteProtected() const { return Device() && Device()->IsWriteProtected(); }

bool tFatDrive::Sync() { return Flush() && Device()->Sync(); }

tFatError tFatDrive::Mount() {
  if (IsMounted()) return kFatOk;
  tSectorDevice* device = sectors.Device();
  if (!device) return kFatDeviceFailed;
  if (device->Type() != VolumeTypeSdCard && device->Type() != VolumeTypeNand)
    return kFatInvalidDrive;

  const uint32_t available = device->GetSectorCount();
  sectors.SetPartition({0, available});
  tFatSectors::tSector first;
  if (!sectors.Read(0, 1, first.data())) return kFatDeviceFailed;
  if (!HasSectorSignature(first.data())) return kFatNoFileSystem;
  std::optional<tFatLayout> layout;
  const auto partition = FindFatPartition(first.data());
  if (partition && partition->firstSector < available) {
    tFatSectors::tSector boot;
    if (!sectors.Read(partition->firstSector, 1, boot.data())) return kFatDeviceFailed;
    layout = ReadFatLayout(boot.data(),
                           std::min(partition->sectorCount, available - partition->firstSector));
  }
  const uint32_t start = layout ? partition->firstSector : 0;
  // What looked like a partition table may be the messages at the end of a boot sector.
  if (!layout) layout = ReadFatLayout(first.data(), available);
  if (!layout) return kFatNoFileSystem;
  sectors.SetPartition({start, layout->totalSectors});

  volume = std::make_unique<tVolume>(sectors, *layout);
  volume->root = std::make_shared<tFatNode>();
  volume->root->drive = this;
  volume->root->record.SetAttributes(kFatFolder);
  volume->root->chain = tClusterChain(layout->rootCluster);
  if (!volume->table.Get(2)) {
    Drop();
    return kFatDeviceFailed;
  }
  return kFatOk;
}

void tFatDrive::Drop() {
  if (!volume) return;
  volume->root->drive = nullptr;
  for (const auto& weak : volume->nodes) {
    if (const auto node = weak.lock()) node->drive = nullptr;
  }
  volume.reset();
}

tFatNodeRef tFatDrive::FindNode(tRecordPlace place) {
  std::erase_if(volume->nodes, [](const auto& node) { return node.expired(); });
  for (const auto& weak : volume->nodes) {
    if (auto node = weak.lock(); node->place == place) return node;
  }
  return nullptr;
}

tFatNodeRef tFatDrive::Open(const tFatNodeRef& folder, const tFatItem& item) {
  bool failed = false;
  const auto place = tFatFolder(*folder).Place(item.index, failed);
  if (!place) return nullptr;
  if (auto node = FindNode(*place)) return node;

  auto node = std::make_shared<tFatNode>();
  node->drive = this;
  node->parent = folder;
  node->place = *place;
  node->record = item.record;
  // Some systems keep other things in the upper half where clusters have 16 bits.
  const uint32_t first =
      item.record.FirstCluster() & (Layout().type == tFatType::Fat32 ? ~0u : 0xFFFF);
  node->chain = tClusterChain(Layout().IsCluster(first) ? first : 0);
  volume->nodes.push_back(node);
  return node;
}

tFatNodeRef tFatDrive::InUse(tFatNode& folder, const tFatItem& item) {
  bool failed = false;
  const auto place = tFatFolder(folder).Place(item.index, failed);
  return place ? FindNode(*place) : nullptr;
}

bool tFatDrive::Update(tFatNode& node) {
  const auto* kept = sectors.ReadKept(node.place.sector);
  if (!kept) return false;
  auto sector = *kept;
  std::copy(node.record.bytes.begin(), node.record.bytes.end(), &sector[node.place.offset]);
  return sectors.WriteKept(node.place.sector, sector);
}

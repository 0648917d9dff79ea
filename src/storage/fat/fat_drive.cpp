#include "storage/fat/fat_drive.h"

#include <algorithm>
#include <cstring>

#include "storage/devices/sector_device.h"

namespace {

constexpr uint32_t kRecordsPerSector = 512 / tFatRecord::kSize;
/** No system makes longer folders, so a longer one is damaged. */
constexpr uint32_t kMaxRecords = 65536;

constexpr bool IsFree(uint8_t firstByte) {
  return firstByte == kRecordEnd || firstByte == kRecordDeleted;
}

}  // namespace

void tFatDrive::Attach(tSectorDevice* device) {
  Drop();
  sectors.Attach(device);
}

tFatError tFatDrive::Mount() {
  if (IsMounted()) return kFatOk;
  tSectorDevice* device = sectors.Device();
  if (!device) return kFatDeviceFailed;
  if (device->Type() != VolumeTypeSdCard && device->Type() != VolumeTypeNand)
    return kFatInvalidDrive;

  sectors.SetPartition({0, device->GetSectorCount()});
  tFatSectors::tSector boot;
  if (!sectors.Read(0, 1, boot.data())) return kFatDeviceFailed;
  if (!HasSectorSignature(boot.data())) return kFatNoFileSystem;
  if (const auto partition = FindFatPartition(boot.data())) {
    const uint32_t available = device->GetSectorCount();
    if (partition->firstSector >= available) return kFatNoFileSystem;
    sectors.SetPartition({partition->firstSector,
                          std::min(partition->sectorCount, available - partition->firstSector)});
    if (!sectors.Read(0, 1, boot.data())) return kFatDeviceFailed;
  }
  const auto layout = ReadFatLayout(boot.data(), sectors.Partition().sectorCount);
  if (!layout) return kFatNoFileSystem;
  sectors.SetPartition({sectors.Partition().firstSector, layout->totalSectors});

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

tFolderNames* tFatDrive::Names(tFatNode& folder) {
  constexpr size_t kFolders = 64;
  auto& names = volume->names;
  if (const auto known = names.find(folder.place); known != names.end()) return &known->second;
  if (names.size() >= kFolders) names.clear();
  tFolderNames read;
  tFolderReader reader(folder);
  for (tFatItem item; reader.Next(item);) read.Add(item);
  return reader.HasFailed() ? nullptr : &(names[folder.place] = std::move(read));
}

tFatError tFatDrive::Find(tFatNode& folder, const tFatName& name, std::optional<tFatItem>& item) {
  const tFolderNames* names = Names(folder);
  if (!names) return kFatNoSpace;
  for (const uint32_t index : names->Find(name)) {
    tFolderReader reader(folder, index);
    tFatItem candidate;
    if (!reader.Next(candidate)) return kFatNoSpace;
    if (!IsNamed(name, candidate.record.Name(), candidate.longName)) continue;
    item = candidate;
    if (!item->record.IsLabel()) break;  // a file may bear the name of its card
  }
  return kFatOk;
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
  const auto place = Place(*folder, item.index, failed);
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
  const auto place = Place(folder, item.index, failed);
  return place ? FindNode(*place) : nullptr;
}

std::optional<tRecordPlace> tFatDrive::Place(tFatNode& folder, uint32_t index, bool& failed) {
  const tFatLayout& layout = Layout();
  const uint32_t sector = index / kRecordsPerSector;
  const uint32_t offset = index % kRecordsPerSector * uint32_t(tFatRecord::kSize);
  if (index >= kMaxRecords) return std::nullopt;
  if (folder.IsRoot() && layout.type != tFatType::Fat32) {
    if (sector >= layout.rootSectors) return std::nullopt;
    return tRecordPlace{layout.FirstRootSector() + sector, offset};
  }
  const auto cluster = folder.chain.Find(Table(), sector / layout.sectorsPerCluster);
  if (!cluster) failed = true;
  if (!cluster || cluster->count == 0) return std::nullopt;
  return tRecordPlace{layout.ClusterSector(cluster->first) + sector % layout.sectorsPerCluster,
                      offset};
}

bool tFatDrive::Update(tFatNode& node) {
  const auto* kept = sectors.ReadKept(node.place.sector);
  if (!kept) return false;
  auto sector = *kept;
  std::copy(node.record.bytes.begin(), node.record.bytes.end(), &sector[node.place.offset]);
  return sectors.WriteKept(node.place.sector, sector);
}

bool tFatDrive::Grow(tFatNode& folder) {
  if (folder.IsRoot() && Layout().type != tFatType::Fat32) return false;
  const auto last = folder.chain.Last(Table());
  if (!last || *last == 0) return false;
  const auto cluster = Table().AllocateForFolder(*last);
  if (!cluster || *cluster == 0) return false;
  if (!sectors.WriteZeros(Layout().ClusterSector(*cluster), Layout().sectorsPerCluster)) {
    Table().FreeChain(*cluster, *last);
    return false;
  }
  folder.chain.Append({*cluster, 1});
  return true;
}

tFatError tFatDrive::FindRoom(tFatNode& folder, uint32_t records, uint32_t& first) {
  uint32_t found = 0;
  const tFatSectors::tSector* sector = nullptr;
  for (uint32_t index = 0; index < kMaxRecords; index++) {
    if (index % kRecordsPerSector == 0) {
      bool failed = false;
      auto place = Place(folder, index, failed);
      if (!place && !failed && Grow(folder)) place = Place(folder, index, failed);
      if (!place) return kFatNoSpace;
      sector = sectors.ReadKept(place->sector);
      if (!sector) return kFatDeviceFailed;
    }
    const bool isFree = IsFree((*sector)[index % kRecordsPerSector * tFatRecord::kSize]);
    found = isFree ? found + 1 : 0;
    if (found == records) {
      first = index + 1 - records;
      return kFatOk;
    }
  }
  return kFatNoSpace;
}

bool tFatDrive::WriteRecords(tFatNode& folder, uint32_t first,
                             const std::vector<tFatRecord>& records) {
  for (size_t done = 0; done < records.size();) {
    bool failed = false;
    const auto place = Place(folder, first + uint32_t(done), failed);
    const auto* kept = place ? sectors.ReadKept(place->sector) : nullptr;
    if (!kept) return false;
    auto sector = *kept;
    for (size_t at = place->offset; at < sector.size() && done < records.size();
         at += tFatRecord::kSize, done++)
      std::copy(records[done].bytes.begin(), records[done].bytes.end(), &sector[at]);
    if (!sectors.WriteKept(place->sector, sector)) return false;
  }
  return true;
}

bool tFatDrive::ChooseShortName(tFatNode& folder, const tFatName& name, tShortName& chosen) {
  chosen = name.shortName;
  if (name.fitsShort) return true;
  tShortNameChooser chooser(name);
  tFolderReader reader(folder);
  for (tFatItem item; reader.Next(item);) chooser.Consider(item.record.Name(), item.longName);
  chosen = chooser.Choose();
  return !reader.HasFailed();
}

tFatError tFatDrive::Create(const tFatNodeRef& folder, const tFatName& name, bool withLongName,
                            tFatRecord record, tFatItem& created) {
  tShortName shortName;
  if (!ChooseShortName(*folder, name, shortName)) return kFatNoSpace;
  record.SetName(shortName);

  std::vector<tFatRecord> records;
  if (withLongName || !name.fitsShort) {
    for (uint32_t part = LongNameRecords(name.text.size()); part > 0; part--)
      records.push_back(LongNameRecord(name.text, part, record.Name()));
  }
  records.push_back(record);

  uint32_t first = 0;
  if (const tFatError error = FindRoom(*folder, uint32_t(records.size()), first)) return error;
  created.record = record;
  created.longName = records.size() > 1 ? name.text : std::string();
  created.nameRecords = uint32_t(records.size()) - 1;
  created.index = first + created.nameRecords;
  if (!WriteRecords(*folder, first, records)) return kFatNoSpace;
  if (tFolderNames* names = Names(*folder)) names->Add(created);
  return kFatOk;
}

bool tFatDrive::Remove(tFatNode& folder, const tFatItem& item) {
  std::vector<tFatRecord> records;
  for (uint32_t index = item.index - item.nameRecords; index <= item.index; index++) {
    bool failed = false;
    const auto place = Place(folder, index, failed);
    const auto* sector = place ? sectors.ReadKept(place->sector) : nullptr;
    if (!sector) return false;
    auto& record = records.emplace_back();
    std::copy_n(&(*sector)[place->offset], record.bytes.size(), record.bytes.begin());
    record.bytes[0] = kRecordDeleted;
  }
  if (!WriteRecords(folder, item.index - item.nameRecords, records)) return false;
  if (tFolderNames* names = Names(folder)) names->Remove(item);
  if (item.record.IsFolder()) volume->names.clear();  // another may take its place
  return true;
}

bool tFatDrive::WriteBootLabel(const tShortName& label) {
  const bool isFat32 = Layout().type == tFatType::Fat32;
  const uint32_t extension = isFat32 ? 66 : 38;  // a mark, the serial number and the label
  tFatSectors::tSector boot;
  if (!sectors.Read(0, 1, boot.data())) return false;
  if (boot[extension] != 0x29) return true;  // old cards have no label there
  const auto backup = LoadLittle<uint16_t>(&boot[50]);
  std::copy(label.begin(), label.end(), &boot[extension + 5]);
  if (isFat32 && backup && backup < Layout().reservedSectors &&
      !sectors.Write(backup, 1, boot.data()))
    return false;
  return sectors.Write(0, 1, boot.data());
}

tFatError tFatDrive::SetLabel(const tShortName& label, tFatStamp now) {
  tFatRecord record;
  record.SetAttributes(kFatLabel | kFatArchive);
  tFatItem item;
  tFolderReader reader(*volume->root);
  bool found = false;
  while (!found && reader.Next(item)) found = item.record.IsLabel();
  if (reader.HasFailed()) return kFatNoSpace;
  if (found) record = item.record;
  record.SetName(label);
  record.SetStamp(now);
  if (!found) {
    if (const tFatError error = FindRoom(*volume->root, 1, item.index)) return error;
  }
  volume->names.clear();
  // PCs complain about a card that is named otherwise in its boot sector.
  return WriteRecords(*volume->root, item.index, {record}) && WriteBootLabel(label) && Flush()
             ? kFatOk
             : kFatNoSpace;
}

bool tFolderReader::Next(tFatItem& item) {
  for (;; index++) {
    if (!sector || index % kRecordsPerSector == 0) {
      const auto place = folder.drive->Place(folder, index, failed);
      if (!place) return false;
      sector = folder.drive->Sectors().ReadKept(place->sector);
      if (!sector) failed = true;
      if (!sector) return false;
    }
    const uint8_t* record = &(*sector)[index % kRecordsPerSector * tFatRecord::kSize];
    if (record[0] == kRecordEnd) return false;
    if (record[0] == kRecordDeleted) {
      longName.Clear();
    } else if ((record[11] & 0x3F) == kFatLongName) {
      longName.Add(record);
    } else {
      std::copy_n(record, item.record.bytes.size(), item.record.bytes.begin());
      item.longName = longName.NameFor(record);
      item.nameRecords = item.longName.empty() ? 0 : longName.Records();
      item.index = index++;
      longName.Clear();
      return true;
    }
  }
}

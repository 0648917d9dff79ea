#include "storage/fat/fat_folder.h"

#include <algorithm>

#include "storage/fat/fat_drive.h"

namespace {

/** No system makes longer folders, so a longer one is damaged. */
constexpr uint32_t kMaxRecords = 65536;

constexpr bool IsFree(uint8_t firstByte) {
  return firstByte == kRecordEnd || firstByte == kRecordDeleted;
}

/** The byte of a record in which PCs note that its short name is to be shown in small letters. */
constexpr size_t kLetterCaseByte = 12;

/** Some signs are allowed in long names only, and PCs read the letters above 127 of a short name in
 *  code pages of their own. */
tFatName WithPlainShortName(tFatName name) {
  for (char& c : name.shortName) {
    if (uint8_t(c) < 127 && std::string_view("+,;=[]").find(c) == std::string_view::npos) continue;
    c = '_';
    name.fitsShort = false;
  }
  return name;
}

}  // namespace

tFatFolder::tFatFolder(tFatNode& folder) : folder(folder), drive(*folder.drive) {}

std::optional<tRecordPlace> tFatFolder::Place(uint32_t index, bool& failed) {
  const tFatLayout& layout = drive.Layout();
  const uint32_t sector = index / kRecordsPerSector;
  const uint32_t offset = index % kRecordsPerSector * uint32_t(tFatRecord::kSize);
  if (index >= kMaxRecords) return std::nullopt;
  if (folder.IsRoot() && layout.type != tFatType::Fat32) {
    if (sector >= layout.rootSectors) return std::nullopt;
    return tRecordPlace{layout.FirstRootSector() + sector, offset};
  }
  const auto cluster = folder.chain.Find(drive.Table(), sector / layout.sectorsPerCluster);
  if (!cluster) failed = true;
  if (!cluster || cluster->count == 0) return std::nullopt;
  return tRecordPlace{layout.ClusterSector(cluster->first) + sector % layout.sectorsPerCluster,
                      offset};
}

tFolderNames* tFatFolder::Names() {
  constexpr size_t kFolders = 64;
  auto& names = drive.FolderNames();
  if (const auto known = names.find(folder.place); known != names.end()) return &known->second;
  if (names.size() >= kFolders) names.clear();
  tFolderNames read;
  tFolderReader reader(folder);
  for (tFatItem item; reader.Next(item);) read.Add(item);
  return reader.HasFailed() ? nullptr : &(names[folder.place] = std::move(read));
}

tFatError tFatFolder::Find(const tFatName& name, std::optional<tFatItem>& item) {
  const tFolderNames* names = Names();
  if (!names) return kFatNoSpace;
  for (const uint32_t index : names->Find(name)) {
    tFolderReader reader(folder, index);
    tFatItem candidate;
    if (!reader.Next(candidate)) return kFatNoSpace;
    if (!IsNamed(name, candidate.record.Name(), candidate.longName)) continue;
    item = candidate;
    if (!candidate.record.IsLabel()) break;  // a file may bear the name of its card
  }
  return kFatOk;
}

bool tFatFolder::Grow() {
  if (folder.IsRoot() && drive.Layout().type != tFatType::Fat32) return false;
  const auto last = folder.chain.Last(drive.Table());
  if (!last || *last == 0) return false;
  const auto cluster = drive.Table().AllocateForFolder(*last);
  if (!cluster || *cluster == 0) return false;
  if (!drive.Sectors().WriteZeros(drive.Layout().ClusterSector(*cluster),
                                  drive.Layout().sectorsPerCluster)) {
    drive.Table().FreeChain(*cluster, *last);
    return false;
  }
  folder.chain.Append({*cluster, 1});
  return true;
}

tFatError tFatFolder::FindRoom(uint32_t records, uint32_t& first) {
  uint32_t found = 0;
  const tFatSectors::tSector* sector = nullptr;
  for (uint32_t index = 0; index < kMaxRecords; index++) {
    if (index % kRecordsPerSector == 0) {
      bool failed = false;
      auto place = Place(index, failed);
      if (!place && !failed && Grow()) place = Place(index, failed);
      if (!place) return kFatNoSpace;
      sector = drive.Sectors().ReadKept(place->sector);
      if (!sector) return kFatNoSpace;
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

bool tFatFolder::WriteRecords(uint32_t first, const std::vector<tFatRecord>& records) {
  for (size_t done = 0; done < records.size();) {
    bool failed = false;
    const auto place = Place(first + uint32_t(done), failed);
    const auto* kept = place ? drive.Sectors().ReadKept(place->sector) : nullptr;
    if (!kept) return false;
    auto sector = *kept;
    for (size_t at = place->offset; at < sector.size() && done < records.size();
         at += tFatRecord::kSize, done++)
      std::copy(records[done].bytes.begin(), records[done].bytes.end(), &sector[at]);
    if (!drive.Sectors().WriteKept(place->sector, sector)) return false;
  }
  return true;
}

bool tFatFolder::ChooseShortName(const tFatName& name, tShortName& chosen) {
  chosen = name.shortName;
  if (name.fitsShort) return true;
  tShortNameChooser chooser(name);
  tFolderReader reader(folder);
  for (tFatItem item; reader.Next(item);) chooser.Consider(item.record.Name(), item.longName);
  chosen = chooser.Choose();
  return !reader.HasFailed();
}

tFatError tFatFolder::Create(const tFatName& wanted, bool withLongName, tFatRecord record,
                             tFatItem& created) {
  const tFatName name = WithPlainShortName(wanted);
  tShortName shortName;
  if (!ChooseShortName(name, shortName)) return kFatNoSpace;
  record.SetName(shortName);
  record.bytes[kLetterCaseByte] = 0;

  std::vector<tFatRecord> records;
  if (withLongName || !name.fitsShort) {
    const std::u16string longName = ToLongName(name.text);
    for (uint32_t part = LongNameRecords(longName.size()); part > 0; part--)
      records.push_back(LongNameRecord(longName, part, record.Name()));
  }
  records.push_back(record);

  uint32_t first = 0;
  if (const tFatError error = FindRoom(uint32_t(records.size()), first)) return error;
  created.record = record;
  created.longName = records.size() > 1 ? name.text : std::string();
  created.nameRecords = uint32_t(records.size()) - 1;
  created.index = first + created.nameRecords;
  if (!WriteRecords(first, records)) return kFatNoSpace;
  if (tFolderNames* names = Names()) names->Add(created);
  return kFatOk;
}

bool tFatFolder::Remove(const tFatItem& item) {
  std::vector<tFatRecord> records;
  for (uint32_t index = item.index - item.nameRecords; index <= item.index; index++) {
    bool failed = false;
    const auto place = Place(index, failed);
    const auto* sector = place ? drive.Sectors().ReadKept(place->sector) : nullptr;
    if (!sector) return false;
    auto& record = records.emplace_back();
    std::copy_n(&(*sector)[place->offset], record.bytes.size(), record.bytes.begin());
    record.bytes[0] = kRecordDeleted;
  }
  if (!WriteRecords(item.index - item.nameRecords, records)) return false;
  if (tFolderNames* names = Names()) names->Remove(item);
  if (item.record.IsFolder()) drive.FolderNames().clear();  // another may take its place
  return true;
}

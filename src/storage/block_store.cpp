#include "storage/block_store.h"

#include <algorithm>

#include "storage/devices/sector_device.h"

namespace {

constexpr int kSector = tSectorDevice::kSectorSize;
constexpr int kBlockSize = tBlockStoreDirectory::kBlockSize;
constexpr uint32_t kSectorsPerBlock = kBlockSize / kSector;
constexpr int kFilesWhenNew = 30;

int BlocksOf(tSectorDevice& device) {
  return static_cast<int>(device.GetSectorCount() / kSectorsPerBlock);
}

/** `offset` is a whole number of sectors, as is the length. */
bool ReadBlock(tSectorDevice& device, int block, int offset, std::span<uint8_t> out) {
  auto sector =
      static_cast<uint32_t>(block) * kSectorsPerBlock + static_cast<uint32_t>(offset / kSector);
  for (; !out.empty(); out = out.subspan(kSector), sector++) {
    if (!device.ReadSectors(sector, 1, out.data())) return false;
  }
  return true;
}

bool WriteBlock(tSectorDevice& device, int block, std::span<const uint8_t> data) {
  auto sector = static_cast<uint32_t>(block) * kSectorsPerBlock;
  for (; data.size() >= kSector; data = data.subspan(kSector), sector++) {
    if (device.WriteSectors(sector, data.data(), 1) != 1) return false;
  }
  if (data.empty()) return true;
  std::array<uint8_t, kSector> last{};
  std::copy(data.begin(), data.end(), last.begin());
  return device.WriteSectors(sector, last.data(), 1) == 1;
}

/** One copy is whole before the other begins, so that a card pulled meanwhile has a good one. */
bool WriteDirectory(tSectorDevice& device, const tBlockStoreDirectory& directory) {
  const std::vector<uint8_t> image = directory.Write();
  for (int copy = 0; copy < tBlockStoreDirectory::kCopies; copy++) {
    for (int i = 0; i < directory.Blocks(); i++) {
      if (!WriteBlock(device, copy + i * tBlockStoreDirectory::kCopies,
                      std::span(image).subspan(static_cast<size_t>(i) * kBlockSize, kBlockSize)))
        return false;
    }
  }
  return true;
}

std::optional<tBlockStoreDirectory> ReadCopy(tSectorDevice& device, int copy) {
  const int blockCount = BlocksOf(device);
  if (blockCount <= copy) return std::nullopt;
  std::vector<uint8_t> image(kBlockSize);
  if (!ReadBlock(device, copy, 0, image)) return std::nullopt;
  const auto blocks = tBlockStoreDirectory::BlocksOf(image, blockCount);
  if (!blocks) return std::nullopt;
  image.resize(static_cast<size_t>(*blocks) * kBlockSize);
  for (int i = 1; i < *blocks; i++) {
    if (!ReadBlock(device, copy + i * tBlockStoreDirectory::kCopies, 0,
                   std::span(image).subspan(static_cast<size_t>(i) * kBlockSize, kBlockSize)))
      return std::nullopt;
  }
  return tBlockStoreDirectory::Read(image, blockCount);
}

std::string NameText(const tString& name) {
  return name.ToMarkupText().substr(0, tBlockStoreDirectory::kNameLength);
}

}  // namespace

tBlockStore::tBlockStore(tSectorDevice& device, tBlockStoreDirectory read)
    : device(device), directory(std::move(read)), taken(static_cast<size_t>(directory.blockCount)) {
  for (const tFile& file : directory.files) {
    for (const uint16_t block : file.blocks) taken[block] = true;
  }
}

std::unique_ptr<tBlockStore> tBlockStore::Mount(tSectorDevice& device) {
  for (int copy = 0; copy < tBlockStoreDirectory::kCopies; copy++) {
    if (auto directory = ReadCopy(device, copy)) {
      return std::unique_ptr<tBlockStore>(new tBlockStore(device, std::move(*directory)));
    }
  }
  return nullptr;
}

bool tBlockStore::Format(tSectorDevice& device, const tString& label) {
  tBlockStoreDirectory directory;
  directory.label = NameText(label);
  directory.files.resize(kFilesWhenNew);
  directory.blockCount = BlocksOf(device);
  return directory.IsPossible() && WriteDirectory(device, directory);
}

void tBlockStore::Erase() {
  const std::vector<uint8_t> zeros(kBlockSize);
  for (int block = 0; block < directory.FirstDataBlock(); block++) WriteBlock(device, block, zeros);
}

int64_t tBlockStore::FreeBytes() {
  const auto used = std::count(taken.begin(), taken.end(), true);
  return int64_t(kBlockSize) * (directory.blockCount - directory.FirstDataBlock() - used);
}

std::vector<tStoredFile> tBlockStore::List() {
  std::vector<tStoredFile> found;
  for (const tFile& entry : directory.files) {
    if (entry.IsFree()) continue;
    tStoredFile& file = found.emplace_back();
    file.place = static_cast<int>(&entry - directory.files.data());
    file.name = tString::FromMarkupText(entry.name);
    file.size = entry.size;
    file.attributes = entry.attributes;
    file.fileType = entry.type;
    file.time = entry.time;
  }
  return found;
}

tVolumeResult tBlockStore::Save() {
  return WriteDirectory(device, directory) ? tVolumeResult::Done : tVolumeResult::Failed;
}

tVolumeResult tBlockStore::SetLabel(const tString& label) {
  directory.label = NameText(label);
  return Save();
}

bool tBlockStore::Extend(tFile& file) {
  const auto free = std::find(taken.begin() + directory.FirstDataBlock(), taken.end(), false);
  if (free == taken.end()) return false;
  *free = true;
  file.blocks.push_back(static_cast<uint16_t>(free - taken.begin()));
  return true;
}

void tBlockStore::KeepBlocks(tFile& file, int count) {
  for (; static_cast<int>(file.blocks.size()) > count; file.blocks.pop_back())
    taken[file.blocks.back()] = false;
}

tVolumeResult tBlockStore::Create(const tString& name, tStoredFile& file) {
  const auto place = std::find_if(directory.files.begin(), directory.files.end(),
                                  [](const tFile& entry) { return entry.IsFree(); });
  if (place == directory.files.end() || !Extend(*place)) return tVolumeResult::Full;
  place->name = NameText(name);
  place->size = 0;
  place->attributes = static_cast<int16_t>(file.attributes);
  place->type = static_cast<int16_t>(file.fileType);
  place->time = file.time;
  file.name = tString::FromMarkupText(place->name);
  file.place = static_cast<int>(place - directory.files.begin());
  return tVolumeResult::Done;
}

bool tBlockStore::CloseWriting(tStoredFile& file) {
  // Without a block its place would be free.
  KeepBlocks(Entry(file), std::max((file.size + kBlockSize - 1) / kBlockSize, 1));
  Entry(file).size = file.size;
  return Save() == tVolumeResult::Done;
}

tVolumeResult tBlockStore::Delete(const tStoredFile& file) {
  KeepBlocks(Entry(file), 0);
  Entry(file).size = 0;
  return Save();
}

tVolumeResult tBlockStore::Rename(tStoredFile& file, const tString& name) {
  Entry(file).name = NameText(name);
  file.name = tString::FromMarkupText(Entry(file).name);
  return Save();
}

bool tBlockStore::Read(const tStoredFile& file, int32_t offset, std::span<uint8_t> out) {
  const auto& blocks = Entry(file).blocks;
  const auto block = static_cast<size_t>(offset / kBlockSize);
  return block < blocks.size() && ReadBlock(device, blocks[block], offset % kBlockSize, out);
}

bool tBlockStore::Write(tStoredFile& file, int32_t offset, std::span<const uint8_t> data) {
  tFile& entry = Entry(file);
  for (auto block = static_cast<size_t>(offset / kBlockSize); !data.empty(); block++) {
    if (block > entry.blocks.size() || (block == entry.blocks.size() && !Extend(entry)))
      return false;
    const size_t length = std::min<size_t>(data.size(), kBlockSize);
    if (!WriteBlock(device, entry.blocks[block], data.first(length))) return false;
    data = data.subspan(length);
  }
  return true;
}

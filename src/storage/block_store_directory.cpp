#include "storage/block_store_directory.h"

#include <algorithm>

#include "core/checksum.h"
#include "core/little_endian.h"

namespace {

// An image is the header, a record for each file, a chain table with a word for each block of the
// medium, and a checksum. The word names the file's next block: the last one has its own number,
// and a block that nobody uses 0.
constexpr int kVersion = 0x0200;
constexpr int kHeaderSize = 36;
constexpr int kRecordSize = 44;
constexpr int kChecksumSize = 2;
constexpr int kLongestImage = 32767;
constexpr int kMostFiles = 999;

int FileCount(std::span<const uint8_t> image) { return LoadLittle<int16_t>(&image[4]); }

std::string ReadText(const uint8_t* field) {
  const uint8_t* end = std::find(field, field + tBlockStoreDirectory::kNameLength, uint8_t(0));
  return {field, end};
}

void WriteText(uint8_t* field, const std::string& text) {
  std::copy_n(text.begin(), std::min(text.size(), tBlockStoreDirectory::kNameLength), field);
}

}  // namespace

int tBlockStoreDirectory::Length() const {
  return kHeaderSize + kRecordSize * static_cast<int>(files.size()) + 2 * blockCount +
         kChecksumSize;
}

bool tBlockStoreDirectory::IsPossible() const {
  return blockCount <= kLongestImage / 2 && Length() <= kLongestImage &&
         FirstDataBlock() < blockCount;
}

std::vector<uint8_t> tBlockStoreDirectory::Write() const {
  std::vector<uint8_t> image(static_cast<size_t>(Blocks()) * kBlockSize);
  StoreLittle<uint16_t>(&image[0], kVersion);
  StoreLittle(&image[4], static_cast<int16_t>(files.size()));
  WriteText(&image[6], label);
  uint8_t* record = &image[kHeaderSize];
  uint8_t* chains = record + kRecordSize * files.size();
  for (const tFile& file : files) {
    StoreLittle(record, file.size);
    StoreLittle<uint16_t>(record + 4, file.IsFree() ? 0 : file.blocks.front());
    StoreLittle(record + 6, file.attributes);
    StoreLittle(record + 8, file.type);
    WriteText(record + 10, file.name);
    StoreLittle(record + 40, file.time);
    record += kRecordSize;
    for (size_t i = 0; i < file.blocks.size(); i++) {
      const uint16_t next = file.blocks[std::min(i + 1, file.blocks.size() - 1)];
      StoreLittle(chains + 2 * file.blocks[i], next);
    }
  }
  const auto summed = static_cast<size_t>(Length() - kChecksumSize);
  StoreLittle(&image[summed], ByteSum16({image.data(), summed}));
  return image;
}

std::optional<int> tBlockStoreDirectory::BlocksOf(std::span<const uint8_t> firstBlock,
                                                  int blockCount) {
  const int count = FileCount(firstBlock);
  if (LoadLittle<uint16_t>(&firstBlock[0]) >= kVersion + 0x100 || count < 1 || count > kMostFiles) {
    return std::nullopt;
  }
  tBlockStoreDirectory directory;
  directory.files.resize(static_cast<size_t>(count));
  directory.blockCount = blockCount;
  return directory.IsPossible() ? std::optional(directory.Blocks()) : std::nullopt;
}

std::optional<tBlockStoreDirectory> tBlockStoreDirectory::Read(std::span<const uint8_t> image,
                                                               int blockCount) {
  tBlockStoreDirectory directory;
  directory.files.resize(static_cast<size_t>(FileCount(image)));
  directory.blockCount = blockCount;
  const auto summed = static_cast<size_t>(directory.Length() - kChecksumSize);
  if (ByteSum16(image.first(summed)) != LoadLittle<uint16_t>(&image[summed])) return std::nullopt;

  directory.label = ReadText(&image[6]);
  const uint8_t* record = &image[kHeaderSize];
  const uint8_t* chains = record + kRecordSize * directory.files.size();
  std::vector<bool> taken(static_cast<size_t>(blockCount));
  for (tFile& file : directory.files) {
    file.size = LoadLittle<int32_t>(record);
    int block = LoadLittle<uint16_t>(record + 4);
    file.attributes = LoadLittle<int16_t>(record + 6);
    file.type = LoadLittle<int16_t>(record + 8);
    file.name = ReadText(record + 10);
    file.time = LoadLittle<int32_t>(record + 40);
    record += kRecordSize;
    // A block that another file has too, or this one already, ends the chain like any damage.
    while (static_cast<int64_t>(file.blocks.size()) * kBlockSize < file.size &&
           block >= directory.FirstDataBlock() && block < blockCount &&
           !taken[static_cast<size_t>(block)]) {
      taken[static_cast<size_t>(block)] = true;
      file.blocks.push_back(static_cast<uint16_t>(block));
      block = LoadLittle<uint16_t>(chains + 2 * block);
    }
    const auto held = static_cast<int64_t>(file.blocks.size()) * kBlockSize;
    file.size = static_cast<int32_t>(std::clamp<int64_t>(file.size, 0, held));
  }
  return directory;
}

// links: storage
#include "storage/block_store.h"

#include <array>

#include "core/checksum.h"
#include "core/little_endian.h"
#include "fuzz/fuzz.h"
#include "fuzz/memory_card.h"

namespace {

constexpr size_t kBlocks = 12;

/** A store of a few files, one of them in pieces. */
std::string MakeStore() {
  tMemoryCard card(std::vector<uint8_t>(kBlocks * 8192));
  EXPECT_TRUE(tBlockStore::Format(card, "Small"));
  const auto store = tBlockStore::Mount(card);
  std::array<tStoredFile, 3> files;
  for (tStoredFile& file : files) EXPECT_EQ(store->Create("log", file), tVolumeResult::Done);
  for (int block = 0; block < 2; block++) {
    for (tStoredFile& file : files) {
      EXPECT_TRUE(store->Write(file, block * 8192, std::vector<uint8_t>(8192, 'x')));
      file.size += 8192;
    }
  }
  for (tStoredFile& file : files) EXPECT_TRUE(store->CloseWriting(file));
  return {card.bytes.begin(), card.bytes.end()};
}

}  // namespace

/** Whatever the directory says, no two files share a block, and none reaches beyond the medium. */
bool FuzzBlockStore(std::span<const std::uint8_t> bytes) {
  tMemoryCard card({bytes.begin(), bytes.end()});
  card.bytes.resize(kBlocks * 8192);
  // A wrong checksum would end it at once.
  const auto blocks = tBlockStoreDirectory::BlocksOf(card.bytes, kBlocks);
  if (!blocks) return true;
  tBlockStoreDirectory expected;
  expected.files.resize(card.bytes[4] | card.bytes[5] << 8);
  expected.blockCount = kBlocks;
  const size_t summed = size_t(expected.Length()) - 2;
  StoreLittle(&card.bytes[summed], ByteSum16({card.bytes.data(), summed}));

  const auto store = tBlockStore::Mount(card);
  if (!store) return *blocks > 1;
  int64_t held = 0;
  for (tStoredFile& file : store->List()) {
    held += (file.size + 8191) / 8192;
    std::array<uint8_t, 512> sector;
    if (file.size < 0 || (file.size > 0 && !store->Read(file, (file.size - 1) / 512 * 512, sector)))
      return false;
    store->Write(file, file.size / 8192 * 8192, sector);
    store->CloseWriting(file);
  }
  return held <= int64_t(kBlocks);
}
FUZZ(FuzzBlockStore, {MakeStore()})

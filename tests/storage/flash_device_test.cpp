#include <array>
#include <map>

#include "core/little_endian.h"
#include "fat_card.h"
#include "storage/devices/host_drive_device.h"
#include "storage/devices/image_file_device.h"
#include "storage/devices/nand_file_device.h"
#include "storage/fat_volume.h"

class FlashDevice : public tFatCard, public tSectorMemory {
 protected:
  bool GetSector(int, uint32_t sector, uint8_t* out) override {
    const auto known = sectors.find(sector);
    if (known == sectors.end()) return false;
    std::copy(known->second.begin(), known->second.end(), out);
    return true;
  }
  void SetSector(int, uint32_t sector, const uint8_t* data) override {
    sectors[sector] = {data, data + 512};
  }
  std::map<uint32_t, std::vector<uint8_t>> sectors;
};

TEST_F(FlashDevice, TheFlashFileTakesAVolumeOf2Megabytes) {
  tFatVolume volume(0, std::make_unique<tNandFileDevice>(0, 0, this, folder));
  volume.Mount();
  EXPECT_NE(volume.Format("FLASH"), tVolumeResult::Done);  // no file, no device
  image = folder + "/NAND_Flash_File_System.bin";
  MakeImage(3 << 20);
  volume.Mount();
  const std::string content = Noise(100'000, 1);
  ASSERT_EQ(volume.Format("FLASH"), tVolumeResult::Done);
  EXPECT_EQ(volume.GetInfo().totalBytes, 2 << 20);
  ASSERT_TRUE(WriteCardFile("A:\\x", content));
  sectors.clear();
  EXPECT_TRUE(ReadCardFile("A:\\x") == content);
  const size_t asked = sectors.size();
  while (ReadAheadStep()) continue;
  EXPECT_GT(sectors.size(), asked + 500);
}

TEST_F(FlashDevice, ADiskImageIsReadByPartition) {
  // Two partitions: 2 MB from sector 63 on, and 3 MB behind it.
  image = folder + "/DriveImage.bin";
  MakeImage(6 << 20);
  std::array<uint8_t, 512> table{};
  const uint32_t partitions[] = {63, 4096, 4159, 6144};
  for (size_t i = 0; i < 4; i++)
    StoreLittle<uint32_t>(&table[446 + i / 2 * 16 + 8 + i % 2 * 4], partitions[i]);
  host::tFile(image, host::tFile::tAccess::Write).WriteAt(0, table.data(), table.size());
  Run("truncate -s 2M %D/one; mkfs.fat %D/one; echo one > %D/x; mcopy -i %D/one %D/x ::");
  Run("truncate -s 3M %D/two; mkfs.fat %D/two; echo two > %D/x; mcopy -i %D/two %D/x ::");
  Run("dd if=%D/one of=%I seek=63 conv=notrunc status=none");
  Run("dd if=%D/two of=%I seek=4159 conv=notrunc status=none");
  for (int unit : {0, 1}) {
    tHostDriveDevice device(unit, 0, nullptr, folder);
    device.StartMedia();
    FatAttach(0, &device);
    EXPECT_EQ(device.GetSectorCount(), unit ? 6144u : 4096u);
    EXPECT_EQ(ReadCardFile("A:\\x"), unit ? "two\n" : "one\n");
    EXPECT_FALSE(WriteCardFile("A:\\y", "y"));
    FatAttach(0, nullptr);
  }
}

TEST_F(FlashDevice, CardImagesAreMadeWhenMissing) {
  tImageFileDevice card(2, folder + "/unit.fl0"), none(3, folder + "/unit.fl0");
  for (tImageFileDevice* device : {&card, &none}) device->StartMedia();
  EXPECT_EQ(card.GetSectorCount(), 16384u);
  EXPECT_FALSE(none.IsMediaPresent() || none.GetSectorCount());
  std::vector<uint8_t> sector(512, 7);
  EXPECT_TRUE(card.ReadSectors(9, 1, sector.data()));
  EXPECT_EQ(sector, std::vector<uint8_t>(512, 0));
  EXPECT_EQ(card.WriteSectors(16383, sector.data(), 1), 1);
  EXPECT_EQ(card.WriteSectors(16384, sector.data(), 1), 0);
  EXPECT_EQ(std::filesystem::file_size(folder + "/unit.fl2"), 8u << 20);
}

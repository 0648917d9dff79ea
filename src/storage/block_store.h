#pragma once

#include <memory>

#include "storage/block_store_directory.h"
#include "storage/card_file_system.h"

class tSectorDevice;

/** The instrument's own way to keep a few files on a small medium that has no FAT. Its directory
 *  lies there twice and is written whole after each change. */
class tBlockStore : public tCardFileSystem {
 public:
  /** Null when there is none on the device. */
  static std::unique_ptr<tBlockStore> Mount(tSectorDevice& device);
  /** Leaves an empty one; false when the medium is too large or does not take it. */
  static bool Format(tSectorDevice& device, const tString& label);

  tFileSystem Kind() const override { return tFileSystem::BlockStore; }
  int MaxFiles() const override { return static_cast<int>(directory.files.size()); }
  int64_t FreeBytes() override;
  std::vector<tStoredFile> List() override;
  tString GetLabel() override { return tString::FromMarkupText(directory.label); }
  tVolumeResult SetLabel(const tString& label) override;
  void Erase() override;

  tVolumeResult Create(const tString& name, tStoredFile& file) override;
  tVolumeResult Delete(const tStoredFile& file) override;
  tVolumeResult Rename(tStoredFile& file, const tString& name) override;
  bool OpenForWriting(tStoredFile&) override { return true; }
  bool CloseWriting(tStoredFile& file) override;
  bool Read(const tStoredFile& file, int32_t offset, std::span<uint8_t> out) override;
  bool Write(tStoredFile& file, int32_t offset, std::span<const uint8_t> data) override;

 private:
  using tFile = tBlockStoreDirectory::tFile;
  tBlockStore(tSectorDevice& device, tBlockStoreDirectory directory);

  tFile& Entry(const tStoredFile& file) { return directory.files[static_cast<size_t>(file.place)]; }
  bool Extend(tFile& file);
  void KeepBlocks(tFile& file, int count);
  tVolumeResult Save();

  tSectorDevice& device;
  tBlockStoreDirectory directory;
  std::vector<bool> taken;  // a bit for each block
};

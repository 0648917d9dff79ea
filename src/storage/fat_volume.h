#pragma once

#include <memory>

#include "storage/card_file_system.h"
#include "storage/devices/sector_device.h"

/** The drive of a medium with sectors, such as a memory card: with a FAT as PCs know it, else
 *  perhaps with the instrument's own block store. */
class tFatVolume : public tVolume {
 public:
  tFatVolume(int drive, std::unique_ptr<tSectorDevice> device);
  ~tFatVolume() override;

  void ProbeMedia() override { device->ProbeMedia(); }
  bool IsMediaPresent() override { return device->IsMediaPresent(); }
  int32_t GetMediaId() override;
  void Mount() override;
  void Refresh() override;
  bool Unmount() override;
  void Reset() override;

  tVolumeInfo GetInfo() override;
  tString GetLabel() override;
  tVolumeResult SetLabel(const tString& label) override;
  tVolumeResult Format(const tString& label) override;
  tVolumeResult FormatBlockStore(const tString& label) override;
  bool IsLegalName(const tString& name) override;

  tVolumeResult CreateFile(const tNewFile& wanted, int32_t& fileId) override;
  tVolumeResult DeleteFile(tStoredFile& file) override;
  tVolumeResult RenameFile(tStoredFile& file, const tString& name) override;
  bool OpenForReading(tStoredFile& file) override;
  void CloseReading(tStoredFile& file) override;
  bool OpenForWriting(tStoredFile& file) override;
  bool CloseWriting(tStoredFile& file) override;
  bool Read(tStoredFile& file, int32_t offset, std::span<uint8_t> out) override;
  bool Write(tStoredFile& file, int32_t offset, std::span<const uint8_t> data) override;

 private:
  bool IsTaken(const tString& name, int32_t except = tFileInfo::kNoFile) const;
  bool MakeRoomInList();
  bool MayChange(const tStoredFile& file) const;

  const std::unique_ptr<tSectorDevice> device;
  std::unique_ptr<tCardFileSystem> fileSystem;  // null while the card is not mounted
  int32_t mountedId = -1;                       // of the card, before anything was read of it
};

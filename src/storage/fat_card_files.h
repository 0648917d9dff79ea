#pragma once

#include <string>

#include "storage/card_file_system.h"

/** Fills `out` from a place in a file opened with FatOpen, with zeros behind the file's end. */
bool ReadFatHandle(int handle, int32_t offset, std::span<uint8_t> out);

/** The files of a card with a FAT: those in all its folders, but for the hidden ones and those that
 *  belong to the instrument itself. Where they are too many for the list, as on the card of a
 *  camera, it lacks some of those that IsOfLeastUse. */
class tFatCardFiles : public tCardFileSystem {
 public:
  /** The drive is mounted, and stays so. */
  explicit tFatCardFiles(int drive) : drive(drive), root{char('A' + drive), ':', '\\'} {}
  ~tFatCardFiles() override;

  tFileSystem Kind() const override { return tFileSystem::Fat; }
  int MaxFiles() const override { return 1024; }
  int64_t FreeBytes() override;
  std::vector<tStoredFile> List() override;
  tString GetLabel() override;
  tVolumeResult SetLabel(const tString& label) override;

  tVolumeResult Create(const tString& name, tStoredFile& file) override;
  tVolumeResult Delete(const tStoredFile& file) override;
  tVolumeResult Rename(tStoredFile& file, const tString& name) override;
  bool OpenForReading(tStoredFile& file) override;
  void CloseReading(tStoredFile& file) override;
  bool OpenForWriting(tStoredFile& file) override;
  bool CloseWriting(tStoredFile& file) override;
  bool Read(const tStoredFile& file, int32_t offset, std::span<uint8_t> out) override;
  bool Write(tStoredFile& file, int32_t offset, std::span<const uint8_t> data) override;

 private:
  struct tOpenFile {
    int32_t fileId;
    int handle;
    bool writing;
  };

  struct tScan;
  void Scan(const std::string& folder, tScan& scan);
  int HandleOf(const tStoredFile& file);
  bool Close(int32_t fileId);

  const int drive;
  const std::string root;
  std::string label;
  std::vector<tOpenFile> open;  // the one used last at the end
};

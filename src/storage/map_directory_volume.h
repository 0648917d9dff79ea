#pragma once

#include <string>

#include "host/folder.h"
#include "storage/host_file_volume.h"

/** The maps in a folder of the PC, and the charts in its folder Thalasso/Charts. */
class tMapDirectoryVolume : public tHostFileVolume {
 public:
  enum class tUse {
    Maps,   // the unit's own: only read
    Stick,  // a folder that the user put into the drive, such as a memory stick: takes files, too
  };
  tMapDirectoryVolume(int drive, std::string folder, tUse use);

  bool IsMediaPresent() override { return GetMediaId() != -1; }
  int32_t GetMediaId() override;
  bool IsOutOfDate() override;
  void Mount() override;
  void Refresh() override;
  tVolumeInfo GetInfo() override;
  tString GetLabel() override;
  bool IsLegalName(const tString& name) override;

  tVolumeResult CreateFile(const tNewFile& wanted, int32_t& fileId) override;
  tVolumeResult DeleteFile(tStoredFile& file) override;
  bool OpenForWriting(tStoredFile& file) override;

 private:
  std::string ChartFolder() const;
  uint64_t LastChange() const;
  uint64_t ContentId() const;
  std::vector<host::tFolderEntry> List(const std::string& from) const;

  const std::string folder;
  const tUse use;
  uint64_t listedChange = 0;
};

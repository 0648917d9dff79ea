#pragma once

#include <map>
#include <span>
#include <string>
#include <vector>

#include "storage/file_info.h"
#include "storage/volume_type.h"

/** A file of a mounted volume, with what the volume itself knows of it. */
struct tStoredFile : tFileInfo {
  std::string path;  // where the volume finds it, or
  int place = 0;     // which one of its own list it is
  int readers = 0;

  bool IsOpen() const { return busy || readers > 0; }
};

/** One drive of the instrument, and the list of the files on it. The volume manager mounts and
 *  unmounts it as media come and go; file streams (file_reader.h, file_writer.h) move the data.
 *  Callers hold the file system lock all the time that they use a file of the list. */
class tVolume {
 public:
  using tFiles = std::map<int32_t, tStoredFile>;  // by file id

  tVolume(tVolumeType type, int drive) : type(type), drive(drive) {}
  virtual ~tVolume() = default;
  tVolume(const tVolume&) = delete;
  tVolume& operator=(const tVolume&) = delete;

  const tVolumeType type;
  const int drive;  // 0 is A

  // ---- the medium
  bool IsPresent() const { return present; }
  bool IsMounted() const { return mounted; }
  /** Called now and then while there is no medium: tries for one. */
  virtual void ProbeMedia() {}
  virtual bool IsMediaPresent() { return true; }
  /** A number that changes when the medium is exchanged; -1 when there is none to ask. */
  virtual int32_t GetMediaId() { return 0; }
  /** Remembers the medium that is in the drive; false when it does not tell. */
  bool IdentifyMedia();
  /** Since then it was taken out, or another one was put in. */
  bool IsMediaExchanged() { return GetMediaId() != mediaId; }
  /** Finds out what is in the drive and lists its files. */
  virtual void Mount() = 0;
  /** Files came or went without the unit: Refresh lists them. */
  virtual bool IsOutOfDate() { return false; }
  /** Lists the files again. Those that are still there keep their ids. */
  virtual void Refresh() {}
  /** Everything written reaches the medium; the volume is mounted no more. */
  virtual bool Unmount() { return true; }
  /** The medium is gone, and all its files with it. */
  virtual void Reset();

  virtual tVolumeInfo GetInfo();
  virtual tString GetLabel() = 0;
  virtual tVolumeResult SetLabel(const tString&) { return tVolumeResult::ReadOnly; }
  /** Erases everything. */
  virtual tVolumeResult Format(const tString& /*label*/) { return tVolumeResult::ReadOnly; }
  /** The same, with the instrument's own block store instead of a FAT. */
  virtual tVolumeResult FormatBlockStore(const tString& /*label*/) {
    return tVolumeResult::ReadOnly;
  }
  /** Whether a file may have the name. */
  virtual bool IsLegalName(const tString&) { return true; }
  /** Guarded volumes take files only after they got their number. */
  virtual bool UnlockWrites(uint32_t /*number*/) { return true; }

  // ---- files
  const tFiles& Files() const { return files; }
  /** Null when the file is gone, or its medium. */
  tStoredFile* Find(int32_t fileId);
  /** A new file is open for writing at once. */
  virtual tVolumeResult CreateFile(const tNewFile&, int32_t& /*fileId*/) {
    return tVolumeResult::ReadOnly;
  }
  virtual tVolumeResult DeleteFile(tStoredFile&) { return tVolumeResult::ReadOnly; }
  virtual tVolumeResult RenameFile(tStoredFile&, const tString& /*name*/) {
    return tVolumeResult::ReadOnly;
  }

  /** Refreshes the size, which may have changed behind our back. */
  virtual bool OpenForReading(tStoredFile&) { return true; }
  /** The last of its readers has closed the file. */
  virtual void CloseReading(tStoredFile&) {}
  virtual bool OpenForWriting(tStoredFile&) { return false; }
  /** False when the file did not reach the medium as a whole. */
  virtual bool CloseWriting(tStoredFile&) { return true; }

  /** Data moves in pieces that lie within one block of this size and begin with a whole sector.
   *  Only a file's last piece ends elsewhere. */
  static constexpr int kBlockSize = 8192;
  /** Fills `out`; what lies behind the end of the file is of no use. */
  virtual bool Read(tStoredFile& file, int32_t offset, std::span<uint8_t> out) = 0;
  /** Files grow by being written. */
  virtual bool Write(tStoredFile&, int32_t /*offset*/, std::span<const uint8_t>) { return false; }

 protected:
  /** Gives the file its id. */
  tStoredFile& AddFile(tStoredFile file);
  /** Has these files in the list and no others but those in use. */
  void Relist(std::vector<tStoredFile> found);

  bool present = false;
  bool mounted = false;
  tFiles files;

 private:
  int32_t mediaId = 0;
};

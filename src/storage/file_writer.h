#pragma once

#include <vector>

#include "core/stream.h"
#include "storage/file_info.h"

class tVolume;
struct tStoredFile;

/** Writes a file as a stream:
 *
 *      tFileWriter writer;
 *      if (writer.Create(drive, {.name = "Sonar\\Day 1.slg", ...}) != tVolumeResult::Done) ...
 *      writer.WriteInt32(...)...;
 *      if (!writer.Close()) ...  // not all of it is on the card: it is full, damaged or gone
 *
 *  A writer that failed takes what comes and drops it; the file keeps what was written before. One
 *  task uses a writer; at the power-off whatever is still open gets closed. */
class tFileWriter : public tStream {
 public:
  tFileWriter() = default;
  ~tFileWriter() override { Close(); }

  tVolumeResult Create(int volume, const tNewFile& file);
  /** Goes on at the end of a file that nobody else writes. */
  bool OpenExisting(int32_t fileId);
  /** In place of the file of that name, or behind it. */
  bool Open(int volume, const tNewFile& file, bool append);
  /** True when all that was ever written since the file was opened is on the medium. */
  bool Close();
  /** Brings what was written so far onto the medium, and goes on. */
  bool Reopen();

  bool IsOpen() const { return volume != nullptr; }
  /** Also after the file is closed, until another one is opened. */
  bool HasFailed() const { return failed; }
  int32_t FileId() const { return fileId; }

  /** Those of one drive. Whoever calls holds the file system lock. */
  static void CloseAllOf(const tVolume& volume);

 protected:
  bool Refill() override { return false; }
  bool Flush() override;

 private:
  void Begin(tVolume& on, const tStoredFile& file);
  void MakeRoomForBatch(int begun);
  void End();
  bool WriteWaiting(int length);

  tVolume* volume = nullptr;
  int32_t fileId = tFileInfo::kNoFile;
  int32_t offset = 0;  // in the file, of the first byte that waits in memory
  std::vector<uint8_t> waiting;
  bool failed = false;
};

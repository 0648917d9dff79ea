#pragma once

#include "radar/logs/radar_log_format.h"
#include "storage/file_reader.h"

/** Gives the records of a radar log one by one, and begins again at its end or where it is damaged.
 *  It has no pace of its own. */
class tRadarPlayer {
 public:
  /** False for a file that is not there, or is no log with a record in it. */
  [[nodiscard]] bool Open(std::int32_t fileId);
  [[nodiscard]] bool Open(const tRefArray<std::uint8_t>& bytes);
  void Close() { file.Close(); }

  /** Nothing when it cannot go on: the card is gone, or even the first record is damaged. */
  std::optional<tRadarLogRecord> Next();

 private:
  bool ReadHeader();
  std::optional<tRadarLogRecord> Read();

  tFileReader file;
  tByteArray block;
  std::int32_t dataStart = 0;
};

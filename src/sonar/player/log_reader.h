#pragma once

#include "sonar/logs/sonar_log_format.h"
#include "storage/file_reader.h"

/** The pings of a ".slg" file, without an end. A user's log begins again; the unit's own chart turns
 *  round, so that neither the bottom nor the boat jumps. A log ends at its first damaged record. */
class tSonarLogReader {
 public:
  /** False, and closed, for what is no log or has no whole record. */
  bool Open(std::int32_t fileId);
  bool Open(const tRefArray<std::uint8_t>& bytes, bool isBuiltIn);
  void Close() { file.Close(); }
  bool IsOpen() const { return !file.IsClosed(); }

  /** Nothing when no record can be played, or the card is gone. */
  std::optional<tLoggedPing> Next();
  /** The last ping is not the neighbour of the one before it. */
  bool HasJumped() const { return hasJumped; }

  /** A change of direction passes over so many records: those that the chart shows already. */
  void Step(bool forwards, int records);
  /** Also after it has turned round by itself. */
  bool IsForward() const { return !isRewinding; }
  bool GoesBackInTime() const { return isRewinding || hasTurned; }

 private:
  bool ReadHeader();
  std::optional<tLoggedPing> Read(int record);
  void Advance();

  tFileReader file;
  tSonarLogHeader header;
  bool isBuiltIn = false;
  std::int32_t dataStart = 0;
  int records = 0;
  int last = -1;  // that was played
  bool isRewinding = false;
  bool hasTurned = false;
  bool hasJumped = false;
};

#pragma once

#include <cstdint>
#include <span>

#include "core/byte_array.h"
#include "core/text/string.h"
#include "kernel/mutex.h"
#include "services/eventgen/log_recorder.h"

/** A log on a card: a header, then records. The sonar's and the radar's recorder derive from it,
 *  say what their bytes are, and hand it each Save of their settings:
 *
 *      void Apply(const tRadarLogSettings& now) {
 *        std::lock_guard guard(mutex);
 *        Record(now.on, now.file);
 *      }
 *
 *  A file that reaches its limit goes on in the next. A card that is full or fails ends the log with a
 *  warning and keeps all that it has taken; one that is pulled keeps what it had at the last Flush.
 *  For any task. */
class tBlockRecorder : public tLogRecorder {
 public:
  /** The most that FAT and the readers take. */
  static constexpr std::int64_t kLongestFile = 0x7FFFFFFF;

  explicit tBlockRecorder(std::int64_t longestFile = kLongestFile) : longestFile(longestFile) {}
  ~tBlockRecorder() override { Close(); }

  bool IsRecording() const;
  int SecondsLeft() override;
  std::int64_t BytesPerSecond(int drive) override;
  void Flush() override;
  void Stop() override;

 protected:
  /** Ends the log that runs, and begins this one in place of any file of its name. */
  void Record(bool on, const tString& path);
  /** Nothing while no log runs. */
  void Write(std::span<const std::uint8_t> record);
  /** What each file begins with; asked when it begins. */
  virtual tByteArray Header() = 0;
  /** While it records. */
  virtual std::int64_t OwnBytesPerSecond() const = 0;
  /** The recorder has stopped by itself, or needs the next file: saves the settings so, which brings
   *  them back to Record. */
  virtual void SaveState(bool on, const tString& path) = 0;

  /** Held in the two calls above; the derived class guards its own with it, too. Neither it nor the
   *  system object's mutex is taken while the other is held. */
  mutable tMutex mutex{tLockRank::SystemObject};

 private:
  bool Open();
  bool WriteWaiting(std::size_t count);
  void Close();
  void GiveUp();
  void TellFailure() const;
  int Drive() const;
  std::int64_t FreeBytes() const;

  const std::int64_t longestFile;
  tString path;
  int handle = -1;
  tByteArray waiting;
  std::int64_t size = 0;  // with what waits
};

#pragma once

/** Warns once when the store for user data gets low, once more when it takes nothing any more, and
 *  when the card of a running log gets full. */
class tStorageWatch {
 public:
  /** Every ten seconds. tLogRecorder::kEndless when no log runs. */
  void Check(bool isStorageLow, bool isRefusing, int logSecondsLeft);

 private:
  bool saidStorageLow = false;
  bool saidRefusing = false;
  bool saidTenMinutes = false;
  bool saidFiveMinutes = false;
};

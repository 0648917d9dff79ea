#pragma once

/** Warns once when the store for user data gets full, and when the card of a running log does. */
class tStorageWatch {
 public:
  /** Every ten seconds. */
  void Check(bool isStorageLow, int logSecondsLeft);

 private:
  bool saidStorageLow = false;
  bool saidTenMinutes = false;
  bool saidFiveMinutes = false;
};

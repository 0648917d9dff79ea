#pragma once

#include <span>

#include "core/memory_stream.h"

/** Where the settings records are kept: numbered 0 to 199, each with sub-records 0 to 39. */
class tSettingsStore {
 public:
  virtual ~tSettingsStore() = default;
  /** 0 when the stream holds the record now, ready to read. Otherwise (2 no such record, 3 no such
   *  sub-record) the stream is as it was. */
  virtual int ReadSetting(int record, int subRecord, tMemoryStream& stream) = 0;
  /** Keeps the bytes of the stream in memory until the next SaveSetting or power-off. Not 0 when
   *  the numbers are out of range, or when the stream has lost bytes for want of room. */
  int WriteSetting(int record, int subRecord, const tMemoryStream& stream);
  /** Puts a written record into the flash now. */
  virtual int SaveSetting(int record, int subRecord) = 0;

 protected:
  virtual int Write(int record, int subRecord, std::span<const std::uint8_t> bytes) = 0;
};

/** The instrument's store. Until one is set, records live in a plain table in memory, which is all
 *  that most tests need. */
tSettingsStore& SettingsStore();
/** Null for a fresh table in memory. */
void SetSettingsStore(tSettingsStore* store);

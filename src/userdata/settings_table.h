#pragma once

#include <map>
#include <utility>

#include "core/settings_store.h"

class tStoredObjects;

/** The settings records in memory, where writing and reading them costs next to nothing, and in the
 *  flash. Their owners describe them with core/settings_record.h. */
class tSettingsTable : public tSettingsStore {
 public:
  static constexpr int kRecords = 200;
  static constexpr int kSubRecords = 40;

  int ReadSetting(int record, int subRecord, tMemoryStream& stream) override;
  /** 1 for a record number out of range, 2 when it was never written, 3 when the flash is full. */
  int SaveSetting(int record, int subRecord) override;
  /** Its owner's default counts again from the next reading on. */
  void DeleteSetting(int record, int subRecord);
  /** All sub-records. */
  void DeleteSettings(int record);

 protected:
  explicit tSettingsTable(tStoredObjects& objects) : objects(objects) {}

  /** Answers 3 for a record number out of range, 4 for a sub-record. */
  int Write(int record, int subRecord, std::span<const std::uint8_t> bytes) override;

  void LoadSetting(int record, int subRecord, tMemoryStream& body);
  bool SaveSettings();
  void ForgetSettings();

 private:
  struct tEntry {
    tByteArray bytes;
    bool changed = false;  // since it was saved
  };

  tStoredObjects& objects;
  std::map<std::pair<int, int>, tEntry> settings;
};

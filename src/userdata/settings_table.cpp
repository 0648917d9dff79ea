#include "userdata/settings_table.h"

#include <algorithm>
#include <mutex>

#include "userdata/stored_objects.h"

namespace {
tObjectKey KeyOf(int record, int subRecord) {
  return {tDSType::Setting, static_cast<std::int16_t>(record), subRecord};
}
bool IsRecord(int record) { return record >= 0 && record < tSettingsTable::kRecords; }
bool IsSubRecord(int subRecord) {
  return subRecord >= 0 && subRecord < tSettingsTable::kSubRecords;
}
}  // namespace

int tSettingsTable::ReadSetting(int record, int subRecord, tMemoryStream& stream) {
  enum { kNoRecord = 2, kNoSubRecord = 3 };
  std::lock_guard lock(objects.mutex);
  const auto found = settings.find({record, subRecord});
  if (found == settings.end()) {
    const auto first = settings.lower_bound({record, 0});
    return first != settings.end() && first->first.first == record ? kNoSubRecord : kNoRecord;
  }
  stream.Assign(found->second.bytes);
  return 0;
}

int tSettingsTable::Write(int record, int subRecord, std::span<const std::uint8_t> bytes) {
  enum { kTooLong = 1, kBadRecord = 3, kBadSubRecord = 4 };
  if (!IsRecord(record)) return kBadRecord;
  if (!IsSubRecord(subRecord)) return kBadSubRecord;
  if (bytes.size() > tStoredObjects::kLongestBody) return kTooLong;

  std::lock_guard lock(objects.mutex);
  const auto [entry, isNew] = settings.try_emplace({record, subRecord});
  if (!isNew && std::ranges::equal(entry->second.bytes, bytes)) return 0;
  entry->second.bytes.assign(bytes.begin(), bytes.end());
  entry->second.changed = true;
  return 0;
}

int tSettingsTable::SaveSetting(int record, int subRecord) {
  enum { kBadRecord = 1, kNeverWritten = 2, kFull = 3 };
  if (!IsRecord(record)) return kBadRecord;
  std::lock_guard lock(objects.mutex);
  const auto entry = settings.find({record, subRecord});
  if (entry == settings.end()) return kNeverWritten;
  if (!objects.PutEvenIfErased(KeyOf(record, subRecord), entry->second.bytes)) return kFull;
  entry->second.changed = false;
  return 0;
}

void tSettingsTable::DeleteSetting(int record, int subRecord) {
  std::lock_guard lock(objects.mutex);
  settings.erase({record, subRecord});
  objects.Remove(KeyOf(record, subRecord));
}

void tSettingsTable::DeleteSettings(int record) {
  std::lock_guard lock(objects.mutex);
  std::erase_if(settings, [record](auto& entry) { return entry.first.first == record; });
  objects.RemoveItem(tDSType::Setting, record);
}

void tSettingsTable::LoadSetting(int record, int subRecord, tMemoryStream& body) {
  const auto bytes = body.Bytes();
  settings[{record, subRecord}].bytes.assign(bytes.begin(), bytes.end());
}

bool tSettingsTable::SaveSettings() {
  bool saved = true;
  for (auto& [key, entry] : settings) {
    if (entry.changed) entry.changed = !objects.Put(KeyOf(key.first, key.second), entry.bytes);
    saved = saved && !entry.changed;
  }
  return saved;
}

void tSettingsTable::ForgetSettings() { settings.clear(); }

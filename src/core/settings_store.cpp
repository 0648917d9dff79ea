#include "core/settings_store.h"

#include <map>
#include <utility>

#include "core/trace.h"

namespace {

class tTableInMemory : public tSettingsStore {
 public:
  int ReadSetting(int record, int subRecord, tMemoryStream& stream) override {
    const auto found = records.find({record, subRecord});
    if (found == records.end()) return 2;
    stream.Assign(found->second);
    return 0;
  }
  int SaveSetting(int, int) override { return 0; }

  std::map<std::pair<int, int>, tByteArray> records;

 protected:
  int Write(int record, int subRecord, std::span<const std::uint8_t> bytes) override {
    records[{record, subRecord}].assign(bytes.begin(), bytes.end());
    return 0;
  }
};

tTableInMemory inMemory;
tSettingsStore* theStore = &inMemory;

}  // namespace

int tSettingsStore::WriteSetting(int record, int subRecord, const tMemoryStream& stream) {
  constexpr int kTooLong = 1;
  if (stream.Overflow()) {
    DbgPrintf("Settings record %d too long", record);
    return kTooLong;
  }
  return Write(record, subRecord, stream.Bytes());
}

tSettingsStore& SettingsStore() { return *theStore; }

void SetSettingsStore(tSettingsStore* store) {
  inMemory.records.clear();
  theStore = store ? store : &inMemory;
}

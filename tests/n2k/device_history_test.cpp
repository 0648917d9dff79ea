#include "n2k/devices/device_history.h"

#include <gtest/gtest.h>

#include "core/settings_record.h"

namespace {

TEST(DeviceHistory, ReadsWhatAnOlderVersionHasStored) {
  constexpr tN2kName kBroken{1}, kBesideIt{2}, kNew{3};
  tMemoryStream stored;
  tRecordFields<true> fields(stored);
  int count = 3;
  fields.Int16(count);
  struct {
    tN2kName name;
    int number, newestMet;
  } devices[] = {{kBroken, 1, 2}, {kBesideIt, 2, 3}, {kNew, 3, 3}};
  for (auto& [name, number, newestMet] : devices) fields.Part(name).UInt16(number, newestMet);
  SetSettingsStore(nullptr);
  ASSERT_EQ(SettingsStore().WriteSetting(147, 0, stored), 0);

  tDeviceHistory history;
  history.Load();
  EXPECT_TRUE(history.CameAfter(kNew, kBroken));
  EXPECT_FALSE(history.CameAfter(kBesideIt, kBroken));
  EXPECT_FALSE(history.CameAfter(kNew, kBesideIt));
}

}  // namespace

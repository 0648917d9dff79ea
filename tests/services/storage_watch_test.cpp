#include "services/eventgen/storage_watch.h"

#include <gtest/gtest.h>

#include "services/alarm_notes.h"

namespace {

TEST(StorageWatch, WarnsOnceOfEachShortage) {
  struct {
    bool isStorageLow;
    int logSeconds;
    const char* notes;
  } const cases[] = {
      {false, 9999, ""},  {true, 9999, "+26"}, {true, 599, "+7"}, {true, 550, ""},
      {false, 299, "+8"}, {true, 299, "+26"},  {true, 700, ""},   {true, 299, "+8"},
      {true, 1201, ""},   {true, 599, "+7"},   {true, 1201, ""},  {true, 100, "+8"},
      {true, 400, ""},
  };
  tStorageWatch watch;
  tAlarmNotes notes;
  for (const auto& c : cases) {
    watch.Check(c.isStorageLow, c.logSeconds);
    EXPECT_EQ(notes.Take(), c.notes) << c.logSeconds;
  }
}

}  // namespace

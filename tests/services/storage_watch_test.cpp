#include "services/eventgen/storage_watch.h"

#include <gtest/gtest.h>

#include "services/alarm_notes.h"
#include "services/eventgen/log_recorder.h"

namespace {

TEST(StorageWatch, WarnsOnceOfEachShortage) {
  struct {
    bool isStorageLow, isRefusing;
    int logSeconds;
    const char* notes;
  } const cases[] = {
      {false, false, 9999, ""},
      {false, true, 9999, "+43"},  // the disk fails: to delete something would not help
      {true, false, 9999, "+26"},
      {true, false, 599, "+7"},
      {true, false, 550, ""},
      {false, false, 299, "+8"},
      {true, false, 299, "+26"},
      {true, false, 700, ""},
      {true, false, 299, "+8"},
      {true, false, 1201, ""},
      {true, false, 599, "+7"},
      {true, false, 1201, ""},
      {true, false, 100, "+8"},
      {true, false, 400, ""},
      {true, true, 400, "+26"},
      {true, true, 400, ""},
      {true, false, 400, ""},
      {true, true, 400, "+26"},
      {false, false, 400, ""},
      {true, true, 400, "+26"},
      {true, false, tLogRecorder::kEndless, "-7 -8"},
      {true, false, tLogRecorder::kEndless, ""},
  };
  tStorageWatch watch;
  tAlarmNotes notes;
  for (const auto& c : cases) {
    watch.Check(c.isStorageLow, c.isRefusing, c.logSeconds);
    EXPECT_EQ(notes.Take(), c.notes) << c.logSeconds;
  }
}

}  // namespace

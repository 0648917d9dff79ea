#include "services/eventgen/disclaimer.h"

#include <gtest/gtest.h>

#include "services/alarm_notes.h"
#include "ui/shell/groupmanager/shell_settings.h"

TEST(Disclaimer, WaitsUntilANewUserHasChosenHisLanguage) {
  StartDisclaimer();
  tAlarmNotes notes;
  kLanguageSetting.Save({tLanguage::NotSet});
  ShowDisclaimer();
  EXPECT_EQ(notes.Take(), "");
  kLanguageSetting.Save({tLanguage::German});
  EXPECT_EQ(notes.Take(), "+32");
  kLanguageSetting.Save({tLanguage::French});
  EXPECT_EQ(notes.Take(), "") << "once for each start";
  ShowDisclaimer();
  EXPECT_EQ(notes.Take(), "+32");
}

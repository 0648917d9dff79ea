#include <gmock/gmock.h>

#include "nav/gps_bench.h"
#include "nav/present.h"
#include "pages/gps_status_page.h"
#include "pages/position_page.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_code.h"
#include "ui/toolkit/window_manager.h"
#include "ui/toolkit/window_names.h"

namespace {

/** Notes what pages ask for. */
class tNotingShell : public tShell {
 public:
  tNotingShell() { SetShell(this); }
  ~tNotingShell() override { SetShell(nullptr); }

  void RequestRedraw(tRedraw) override { ++redraws; }
  void OpenWindow(const tWindowKey& key) override { opened.push_back(key.id); }
  void ClosePopup(const tWindow&) override { ++closed; }
  void Beep() override { ++beeps; }

  int redraws = 0;
  std::vector<int> opened;
  int closed = 0;
  int beeps = 0;
};

template <class T>
tRef<T> Open(const tWindowKey& key) {
  tWindowOrder order;
  order.key = key;
  auto page = MakeRef<T>(order);
  page->SendCode(kOpenWindow);
  return page;
}

void Press(tWindow& window, int key) {
  window.SendCode(key);
  window.SendCode(KeyUp(key));
}

class GpsPages : public tGpsBench {
 protected:
  tNotingShell shell;
};

TEST_F(GpsPages, LeadOnWithTheThirdPress) {
  const auto page = Open<tGpsStatusPage>(tGpsStatusPage::kPage);
  for (const int key : {kDownKey, kUpKey, kDownKey, kUpKey, kRightKey, kUpKey, kDownKey}) {
    Press(*page, key);
  }
  EXPECT_THAT(shell.opened, testing::ElementsAre(2014, 2032, 2031));
}

TEST_F(GpsPages, EndWithExitOnlyAsADialog) {
  const auto page = Open<tGpsStatusPage>(tGpsStatusPage::kPage);
  Press(*page, kExitKey);
  EXPECT_EQ(shell.beeps, 1);
  EXPECT_EQ(shell.closed, 0);
  const auto dialog = Open<tGpsStatusPage>(tGpsStatusPage::kDialog);
  Press(*dialog, kExitKey);
  EXPECT_EQ(shell.closed, 1);
}

TEST_F(GpsPages, ShowWhatIsKnownOfEachSatellite) {
  tSatelliteStatus status;
  status.channels[3] = {true, true, true, 17, 50};
  status.channels[4] = {true, false, false, 17, 20};
  status.channels[5] = {true, false, false, 133, 15};
  const auto heard = ShownSatellites(status);
  ASSERT_EQ(heard.size(), 2u) << "each once";
  EXPECT_TRUE(heard[0].used && heard[0].corrected && !heard[0].IsAugmentation());
  EXPECT_EQ(heard[0].Strength(), 1);
  EXPECT_TRUE(heard[1].IsAugmentation());
  EXPECT_EQ(heard[1].Strength(), 0);

  status.count = 2;
  status.satellites[0] = {5, 1, 1};
  status.satellites[1] = {17, 2, 1};
  const auto inView = ShownSatellites(status);
  ASSERT_EQ(inView.size(), 2u);
  EXPECT_FALSE(inView[0].used);
  EXPECT_TRUE(inView[1].used);
}

TEST_F(GpsPages, ShowTheUsersSecondNotation) {
  tPositionSettings settings;
  settings.secondFormat = tPositionNotation::BritishGrid;
  kPositionSettings.Save(settings);
  EXPECT_EQ(Open<tPositionPage>(tPositionPage::kSecond)->GetTitle(), "Position - British Grid");
  EXPECT_EQ(Open<tPositionPage>(tPositionPage::kFirst)->GetTitle(), "Position - Degrees/Minutes");
}

/** Is drawn again for new positions alone. */
struct tQuietPage : tPositionPage {
  explicit tQuietPage(const tWindowOrder& order) : tPositionPage(order) {
    events = {kNavigationEvent};
  }
};

/** From the last byte of a sentence, through all services, to the page. */
TEST_F(GpsPages, HearOfAFixAtOnce) {
  UsePorts(ReceiverOnPort1(7));
  const auto page = Open<tQuietPage>(tPositionPage::kFirst);
  for (int i = 10; i < 15; ++i) {
    const std::string sentence = Wire("GPRMC,1200" + std::to_string(i) + ",A,5430.00" +
                                      std::to_string(i) + ",N,01015.0000,E,5.0,90.0,150608,,");
    cables[1].Send(sentence.substr(0, sentence.size() - 2));
    bench::Wait(100);
    cables[1].Send("\r\n");
    const int redraws = shell.redraws;
    bench::Wait(20);
    EXPECT_GT(shell.redraws, redraws) << i;
  }
}

TEST_F(GpsPages, AskForTheTimeZoneInTheUsersLanguage) {
  kLanguageSetting.Save({tLanguage::NotSet});
  UsePorts(ReceiverOnPort1(7));
  const auto hearFix = [&](const std::string& time) {
    cables[1].Send(Wire("GPRMC," + time + ",A,5430.0000,N,01015.0000,E,5.0,90.0,150608,,") +
                   Wire("GPGGA," + time + ",5430.0000,N,01015.0000,E,1,08,1.0,0.0,M,,M,,") +
                   Wire("GPGSA,A,3,02,05,08,11,14,17,20,23,,,,,1.8,1.0,1.5"));
    bench::Wait(1000);
  };
  for (const char* time : {"120100", "120101", "120102"}) hearFix(time);
  EXPECT_THAT(shell.opened, testing::IsEmpty());
  kLanguageSetting.Save({tLanguage::English});
  for (const char* time : {"120103", "120104", "120105"}) hearFix(time);
  EXPECT_THAT(shell.opened, testing::ElementsAre(kTimeSettingsDialog.id));
}

}  // namespace

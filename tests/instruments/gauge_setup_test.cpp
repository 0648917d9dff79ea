#include "instruments/screens/gauge_setup.h"

#include <gtest/gtest.h>

#include "bench/window_bench.h"
#include "core/settings_store.h"
#include "instruments/overlays/overlay.h"
#include "userdata/data_type.h"

namespace {

struct tOpener : tWindow {
  explicit tOpener(const tWindowOrder& order) : tWindow(order, tSize{100, 100}) {}
};

/** "Gauge Setup" of a dial for revolutions: 0 to 6000, yellow from 4000, red from 5000. */
class GaugeSetup : public testing::Test {
 protected:
  GaugeSetup() {
    SetSettingsStore(nullptr);
    box.SetStyle(tOverlayStyle::Dial);
    tOpener& opener = bench.Open<tOpener>({kDialogWindow, 1});
    OpenGaugeSetup(tRef<tWindow>(&opener), box, [this](const tOverlay& edited) { box = edited; });
  }

  tWindowBench bench;
  tOverlay box{tDeviceDataIdent(DataIdent(kEngineRpmData)), tOverlaySize::Small, 0};
};

TEST_F(GaugeSetup, EachThresholdRowHasAZoneOfItsOwn) {
  bench.Press("RIGHT*3 DOWN");  // "Thresholds"
  const auto before = box.dial.zones;
  for (const int zone : {kLowerMinorZone, kLowerMajorZone, kUpperMinorZone, kUpperMajorZone}) {
    bench.Press("ENT");
    for (int i = 0; i < kZones; ++i) {
      EXPECT_EQ(box.dial.zones[i].shown != before[i].shown, i <= zone && i % 3 != 0) << zone << i;
    }
    bench.Press("DOWN");
  }
}

TEST_F(GaugeSetup, ASmallerScaleTakesItsTicksAndZonesAlong) {
  bench.Press("RIGHT*2 DOWN RIGHT");  // "Max Value"
  bench.Press("ENT RIGHT*2 DOWN RIGHT UP*5 ENT");
  EXPECT_EQ(box.dial.maxValue, 5500);
  EXPECT_EQ(box.dial.zones[kLowerMajorZone], (tGaugeZone{true, 5000, 5500}));
  bench.Press("ENT RIGHT*2 DOWN*5 ENT");
  EXPECT_EQ(std::pair(box.dial.maxValue, box.dial.majorStep), std::pair(500, 500));
  EXPECT_FALSE(box.dial.zones[kLowerMajorZone].shown);
  bench.Press("ENT RIGHT*2 UP*6 ENT");
  EXPECT_EQ(box.dial.zones[kLowerMajorZone], (tGaugeZone{true, 5000, 6000})) << "after a slip";
  EXPECT_EQ(box.dial.majorStep, 1000);
}

}  // namespace

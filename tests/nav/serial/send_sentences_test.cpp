#include "nav/nmea0183/send_sentences.h"

#include <gmock/gmock.h>

#include "nav/serial/serial_bench.h"
#include "nav/serial/serial_settings.h"
#include "services/sensors/sonar_member.h"
#include "userdata/settings/recordings.h"
#include "userdata/settings/water_sensors.h"

namespace {

class SendSentencesTest : public tSerialBench {};

TEST_F(SendSentencesTest, TellTheDistanceWhileTheBoatLiesStill) {
  bench::Run([] {
    kSonarSimulator.Save({{.on = true}});
    tSerialPortSettings ports;
    ports.port2.nmeaOut = true;
    kSerialPortSettings.Save(ports);
    kBeaconSettings.Save({.outputSentenceMask = kSendVlw | kSendVhw});
    kWaterDistanceLog.Save({12.34});
    SonarMember().LoadDistanceLog();
    SonarMember().OnWaterSpeed({});
    SendSentences({});
  });
  bench::Wait(200);
  EXPECT_EQ(Written(2), "$SDVLW,12.3,N,12.3,N*5A\r\n$SDVHW,,T,,M,,N,,K*42\r\n");

  // What is made up stays on board of the unit.
  bench::Run([] { kSonarSimulator.Save({}); });
  bench::Wait(2000);
  bench::Run([] { SendSentences({}); });
  bench::Wait(200);
  EXPECT_EQ(Written(2), "");
}

}  // namespace

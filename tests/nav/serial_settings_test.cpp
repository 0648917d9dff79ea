#include "nav/serial/serial_settings.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

std::vector<int> Stored(int record) {
  tMemoryStream stream;
  EXPECT_EQ(SettingsStore().ReadSetting(record, 0, stream), 0);
  return {stream.Bytes().begin(), stream.Bytes().end()};
}

TEST(SerialSettings, AreStoredInTheirOrder) {
  tSerialPortSettings ports;
  ports.port1.nmeaIn = ports.port1GpsIn = ports.port2.radar = true;
  ports.port2.baudIndex = 8;
  kSerialPortSettings.Save(ports);
  EXPECT_THAT(Stored(20),
              ElementsAre(2, 0, 0, 0, 0, 8, 0, 0, 0, 0, 1, 0, 1, 0, 0, 0, 0, 0, 0, 1, 0));
  kBeaconSettings.Save({});
  EXPECT_THAT(Stored(19), ElementsAre(255, 255, 255, 255, 0, 3, 0, 0x00, 0x80, 0x95, 0x43));
}

TEST(SerialSettings, OfDamagedRecordsAreTheFirstOnes) {
  tSerialPortSettings ports;
  ports.port1.baudIndex = 11;
  ports.port2.baudIndex = -1;
  kSerialPortSettings.Save(ports);
  EXPECT_EQ(kSerialPortSettings.Load().port1.baudIndex, 2);
  EXPECT_EQ(kSerialPortSettings.Load().port2.baudIndex, 3);
  kBeaconSettings.Save({.beaconBitRateIndex = 4, .beaconFrequencyKHz = 1e9F});
  EXPECT_EQ(kBeaconSettings.Load().beaconBitRateIndex, 3);
  EXPECT_EQ(kBeaconSettings.Load().beaconFrequencyKHz, 299);
}

}  // namespace

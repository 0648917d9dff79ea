// The network's screens, worked by keys, against the devices of a simulated boat.

#include "bench/boat/twin_engine_boat.h"
#include "bench/unit_keys.h"
#include "core/unit_settings.h"
#include "graphics/screen_texts.h"
#include "n2k/can/standard_messages.h"
#include "n2k/devices/bus_data.h"
#include "n2k/traffic_log.h"
#include "n2k/unit/unit_on_bus.h"
#include "nav/gps/gps.h"
#include "services/alarms/alarm_id.h"
#include "services/alarms/alarm_manager.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/data_type.h"
#include "userdata/settings/gps_receiver.h"
#include "userdata/settings/network.h"

namespace {

using bench::Press;
using enum tTwinEngineBoat::tAddress;

constexpr const char* kYes = "LEFT ENT";
constexpr const char* kServiceKeys = "ZOUT ZOUT ZIN ZIN ZOUT ZOUT";

class NetworkScreens : public tUnitOnBus {
 protected:
  NetworkScreens() { bench::Wait(8000); }
  ~NetworkScreens() override { CloseAll(); }

  static void CloseAll() {
    bench::Run([] {
      for (int alarm = 0; alarm < kAlarms; ++alarm) AlarmManager().Clear(alarm);
      tGroupManagerProxy().CloseAllPopups();
    });
    bench::Wait(200);
  }

  void Open(const tWindowKey& key, std::uint8_t address = kEverybody, int dataType = kNoData) {
    CloseAll();
    const tDeviceDataIdent item(Device(address).ident, DataIdent(dataType));
    bench::Run([&] { tGroupManagerProxy().OpenWindowWithData(key, item); });
    bench::Wait(1000);
    boat.TakeHeard(0);
  }

  static testing::AssertionResult Sees(const std::string& words) {
    std::string screen;
    for (const std::string& text : ScreenTexts()) screen += text + " ";
    std::ranges::replace(screen, '\n', ' ');
    return testing::AssertionResult(screen.find(words) != std::string::npos) << screen;
  }

  /** What went out with this PGN, behind the maker's header; messages are parted by bars. */
  std::string Sent(std::uint32_t pgn) {
    std::string text;
    for (const tN2kMessage& message : boat.TakeHeard(pgn)) {
      if (!text.empty()) text += " |";
      for (const std::uint8_t byte : Tail(message.Bytes(), 2)) {
        char hex[4];
        std::snprintf(hex, sizeof hex, text.empty() ? "%02X" : " %02X", byte);
        text += hex;
      }
    }
    return text;
  }

  void Claim(std::uint8_t address) {
    const std::uint64_t name = boat.At(address).name.ToWire();
    boat.Send(address, tN2kMessage({kAddressClaimPgn}).Put<std::uint64_t>(name));
  }
  /** A stranger takes the address, and the device finds no other. */
  void Oust(std::uint8_t address) {
    boat.At(address).isOn = false;
    boat.Add({.address = address, .name = {.uniqueNumber = 7U + address, .manufacturer = 135}});
    bench::Wait(500);
  }

  tTwinEngineBoat boat{bus};
};

TEST_F(NetworkScreens, ConfirmedChangesGoOutAsTheDevicesKnowThem) {
  // The "Advanced Options" button lies beside "Calibrate", or below the last field.
  const struct {
    std::uint8_t address;
    const char* keys;
    tPgn pgn;
    const char* bytes;
  } cases[] = {
      {kPortEngine, "DOWN ENT DOWN*2 ENT", kEngineSettingsPgn,
       "00 14 FF FF 7F FF FF FF FF FF FF FF 7F 7F FF"},
      {kPortEngine, "DOWN*2 ENT DOWN*4 ENT", kEngineSettingsPgn,
       "00 14 00 FF 7F FF FF FF FF FF FF FF 7F 7F 04"},
      {kPortEngine, "DOWN*3 LEFT ENT RIGHT DOWN*2 ENT", kEngineSettingsPgn,
       "0B 14 00 FF 7F FF FF FF FF FF FF FF 7F 7F FF"},
      {kPortEngine, "DOWN*3 LEFT ENT RIGHT DOWN ENT", kEngineSettingsPgn,
       "02 14 00 FF 7F FF FF FF FF FF FF FF 7F 7F FF"},
      {kPortFlow, "DOWN ENT ENT", kFuelFlowCommandPgn, ""},
      {kPortFlow, "DOWN ENT DOWN ENT", kFuelFlowCommandPgn,
       "00 1E 01 FF FF FF FF FF FF FF FF 7F 7F"},
      {kPortTank, "DOWN*2 ENT DOWN ENT", kTankCommandPgn, "00 28 00 F1 FF FF FF FF FF FF 7F 7F"},
      {kThermometer, "DOWN ENT DOWN*5 ENT", kTemperatureCommandPgn, "00 34 08 FF FF FF"},
      {kPaddleWheel, "DOWN ENT DOWN RIGHT ENT", kSpeedCommandPgn, "02 32 00 FF 7F FF"},
      {kTrimTabs, "DOWN LEFT ENT DOWN RIGHT ENT", kTrimTabCommandPgn, "01 35 00 FF FF FF"},
      {kTrimTabs, "DOWN LEFT ENT DOWN ENT UP ENT", kTrimTabCommandPgn, "03 35 64 FF FF FF"},
  };
  for (const auto& c : cases) {
    boat.At(c.address).hear = {};
    for (const bool isConfirmed : {false, true}) {
      Open(kDeviceConfigDialog, c.address);
      Press(c.keys);
      Press(isConfirmed ? kYes : "ENT");
      EXPECT_EQ(Sent(c.pgn), isConfirmed ? c.bytes : "") << int{c.address} << ": " << c.keys;
    }
  }
  EXPECT_EQ(Device(kThermometer).name, "VT-200 Heating System Temp");
  boat.At(kThermometer).name.deviceInstance = 5;
  Claim(kThermometer);
  bench::Wait(1000);
  EXPECT_EQ(Device(kThermometer).name, "VT-200 Live Well Temp") << "another display has moved it";
}

TEST_F(NetworkScreens, ASilentDeviceStaysConfiguringAndHoldsNoKey) {
  Open(kDeviceConfigDialog, kPortFlow);
  boat.At(kPortFlow).isOn = false;
  Press("DOWN ENT DOWN ENT");
  Press(kYes);
  EXPECT_TRUE(Sees("Configuring"));
  Press("EXIT");
  EXPECT_FALSE(Sees("Device Information"));

  Open(kConfiguringDeviceDialog, kPortFlow);
  EXPECT_TRUE(Sees("Please Wait.."));
  boat.At(kPortFlow).isOn = true;
  bench::Wait(1500);
  EXPECT_FALSE(Sees("Please Wait"));
}

TEST_F(NetworkScreens, ACommandGoesWhereTheDeviceIsWhenTheUserSaysYes) {
  Open(kDeviceConfigDialog, kPortFlow);
  Press("DOWN ENT DOWN ENT");
  boat.At(kPortFlow).address = 0x60;
  Claim(0x60);
  bench::Wait(500);
  Press(kYes);
  EXPECT_EQ(Sent(kFuelFlowCommandPgn).substr(0, 8), "00 60 01");
  EXPECT_TRUE(Sees("Address: 96"));

  Press("ENT UP ENT");
  Oust(0x60);
  Press(kYes);
  EXPECT_EQ(Sent(kFuelFlowCommandPgn), "");
  EXPECT_FALSE(Sees("Configuring"));
}

TEST_F(NetworkScreens, WhatCannotReachADeviceIsNotShownAsDone) {
  Open(kDeviceCalibrationDialog, kPortTank);
  Oust(kPortTank);
  Press("ENT");
  EXPECT_TRUE(Sees("Calibration Error"));
  EXPECT_EQ(Sent(kTankCommandPgn), "");

  Open(kDeviceCalibrationDialog, kPortEngine);
  Press("ENT EXIT");
  EXPECT_EQ(Sent(kEngineSettingsPgn), "") << "given up";
  Press("ENT ENT");
  boat.At(kPortEngine).isOn = false;
  bench::Wait(20000);
  Press("ENT");
  EXPECT_TRUE(Sees("Calibration Error"));
}

TEST_F(NetworkScreens, ADeviceThatLeavesAndComesBackIsFollowedByItsScreenAndTheList) {
  Open(kBusSetupDialog);
  Press("DOWN*12 ENT");
  EXPECT_TRUE(Sees("Address: 52"));
  boat.At(kThermometer).isOn = false;
  bench::Wait(20000);
  EXPECT_TRUE(Sees("Configuration: Unknown Device"));
  EXPECT_FALSE(Sees("12.) "));
  boat.At(kThermometer).isOn = true;
  bench::Wait(3000);
  EXPECT_TRUE(Sees("Address: 52"));
  Press("EXIT");
  EXPECT_TRUE(Sees("12.) VT-200"));
}

TEST_F(NetworkScreens, AReceiverIsNamedChosenAndSwitchedButNotToldOfDefaults) {
  constexpr std::uint8_t kOurs = 11;
  boat.Add(
      {.address = kOurs, .model = "VG-100", .softwareVersion = "1.7.3", .modelNumber = 0x0110});
  bench::Wait(2000);
  Open(kDeviceConfigDialog, kOurs);
  Press("ENT ENT");
  EXPECT_FALSE(Device(kOurs).IsNamedByUser()) << "only looked at";
  Press("ENT UP ENT");
  EXPECT_TRUE(Device(kOurs).IsNamedByUser());
  Press("DOWN*3 ENT DOWN RIGHT ENT");
  Press(kYes);
  EXPECT_FALSE(Device(kOurs).IsNamedByUser());
  EXPECT_NE(Device(kOurs).state, tDeviceState::Configuring);
  bench::Wait(1000);
  EXPECT_EQ(Device(kOurs).name, "VG-100");

  Open(kDeviceConfigDialog, kOurs);
  Press("DOWN ENT");
  EXPECT_EQ(Sent(kGpsSettingsPgn), "0B FF CF FF FF FF");
  Press("ENT");
  EXPECT_TRUE(Sees("Auto GPS Select"));
  Press(kYes);
  EXPECT_EQ(Ask([] { return GPS().GetGpsSource().address; }), kOurs);
  Press("ENT");
  EXPECT_EQ(Ask([] { return GPS().GetGpsSource().address; }), kReceiver);
  bench::Run([] { kAutoGpsSelection.Save({}); });
}

TEST_F(NetworkScreens, TheFixIsListedWithTheReceiverThatItIsFrom) {
  Open(kDeviceConfigDialog, kReceiver);
  EXPECT_TRUE(Sees("Ground Speed: 23.0 mph"));
  CloseAll();
  const tDeviceDataIdent builtIn(tDeviceIdent(tDeviceClass::Gps), {});
  bench::Run([&] { tGroupManagerProxy().OpenWindowWithData(kDeviceConfigDialog, builtIn); });
  bench::Wait(200);
  EXPECT_TRUE(Sees("Address: 0"));
  EXPECT_FALSE(Sees("Altitude"));
}

TEST_F(NetworkScreens, TheHardwareTestCallsEverySatelliteTrackedThatIsHeard) {
  tSatelliteStatus& sky = boat.gps.satellites;
  sky.count = 1;
  sky.satellites[0] = {.prn = 14, .azimuth = kHalfPi, .elevation = kHalfPi / 2};
  sky.channels[0] = {.measured = true, .used = false, .prn = 14, .signal = 30};
  Open(kHardwareTestPage);
  boat.Send(kReceiver, SatellitesMessage(0, boat.gps).value());
  bench::Wait(2500);
  EXPECT_TRUE(Sees("14 45° 90° Yes 30"));
}

TEST_F(NetworkScreens, AWaterTankGetsItsSizeAndTheServiceKeysItsSerialNumber) {
  boat.At(kPortTank).report = [](auto&) {
    tN2kMessage level({kFluidLevelPgn});
    return std::vector{level.Nibbles(0, 1).Put<std::int16_t>(5000).Put<std::uint32_t>(0).Unused(1)};
  };
  bench::Wait(15000);
  Open(kDeviceConfigDialog, kPortTank);
  EXPECT_TRUE(Sees("Tank Instance"));
  Press("DOWN*3 ENT UP ENT");  // 100 gallons
  Press(kYes);
  EXPECT_EQ(Sent(kTankCommandPgn), "01 28 00 FF C9 0E 00 00 FF FF 7F 7F");

  bench::Run([] { kUnitSettings.Save({.volume = tVolumeUnit::Liters}); });
  Open(kDeviceConfigDialog, kPortTank);
  Press("DOWN*3 ENT UP ENT");  // 1000 litres
  Press(kYes);
  EXPECT_EQ(Sent(kTankCommandPgn), "01 28 00 FF 10 27 00 00 FF FF 7F 7F");
  bench::Run([] { kUnitSettings.Save({}); });

  Press("ZOUT");  // one too many
  Press(kServiceKeys);
  EXPECT_FALSE(Sees("Send Serial"));
  Press("ZIN ZIN ZOUT ZOUT DOWN*3 ENT");
  EXPECT_EQ(Sent(kSerialNumberPgn).substr(0, 11), "28 10 04 00");
}

TEST_F(NetworkScreens, CalibratesEngineTrimTankAndFuelRate) {
  Open(kDeviceCalibrationDialog, kPortEngine);
  Press("ENT EXIT");
  EXPECT_EQ(Sent(kEngineSettingsPgn), "") << "EXIT gives it up";
  Press("ENT ENT");
  EXPECT_EQ(Sent(kEngineSettingsPgn), "01 14 00 FF 7F FF FF FF FF C7 FF FF 7F 7F FF");
  Press("ENT");
  EXPECT_EQ(Sent(kEngineSettingsPgn), "01 14 00 FF 7F FF FF FF FF C3 FF FF 7F 7F FF");
  EXPECT_TRUE(Sees("Calibration Completed"));

  Open(kDeviceCalibrationDialog, kPortTank);
  Press("RIGHT ENT DOWN ENT RIGHT ENT DOWN ENT LEFT*2 ENT");
  EXPECT_EQ(Sent(kTankCommandPgn), "01 28 00 20 FF FF FF FF 1F FF 7F 7F");
  EXPECT_TRUE(Sees("Half Level Calibration"));

  Open(kDeviceCalibrationDialog, kPortEngine, kFuelRateData);
  Press("EXIT");
  EXPECT_EQ(Sent(kEngineSettingsPgn), "");
  Open(kDeviceCalibrationDialog, kPortEngine, kFuelRateData);
  Press("ENT DOWN ENT EXIT");
  EXPECT_EQ(Sent(kEngineSettingsPgn), "01 14 00 E7 FF FF FF FF FF C7 FF FF 7F 7F FF");
}

TEST_F(NetworkScreens, TrimTabsEndTheirCalibrationThemselves) {
  const struct {
    int status;
    int waitMs;
    const char* told;
  } cases[] = {{1, 2000, "Calibration Completed"}, {0, 2000, "An error"}, {3, 31000, "timed out"}};
  int status = 0;
  boat.At(kTrimTabs).report = [&](auto&) {
    return std::vector{tN2kMessage({kTrimTabsPgn, 2}).Byte(30).Byte(55).Byte(status).Unused(5)};
  };
  for (const auto& c : cases) {
    Open(kDeviceCalibrationDialog, kTrimTabs);
    status = 3;
    Press("ENT ENT");
    EXPECT_EQ(Sent(kTrimTabCommandPgn), "00 35 00 FF FF FF");
    bench::Wait(2000);
    EXPECT_TRUE(Sees("fully lower"));
    status = c.status;
    bench::Wait(c.waitMs);
    EXPECT_TRUE(Sees(c.told));
  }
}

TEST_F(NetworkScreens, TheLayoutNeedsEveryTanksSizeAndOutlastsNewsWhileItIsEdited) {
  Open(kBusSetupDialog);
  EXPECT_TRUE(Sees("12.) "));
  Press("DOWN*13 ENT DOWN*2 ENT RIGHT");  // three and three
  bench::Wait(5000);
  Press("ENT");
  EXPECT_TRUE(Sees("greater than zero"));
  Press("ENT LEFT DOWN ENT DOWN ENT RIGHT ENT UP ENT UP ENT");  // 100 gallons in the centre
  Press(kYes);
  EXPECT_EQ(Sent(kSetVesselLayoutPgn), "FF D0 07 C9 0E D0 07 05");
  EXPECT_EQ(boat.layoutCode, 5);
  EXPECT_FALSE(Ask([] { return BusData()->isLayoutBeingEdited; }));

  Press("LEFT ENT UP ENT EXIT");  // given up
  EXPECT_FALSE(Ask([] { return BusData()->isLayoutBeingEdited; }));
}

TEST_F(NetworkScreens, ServiceKeysBringUpOwnInstancesAndTheTrafficLog) {
  Open(kBusSetupDialog);
  Press(kServiceKeys);
  EXPECT_TRUE(Sees("System Instance"));
  Press("DOWN ENT UP ENT");
  Press(kYes);
  EXPECT_EQ(Ask([] { return kDeviceInstance.Load().value; }), 100);
  bench::Run([] { kDeviceInstance.Save({}); });

  Open(kBusSetupDialog);
  Press("RIGHT DOWN ENT");
  EXPECT_TRUE(std::ranges::any_of(boat.TakeHeard(kRequestPgn), [](const tN2kMessage& request) {
    return request.Bits(0, 0, 24) == kAddressClaimPgn && request.destination == kEverybody;
  }));
  Press(kServiceKeys);
  Press("RIGHT ENT");
  EXPECT_TRUE(Sees("technician"));
  Press(kYes);
  EXPECT_FALSE(Ask(StartN2kTrafficLog)) << "there is no card";

  ChangeCard("a.txt", "a");
  Open(kBusSetupDialog);
  Press("RIGHT DOWN");
  Press(kServiceKeys);
  Press("RIGHT ENT ENT");
  EXPECT_FALSE(IsN2kTrafficLogOpen());
  Press("ENT");
  Press(kYes);
  EXPECT_TRUE(IsN2kTrafficLogOpen());
  Press("ENT");
  EXPECT_FALSE(IsN2kTrafficLogOpen());
  ChangeCard();
}

TEST_F(NetworkScreens, FuelTakenOnAndResetsReachTheSensors) {
  const struct {
    int layout;
    const char* keys;
    const char* bytes;
  } cases[] = {
      {3, "DOWN ENT LEFT ENT", ""},
      // Added once, however often he asks.
      {3, "RIGHT ENT RIGHT UP ENT LEFT DOWN ENT LEFT ENT ENT LEFT ENT ENT",
       "06 1E 00 FF FF FF FF 7B 01 FF FF 7F 7F"},
      {3, "RIGHT ENT RIGHT UP ENT EXIT LEFT ENT", "06 1E 00 FF FF FF FF 7B 01 FF FF 7F 7F"},
      {3, "DOWN RIGHT ENT LEFT ENT ENT", "08 1E 00 FF FF FF FF 00 00 FF FF 7F 7F"},
      {3, "DOWN*4 ENT LEFT ENT",
       "0E 1E 00 FF FF FF FF FF FF FF FF 7F 7F | 0E 1F 01 FF FF FF FF FF FF FF FF 7F 7F"},
      {3, "DOWN*2 ENT DOWN*2 ENT DOWN*3 ENT LEFT ENT", "0F 1F 01 FF FF FF FF FF FF FF FF 7F 7F"},
      // Calibrating: one engine at two tanks; two at one tank, with and without saying which.
      {1, "RIGHT ENT RIGHT UP ENT DOWN ENT LEFT ENT LEFT ENT LEFT ENT",
       "0B 1E 00 FF FF FF FF 7B 01 FF FF 7F 7F"},
      {2, "RIGHT ENT RIGHT UP ENT DOWN ENT LEFT ENT LEFT ENT", ""},
      {2, "RIGHT ENT RIGHT UP ENT DOWN*2 ENT DOWN*2 ENT UP RIGHT ENT LEFT ENT LEFT ENT LEFT ENT",
       "0B 1F 01 FF FF FF FF 7B 01 FF FF 7F 7F"},
  };
  for (const auto& c : cases) {
    bench::Run([&] { BusData()->fuel.SetLayout({c.layout}); });
    Open(kFuelManagementDialog);
    Press(c.keys);
    EXPECT_EQ(Sent(kFuelFlowCommandPgn), c.bytes) << c.keys;
  }
  boat.sides[0].litresUsed = 100;
  bench::Run([] { BusData()->fuel.SetLayout({1}); });
  bench::Wait(3000);
  Open(kFuelManagementDialog);
  Press("RIGHT ENT RIGHT UP ENT DOWN ENT LEFT ENT LEFT ENT");
  EXPECT_TRUE(Sees("Have both tanks been filled"));
  Press("ENT");
  EXPECT_EQ(Sent(kFuelFlowCommandPgn), "06 1E 00 FF FF FF FF F4 01 FF FF 7F 7F")
      << "half of it came from the other tank, which was not filled";

  bench::Run([] {
    BusData()->fuel.SetLayout({3});
    kUnitSettings.Save({.volume = tVolumeUnit::Liters});
  });
  Open(kFuelManagementDialog);
  Press("RIGHT ENT UP ENT LEFT DOWN ENT LEFT ENT");  // 1000 litres
  EXPECT_EQ(Sent(kFuelFlowCommandPgn), "06 1E 00 FF FF FF FF 10 27 FF FF 7F 7F");
  bench::Run([] { kUnitSettings.Save({}); });

  for (const int side : {0, 1}) boat.At(static_cast<std::uint8_t>(kPortFlow + side)).isOn = false;
  bench::Wait(20000);
  Open(kFuelManagementDialog);
  Press("DOWN*4 ENT LEFT ENT");
  EXPECT_TRUE(Sees("The device does not respond."));
}

TEST_F(NetworkScreens, TheHighlightStaysOnItsDevice) {
  const auto opened = [] {
    Press("ENT");
    const auto texts = ScreenTexts();
    const auto title = std::ranges::find_if(
        texts, [](const std::string& text) { return text.starts_with("Device Configuration: "); });
    return title == texts.end() ? std::string() : *title;
  };
  Open(kBusSetupDialog);
  Press("DOWN*5");
  const std::string before = opened();
  EXPECT_NE(before, "");
  Press("EXIT");
  boat.Add({.address = 90, .name = {.uniqueNumber = 90, .manufacturer = 135}});  // listed first
  bench::Wait(2000);
  EXPECT_EQ(opened(), before);
}

TEST_F(NetworkScreens, TankWarningsAreSetAndListed) {
  Open(kNetworkAlarmsDialog);
  Press("DOWN*2 ENT");
  boat.sides[0].emptyPercent = 20;  // news must not undo the mark
  bench::Wait(2000);
  Press("DOWN*2 ENT");
  Press(kYes);
  EXPECT_EQ(Sent(kTankCommandPgn), "01 28 00 FF FF FF FF FF FF 11 0A 5F");

  Press("UP*4 RIGHT");
  EXPECT_TRUE(Sees("No Alarms Present."));
  boat.sides[1].engineAlarms = 3;
  bench::Wait(1000);
  Open(kNetworkAlarmsDialog);
  Press("RIGHT");
  EXPECT_TRUE(Sees("STBD Check Engine : STBD Engine Over Temp : STBD"));
}

TEST_F(NetworkScreens, WarningsGoToEachKindOfDeviceInItsOwnMessage) {
  const auto warnings = [](int instance) {
    tN2kMessage message = tN2kMessage::OfMaker(kFluidWarningPgn);
    return message.Unused(2).Nibbles(instance, 0).Nibbles(1, 0).Byte(20).Byte(90);
  };
  constexpr std::uint8_t kStorage = 60;
  boat.Add({.address = kStorage, .model = "VM-100", .modelNumber = 0x0190});
  bench::Wait(1000);
  for (const std::uint8_t device : {kPortEngine, kPortFlow}) boat.Send(device, warnings(0));
  for (const int instance : {0, 1}) boat.Send(kStorage, warnings(instance));

  const struct {
    int row;
    const char* name;
    tPgn pgn;
    const char* bytes;
  } cases[] = {
      {0, "Interface PORT", kEngineSettingsPgn, "01 14 00 FF 7F FF FF FF FF FF FF 01 14 5A 7F"},
      {1, "Flow PORT", kFuelFlowCommandPgn, "01 1E 00 FF FF FF FF FF FF FF 01 14 5A"},
      {4, "VM-100 PORT", kEngineSettingsPgn, "01 3C 00 FF 7F FF FF FF FF FF FF 01 14 5A 7F"},
      {5, "VM-100 STBD", kEngineSettingsPgn, "01 3C 01 FF 7F FF FF FF FF FF FF 01 14 5A 7F"},
  };
  for (const auto& c : cases) {
    Open(kNetworkAlarmsDialog);
    Press("DOWN ENT DOWN*" + std::to_string(c.row) + " ENT");
    EXPECT_TRUE(Sees(c.name));
    Press("DOWN*3 ENT");
    Press(kYes);
    EXPECT_EQ(Sent(c.pgn), c.bytes) << c.name;
  }
}

TEST_F(NetworkScreens, ASensorThatIsMovedLeavesNoWarningsAtItsOldPlace) {
  boat.sides[0].emptyWarning = 4;
  bench::Wait(1000);
  boat.sides[0].emptyWarning = 1;
  boat.At(kPortTank).name.deviceInstance = 2;
  bench::Wait(1000);
  Open(kNetworkAlarmsDialog);
  Press("DOWN*4 ENT");
  Press(kYes);
  EXPECT_EQ(Sent(kTankCommandPgn).substr(0, 8), "01 28 02");
  Press("UP*4 RIGHT");
  EXPECT_TRUE(Sees("No Alarms Present."));
}

TEST_F(NetworkScreens, TheLayoutCanBeSetWhateverTellsOfAnEngine) {
  for (const int kind : {kPortEngine, kPortFlow, kPortTank}) {
    for (const int side : {0, 1}) boat.At(static_cast<std::uint8_t>(kind + side)).isOn = false;
  }
  bench::Wait(20000);
  Open(kBusSetupDialog);
  EXPECT_FALSE(Sees("Engine & Tank Config."));
  boat.At(kWeatherStation).report = [](auto&) {
    return std::vector{
        tN2kMessage({kEngineRapidPgn, 2}).Byte(0).Put<std::uint16_t>(8000).Unused(5)};
  };
  bench::Wait(1000);
  EXPECT_TRUE(Sees("Engine & Tank Config.")) << "it has told the wind before";
}

TEST_F(NetworkScreens, NoticesLeadToTheScreensThatSetUp) {
  Open(kUnconfiguredBusDialog);
  Press("ENT ENT");
  EXPECT_TRUE(Sees("Device Configuration: "));
  boat.At(kThermometer).name.deviceInstance = 255;
  Claim(kThermometer);
  Open(kSetupDeviceDialog, kThermometer);
  Press("ENT DOWN*3 ENT");
  EXPECT_TRUE(Sees("Data Information"));

  Open({kMenuItemWindow, 55}, kPortTank);
  EXPECT_TRUE(Sees("Software Version: 1.2.3"));
}

}  // namespace

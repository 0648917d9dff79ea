#include <gmock/gmock.h>

#include "bench/boat/twin_engine_boat.h"
#include "bench/unit_keys.h"
#include "graphics/graphics.h"
#include "graphics/screen_texts.h"
#include "kernel/component_server.h"
#include "kernel/mailbox.h"
#include "n2k/can/maker_messages.h"
#include "n2k/can/standard_messages.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/device_alarms.h"
#include "n2k/devices/device_manager.h"
#include "n2k/devices/device_names.h"
#include "n2k/devices/fuel_commands.h"
#include "n2k/devices/products.h"
#include "n2k/devices/sensor_input.h"
#include "n2k/devices/sharing.h"
#include "n2k/unit/unit_on_bus.h"
#include "nav/gps/gps.h"
#include "nav/navigator/navigator.h"
#include "nav/serial/serial_settings.h"
#include "services/alarms/alarm_id.h"
#include "services/alarms/alarm_manager.h"
#include "services/pclink/pc_link.h"
#include "services/sensors/sonar_member.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/shell/unit_steps.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/fuel_system.h"
#include "userdata/settings/gps_receiver.h"
#include "userdata/settings/network.h"
#include "userdata/settings/recordings.h"
#include "userdata/settings/serial_number.h"

namespace {

using enum tTwinEngineBoat::tAddress;
constexpr double kLitres = 1 / 3.785411784;
constexpr std::uint8_t kOtherDisplay = 99;

class Boat : public tUnitOnBus {
 protected:
  Boat() { bench::Wait(8000); }

  static std::string NameAt(int address) {
    const tN2kDevice device = Device(static_cast<std::uint8_t>(address));
    return Ask([&] { return GetDeviceDisplayName(device).ToUtf8(); });
  }
  void Tell(const tN2kMessage& message) {
    boat.Send(kOtherDisplay, message);
    bench::Wait(300);
  }

  tTwinEngineBoat boat{bus};
};

TEST_F(Boat, IsKnownDeviceByDevice) {
  EXPECT_EQ(NameAt(kPortEngine + 1), "VE-100 Engine Interface STBD");
  EXPECT_EQ(NameAt(kPortTank), "VL-100 Fuel Level PORT");
  EXPECT_EQ(NameAt(kThermometer), "VT-200 Engine Room Temp");
  EXPECT_EQ(NameAt(kReceiver), "Manufacturer 135 GPS");
  EXPECT_THAT(Device(kPortFlow).softwareVersion, testing::ElementsAre(1, 2, 3));

  bench::Run([&] { N2kOpenDevice(boat.At(kSounder).Name()); });
  bench::Wait(500);
  EXPECT_EQ(Ask([] { return BusData()->details.softwareVersion; }), "1.2.3");
  EXPECT_NEAR(Ask([] { return BusData()->statistics.received.perSecond; }), 90, 30);
}

TEST_F(Boat, ShowsEnginesAndFuel) {
  EXPECT_EQ(Shown({kEngineRpmData, 0, 1}, kPortEngine + 1), "3200");
  EXPECT_EQ(Shown({kRatedRpmData}, kPortEngine), "5500");
  EXPECT_EQ(Shown({kGearData}, kPortEngine), "Forward");
  EXPECT_EQ(Shown({kFuelRateData}, kPortEngine), "5.3 gal/hr");
  EXPECT_EQ(Shown({kFuelRemainingData}), "42.27 gal");
  EXPECT_EQ(Shown({kVesselTripFuelData}), "7.93 gal");
  EXPECT_EQ(Shown({kWaterEconomyData}), "3.92 mpg");
  EXPECT_EQ(Shown({kGroundRangeData}), "184 mi");  // eight hours at 20 knots
  boat.sides[1].litresUsed = 120;
  bench::Wait(2000);
  EXPECT_EQ(Shown({kGroundRangeData}), "92.1 mi") << "until the first engine is dry";
  boat.At(kPaddleWheel).isOn = false;
  bench::Wait(15000);
  EXPECT_FALSE(Ask([] {
    return GetDataValue(tDeviceDataIdent(DataIdent(kWaterRangeData))).IsValid();
  })) << "at a speed that the unit makes up";
}

TEST_F(Boat, FollowsADeviceToAnotherAddressAndMissesItWhenItIsGone) {
  boat.At(kSounder).address = 70;  // without a word
  bench::Wait(1200);
  EXPECT_EQ(Shown({kDepthData}, 70), "42.0 ft");
  EXPECT_EQ(Device(kSounder).ident, tDeviceIdent());
  boat.At(70).isOn = false;
  bench::Wait(16000);
  EXPECT_EQ(Ask([] { return BusData()->devices.Count(); }), 11);
}

TEST_F(Boat, KnowsWhoHasTakenItsAddress) {
  const std::uint8_t address = N2kOwnAddress();
  boat.Add({.address = address, .name = {.deviceClass = 30}});
  bench::Wait(1000);
  EXPECT_NE(N2kOwnAddress(), address);
  EXPECT_EQ(Device(address).ident.address, address);
}

TEST_F(Boat, MovesByTheBestReceiver) {
  const auto position = [] { return Ask(PresentNow).nav.fix.Position(); };
  EXPECT_NEAR(position().lon, boat.gps.fix.longitude, 2e-6);
  EXPECT_EQ(Shown({kSpeedData}, kReceiver), "23.0 mph");
  EXPECT_EQ(Shown({kAltitudeData}, kReceiver), "13 ft");

  tPositionReport second = boat.gps;
  second.satellites.dilution.pdop = 3;
  boat.Add({11, {.function = 145}}).report = [&](auto&) {
    return std::vector{GnssPositionMessage(0, second)};
  };
  const auto chosen = [] { return Ask([] { return GPS().GetGpsSource(); }); };
  bench::Wait(5000);
  EXPECT_EQ(NameAt(kReceiver), "Manufacturer 135 GPS (Active)");
  bench::Run([] { kAutoGpsSelection.Save({false}); });
  second.satellites.dilution.pdop = 1;
  bench::Wait(2000);
  EXPECT_EQ(chosen().address, kReceiver) << "the user's choice stands";
  bench::Run([] { kAutoGpsSelection.Save({true}); });
  bench::Wait(2000);
  EXPECT_EQ(chosen().address, 11);
  second.fix.valid = false;  // its aerial is broken
  bench::Wait(2000);
  EXPECT_EQ(chosen().address, kReceiver);
  EXPECT_NEAR(position().lon, boat.gps.fix.longitude, 2e-6);
  second.fix.valid = true;
  bench::Wait(2000);
  EXPECT_EQ(chosen().address, 11);
  boat.At(11).isOn = false;
  bench::Wait(5000);
  EXPECT_EQ(chosen().address, kReceiver);
}

TEST_F(Boat, StaysWithItsReceiverWhileAnotherIsHardlyBetter) {
  tPositionReport second = boat.gps;
  boat.Add({11, {.function = 145}}).report = [&](auto&) {
    float& dilution = second.satellites.dilution.pdop;
    dilution = dilution > 1.8F ? 1.7F : 1.9F;
    return std::vector{GnssPositionMessage(0, second)};
  };
  bench::Wait(5000);
  for (int i = 0; i < 30; ++i) {
    bench::Wait(300);
    EXPECT_EQ(Ask([] { return GPS().GetGpsSource().address; }), kReceiver);
  }
}

TEST_F(Boat, ComesBackToTheReceiverThatTheUserHasChosen) {
  boat.Add({11, {.function = 145}}).report = [&](auto&) {
    return std::vector{GnssPositionMessage(0, boat.gps)};
  };
  bench::Wait(5000);
  const auto inUse = [] { return Ask([] { return GPS().GetGpsSource().address; }); };
  const tDeviceIdent choice = Device(11).ident;
  bench::Run([&] {
    kAutoGpsSelection.Save({false});
    GPS().SetGpsSource(choice);
  });
  boat.At(11).isOn = false;
  bench::Wait(19000);
  EXPECT_EQ(inUse(), kReceiver);
  boat.At(11).isOn = true;
  bench::Wait(3000);
  EXPECT_EQ(inUse(), 11);
  bench::Run([] { kAutoGpsSelection.Save({true}); });
}

TEST_F(Boat, ComesBackToItsReceiverAfterTheNetworkWasOff) {
  const auto inUse = [] { return Ask([] { return GPS().GetGpsSource().address; }); };
  const auto isKnown = [] { return Ask(PresentNow).nav.fix.valid; };
  tSerialPortSettings ports;
  ports.port2.nmeaIn = true;  // a radio
  bench::Run([&] { kSerialPortSettings.Save(ports); });
  bench::Wait(1000);
  EXPECT_TRUE(isKnown());
  boat.At(kReceiver).isOn = false;
  bench::Wait(30000);
  EXPECT_FALSE(isKnown());
  boat.At(kReceiver).isOn = true;
  bench::Wait(15000);
  EXPECT_TRUE(isKnown());
  EXPECT_EQ(inUse(), kReceiver);
  bench::Run([] { kSerialPortSettings.Save({}); });
}

TEST_F(Boat, GetsItsReceiverBackFromTheOneThatStoodIn) {
  tSerialPortSettings ports;
  ports.port2.nmeaIn = true;
  bench::Run([&] { kSerialPortSettings.Save(ports); });
  const auto latitudeAfter = [&](int seconds) {
    for (int i = 0; i < seconds; ++i) {
      bench::Run([] {
        Post<tSentenceMail>(tComponentServer::Lookup(tComponent::Gps).address,
                            "$GPRMC,,A,5430.0000,N,01015.0000,E,5.0,90.0,150608,,*2C", 2);
      });
      bench::Wait(1000);
    }
    return Ask(PresentNow).nav.fix.latitude * kDegreesPerRadian;
  };
  boat.At(kReceiver).isOn = false;
  EXPECT_NEAR(latitudeAfter(30), 54.5, 1e-6);
  boat.At(kReceiver).isOn = true;
  EXPECT_NEAR(latitudeAfter(10), boat.gps.fix.latitude * kDegreesPerRadian, 1e-3);
  bench::Run([] { kSerialPortSettings.Save({}); });
}

TEST_F(Boat, GoesByATransponderWhileItHasNoReceiver) {
  constexpr int kTransponder = 70;
  boat.At(kReceiver).isOn = false;
  const auto positions = [&](auto&) { return std::vector{GnssPositionMessage(0, boat.gps)}; };
  boat.Add({13, {.deviceClass = kTransponder}}).report = positions;
  bench::Wait(8000);
  const auto inUse = [] { return Ask([] { return GPS().GetGpsSource().address; }); };
  EXPECT_TRUE(Ask(PresentNow).nav.fix.valid);
  EXPECT_EQ(inUse(), 13);
  tPositionReport cold = boat.gps;
  cold.fix.valid = false;
  boat.At(kReceiver).report = [&](auto&) { return std::vector{GnssPositionMessage(0, cold)}; };
  boat.At(kReceiver).isOn = true;
  bench::Wait(8000);
  EXPECT_TRUE(Ask(PresentNow).nav.fix.valid) << "while the receiver looks for its satellites";
  cold.fix.valid = true;
  bench::Wait(3000);
  EXPECT_EQ(inUse(), kReceiver);
}

TEST_F(Boat, GoesByADisplayOrAGatewayThatDoesNotOnlyRepeatIt) {
  constexpr int kGateway = 25, kDisplay = 120;
  const auto add = [&](std::uint8_t address, int deviceClass) {
    boat.Add({address, {.deviceClass = deviceClass}});
  };
  add(11, kGateway);
  add(12, kDisplay);
  add(13, kDisplay);
  std::deque<tPositionReport> told(10);  // by the unit, the last one first
  const auto isKnownAfter = [&](int seconds) {
    for (int second = 0; second < seconds; ++second) {
      const tGpsFix fix = Ask(PresentNow).nav.fix;
      told.push_front(told.front());
      if (fix.valid) {
        told.front().fix = fix;
        told.front().utc = tDateTime(fix.utc);
      }
      for (const auto& [address, delay] : {std::pair(11, 1U), {12, 3U}, {13, 6U}}) {
        boat.Send(static_cast<std::uint8_t>(address), GnssPositionMessage(0, told[delay]));
        boat.Send(static_cast<std::uint8_t>(address), RapidPositionMessage(told[delay]));
      }
      bench::Wait(1000);
    }
    return Ask(PresentNow).nav.fix.valid;
  };
  EXPECT_TRUE(isKnownAfter(10));
  boat.At(kReceiver).isOn = false;
  EXPECT_FALSE(isKnownAfter(20)) << "they only know what the unit has told them";

  add(14, kDisplay);
  boat.At(14).report = [&](auto&) {
    boat.gps.utc = tDateTime((boat.gps.utc.ToSeconds() + 1) % kSecondsPerDay);
    return std::vector{GnssPositionMessage(0, boat.gps)};
  };
  EXPECT_TRUE(isKnownAfter(5)) << "it has a receiver inside, though it has yet to hear the date";
  for (int second = 0; second < 20; ++second) {
    EXPECT_TRUE(isKnownAfter(1));
    EXPECT_EQ(Ask([] { return GPS().GetGpsSource().address; }), 14);
  }
  boat.At(14).isOn = false;
  EXPECT_FALSE(isKnownAfter(20));
}

TEST_F(Boat, GoesByTheNetworkWhileItsOwnReceiverHasNoPosition) {
  tSerialPortSettings ports;
  ports.port2.nmeaIn = true;
  bench::Run([&] {
    kSerialPortSettings.Save(ports);
    kAutoGpsSelection.Save({false});
    GPS().SetGpsSource(tDeviceIdent(tDeviceClass::Gps));
  });
  const auto latitudeAfter = [&](int seconds, const char* sentence) {
    for (int i = 0; i < seconds; ++i) {
      bench::Run([=] {
        Post<tSentenceMail>(tComponentServer::Lookup(tComponent::Gps).address, sentence, 2);
      });
      bench::Wait(1000);
    }
    return Ask(PresentNow).nav.fix.latitude * kDegreesPerRadian;
  };
  const auto inUse = [] { return Ask([] { return GPS().GetGpsSource().deviceclass; }); };
  constexpr auto kFix = "$GPRMC,,A,5430.0000,N,01015.0000,E,5.0,90.0,150608,,*2C";
  constexpr auto kNoFix = "$GPRMC,,V,,,,,,,150608,,*3B";
  EXPECT_NEAR(latitudeAfter(8, kFix), 54.5, 1e-6);
  for (const char* lost : {kNoFix, "silence"}) {
    EXPECT_NEAR(latitudeAfter(5, lost), boat.gps.fix.latitude * kDegreesPerRadian, 1e-3);
    EXPECT_EQ(inUse(), tDeviceClass::N2kDevice);
    EXPECT_NEAR(latitudeAfter(3, kFix), 54.5, 1e-6);
    EXPECT_EQ(inUse(), tDeviceClass::Gps);
  }
  bench::Run([] {
    kAutoGpsSelection.Save({true});
    kSerialPortSettings.Save({});
  });
}

TEST_F(Boat, MissesAPositionThatItsReceiverNoLongerTells) {
  boat.At(kReceiver).report = [&](auto&) {
    return std::vector{CourseAndSpeedMessage(0, boat.gps)};
  };
  bench::Wait(12000);
  EXPECT_FALSE(Ask(PresentNow).nav.fix.valid);
}

TEST_F(Boat, AsksAgainWhoASlowDeviceIs) {
  tBoatDevice& late = boat.Add({.address = 80, .model = "Late", .isMute = true});
  late.report = [](auto&) { return std::vector{DepthMessage(20, 0)}; };
  bench::Wait(5000);
  EXPECT_TRUE(Device(80).name.IsEmpty());
  late.isMute = false;
  bench::Wait(31000);
  EXPECT_EQ(Device(80).name, "Late");
}

TEST_F(Boat, AsksADeviceThatWasOffForItsNewSoftware) {
  for (const int seconds : {2, 5, 6, 7, 11}) {
    tBoatDevice& sensor = boat.At(kWeatherStation);
    sensor.isOn = false;
    bench::Wait(1000 * seconds);
    sensor.isOn = true;
    sensor.model = "After " + std::to_string(seconds);
    boat.Send(kWeatherStation,
              tN2kMessage({kAddressClaimPgn}).Put<std::uint64_t>(sensor.name.ToWire()));
    bench::Wait(1500);
    EXPECT_EQ(Device(kWeatherStation).name.ToUtf8(), sensor.model);
  }
  boat.Add({80});  // which says nothing by itself
  bench::Wait(5000);
  boat.TakeHeard(0);
  bench::Wait(30000);
  const auto isForProduct = [](const tN2kMessage& request) {
    return request.destination == 80 && request.Bits(0, 0, 24) == kProductInformationPgn;
  };
  EXPECT_EQ(std::ranges::count_if(boat.TakeHeard(kRequestPgn), isForProduct), 0)
      << "it is only asked whether it is there";
}

TEST_F(Boat, KnowsItsTanksWithoutASensorThatRemembersThem) {
  const auto size = [] { return BusData()->fuel.Capacity(kStarboardPlace); };
  bench::Run([&] {
    BusData()->fuel.SetLayout({3});
    BusData()->fuel.SetCapacity(kStarboardPlace, 400);
    N2kSendVesselLayout();
    BusData()->fuel = {};
    RestoreFuelSystem(BusData()->fuel);
    EXPECT_EQ(BusData()->fuel.Layout().code, 3);
    EXPECT_EQ(size(), 400);
  });
}

TEST_F(Boat, KeepsItsTanksWhenANewSensorDoesNotKnowThem) {
  const auto layout = [](int code) {
    return tN2kMessage::OfMaker(kVesselLayoutPgn).Unused(7).Byte(code);
  };
  const tVesselLayout before = Ask([] { return BusData()->fuel.Layout(); });
  const double size = Ask([] { return BusData()->fuel.Capacity(kPortPlace); });
  EXPECT_GT(size, 0);
  for (const int code : {6, before.code}) {
    Tell(layout(code));
    EXPECT_EQ(Ask([] { return BusData()->fuel.Layout(); }), before);
    EXPECT_EQ(Ask([] { return BusData()->fuel.Capacity(kPortPlace); }), size);
  }
}

TEST_F(Boat, ForgetsItsTanksWithTheSettingsUntilASensorTellsThem) {
  const auto size = [] { return BusData()->fuel.Capacity(kPortPlace); };
  const double before = Ask(size);
  EXPECT_GT(before, 0);
  bench::Run([&] {
    RunUnitSteps(tUnitMoment::SettingsReset);
    EXPECT_EQ(size(), 0);
    RestoreFuelSystem(BusData()->fuel);
    EXPECT_EQ(size(), 0) << "the next morning, too";
  });
  bench::Wait(3000);
  EXPECT_EQ(Ask(size), before);
}

TEST_F(Boat, KeepsTheEnginesAndTanksThatItHears) {
  bench::Run([] {
    kFuelSystem.Save({});
    BusData()->fuel = {};
  });
  bench::Wait(1500);
  EXPECT_EQ(kFuelSystem.Load().layout, 3);
}

TEST_F(Boat, TakesTheTimeOfDayOnlyFromItsReceiver) {
  constexpr int kHalfPastSix = 6 * 3600 + 30 * 60;
  const tN2kMessage time = SystemTimeMessage(7, 86400 + kHalfPastSix);  // 2 January 2000
  EXPECT_THAT(std::vector(time.Bytes().begin(), time.Bytes().end()),
              testing::ElementsAre(7, 0, 0xCE, 0x2A, 0x80, 0x8E, 0xF2, 0x0D));
  boat.At(kReceiver).report = {};
  bench::Wait(1000);
  for (const std::uint8_t address : {kReceiver, kSounder}) boat.Send(address, time);
  bench::Wait(100);
  EXPECT_EQ(Device(kReceiver).values.Reading(DataIdent(kUtcTimeData)), kHalfPastSix);
  EXPECT_FALSE(Device(kSounder).values.Reading(DataIdent(kUtcTimeData)));
}

TEST_F(Boat, TellsTheAutopilotTheWayAndWhenItEnds) {
  EXPECT_TRUE(boat.TakeHeard(kNavigationDataPgn).empty());
  boat.gps.fix.speedKnots = 0;
  bench::Wait(1000);
  tLatLon place = boat.gps.fix.Position();
  place.Offset(2, kHalfPi);
  bench::Run([&] { Navigator().GoToPosition(place, "East"); });
  bench::Wait(2500);
  const auto heard = [&] { return boat.TakeHeard(kNavigationDataPgn).back(); };
  EXPECT_NEAR(heard().Field<std::uint32_t>(1).value(), 370400, 500);
  const tLatLon start = boat.gps.fix.Position();
  place = start;
  place.Offset(0.5, kPi);
  boat.gps.fix.SetPosition(place);  // beside the leg
  bench::Wait(3000);
  const tN2kMessage way = heard();
  EXPECT_NEAR(way.Field<std::uint16_t>(12).value(), 15708, 20) << "the leg's course";
  EXPECT_NEAR(way.Field<std::uint16_t>(14).value(), 13258, 100) << "the bearing";
  bench::Wait(1000);
  const tN2kMessage error = boat.TakeHeard(kCrossTrackPgn).back();
  EXPECT_NEAR(error.Field<std::int32_t>(2).value(), 92600, 500) << "to starboard";
  boat.gps.fix.SetPosition(start);
  bench::Run([] { Navigator().StopNavigation(); });
  bench::Wait(3000);
  std::vector<std::uint32_t> endings;
  for (auto& message : boat.TakeHeard(kCrossTrackPgn)) endings.push_back(*message.Bits(1, 6, 2));
  // One of the way may have been on the wire already.
  EXPECT_THAT(endings, testing::AnyOf(testing::ElementsAre(1), testing::ElementsAre(0, 1)));
}

TEST_F(Boat, LogsTheDistanceThroughTheWater) {
  bench::Run([] { SonarMember().ResetDistanceLog(); });
  bench::Wait(20000);
  EXPECT_NEAR(Device(kPaddleWheel).values.Reading({kWaterDistanceData}).value(), 0.1, 0.003);
}

TEST_F(Boat, WarnsOnceAndTellsTheTankThatItWasSeen) {
  boat.sides[1].emptyWarning = 2;
  bench::Wait(1000);
  EXPECT_THAT(TakeAlarm(), testing::HasSubstr("Low"));
  bench::Wait(1000);
  EXPECT_EQ(boat.sides[1].emptyWarning, 3);
  EXPECT_EQ(boat.sides[0].emptyWarning, 1);
  EXPECT_EQ(TakeAlarm(), "");
  EXPECT_EQ(Device(kPortTank).values.Reading({kEmptyLimitData}), 10);
  EXPECT_FALSE(Device(kPortTank).FindAlarm(tDeviceAlarm::kHighLevel, 0).isEnabled);
}

TEST_F(Boat, ListsAllWarningsThatNobodyHasSeen) {
  constexpr int kTooHot = 1 << 1, kNoOilPressure = 1 << 2;
  boat.sides[0].engineAlarms = kTooHot;
  boat.sides[1].engineAlarms = kTooHot | kNoOilPressure;
  bench::Wait(1000);
  EXPECT_EQ(TakeAlarm(),
            "Engine Over Temp : PORT\nEngine Over Temp : STBD\nEngine Low Oil Pressure : STBD");
  boat.sides[0].engineAlarms |= kNoOilPressure;
  bench::Run([] { AlarmManager().Raise(kAnchorAlarm); });
  bench::Wait(1000);
  EXPECT_EQ(TakeAlarm(), "Engine Low Oil Pressure : PORT");

  boat.sides[0].emptyWarning = boat.sides[1].emptyWarning = 2;
  bench::Wait(1000);
  Tell(ClearFluidWarningMessage());
  boat.sides[0].emptyWarning = 3;  // seen on another display
  bench::Wait(1000);
  EXPECT_EQ(TakeAlarm(), "Low Fluid Alarm\nFuel Level : PORT\nFuel Level : STBD");
}

TEST_F(Boat, TakesBackWhatAnEngineWarnsOfUntilItRuns) {
  constexpr int kTooHot = 1 << 1, kNoOilPressure = 1 << 2, kLowVoltage = 1 << 5;
  const auto shown = [] {
    bench::Wait(2000);
    const auto top = Ask([] { return AlarmManager().Top(); });
    return top ? top->text.ToUtf8() : "";
  };
  auto& engine = boat.sides[0];
  engine.rpm = 0;
  engine.engineAlarms = kNoOilPressure;
  EXPECT_EQ(shown(), "Engine Low Oil Pressure : PORT");
  for (const char* why : {"it is low", "nobody has seen it yet"}) {
    engine.engineAlarms = kLowVoltage;
    EXPECT_EQ(shown(), "Low System Voltage : PORT") << why;
    engine.engineAlarms = 0;
    EXPECT_EQ(shown(), "");
  }

  engine.rpm = 800;
  engine.engineAlarms = kTooHot;
  EXPECT_EQ(shown(), "Engine Over Temp : PORT");
  engine.engineAlarms = 0;
  EXPECT_EQ(shown(), "Engine Over Temp : PORT");
  engine.rpm = 0;
  engine.engineAlarms = kTooHot | kNoOilPressure;
  EXPECT_EQ(shown(), "Engine Over Temp : PORT\nEngine Low Oil Pressure : PORT");
  boat.At(kPortEngine).isOn = false;
  bench::Wait(12000);
  EXPECT_EQ(TakeAlarm(), "Engine Over Temp : PORT") << "nobody has seen that yet";
}

TEST_F(Boat, KeepsAFullTankInSightUntilItWasSeen) {
  boat.sides[1].fullWarning = 2;
  bench::Wait(1000);
  Tell(ClearFluidWarningMessage());  // of an empty one, perhaps
  EXPECT_EQ(Ask([] { return AlarmManager().Top()->text; }), "High Fluid Alarm\nFuel Level : STBD");
  // Just then its sensor gets another name.
  bench::Run([] { RenameWithAlarms([] { AlarmManager().AcknowledgeTop(); }); });
  EXPECT_EQ(TakeAlarm(), "");
  boat.sides[1].fullWarning = 3;
  bench::Wait(1000);
  EXPECT_EQ(TakeAlarm(), "");
}

TEST_F(Boat, SharesFuelAmongEnginesOnOneTank) {
  boat.sides[1].litresUsed = 120;
  bench::Run([] {
    BusData()->fuel.SetLayout({2});
    N2kSetTankCapacity(kCentrePlace, 500 * kLitres, true);
  });
  bench::Wait(2000);
  EXPECT_EQ(boat.layoutCode, 2);
  EXPECT_EQ(boat.sides[0].tankLitres, 500);
  const auto add = [](double litres) {
    bench::Run([=] {
      EXPECT_TRUE(N2kSendFuelCalibration(kCentrePlace, litres * kLitres, tRefuelling::Added));
    });
    bench::Wait(2000);
  };
  add(80);
  EXPECT_EQ(boat.sides[0].litresUsed, 20);
  EXPECT_EQ(boat.sides[1].litresUsed, 60);
  add(80);
  boat.TakeHeard(0);
  add(10);
  const auto commands = boat.TakeHeard(kFuelFlowCommandPgn);
  ASSERT_EQ(commands.size(), 2U);
  EXPECT_EQ(commands[1].Raw<std::uint16_t>(9), 50);

  boat.At(kPortFlow).isOn = false;
  bench::Wait(20000);
  for (const char* day : {"this evening", "the next morning"}) {
    bench::Run([=] {
      EXPECT_FALSE(N2kSendFuelCalibration(kCentrePlace, 10, tRefuelling::Added))
          << "nobody would hear of the port engine's part, " << day;
      BusData()->fuel = {};
      RestoreFuelSystem(BusData()->fuel);
    });
    bench::Wait(2000);
  }
}

TEST_F(Boat, FillsOneTankOfASingleEngine) {
  boat.sides[0].litresUsed = 100;
  bench::Run([] {
    BusData()->fuel.SetLayout({1});
    for (const auto tank : {kPortPlace, kStarboardPlace})
      N2kSetTankCapacity(tank, 200 * kLitres, true);
  });
  const auto lacks = [] {
    bench::Wait(2500);
    return Ask([] {
      const tFuelComputer& fuel = BusData()->fuel;
      const auto litres = [&](tBoatPlace tank) {
        return std::lround(fuel.DrawnFrom(tank).value_or(-1) / kLitres);
      };
      return std::pair(litres(kPortPlace), litres(kStarboardPlace));
    });
  };
  const auto fill = [](tBoatPlace tank) {
    bench::Run([=] { EXPECT_TRUE(N2kSendFuelCalibration(tank, 0, tRefuelling::FilledUp)); });
  };
  EXPECT_EQ(lacks(), std::pair(50L, 50L));
  fill(kPortPlace);
  EXPECT_EQ(lacks(), std::pair(0L, 50L));
  boat.sides[0].litresUsed += 20;
  bench::Run([] { RestoreFuelSystem(BusData()->fuel); });
  EXPECT_EQ(lacks(), std::pair(10L, 60L)) << "the next morning, too";
  fill(kStarboardPlace);
  EXPECT_EQ(lacks(), std::pair(10L, 0L));
  fill(kPortPlace);
  EXPECT_EQ(lacks(), std::pair(0L, 0L));
  fill(kPortPlace);
  boat.sides[0].litresUsed = 10;
  EXPECT_EQ(lacks(), std::pair(5L, 5L));
  fill(kPortPlace);
  EXPECT_EQ(lacks(), std::pair(0L, 5L));
  boat.sides[0].litresUsed = 0;  // another display has told that both are full
  EXPECT_EQ(lacks(), std::pair(0L, 0L));
  boat.sides[0].litresUsed = 20;
  EXPECT_EQ(lacks(), std::pair(10L, 10L));
  bench::Run([] { RestoreFuelSystem(BusData()->fuel); });
  EXPECT_EQ(lacks(), std::pair(10L, 10L)) << "the next morning, too";
}

TEST_F(Boat, SharesWaypoints) {
  const tDataStorageProxy store;
  const auto count = [&] { return Ask([&] { return store->GetWaypointCount(); }); };
  const int before = count();
  tWaypoint wreck;
  wreck.name = "Wreck";
  wreck.symbol = 10007;
  wreck.position = {5'000'000, -7'900'000};
  bench::Run([&] { ShareWaypoint(wreck); });
  bench::Wait(50);
  const tN2kMessage list = boat.TakeHeard(kWaypointListPgn).at(0);
  Tell(list);
  ASSERT_EQ(count(), before + 1);
  const tWaypoint stored =
      Ask([&] { return store->GetWaypoint(store->GetWaypointAt(before)).value(); });
  wreck.time = stored.time;
  EXPECT_EQ(stored, wreck);

  constexpr int kSixteenBitText = 0;
  const tBytes bytes = list.Bytes();
  tN2kMessage wide(list, Head(bytes, 12));
  wide.Byte(6).Byte(kSixteenBitText).Put<std::uint16_t>('A').Put<std::uint16_t>(0x15F);
  Tell(wide.Append(Tail(bytes, bytes.size() - 8)));
  const tWaypoint other =
      Ask([&] { return store->GetWaypoint(store->GetWaypointAt(before)).value(); });
  EXPECT_EQ(other.name, "A\u015F");

  // For another make the number of a call is that of the waypoint, and no two of them are one vessel.
  for (const int north : {5000, 6000}) {
    tWaypoint theirs;
    theirs.position = {north, 0};
    theirs.name = "001";
    theirs.symbol = tWaypoint::kDistressSymbol;
    Tell(WaypointMessage(theirs));
  }
  EXPECT_EQ(count(), before + 4);

  Tell(tN2kMessage(list, Head(list.Bytes(), list.Size() - 1)));
  Tell(tN2kMessage(list, Head(list.Bytes(), 12)).Unused(30, 0));
  bench::Run([] { kWaypointSharing.Save({false}); });
  Tell(list);
  EXPECT_EQ(count(), before + 4);
}

TEST_F(Boat, GetsTheWaypointsThatTheUserMakes) {
  for (const bool isShared : {false, true}) {
    bench::Run([=] {
      kWaypointSharing.Save({isShared});
      tGroupManagerProxy().CloseAllPopups();
      tGroupManagerProxy().OpenWindow(kNewWaypointDialog);
    });
    bench::Wait(200);
    bench::Press("ENT EXIT");
    EXPECT_EQ(boat.TakeHeard(kWaypointListPgn).size(), isShared ? 1U : 0U);
  }
  bench::Run([] { tGroupManagerProxy().CloseAllPopups(); });
}

TEST_F(Boat, DimsWithTheOthersWithoutAnEcho) {
  const auto brightness = [] { return Ask(tGraphics::GetScreenOptions).brightness; };
  Tell(BacklightMessage(45));
  EXPECT_EQ(brightness(), 3);
  Tell(tN2kMessage({kBacklightPgn}).Put<std::uint16_t>(kMakerHeader + 1).Byte(90));
  EXPECT_EQ(brightness(), 3);
  Tell(BacklightMessage(100));
  EXPECT_EQ(brightness(), 10);
  EXPECT_TRUE(boat.TakeHeard(kBacklightPgn).empty());
  bench::Run([] { tGraphics::SetScreenOptions({.brightness = 6}); });
  bench::Wait(300);
  EXPECT_EQ(boat.TakeHeard(kBacklightPgn).at(0).Bytes()[2], 70);
  bench::Run([] { kBacklightSharing.Save({false}); });
  Tell(BacklightMessage(20));
  EXPECT_EQ(brightness(), 6);
}

TEST_F(Boat, DrawsASerialNumberAndTakesOneThatIsMeantForIt) {
  const std::uint8_t address = N2kOwnAddress();
  const std::uint64_t drawn = PcLink().SerialNumber();
  EXPECT_NE(drawn, 0U);
  Tell(SerialNumberMessage(address + 1, 4711));
  Tell(tN2kMessage::OfMaker(kSerialNumberPgn).Byte(address).Unused(16, 1));
  EXPECT_EQ(PcLink().SerialNumber(), drawn);
  Tell(SerialNumberMessage(address, 4711));
  EXPECT_EQ(PcLink().SerialNumber(), 4711U);
  EXPECT_EQ(Ask([] { return kSerialNumber.LoadStored()->value; }), 4711U);
}

TEST_F(Boat, TellsNothingMadeUpBesideItsSensors) {
  const auto heard = [&](tPgn what) {
    boat.TakeHeard(0);
    bench::Wait(2500);
    return boat.TakeHeard(what).size();
  };
  const auto depths = [&] { return heard(kDepthPgn); };
  const auto practise = [] { bench::Run([] { kSonarSimulator.Save({{.on = true}}); }); };
  boat.At(kSounder).isOn = false;
  practise();
  EXPECT_EQ(depths(), 0U) << "it may be off for the night";
  bench::Wait(12000);
  const auto forget = [&] {
    bench::Run([] { RunUnitSteps(tUnitMoment::SettingsReset); });
    bench::Wait(1500);  // until her receiver speaks again
    practise();
  };
  forget();
  EXPECT_EQ(depths(), 0U) << "it may speak another language than her receiver";
  boat.At(kReceiver).isOn = false;
  forget();
  EXPECT_GE(depths(), 2U) << "no boat is heard";
  EXPECT_EQ(heard(kSpeedPgn), 0U) << "but a paddle wheel";
  boat.At(kSounder).report = [](auto&) {
    return std::vector{tN2kMessage({kDepthPgn, 3}).Unused(8)};
  };
  boat.At(kSounder).isOn = true;
  bench::Wait(1000);
  EXPECT_EQ(depths(), 0U) << "it has not found the bottom yet";
  boat.At(kSounder).isOn = false;
  bench::Wait(1000);
  forget();
  bench::Wait(12000);
  EXPECT_GE(depths(), 2U) << "forgotten before it was missed";
  for (const int maker : {kMakerCode, kMakerCode + 1}) {
    const auto address = static_cast<std::uint8_t>(maker == kMakerCode ? kOtherDisplay : 98);
    forget();
    boat.Add({address, {.manufacturer = maker, .deviceClass = 120}}).report = [](auto&) {
      return std::vector{DepthMessage(90, 0)};
    };
    bench::Wait(1000);
    EXPECT_EQ(depths(), 0U) << "another plotter has the transducer";
    boat.At(address).isOn = false;
    bench::Wait(12000);
    bench::Run([] {
      SonarMember().ForgetSensors();
      tSensorInput().Start();
    });
    EXPECT_EQ(depths() > 0, maker == kMakerCode) << "the next morning it is still off";
  }
  bench::Run([] { kSonarSimulator.Save({}); });
}

TEST_F(Boat, IsNotForgottenForARecording) {
  const auto isReminded = [] {
    for (int second = 0; second < 310; ++second) {
      bench::Wait(1000);
      const auto top = Ask([] { return AlarmManager().Top(); });
      if (top && top->id == kSimulatorAlarm) return true;
    }
    return false;
  };
  EXPECT_FALSE(isReminded());
  bench::Run([] { kSonarSimulator.Save({{.on = true, .movesBoat = false}}); });
  EXPECT_TRUE(isReminded());
  bench::Run([] { kSonarSimulator.Save({}); });
}

TEST_F(Boat, GoesByItsSounder) {
  const tDeviceDataIdent depth(DataIdent(kDepthData));
  const auto shown = [&] {
    bench::Wait(1500);
    const tDataValue value = Ask([&] { return GetDataValue(depth); });
    return value.IsValid() ? std::optional(std::round(value.value * 10) / 10) : std::nullopt;
  };
  const auto calibrate = [](float keel) {
    bench::Run([=] { kSonarCalibration.Save({.keelOffset = keel}); });
  };
  EXPECT_EQ(shown(), 42);
  boat.depthFeet = 3;
  EXPECT_EQ(shown(), 3);
  calibrate(-2);
  EXPECT_EQ(shown(), 1) << "below the keel";
  boat.At(kSounder).report = [](auto&) { return std::vector{DepthMessage(10, 1.5)}; };
  EXPECT_EQ(shown(), 8) << "whatever the sounder itself counts from";
  EXPECT_EQ(Shown({kDepthData}, kSounder), "8.0 ft");
  calibrate(0);
  EXPECT_EQ(shown(), 11.5);
  boat.At(kSounder).report = [](auto&) { return std::vector{DepthMessage(3, 0)}; };

  bench::Run([] { kSonarSimulator.Save({{.on = true}}); });
  EXPECT_GT(shown(), 15) << "to practise with";
  bench::Run([] { kSonarSimulator.Save({}); });
  EXPECT_EQ(shown(), 3);
  boat.At(kSounder).isOn = false;
  bench::Wait(12000);
  EXPECT_EQ(shown(), std::nullopt);
  bench::Run([] { RunUnitSteps(tUnitMoment::SettingsReset); });
  EXPECT_EQ(shown(), std::nullopt) << "a boat without a sounder";
}

TEST_F(Boat, ASounderComesBeforeWhatDisplaysSay) {
  const auto shown = [] {
    bench::Wait(1500);
    return std::lround(
        Ask([] { return GetDataValue(tDeviceDataIdent(DataIdent(kDepthData))); }).value);
  };
  const auto say = [&](double feet, tNameFields name, std::uint8_t address) {
    boat.Add({address, name}).report = [=](auto&) { return std::vector{DepthMessage(feet, 0)}; };
  };
  boat.At(kSounder).isOn = false;
  bench::Wait(12000);
  say(90, {}, kOtherDisplay);  // somebody practises there
  EXPECT_NE(shown(), 90);
  say(20, {.function = 130}, 98);
  EXPECT_EQ(shown(), 20);
  boat.At(kSounder).isOn = true;
  EXPECT_EQ(shown(), 42) << "it was only off";
  boat.At(kSounder).report = [](auto&) {
    return std::vector{tN2kMessage({kDepthPgn, 3}).Unused(8)};
  };
  bench::Wait(3000);
  EXPECT_EQ(shown(), 20) << "it has lost the bottom";

  for (const int sounder : {98, static_cast<int>(kSounder)}) boat.At(sounder).isOn = false;
  bench::Run([] { RunUnitSteps(tUnitMoment::SettingsReset); });
  bench::Wait(12000);
  EXPECT_EQ(shown(), 90) << "on a boat without a sounder";
  boat.At(kOtherDisplay).isOn = false;
  bench::Wait(12000);
  EXPECT_EQ(shown(), 90) << "the last, blinking";
}

TEST_F(Boat, ASpeedSensorTakesTheDisplaysPlaceAtOnce) {
  boat.At(kPaddleWheel).isOn = false;
  bench::Wait(12000);
  bench::Run([] { RunUnitSteps(tUnitMoment::SettingsReset); });
  boat.Add({kOtherDisplay, {}}).report = [](auto&) { return std::vector{SpeedMessage(9)}; };
  bench::Wait(4000);
  EXPECT_EQ(Shown({kWaterEconomyData}), "1.96 mpg");
  boat.At(kPaddleWheel).isOn = true;
  bench::Wait(4000);
  EXPECT_EQ(Shown({kWaterEconomyData}), "3.92 mpg");
}

TEST_F(Boat, ReckonsWithTheSpeedThatTheUserHasCalibrated) {
  bench::Run([] { kSonarCalibration.Save({.speedPercent = -50}); });
  bench::Wait(3000);
  EXPECT_EQ(Shown({kSpeedData, kThroughWater}, kPaddleWheel), "10.4 mph");
  EXPECT_EQ(Shown({kWaterEconomyData}), "1.96 mpg");
  bench::Run([] { kSonarCalibration.Save({}); });
}

TEST_F(Boat, ShowsTheWaterTemperatureOfAnyThermometer) {
  const tDeviceDataIdent own(DataIdent(kTemperatureData));
  const auto shown = [&] {
    bench::Wait(2500);
    const tDataValue value = Ask([&] { return GetDataValue(own); });
    return value.IsValid() ? std::lround(value.value) : -1;
  };
  constexpr int kWater = 0;
  boat.At(kWeatherStation).report = [](auto&) {
    return std::vector{EnvironmentMessage(kWater, 8, 14.7), tN2kMessage({kWeatherPgn}).Unused(8)};
  };
  EXPECT_EQ(shown(), 8);
  boat.At(kWeatherStation).isOn = false;
  bench::Wait(10000);
  EXPECT_EQ(shown(), -1) << "and nothing made up in its place";
}

TEST_F(Boat, OffersToSetUpANewSensorOnce) {
  const auto inFront = [] {
    bench::Wait(2000);
    return ShownGroup().front;
  };
  bench::Run([] { tGroupManagerProxy().OpenWindow(kSoundsDialog); });
  bench::Wait(500);
  const tProduct& product = *std::ranges::find(Products(), kFluidLevelDevice, &tProduct::type);
  boat.Add({.address = 80, .name = {.deviceInstance = 255}, .modelNumber = product.modelNumber});
  bench::Wait(3000);
  EXPECT_EQ(inFront(), kSoundsDialog);
  bench::Run([] { tGroupManagerProxy().CloseAllPopups(); });
  EXPECT_EQ(inFront(), kSetupDeviceDialog);
  EXPECT_THAT(ScreenTexts(), testing::Contains("Unconfigured"));
  bench::Run([] { tGroupManagerProxy().CloseAllPopups(); });
  EXPECT_NE(inFront(), kSetupDeviceDialog);

  const auto claim = [&](int instance) {
    tBoatDevice& sensor = boat.At(80);
    sensor.name.uniqueNumber = 81;
    sensor.name.deviceInstance = instance;
    boat.Send(80, tN2kMessage({kAddressClaimPgn}).Put<std::uint64_t>(sensor.name.ToWire()));
  };
  claim(255);
  EXPECT_EQ(inFront(), kSetupDeviceDialog) << "of another one";
  claim(1);
  EXPECT_NE(inFront(), kSetupDeviceDialog) << "it has been set up on another display";
  claim(255);
  boat.Send(80, tN2kMessage({kFluidLevelPgn}).Byte(0x1F).Put<std::int16_t>(12500).Unused(5));
  bench::Wait(200);
  EXPECT_TRUE(Device(80).LacksInstance()) << "the level of no tank yet";
}

TEST_F(Boat, RemembersTheUsersNamesOnALargeNetwork) {
  bench::Run([] {
    tN2kDeviceList devices;
    for (std::uint32_t number = 1; number <= 100; ++number) {
      tN2kDevice device;
      device.ident = tDeviceIdent(tDeviceClass::N2kDevice);
      device.ident.name.serialWord = number;
      for (int cell = 0; cell < 15; ++cell) {
        device.values.Refresh(tDataValue::Of(DataIdent(kBatteryVoltageData, 0, cell), 12));
      }
      if (number == 100) device.name = "Mine";
      if (number == 100) device.ident.deviceflags = tDeviceIdent::kNamedByUser;
      devices.Add(device);
    }
    devices.Save();
    tN2kDeviceList nextDay;
    nextDay.Load();
    EXPECT_GT(nextDay.Count(), 10);
    EXPECT_EQ(nextDay.begin()->name, "Mine");
    BusData()->devices.Save();
  });
}

TEST_F(Boat, DropsTheReadingOfASensorsLastTank) {
  boat.At(kPortTank).name.deviceInstance = 1;
  bench::Wait(1000);
  const tN2kDevice tank = Device(kPortTank);
  EXPECT_FALSE(tank.values.Reading(DataIdent(kLevelData, 0, 0)));
  EXPECT_TRUE(tank.values.Reading(DataIdent(kLevelData, 0, 1)));
}

}  // namespace

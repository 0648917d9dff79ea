#include <gmock/gmock.h>

#include <cstdio>

#include "kernel/component_server.h"
#include "nav/gps/gps.h"
#include "nav/gps_bench.h"
#include "nav/navigator/navigator.h"
#include "nav/present.h"
#include "nav/serial/tell_gps.h"
#include "services/eventgen/event_generator.h"
#include "services/sensors/own_sensors.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/nav_destination.h"
#include "userdata/settings/recent_destinations.h"

namespace {

const std::string kRmc = "GPRMC,120000,A,5430.0000,N,01015.0000,E,5.0,90.0,150608,,";

/** A receiver's report after some sentences, the last of them an RMC. */
tPositionReport Report(std::initializer_list<std::string> sentences) {
  tNmeaReceiver receiver;
  std::optional<tPositionReport> report;
  for (const auto& fields : sentences) {
    const std::string sentence = Wire(fields);
    report = receiver.Hear(ClassifyNmeaSentence(sentence), sentence, 1000);
  }
  return report.value();
}

TEST(GpsNmea, JudgesTheFixByAllThatIsSaid) {
  const std::string gga = "GPGGA,120000,5430.0000,N,01015.0000,E,2,08,0.9,10.0,M,2.0,M,3,0120";
  const struct {
    std::vector<std::string> before;
    std::string rmc;
    bool valid, is3D, differential;
  } cases[] = {
      {{}, kRmc, true, false, false},
      {{gga}, kRmc, true, false, true},
      // By a base station, as surveyors have it.
      {{"GPGGA,120000,5430.0000,N,01015.0000,E,5,08,0.9,10.0,M,,,,"}, kRmc, true, false, true},
      {{gga, "GPGSA,A,3,04,,,,,,,,,,,,2.5,1.3,2.1"}, kRmc, true, true, true},
      {{"GPGSA,A,3,04,,,,,,,,,,,,2.5,1.3,2.1"}, kRmc, true, false, false},
      {{"GPGSA,A,1,,,,,,,,,,,,,,,"}, kRmc, false, false, false},
      {{"GPGSA,A,3,04,,,,,,,,,,,,2,1,2", "GLGSA,A,1,,,,,,,,,,,,,,,"}, kRmc, true, false, false},
      {{gga}, "GPRMC,120000,A,,,,,5.0,90.0,150608,,", true, false, true},
      {{}, "GPRMC,120000,A,,,,,5.0,90.0,150608,,", false, false, false},
      {{gga}, "GPRMC,120000,V,5430.0000,N,01015.0000,E,,,150608,,", false, false, true},
      {{}, kRmc + ",S", false, false, false},  // somebody practises
      {{}, kRmc + ",A", true, false, false},
      {{"GPGGA,120000,5430.0000,N,01015.0000,E,8,08,0.9,10.0,M,,,,"}, kRmc, false, false, false},
      // That was another one on the same cable.
      {{"GPGGA,120000,5430.0000,N,01015.0000,E,8,08,0.9,10.0,M,,,,"},
       kRmc + ",A",
       true,
       false,
       false},
      {{"GPRMC,,V,,,,,,,150608,,,N", "GPGSA,A,1,,,,,,,,,,,,,,,"}, kRmc, true, false, false},
      {{"GPGSA,A,1,,,,,,,,,,,,,,,", "GPRMC,,V,,,,,,,150608,,,N"}, kRmc, true, false, false},
      {{"GPRMC,115958,A,5430.0,N,01015.0,E,5,90,150608,,",
        "GPRMC,115959,A,5430.0,N,01015.0,E,5,90,150608,,",
        "GPRMC,115959,A,5430.002,N,01015.0,E,5,90,150608,,",
        "GPGGA,115959,5430.002,N,01015.0,E,2,08,0.9,10.0,M,,,,"},
       kRmc,
       true,
       false,
       false},
      // Gateways put the sentences of one receiver together from different moments.
      {{"GPRMC,115958,A,5430.0,N,01015.0,E,5,90,150608,,",
        "GPRMC,115959,A,5430.0,N,01015.0,E,5,90,150608,,",
        "GPGGA,115958.8,5430.002,N,01015.0,E,2,08,0.9,10.0,M,,,,"},
       kRmc,
       true,
       false,
       true},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.before.empty() ? c.rmc : c.before.back());
    tNmeaReceiver receiver;
    for (const auto& fields : c.before) {
      const std::string sentence = Wire(fields);
      receiver.Hear(ClassifyNmeaSentence(sentence), sentence, 0);
    }
    const auto report = receiver.Hear(tSentenceKind::Rmc, Wire(c.rmc), 5999);
    EXPECT_EQ(report->fix.valid, c.valid);
    EXPECT_EQ(report->fix.is3D, c.is3D);
    EXPECT_EQ(report->fix.differential, c.differential);
    const std::string next = "GPRMC,120001,A,5430.0,N,01015.0,E,5,90,150608,,";
    const auto later = receiver.Hear(tSentenceKind::Rmc, Wire(next), 6000);
    ASSERT_TRUE(later);
    EXPECT_TRUE(later->fix.valid && !later->fix.is3D && !later->fix.differential) << "forgotten";
  }
  EXPECT_TRUE(Report({kRmc}).fix.hasMotion);
  EXPECT_FALSE(Report({kRmc, "GPRMC,120001,A,5430.0000,N,01015.0000,E,,,150608,,"}).fix.hasMotion);
  // Above the sea, whatever the sentence says of the ellipsoid.
  EXPECT_NEAR(Report({gga, kRmc}).fix.altitudeFt, 32.8084, 1e-4);
}

std::string Gsv(const std::string& talker, int total, int number, int inView, int firstPrn) {
  std::string text = talker + "GSV," + std::to_string(total) + ',' + std::to_string(number) + ',' +
                     std::to_string(inView);
  for (int prn = firstPrn; prn < firstPrn + 4; ++prn) {
    text += ',' + std::to_string(prn) + ",45,090,40";
  }
  return text;
}

TEST(GpsNmea, ShowsTheBestOfASkyFullOfSatellites) {
  const auto status =
      Report({"GNGSA,A,3,01,16,,,,,,,,,,,2.5,1.3,2.1,1", "GNGSA,A,3,70,,,,,,,,,,,,2.5,1.3,2.1,2",
              "GNGSA,A,3,03,,,,,,,,,,,,2.5,1.3,2.1,3", Gsv("GP", 5, 1, 20, 1),
              Gsv("GP", 5, 2, 20, 5), Gsv("GP", 5, 3, 20, 9), Gsv("GP", 5, 4, 20, 13),
              Gsv("GP", 5, 5, 20, 17), Gsv("GL", 2, 1, 8, 65), Gsv("GL", 2, 2, 8, 69),
              Gsv("GA", 1, 1, 4, 1), kRmc})
          .satellites;
  EXPECT_EQ(status.count, kMostSatellites);
  std::vector<int> used, others;
  for (const auto& channel : status.channels) (channel.used ? used : others).push_back(channel.prn);
  EXPECT_THAT(used, testing::ElementsAre(1, 16, 70, 303)) << "Galileo counts from 1 as well";
  EXPECT_THAT(others, testing::ElementsAre(2, 3, 4, 5, 6, 7, 8, 9));
}

TEST(GpsNmea, ShowsASatelliteOfTwoBandsOnce) {
  const std::pair<std::string, std::string> cases[] = {
      {"GPGSV,1,1,01,10,24,284,34,1", "GPGSV,1,1,01,10,24,284,,6"},
      {"GPGSV,1,1,01,10,,,34,1", "GPGSV,1,1,01,10,24,284,20,6"},
      {"GPGSV,2,1,02,10,24,284,20", "GPGSV,2,2,02,10,24,284,34"},
      {"GPGSV,2,1,02,10,24,284,20", "GPGSV,2,2,02,10,,,34,8"}};
  for (const auto& [first, second] : cases) {
    const auto status = Report({first, second, kRmc}).satellites;
    EXPECT_EQ(status.count, 1) << first;
    EXPECT_EQ(status.channels[0].signal, 34) << first;
    EXPECT_NEAR(status.satellites[0].azimuth * kDegreesPerRadian, 284, 0.01) << first;
  }
}

TEST(GpsNmea, ShowsNoHalfOfASky) {
  const auto half = Report({Gsv("GP", 3, 1, 12, 1), Gsv("GP", 3, 2, 12, 5), kRmc}).satellites;
  EXPECT_EQ(half.count, 0);
  const auto extra = Report({"PVMXE,5.5,46,30,180,38,Build: 7", Gsv("GP", 1, 1, 4, 1), kRmc});
  EXPECT_EQ(extra.satellites.count, 5);
  EXPECT_EQ(extra.satellites.satellites[4].prn, 46);
  EXPECT_EQ(extra.positionError, 5.5);
  EXPECT_EQ(extra.receiverText, "Build: 7");
}

TEST(GpsNmea, TellsEachMomentOnce) {
  tNmeaReceiver receiver;
  const auto hear = [&](const std::string& time, const std::string& date, const char* minutes) {
    return receiver.Hear(tSentenceKind::Rmc,
                         Wire("GPRMC," + time + ",A,54" + minutes + ",N,01015.0,E,5,90," + date),
                         0);
  };
  const auto utc = [](const auto& report) { return report.value().utc.ToSeconds(); };
  EXPECT_EQ(utc(hear("", "150608", "30.0")), 0) << "no midnight";
  // Some tell only the minute. A boat at anchor is where she was.
  const std::int32_t noon = utc(hear("120000", "150608", "30.0"));
  EXPECT_GT(noon, 0);
  EXPECT_EQ(utc(hear("120000", "150608", "30.0")), 0);
  EXPECT_EQ(utc(hear("120100", "150608", "30.0")), noon + 60);
}

TEST(GpsNmea, ListensToOneOfSeveralOnACable) {
  const struct {
    std::vector<std::string> said;  // four a second: letters, time and status
    std::string taken;
  } cases[] = {
      {{"GP235958A", "AI235958A", "GP235959A", "AI235959A", "GP000000A", "AI000000A"}, "+++-+-"},
      {{"GP120001A", "II120001A", "GP120002A", "II120001A", "GP120003A", "II120002A"}, "+++-+-"},
      {{"GP120001.00A", "GP120001.20A", "GN120001.20A", "GN120001.40A", "GP120002.00A"}, "++--+"},
      {{"GP120001A", "GN120002A", "GP120003A", "GN120004A"}, "++++"},  // one alone
      {{"GP120017V", "GP120018V", "GP120001A", "GN120002A"}, "++++"},  // its clock was wrong
      {{"GP120001A", "GP120001A", "GP120001A", "GP120001A"}, "++++"},  // its clock stands still
      {{"GP120001A", "GP120002A", "AI120002V", "GP120003A", "AI120004V", "GP120004A"}, "++-+-+"},
      {{"GP120001V", "GP120001A", "GP120002V", "GP120002A", "GP120003V", "GP120003A"}, "++++-+"},
      {{"GPV", "AI120001A", "GPV", "AI120002A", "GPV", "AI120003A"}, "++++-+"},
      {{"GP120001A", "GP120002V", "AI120002A", "GP120003V", "AI120003A", "GP120004A"}, "+++-+-"},
  };
  for (const auto& [said, taken] : cases) {
    tNmeaReceiver receiver;
    std::string heard;
    for (std::int64_t nowMs = 0; const std::string& each : said) {
      const std::string time = each.substr(2, each.size() - 3);
      const std::string rmc = each.substr(0, 2) + "RMC," + time + ',' + each.back() +
                              ",5430.0,N,01015.0,E,5,90,150608,,";
      heard += receiver.Hear(tSentenceKind::Rmc, Wire(rmc), nowMs += 250) ? '+' : '-';
    }
    EXPECT_EQ(heard, taken) << said[2];
  }
}

TEST(GpsNmea, AGatewayThatRepeatsAMomentKeepsItsCorrections) {
  tNmeaReceiver receiver;
  for (int half = 1; half < 40; ++half) {
    const std::string said = std::to_string(120000 + half / 2);
    const auto report =
        receiver.Hear(tSentenceKind::Rmc,
                      Wire("GPRMC," + said + ",A,5430.0,N,01015.0,E,5,90,150608,,"), half * 500);
    EXPECT_TRUE(half == 1 || !report || report->fix.differential) << half;
    receiver.Hear(tSentenceKind::Gga,
                  Wire("GPGGA," + said + ",5430.01,N,01015.0,E,2,08,0.9,10.0,M,,,,"), half * 500);
  }
}

class GpsPorts : public tGpsBench {
 protected:
  void Hear(int port, const std::string& fields) {
    cables.at(static_cast<std::size_t>(port)).Send(Wire(fields));
    bench::Wait(300);
  }
};

TEST_F(GpsPorts, TakePositionsWhereTheUserWantsIt) {
  tSerialPortSettings news, gps1, gps2;
  news.port1.nmeaIn = true;
  gps1 = ReceiverOnPort1();
  gps2.port2.nmeaIn = true;
  const struct {
    tSerialPortSettings ports;
    int port;
    bool isTaken;
  } cases[] = {{{}, 0, true},   {news, 0, true}, {news, 1, false},
               {gps1, 1, true}, {gps2, 2, true}, {gps2, 1, false}};
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    UsePorts(c.ports);
    bench::Wait(7000);
    heard = {};
    Hear(c.port, kRmc);
    EXPECT_EQ(GPS().IsReceiverDataPresent(), c.isTaken);
  }
}

TEST_F(GpsPorts, TakeTurnsOnlyWhenAPositionIsLost) {
  tSerialPortSettings ports = ReceiverOnPort1();
  ports.port2.nmeaIn = true;
  UsePorts(ports);
  int second = 10;
  const auto latitude = [&](std::initializer_list<std::pair<int, const char*>> said,
                            int times = 5) {
    for (int i = 0; i < times; ++i) {
      const std::string start = "GPRMC,1200" + std::to_string(second++);
      for (const auto& [port, text] : said) Hear(port, start + text + "N,01015.0,E,0,0,150608,,");
    }
    return std::lround(heard.fixes.back().latitude * kDegreesPerRadian * 600);
  };
  EXPECT_EQ(latitude({{1, ",A,5430.0,"}, {2, ",A,5430.1,"}}), 32700);
  EXPECT_EQ(latitude({{1, ",V,5430.0,"}, {2, ",A,5430.1,"}}, 1), 32700)
      << "a single one is missing";
  EXPECT_EQ(latitude({{1, ",V,5430.0,"}, {2, ",A,5430.1,"}}), 32701);
  EXPECT_EQ(latitude({{1, ",A,5430.0,"}, {2, ",A,5430.1,"}}), 32701) << "it goes on by this one";
  bench::Wait(3000);
  EXPECT_EQ(latitude({{1, ",A,5430.0,"}}), 32700) << "that one is silent";
}

TEST_F(GpsPorts, LetADeadPositionDie) {
  tSerialPortSettings ports = ReceiverOnPort1();
  ports.port2.nmeaIn = ports.port2.nmeaOut = true;
  UsePorts(ports);
  // The unit at the other end says again whatever it hears.
  const auto pass = [&](int seconds) {
    for (int i = 0; i < seconds; ++i) {
      bench::Wait(1000);
      cables[2].Send(cables[2].TakeReceived());
    }
  };
  for (int second = 10; second < 20; ++second) {
    const std::string time = std::to_string(second);
    Hear(1, "GPRMC,1200" + time + ",A,5430." + time + "345,N,01015.0,E,5.0,90.0,150608,,");
    pass(1);
  }
  EXPECT_TRUE(PresentNow().nav.fix.valid);
  EXPECT_TRUE(std::ranges::is_sorted(heard.fixes, {}, &tGpsFix::latitude)) << "nor does it go back";
  pass(20);
  EXPECT_FALSE(PresentNow().nav.fix.valid);
}

TEST_F(GpsPorts, BringWaypointsAndCalls) {
  tSerialPortSettings ports;
  ports.port2.nmeaIn = true;
  UsePorts(ports);
  const tDataStorageProxy store;
  // Plotters repeat what they have.
  for (const std::string east : {"15.0014", "15.0014", "15.00"}) {
    Hear(2, "GPWPL,5430.0000,N,010" + east + ",E,BUOY");
  }
  Hear(2, "GPWPL,5431.0000,N,01015.0000,E,BUOY");
  EXPECT_EQ(store->GetWaypointCount(), 2);

  // The expansion may get lost: the call is there without it.
  Hear(2, "CDDSC,12,3601234560,12,05,00,1423108312,1902,,,S,E");
  ASSERT_EQ(store->GetWaypointCount(), 3);
  const auto call = [&] { return store->GetWaypoint(store->GetWaypointAt(2)).value(); };
  ASSERT_EQ(call().name, "360123456");
  const tMercatorPoint rough = call().position;
  Hear(2, "CDDSE,1,1,A,3601234560,00,45894494");
  EXPECT_EQ(store->GetWaypointCount(), 3);
  EXPECT_NE(call().position, rough);

  for (int repeated = 0; repeated < 3; ++repeated) {
    Hear(2, "CDDSC,12,3601234620,12,05,00,1423108312,1902,,,S,");
  }
  EXPECT_EQ(store->GetWaypointCount(), 4);
}

TEST_F(GpsPorts, MoveAVesselThatCallsAgain) {
  tSerialPortSettings ports;
  ports.port2.nmeaIn = true;
  UsePorts(ports);
  const tDataStorageProxy store;
  // As an older unit stored it, with the speed that came behind the call.
  tWaypoint vessel;
  vessel.name = "3601234560";
  vessel.comment = "Sinking\nVessel Speed:  003 Knots";
  vessel.symbol = tWaypoint::kDistressSymbol;
  int id = kNoItem;
  bench::Run([&] {
    store->AddWaypoint(vessel, id);
    Navigator().GoToWaypoint(id);
    Navigator().GoToPosition({}, "Harbour");
    Navigator().GoToWaypoint(id);
  });
  const auto now = [&] { return store->GetWaypoint(id).value(); };
  const auto isFollowed = [&] {
    const auto recent = kRecentDestinations.Load().finds;
    return kNavDestination.Load().legTo == tLatLon(now().position) && recent.size() == 2 &&
           recent[0] == tRecentFind{now().name, now().position};
  };

  Hear(2, "CDDSC,12,3601234560,12,05,00,1423108312,1902,,,S,");
  EXPECT_EQ(now().name, "360123456");
  EXPECT_EQ(now().comment, vessel.comment);
  EXPECT_TRUE(isFollowed());
  const tMercatorPoint first = now().position;

  // Another display tells neither need nor speed.
  tWaypoint shared;
  shared.name = now().name;
  shared.symbol = tWaypoint::kDistressSymbol;
  shared.position = {first.y + 5000, first.x};
  bench::Run([&] { TellGps<tSharedWaypointMail>(shared); });
  EXPECT_EQ(now().position, shared.position);
  EXPECT_EQ(now().comment, vessel.comment);
  EXPECT_TRUE(isFollowed());

  Hear(2, "CDDSC,12,3601234560,12,01,00,1423108312,1902,,,S,");
  EXPECT_EQ(store->GetWaypointCount(), 2) << "in another need";

  // Who has no time for more presses the button alone.
  Hear(2, "CDDSC,12,3601234700,12,07,00,1423108312,1902,,,S,");
  const auto last = [&] { return store->GetWaypoint(store->GetWaypointAt(2)).value(); };
  EXPECT_EQ(last().comment, "Undesignated distress");
  for (const char* nature : {"05", "07"}) {
    Hear(2, std::string("CDDSC,12,3601234700,12,") + nature + ",00,1423208312,1902,,,S,");
    EXPECT_EQ(last().comment, "Sinking");
  }
  EXPECT_EQ(store->GetWaypointCount(), 3);
  Hear(2, "CDDSC,20,3601234700,00,21,26,1423308312,1903,,,B,");
  EXPECT_EQ(store->GetWaypointCount(), 4) << "she tells only where she is";
  const tMercatorPoint before = last().position;
  Hear(2, "CDDSC,12,3601234700,12,07,00,1423408312,1902,,,S,");
  EXPECT_NE(last().position, before) << "it is her mark of distress that moves";
  EXPECT_EQ(store->GetWaypointCount(), 4);
  bench::Run([] { Navigator().StopNavigation(); });
}

TEST_F(GpsPorts, LeaveAVesselWhereSheCalledFromLast) {
  tSerialPortSettings ports;
  ports.port2.nmeaIn = true;
  UsePorts(ports);
  const tDataStorageProxy store;
  const auto vessel = [&] { return store->GetWaypoint(store->GetWaypointAt(0)); };
  const struct {
    const char* call;
    bool isNews;
  } cases[] = {
      {"CDDSC,20,3601234700,00,21,26,1423108312,1930,,,B,", true},
      {"CDDSC,16,0022191000,12,12,07,1423208312,1902,3601234700,05,S,", true},  // needs help now
      {"CDDSC,12,3601234700,12,05,00,1423308312,1915,,,S,E", true},
      {"CDDSC,16,0022191000,12,12,07,1423208312,1902,3601234700,05,S,E", false},
      {"CDDSE,1,1,A,3601234700,00,45894494", false},
      {"CDDSC,16,0022191000,12,12,07,1423308312,1902,3601234700,05,S,E", false},  // a mile off
      {"CDDSE,1,1,A,3601234700,00,45894494", false},
      {"CDDSC,16,0022191000,12,12,07,1423408312,1914,3601234700,05,S,", true},
      {"CDDSC,12,3601234700,12,05,00,1423508312,1800,,,S,", true},  // by her own clock
  };
  for (const auto& c : cases) {
    const auto before = vessel();
    Hear(2, c.call);
    EXPECT_EQ(vessel() != before, c.isNews) << c.call;
    EXPECT_EQ(store->GetWaypointCount(), 1) << c.call;
  }
}

TEST_F(GpsPorts, KnowWhereAVesselIsWhoeverTellsOfHer) {
  tSerialPortSettings ports;
  ports.port2.nmeaIn = true;
  UsePorts(ports);
  // She has called from A, and then from B: with the last digit of her need, or "p", her place alone.
  // "r" is a coast station that passes this on, "d" another display. Her own calls alone are exact.
  const char* const cases[] = {"rA dA rB", "dA rA rB", "5B rA dA", "rA dB rA", "dB rA",
                               "pB rA",    "5A 5B dA", "7B rA",    "1B rA",    "5A rA 5B"};
  int number = 360123400;
  for (const std::string steps : cases) {
    const std::string vessel = std::to_string(++number);
    tMercatorPoint last;
    for (std::size_t i = 0; i < steps.size(); i += 3) {
      const char who = steps[i];
      const bool isFirst = steps[i + 1] == 'A';
      const tDateTime called(GPS().Utc() - (isFirst ? 1200 : 600));
      char when[32];
      std::snprintf(when, sizeof when, "%s,%02d%02d,", isFirst ? "1423108312" : "1423308312",
                    called.hour, called.minute);
      std::string sentence = "CDDSC,12," + vessel + "0,12,0" + who + ",00," + when + ",,S,E";
      if (who == 'p') sentence = "CDDSC,20," + vessel + "0,00,21,26," + when + ",,B,";
      if (who == 'r') sentence = "CDDSC,16,0022191000,12,12,07," + (when + vessel) + "0,05,S,";
      tDscCall call;
      const bool isExact = DecodeDscCall(call, Wire(sentence), called) == tDscResult::MoreFollows;
      const std::string expansion = "CDDSE,1,1,A," + vessel + "0,00,45894494";
      if (isExact) DecodeDscExpansion(call, Wire(expansion));
      if (who == 'd') ++call.waypoint.position.y;  // the network rounds otherwise
      if (!isFirst) last = call.waypoint.position;
      if (who != 'd') {
        Hear(2, sentence);
        if (isExact) Hear(2, expansion);
        continue;
      }
      call.waypoint.comment.Clear();
      call.waypoint.time = GPS().Utc();
      bench::Run([&] { TellGps<tSharedWaypointMail>(call.waypoint); });
    }
    bool isSinking = false;
    const tDataStorageProxy store;
    for (int i = 0; i < store->GetWaypointCount(); ++i) {
      const auto stored = store->GetWaypoint(store->GetWaypointAt(i));
      if (stored->name != vessel) continue;
      EXPECT_EQ(stored->position, last) << steps;
      isSinking |= stored->comment == "Sinking";
    }
    EXPECT_TRUE(isSinking) << steps;
  }
}

TEST_F(GpsPorts, BringAVesselAsSoonAsThereIsRoom) {
  tSerialPortSettings ports;
  ports.port2.nmeaIn = true;
  UsePorts(ports);
  const tDataStorageProxy store;
  const auto isThere = [&](const tString& name) {
    for (int i = 0; i < store->GetWaypointCount(); ++i) {
      if (store->GetWaypoint(store->GetWaypointAt(i))->name == name) return true;
    }
    return false;
  };
  int id = kNoItem;
  bench::Run([&] {
    while (store->GetWaypointCount() < store->GetWaypointLimit()) store->AddWaypoint({}, id);
  });
  Hear(2, "CDDSC,12,3601234560,12,05,00,1423108312,1902,,,S,");
  EXPECT_FALSE(isThere("360123456"));
  bench::Run([&] { store->DeleteWaypoint(id); });
  bench::Wait(3000);
  EXPECT_TRUE(isThere("360123456"));
}

TEST_F(GpsPorts, BringCallsToOtherDisplaysOnceAndExactly) {
  tSerialPortSettings ports;
  ports.port2.nmeaIn = true;
  UsePorts(ports);
  std::vector<tMercatorPoint> told;
  GPS().received.calls.Listen([&](const tWaypoint& call) { told.push_back(call.position); });
  const std::string call = "CDDSC,12,3601234630,12,05,00,1423108312,1902,,,S,E";
  for (int repeated = 0; repeated < 3; ++repeated) {
    Hear(2, call);
    Hear(2, "CDDSE,1,1,A,3601234630,00,45894494");
  }
  Hear(2, call);  // its expansion gets lost
  bench::Wait(7000);
  const tDataStorageProxy store;
  ASSERT_EQ(told.size(), 1U);
  EXPECT_EQ(told[0], store->GetWaypoint(store->GetWaypointAt(0))->position);

  Hear(2, "CDDSC,12,3601234630,12,05,00,1423208312,1902,,,S,E");  // she drifts
  bench::Wait(7000);
  EXPECT_EQ(told.size(), 2U);

  // A friend who tells where she is, and then needs help there.
  Hear(2, "CDDSC,20,3601234710,00,21,26,1423108312,1902,,,B,");
  Hear(2, "CDDSC,12,3601234710,12,05,00,1423108312,1902,,,S,");
  EXPECT_EQ(told.size(), 4U);
  GPS().received.calls.Forget();
}

TEST_F(GpsPorts, BringTheHeading) {
  tSerialPortSettings ports;
  ports.port1.nmeaIn = true;
  UsePorts(ports);
  Hear(1, "HCHDG,98.3,2.0,E,,");
  const tDataIdent heading{.datatype = kHeadingData};
  const tDataValue* value = OwnSensors().compass.values.Find(heading);
  ASSERT_TRUE(value);
  EXPECT_NEAR(value->value * kDegreesPerRadian, 100.3, 1e-9);
  Hear(1, "IIHDG,104.0,,,,");
  EXPECT_NEAR(value->value * kDegreesPerRadian, 100.3, 1e-9) << "the first of two compasses";
  bench::Wait(4000);
  Hear(1, "HCHDG,,,,,");
  EXPECT_FALSE(value->IsValid());
}

TEST_F(GpsPorts, LeaveOtherDevicesOfTheNetworkAlone) {
  tDeviceIdent device(tDeviceClass::Gps);
  device.name.serialWord = 77;
  bench::Run([&] {
    GPS().SetGpsSource(device);
    device.devicetype = 10;
    GPS().SetGpsSource(device);
    EXPECT_EQ(GPS().GetGpsSource().devicetype, 0) << "no receiver";
    const auto report = Report({kRmc});
    const tMailAddress gps = tComponentServer::Lookup(tComponent::Gps).address;
    Post<tNetworkPositionMail>(gps, report, 78);
    EXPECT_TRUE(heard.fixes.empty() || !heard.fixes.back().receiverPresent);
    Post<tNetworkPositionMail>(gps, report, 77);
  });
  EXPECT_TRUE(heard.fixes.back().receiverPresent);
}

}  // namespace

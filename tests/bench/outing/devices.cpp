// What an outing plugs into the unit.

#include "bench/outing/lap.h"
#include "bench/outing/outing.h"
#include "core/nmea_checksum.h"
#include "kernel/tick.h"
#include "nav/nmea0183/output.h"

namespace {

constexpr int kReceiverPort = 0, kScannerPort = 1;

/** Its waves make every turn differ from the one before, in every quarter. */
tSeascape Sea() {
  return {{{0, 0}, 0},
          {{{-700, 900}, 75, 19, 14}, {{-1100, -600}, 200, 12, 70}, {{300, 500}, 0, 0, 4}},
          {{{700, 1500}, {550, 600}, {800, -100}, {650, -1200}, {2500, -900}, {2500, 1500}}},
          1};
}

}  // namespace

tOuting::tOuting(tPlugs& plugs, std::function<void(int ms)> wait)
    : plugs(plugs),
      wait(std::move(wait)),
      bus(plugs.bus),
      scanner({.warmUpSeconds = 1, .turnsInLoop = 2}, Sea()) {
  AddTickDuty(CanPoll, 10, [this](int ms) { Tick(ms); });
}

void tOuting::Tick(int ms) {
  bus.Talk();
  RunScanner(ms);
  if ((msOfSecond += ms) < 1000) return;
  msOfSecond -= 1000;
  SendFix();
}

void tOuting::SendFix() {
  const tPositionReport report = bus.gps = lap::ReportAt(second++);
  tNmeaOutput news;
  news.nav.fix = report.fix;
  news.utc = report.utc;
  news.satellites = report.satellites;
  tSerialCable& cable = plugs.serial[kReceiverPort];
  cable.TakeReceived();
  if (cable.Rates().empty()) return;
  for (const std::uint32_t kind : {kSendGga, kSendGsa, kSendGsv, kSendRmc}) {
    for (std::string sentence : BuildSentences(kind, news)) {
      NmeaAppendChecksum(sentence);
      cable.Send(sentence);
    }
  }
}

void tOuting::RunScanner(int ms) {
  tSerialCable& cable = plugs.serial[kScannerPort];
  const std::string heard = cable.TakeReceived();
  const bool ratesMatch = !cable.Rates().empty() && cable.Rates().back() == scanner.Baud();
  if (ratesMatch) scanner.Hear(heard);
  const std::string said = scanner.Run(ms);
  if (ratesMatch) cable.Send(said);
}

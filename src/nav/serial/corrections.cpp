#include "nav/serial/corrections.h"

#include <utility>

#include "core/kernel_lock.h"
#include "host/clock.h"
#include "nav/nmea0183/receiver_commands.h"
#include "nav/serial/tell_gps.h"
#include "nav/serial/write_text.h"

namespace {

constexpr int kSilenceMs = 5000;

std::int64_t NowMs() { return host::TheClock().Milliseconds(); }

}  // namespace

tDifferentialMode tCorrections::Source() const {
  tKernelLock lock;
  return source;
}

void tCorrections::Apply(const tBeaconSettings& wanted) {
  tKernelLock lock;
  settings = wanted;
  needsTuning = true;
}

void tCorrections::TuneAgain() {
  tKernelLock lock;
  needsTuning = true;
}

tSerialPorts::tReceiver tCorrections::Reader() {
  return [this, reader = tBeaconReader()](std::span<const std::uint8_t> bytes) mutable {
    reader.Feed(bytes,
                {.corrections = [this](auto corrections) { OnCorrections(corrections); },
                 .status = [this](auto& status, bool isStation) { OnStatus(status, isStation); }});
  };
}

void tCorrections::OnCorrections(std::span<const std::uint8_t> bytes) {
  satellitesFromMs = NowMs() + kSilenceMs;
  relay.Add(bytes);
  Relay();
}

void tCorrections::OnStatus(const tBeaconStatus& status, bool isStation) {
  hasAnswered = true;
  if (isStation) needsTuning = !IsTuned(status, settings);
  TellGps<tBeaconMail>(status);
}

void tCorrections::Relay() {
  const std::int64_t now = NowMs();
  if (!relay.IsDue(now)) return;
  if (receiver.IsNmea()) {
    receiver.Send(relay.TakeSentence(now));
  } else {
    receiver.Send(relay.TakeMessage(now));
  }
}

void tCorrections::OnSecond(const tSerialPortSettings& ports) {
  tKernelLock lock;
  Relay();
  // In its binary protocol the GPS service tells it.
  if (receiver.IsNmea()) ChooseSource(ports.port1.HasBeacon() || ports.port2.HasBeacon());

  const auto talk = [this](int port, const tSerialPortUse& use) {
    if (use.beaconBinary) WriteText(port, BinaryBeaconCommands(settings, needsTuning));
    if (use.beaconPslib) WriteText(port, PslibBeaconCommands(settings, needsTuning));
    return use.HasBeacon();
  };
  const bool isFirstTold = talk(1, ports.port1);
  const bool isSecondTold = talk(2, ports.port2);
  if (isFirstTold || isSecondTold) needsTuning = false;
}

void tCorrections::ChooseSource(bool hasBeacon) {
  const bool isHeard = std::exchange(hasAnswered, false) && hasBeacon;
  if (!isHeard && NowMs() < satellitesFromMs) return;
  satellitesFromMs = NowMs() + kSilenceMs;
  source = isHeard ? tDifferentialMode::Beacon : tDifferentialMode::Satellite;
  receiver.Send(NmeaCommand("PSRF109", {static_cast<int>(source), -1}));
}

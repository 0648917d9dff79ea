#include "nav/serial/serial_server.h"

#include <mutex>
#include <utility>
#include <vector>

#include "core/kernel_lock.h"
#include "core/nmea_checksum.h"
#include "host/clock.h"
#include "kernel/host/device_model.h"
#include "kernel/server.h"
#include "kernel/start.h"
#include "nav/serial/loopback_test.h"
#include "nav/serial/sentence_framer.h"
#include "nav/serial/tell_gps.h"
#include "nav/serial/write_text.h"
#include "services/eventgen/event_generator.h"
#include "services/pclink/pc_frame.h"
#include "services/pclink/pc_link.h"
#include "ui/shell/software_version.h"
#include "ui/toolkit/system.h"

namespace {

constexpr int kSecondMs = 1000;

/** What a port with instruments hears: sentences for the GPS service, or for the built-in receiver
 *  while they are joined. */
tSerialPorts::tReceiver SentenceReader(int port, tReceiverLink& receiver) {
  return [port, &receiver,
          framer = tSentenceFramer()](std::span<const std::uint8_t> bytes) mutable {
    if (receiver.BridgedPort() == port) {
      tSerialPorts::Write(tReceiverLink::kPort, bytes);
      return;
    }
    framer.Feed(
        bytes, [port](std::string sentence) { TellGps<tSentenceMail>(std::move(sentence), port); });
  };
}

}  // namespace

tSerialServer& SerialServer() {
  static auto& server = *new tSerialServer;
  return server;
}

void tSerialServer::SendNmeaSentence(std::string sentence) {
  NmeaAppendChecksum(sentence);
  const tSerialPortSettings at = PortsAtWork();
  if (at.port1.nmeaOut) WriteText(1, sentence);
  if (at.port2.nmeaOut) WriteText(2, sentence);
}

void tSerialServer::SendRadarData(std::span<const std::uint8_t> bytes) {
  if (bytes.empty()) return;
  const tSerialPortSettings at = PortsAtWork();
  if (at.port1.radar) tSerialPorts::Write(1, bytes);
  if (at.port2.radar) tSerialPorts::Write(2, bytes);
}

void tSerialServer::SendDataBlock(std::span<const std::uint8_t> block) {
  if (!block.empty()) tSerialPorts::Write(1, MakePcFrame(kPcUserDataGet, block));
}

bool tSerialServer::SendVersionSentence(const std::string& text) {
  constexpr std::size_t kLongest = 99;
  constexpr int kStartingMs = 5000;
  const std::string sentence = "$Version v" + std::to_string(kSoftwareVersion.major) +
                               std::to_string(kSoftwareVersion.minor) + "-" + kBuildLabel + "," +
                               GetProgramBaseName() + "," + text + "\r\n";
  return sentence.size() <= kLongest && WriteText(1, sentence) &&
         host::TheClock().Milliseconds() >= kStartingMs;
}

void tSerialServer::SetNmeaOutputHold(bool on) {
  tKernelLock lock;
  nmeaOutputHold = on;
}

void tSerialServer::SetPassThrough(bool on, int port) {
  receiver.Bridge(on ? std::optional(port) : std::nullopt);
}

bool tSerialServer::TestPort(int port) {
  std::lock_guard guard(mutex);
  port == tReceiverLink::kPort ? receiver.Close() : tSerialPorts::Close(port);
  const bool passes = PassesLoopback(port);
  OpenPorts(ports);
  return passes;
}

void tSerialServer::ApplyPortSettings(const tSerialPortSettings& given) {
  tSerialPortSettings wanted = given;
  wanted.Mend();
  newPortSettings.Tell(wanted);
  std::lock_guard guard(mutex);
  OpenPorts(wanted);
}

void tSerialServer::ApplyBeaconSettings(const tBeaconSettings& given) {
  tBeaconSettings wanted = given;
  wanted.Mend();
  corrections.Apply(wanted);
}

void tSerialServer::OpenPorts(const tSerialPortSettings& wanted) {
  {
    tKernelLock lock;
    ports = wanted;
  }
  bool isAnyOpen = PlaceReceiver(wanted);
  isAnyOpen |= OpenUserPort(1, wanted.port1, wanted.port1GpsIn);
  isAnyOpen |= OpenUserPort(2, wanted.port2, false);
  corrections.TuneAgain();
  SetTicking(isAnyOpen);
}

/** Another receiver takes the place of the built-in one, and gives it back. True when its port was
 *  opened. */
bool tSerialServer::PlaceReceiver(const tSerialPortSettings& wanted) {
  constexpr int kBaud = 4800;
  const bool isReplaced = wanted.HasExternalGps() && TestMode() != tTestMode::Test;
  if (receiver.BridgedPort()) {
    receiver.Open(kBaudTable[wanted.port1.baudIndex]);
  } else if (isReplaced || GetModelGpsOption() != tGpsOption::BuiltIn) {
    receiver.Close();
  } else if (!receiver.IsOpen()) {
    receiver.Open(kBaud);
  } else {
    return false;  // its speed is a matter between the GPS service and the receiver
  }
  return receiver.IsOpen();
}

bool tSerialServer::OpenUserPort(int port, const tSerialPortUse& use, bool takesPositions) {
  if (IsLent(port)) return false;
  if (receiver.BridgedPort() != port) tSerialPorts::Close(port);
  tSerialPorts::tReceiver reader;
  if (use.HasBeacon() && !takesPositions) {
    reader = corrections.Reader();
  } else if (use.nmeaOut || use.nmeaIn || takesPositions) {
    reader = SentenceReader(port, receiver);
  } else if (use.radar && !use.xmRadio) {
    reader = [this](std::span<const std::uint8_t> bytes) { radarData.Tell(bytes); };
  }
  if (reader) tSerialPorts::Open(port, kBaudTable[use.baudIndex], reader);
  return reader != nullptr;
}

void tSerialServer::SetTicking(bool on) {
  if (std::exchange(isTicking, on) == on) return;
  const tMailAddress own = tComponentServer::Lookup(tComponent::SerialServer).address;
  on ? System().StartPeriodicTimer(kSecondMs, own) : System().StopPeriodicTimer(kSecondMs, own);
}

bool tSerialServer::IsLent(int port) const {
  tKernelLock lock;
  return (port == 1 && nmeaOutputHold) || PcLink().HasPort(port);
}

tSerialPortSettings tSerialServer::PortsAtWork() const {
  tKernelLock lock;
  const auto isAway = [this](int port) { return IsLent(port) || receiver.BridgedPort() == port; };
  tSerialPortSettings at = ports;
  if (isAway(1)) at.port1 = {.baudIndex = ports.port1.baudIndex};
  if (isAway(2)) at.port2 = {.baudIndex = ports.port2.baudIndex};
  return at;
}

void tSerialServer::OnSecond() { corrections.OnSecond(PortsAtWork()); }

void StartSerialServer() {
  StartServer(tComponent::SerialServer, [](const tRef<tMessage>& message) {
    if (message->service == tPeriodMessage::kService && message->code == tPeriodMessage::kCode) {
      SerialServer().OnSecond();
    }
  });
  SerialServer().PlaceReceiver({});
}

void StartSerial() {
  WhenSaved<tSerialPortSettings>([](auto& ports) { SerialServer().ApplyPortSettings(ports); });
  WhenSaved<tBeaconSettings>([](auto& beacon) { SerialServer().ApplyBeaconSettings(beacon); });

  tStartUp& startUp = EventGenerator().startUp;
  const std::vector services{tComponent::DataStorage, tComponent::SerialServer};
  startUp.Add({tStartUpStep::Settings, services, {}, [] {
                 SerialServer().ApplyBeaconSettings(kBeaconSettings.Load());
                 // A workshop's receiver on port 1 stands in until the unit is switched off.
                 tSerialPortSettings ports = kSerialPortSettings.Load();
                 ports.port1GpsIn = false;
                 kSerialPortSettings.Save(ports);  // which opens them
               }});
  // Those that stand on the ports, such as the radar, wait for this step.
  startUp.Add({tStartUpStep::Serial, services, {tStartUpStep::Settings}, [] {}});
}

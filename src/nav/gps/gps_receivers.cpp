#include <cmath>
#include <mutex>

#include "host/clock.h"
#include "nav/gps/gps.h"
#include "nav/serial/serial_server.h"
#include "services/eventgen/event_generator.h"
#include "services/sensors/own_sensors.h"
#include "services/sensors/sonar_member.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/system_event.h"

/** What the GPS service makes of the words of receivers. */

namespace {

/** Where a position comes from that has no serial port: the chosen receiver on the network, or another
 *  device there that stands in for the chosen one. */
constexpr int kNetwork = 3, kStandIn = 4;

/** Corrections count as silent when nobody has spoken of them for so long. */
constexpr int kCorrectionsMs = 2000;

void TakeHeading(std::string_view sentence) {
  auto heading = tDataValue::Of(DataIdent(kHeadingData), ReadSentence<tHdg>(sentence).Heading());
  heading.isMagnetic = true;
  heading.teller = sentence[1] << 8 | sentence[2];
  {
    std::lock_guard guard(EventGenerator().mutex);
    OwnSensors().compass.values.Refresh(heading);
  }
  EventGenerator().PostEvent(kBusDataEvent);
}

}  // namespace

void tGPS::InitializeReceiver(const tReceiverHint& hint) {
  std::lock_guard guard(mutex);
  if (fix.valid) return;
  receiver.SendHint(hint);
  fix = {.receiverPresent = fix.receiverPresent};
  fix.SetPosition(hint.position);
  fix.altitudeFt = hint.altitudeFt;
  positionError = 0;
}

void tGPS::StartAutoSearch() {
  std::lock_guard guard(mutex);
  receiver.SendSearch(fix.Position(), fix.altitudeFt);
}

void tGPS::OnReceiverData() {
  constexpr int kHoldMs = 6000;
  constexpr int kFixesBeforeSimulation = 2;
  const bool isNew = !hasData.exchange(true);
  if (isNew && kDemoModeSetting.Load().on) kDemoModeSetting.Save({false});
  SonarMember().ComeAboard();

  std::lock_guard guard(mutex);
  dataUntilMs = host::TheClock().Milliseconds() + kHoldMs;
  if (isNew) {
    StopSimulator();
    fixesBeforeSimulation = kFixesBeforeSimulation;
  } else if (fixesBeforeSimulation > 0) {
    --fixesBeforeSimulation;
  }
}

/** Once a second: looks for the unit's own receiver, and says so while none is heard. */
void tGPS::CheckReceiver() {
  receiver.Seek();
  if (host::TheClock().Milliseconds() < dataUntilMs) return;
  if (hasData.exchange(false)) {
    fixesBeforeSimulation = 0;
    satellites.count = 0;
    satellites.channels = {};
    satellites.used = 0;
    TellSatellites();
  }
  fix.receiverPresent = false;
  if (simulator.IsSailing()) return;
  fix.valid = fix.is3D = fix.differential = false;
  fix.differentialMode = tDifferentialMode::None;
  TellFix(fix);
}

// ---- the built-in receiver's own protocol

void tGPS::OnReceiverMessage(const tReceiverMessage& message) {
  std::unique_lock lock(mutex);
  receiver.OnHeard();
  receiver.Configure(isPinning, ports);
  switch (message.id) {
    case kSolutionMessage:
      lock.unlock();
      if (const auto solution = ReadSolution(message)) OnSolution(*solution);
      break;
    case kChannelsMessage:
      if (ReadChannels(message, satellites)) TellSatellites();
      break;
    case kSkyMessage:
      ReadSky(message, satellites);
      break;
    case kCorrectionsMessage:
      if (const auto said = ReadCorrections(message)) {
        areCorrectionsRefused = said->areRefused;
        corrections.referenceStation = said->referenceStation;
        corrections.age = said->age;
        TellCorrections();
      }
      break;
  }
}

void tGPS::OnSolution(const tReceiverSolution& solution) {
  constexpr double kMetresPerDilution = 8;
  if (!Counts(0, solution.fix.valid)) return;
  OnReceiverData();
  std::lock_guard guard(mutex);
  if (solution.isValid) clock.OnReceiverTime(solution.utc, solution.isEstimate);
  areCorrectionsUsed = solution.fix.differential;
  fix.valid = solution.fix.valid;
  if (fix.valid) {
    const std::int64_t now = host::TheClock().Milliseconds();
    fix = solution.fix;
    fix.utc = clock.Utc();
    filter.Steady(fix, now);
    filter.AddRates(fix, now);
    positionError = solution.positionError;
    if (!fix.differential) {
      positionError = std::hypot(positionError, satellites.dilution.hdop * kMetresPerDilution);
    }
  }
  fix.receiverPresent = true;
  if (!simulator.IsSailing()) Broadcast(fix, positionError);
}

// ---- NMEA 0183 and NMEA 2000

void tGPS::OnSentence(std::string_view sentence, int port) {
  const tSentenceKind kind = ClassifyNmeaSentence(sentence);
  if (kind == tSentenceKind::Unknown) return;
  const tSerialPortSettings at = [this] {
    std::lock_guard guard(mutex);
    return ports;
  }();
  if (at.TakesNewsFrom(port)) {
    if (kind == tSentenceKind::Hdg) TakeHeading(sentence);
    received.Take(kind, sentence, tDateTime(Utc()));
  }
  if (kind > tSentenceKind::Mxe || !at.TakesPositionsFrom(port)) return;
  if (port == tReceiverLink::kPort) receiver.OnHeard();
  auto& talker = talkers.at(static_cast<std::size_t>(port));
  const auto report = talker.Hear(kind, sentence, host::TheClock().Milliseconds());
  if (report && !IsEcho(*report, port)) OnReport(*report, port);
}

bool tGPS::IsEcho(const tPositionReport& report, int port) const {
  std::lock_guard guard(mutex);
  return filter.IsEcho(report.fix, port, host::TheClock().Milliseconds());
}

void tGPS::SetGpsSource(const tDeviceIdent& device) {
  if (device.devicetype != kGpsDevice) return;
  kGpsSource.Save({device});
  kGpsSource.Commit();
  SetSubstituteGpsSource(device);
  std::lock_guard guard(mutex);
  heardSource = kStandIn;  // the one before makes room at once
}

void tGPS::OnNetworkPosition(const tNetworkPositionMail& mail) {
  const tDeviceIdent device = GetGpsSource();
  if (mail.device != device.name.UniqueNumber()) return;
  const bool isChosen = ChosenGpsSource().name.IsSameDevice(device.name);
  OnReport(mail.report, isChosen ? kNetwork : kStandIn);
}

/** One receiver at a time: between two, the boat would leap from aerial to aerial every second. The one
 *  that is chosen on the network comes first, and another takes over when the one before has no
 *  position. */
bool tGPS::Counts(int speaker, bool hasPosition) {
  constexpr int kPatienceMs = 3000;
  const std::int64_t now = host::TheClock().Milliseconds();
  std::lock_guard guard(mutex);
  const bool hasOther = speaker != heardSource && now < heardSourceUntilMs;
  const bool comesFirst = speaker == kNetwork || heardSource == kStandIn;
  if (hasOther && !(comesFirst && hasPosition)) {
    const bool isOwnBack = speaker == kStandIn && heardSource < kNetwork;
    if (isOwnBack) source = tDeviceIdent(tDeviceClass::Gps);
    return false;
  }
  heardSource = speaker;
  if (hasPosition) heardSourceUntilMs = now + kPatienceMs;
  return true;
}

bool tGPS::HasPosition() const {
  std::lock_guard guard(mutex);
  return host::TheClock().Milliseconds() < heardSourceUntilMs;
}

std::int32_t tGPS::LastPositionUtc() const {
  std::lock_guard guard(mutex);
  return filter.LastUtc();
}

void tGPS::OnReport(const tPositionReport& report, int source) {
  if (!Counts(source, report.fix.valid)) return;
  OnReceiverData();
  const std::int64_t now = host::TheClock().Milliseconds();
  std::lock_guard guard(mutex);
  if (report.fix.valid) {
    clock.OnReceiverTime(report.utc);
    fix = report.fix;
    if (fix.utc == 0) fix.utc = clock.Utc();
    if (fix.differential) fix.differentialMode = SerialServer().corrections.Source();
    filter.AddRates(fix, now);
    filter.Steady(fix, now);
  } else {
    fix.valid = fix.differential = false;
    fix.differentialMode = tDifferentialMode::None;
  }
  fix.receiverPresent = true;
  positionError = report.positionError;
  if (!simulator.IsSailing()) Broadcast(fix, positionError);

  if (report.fix.differential) correctionsUntilMs = now + kCorrectionsMs - report.correctionAge;
  areCorrectionsUsed = report.fix.differential;
  areCorrectionsRefused = false;
  corrections.age = report.correctionAge;
  corrections.referenceStation = report.referenceStation;
  TellCorrections();
  satellites = report.satellites;
  TellSatellites();
}

// ---- corrections

void tGPS::OnBeacon(const tBeaconStatus& status) {
  std::lock_guard guard(mutex);
  correctionsUntilMs = host::TheClock().Milliseconds() + kCorrectionsMs;
  corrections.beacon = status;
  corrections.hasBeacon = true;
  TellCorrections();
}

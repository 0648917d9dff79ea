#include "radar/link/radar_link.h"

#include <algorithm>
#include <string>

#include "core/lengths.h"
#include "core/trace.h"
#include "services/alarms/alarm_id.h"

using namespace scanner;
using enum tRadarState;

namespace {

constexpr int kModuleAnswerMs = 1000;
constexpr int kBaudPauseMs = 200;  // the scanner's own change of rate
constexpr int kKeepAliveMs = 10'000;
constexpr int kSilenceMs = 60'000;
constexpr int kPictureMs = 5000;   // a quarter comes every 0.6 s
constexpr int kObeyMs = 3000;      // then the last picture has come through
constexpr int kBrokenOffMs = 500;  // no pause inside a frame is that long
constexpr int kWipingSpokes = 720;

// A scanner wakes at the first rate and is led to the second when it is warm.
constexpr int kFirstBaud = 115200, kWorkingBaud = 460800;
constexpr int kModuleBaud = 230400;  // on the unit's side, always
constexpr std::uint8_t kWorkingBaudCode = 0x33;

std::string Version(int major, int minor, int revision) {
  return std::to_string(major) + "." + std::to_string(minor) + "." + std::to_string(revision);
}

const char* ErrorName(std::uint8_t code) {
  constexpr std::pair<char, const char*> kErrors[] = {
      {'A', "azimuth"}, {'R', "RAM"}, {'S', "SHF"}, {'T', "PRF"}, {'r', "ROM"}, {'s', "system"}};
  for (const auto& [letter, name] : kErrors) {
    if (letter == code) return name;
  }
  return "unknown";
}

}  // namespace

// ---- what the unit asks for

void tRadarLink::Resume(int baud) { hasModule = baud == kModuleBaud; }

void tRadarLink::RequestPowerOn() {
  if (!IsOff()) return;
  LookForModuleAgain();
  AskForPower(kModuleAnswerMs);
}

/** A scanner may still run, unheard since its line was cut or the unit lost its power. An "off" leads it
 *  back to the rate at which it wakes, while the unit waits. */
void tRadarLink::AskForPower(int waitMs) {
  SetScannerBaud(kWorkingBaud);
  Send(kModulePowerOff, {kOff});
  if (hasModule) Send(kModuleVersion, {kOn, kOn, kOn});
  powerOnMs = nowMs + waitMs;
}

void tRadarLink::PowerOn() {
  DbgPrintf("PowerOn: %s", hasModule ? "Interface Module" : "Direct");
  if (hasModule) SendModuleBaud(kFirstBaud);
  Send(kModulePowerOff, {kOff});  // one that is on already would not say so
  Send(kModulePowerOn, {kOn});
  keepAliveMs = nowMs;  // asked while it wakes, it would pass for one that was never off
}

void tRadarLink::PowerOff() {
  Rest();
  powerOnMs = workingBaudMs = std::nullopt;
  if (hasModule) SendModuleBaud(kFirstBaud);
  Send(kModulePowerOff, {kOff});
  if (!hasModule) status.state = Off;
}

void tRadarLink::HangUp() {
  PowerOff();
  status.state = Off;
}

/** Whoever works at the antenna trusts an "Off". A scanner that is heard all the same has missed the
 *  command: its line was cut, or the unit has lost its power. */
void tRadarLink::KeepOff() {
  if (IsOff() && !powerOnMs) PowerOff();
}

void tRadarLink::Rest() {
  DropImage();
  transmitOrder = kOff;
  if (!restMs) restMs = nowMs;
}

void tRadarLink::StartTransmit() {
  DbgPrintf("Beginning Radar Tx");
  status.state = Transmitting;
  restMs.reset();
  pictureMs = nowMs;
  SendSettings();  // the line may have been cut while they were chosen
  transmitOrder = kOn;
  Send(kTransmit, {kOn});
}

void tRadarLink::StopTransmit() {
  DbgPrintf("Ending Radar Tx");
  Rest();
  Send(kTransmit, {kOff});
}

void tRadarLink::RefreshStatus() {
  static_cast<tScannerIdentity&>(status) = {};
  SendQueries();
}

tScannerStatus tRadarLink::Status() const {
  tScannerStatus now = status;
  if (!hasModule) now.moduleVersion = now.moduleBuild = "n/a";
  return now;
}

// ---- the picture

void tRadarLink::DropImage() {
  image.Clear();
  isImageValid = false;
  isWiped = true;
}

/** What has come until now may still show the old range, the old place or the last trip. A range that
 *  is not answered yet may never have reached the scanner. */
void tRadarLink::BeginImage() {
  DropImage();
  isImageValid = openRanges == 0;
  if (!status.isBlind) pictureMs = nowMs;  // an answer alone shows nothing
}

void tRadarLink::OnTransmitting() {
  status.state = Transmitting;
  restMs.reset();
  BeginImage();
}

/** A scanner that has not heard the order to rest sends on, and whoever is near its antenna has to
 *  know. */
void tRadarLink::OnFrame(tBytes frame) {
  heardMs = nowMs;
  const bool isFirst = nowMs - std::exchange(frameMs, nowMs) > kObeyMs;
  if (restMs && isFirst) restMs = nowMs;
  if (restMs && nowMs - *restMs > kObeyMs) OnTransmitting();
  KeepOff();
  image.Decode(frame, hasModule);
  if (isImageValid || status.isBlind) pictureMs = nowMs;
  // What was set while the line was cut has not reached the scanner.
  if (std::exchange(status.isBlind, false)) SendSettings();
}

/** An old picture would pass for the sea around the boat, and so would an empty one. */
void tRadarLink::WatchPicture() {
  const bool isLate = status.state == Transmitting && nowMs - pictureMs > kPictureMs;
  if (isLate && !status.isBlind) DropImage();
  status.isBlind = isLate;
}

tScannerImage* tRadarLink::Image() {
  return isImageValid && status.state == Transmitting ? &image : nullptr;
}

tByteArray tRadarLink::NextSpoke(int degrees) {
  if (Image()) {
    blankSpokes = kWipingSpokes;
    return image.Spoke(degrees, range.offsetX, range.offsetY);
  }
  if (blankSpokes == 0) return {};
  --blankSpokes;
  return tByteArray(tScannerImage::kRadius);
}

// ---- what the scanner says

void tRadarLink::Receive(tBytes bytes) {
  status.bytesReceived += bytes.size();
  byteMs = nowMs;
  framer.Append(bytes);
  Dispatch();
}

void tRadarLink::Dispatch() {
  while (const auto found = framer.Next(hasModule)) {
    if (found->front() == kFrameOpens) {
      OnFrame(*found);
    } else if (found->front() != kReplyLead) {
      OnStatus(*found);
    } else if (!OnModuleReply(*found)) {
      OnReply(*found);
    }
  }
}

/** These are no sign of life: a module answers whatever has become of its scanner. */
bool tRadarLink::OnModuleReply(tBytes message) {
  switch (message[1]) {
    case kModuleRs232:
      DbgPrintf("RIM: RS232 Confirmed");
      return true;
    case kModuleRs422:
      DbgPrintf("RIM: RS422 Confirmed");
      return true;
    case kModulePowerOff:
      DbgPrintf("RIM: PowerOff Confirmed");
      status.state = Off;
      return true;
    case kModuleVersion: {
      if (std::exchange(powerOnMs, std::nullopt)) PowerOn();
      const std::string version = Version(message[2], message[3], message[4]);
      status.moduleVersion = version.c_str();
      DbgPrintf("RIM Version: %s", version.c_str());
      return true;
    }
    case kModuleBuild: {
      std::string build(message.begin() + 2, std::find(message.begin() + 2, message.end() - 1, 0));
      std::ranges::replace_if(
          build, [](unsigned char c) { return c < ' ' || c > '~'; }, '?');
      DbgPrintf("RIM Build: %s", build.c_str());
      if (!build.empty()) status.moduleBuild = build.c_str();
      return true;
    }
  }
  return false;
}

void tRadarLink::OnReply(tBytes message) {
  switch ((message[1] & 0xF0) == kRange ? std::uint8_t{kRange} : message[1]) {
    case kRange:
      DbgPrintf("ACK: Range: %f", ((message[1] & 0x0F) << 16 | message[2] << 8 | message[3]) /
                                      kMetresPerNauticalMile);
      openRanges = std::max(openRanges - 1, 0);
      BeginImage();
      break;
    case kBaudRequest:
      DbgPrintf("Confirming Radar Baud");
      workingBaudMs = nowMs + kBaudPauseMs;
      break;
    case kBaudConfirm:
      DbgPrintf("Radar Baud Confirmed");
      break;
    case kSoftware: {
      const std::string version = Version(message[2] >> 4, message[2] & 15, message[3] >> 4);
      status.softwareVersion = version.c_str();
      status.serialNumber = (message[3] & 15) << 16 | message[5] << 8 | message[4];
      DbgPrintf("SoftwareVersion: %s", version.c_str());
      DbgPrintf("CustomerID: %d", status.serialNumber);
      break;
    }
    case kModel:
      status.model = tScannerModel::OfCode(message[2]);
      DbgPrintf("Model: %s", status.model.name);
      break;
    case kTransmit:
      OnTransmitReply(message[2]);
      break;
    case kKeepAlive:
      status.isAlive = true;
      KeepOff();
      break;
    case kModulePowerOn:
      DbgPrintf("RIM: PowerOn Confirmed");
      break;
    default:
      return;
  }
  heardMs = nowMs;
}

void tRadarLink::OnTransmitReply(std::uint8_t code) {
  if (code != kOn && code != kOff) return DbgPrintf("Tx: bad data");
  DbgPrintf("Tx: %s", code == kOn ? "on" : "off");
  if (code == kOn) return OnTransmitting();
  Rest();
  status.state = Standby;
}

void tRadarLink::OnStatus(tBytes message) {
  bool isKnown = true;
  switch (message[1]) {
    case kWarmUp:
      if (!IsOff()) OnWarmUp(message[2]);
      break;
    case kError:
      DbgPrintf("Radar %s error", ErrorName(message[2]));
      Fail(kRadarFaultAlarm, Off);
      break;
    case kPowerStatus:
      DbgPrintf("Radar turning on");
      status.state = TurningOn;
      workingBaudMs.reset();
      SendConfiguration();
      break;
    case kModel:
      break;
    default:
      DbgPrintf("Unknown CMD: %02X", message[1]);
      isKnown = false;
  }
  tByteArray echo(message.begin(), message.end());
  echo[0] = kReplyLead;
  Write(echo);
  if (isKnown) heardMs = nowMs;
}

void tRadarLink::OnWarmUp(int seconds) {
  const bool isWarm = seconds == kOn;
  status.warmUpSeconds = isWarm ? 0 : seconds;
  status.state = isWarm ? Standby : WarmingUp;
  warmUpMs = 0;
  if (isWarm) Send(kBaudRequest, {kWorkingBaudCode});
}

// ---- time

void tRadarLink::Tick(int elapsedMs) {
  nowMs += elapsedMs;
  if (nowMs - byteMs > kBrokenOffMs) {
    framer.StopWaiting();
    Dispatch();
  }
  Supervise(elapsedMs);
  WatchPicture();
  if (powerOnMs && nowMs > *powerOnMs) DoWithoutModule();
  if (withoutModuleMs && nowMs - *withoutModuleMs > kSilenceMs) LookForModuleAgain();
  if (workingBaudMs && nowMs > *workingBaudMs) {
    workingBaudMs.reset();
    SetScannerBaud(kWorkingBaud);
    Send(kBaudConfirm, {kOn});
  }
  if (nowMs - keepAliveMs > kKeepAliveMs) {
    keepAliveMs = nowMs;
    if (hasModule) Send(kModuleKeepAlive, {kOn});
    Send(kKeepAlive, {kOn});
    // The last order, or its answer, may have been lost.
    if (status.isBlind) Send(kTransmit, {transmitOrder});
  }
}

void tRadarLink::Supervise(int elapsedMs) {
  if (status.state == WarmingUp && (warmUpMs += elapsedMs) >= 1000) {
    warmUpMs = 0;
    status.warmUpSeconds = std::max(status.warmUpSeconds - 1, 0);
  }
  if (IsOff()) return;
  if (nowMs - heardMs <= kSilenceMs) {
    status.isAlive = true;
  } else if (std::exchange(status.isAlive, false)) {
    DbgPrintf("Radar Comm. Failure!");
    Fail(kRadarLostAlarm, Lost);
  }
}

void tRadarLink::Fail(int alarm, tRadarState state) {
  port.RaiseAlarm(alarm);
  PowerOff();
  status.state = state;
}

void tRadarLink::DoWithoutModule() {
  DbgPrintf("Radar Power On Timeout");
  powerOnMs.reset();
  if (!IsOff()) return;  // it is on, and the line is right as it is
  if (hasModule || heardMs == 0) withoutModuleMs = nowMs;
  if (std::exchange(hasModule, false)) return AskForPower(kBaudPauseMs);
  SetScannerBaud(kFirstBaud);
  PowerOn();
  // One that does not come on may be on since before its line was cut.
  if (!withoutModuleMs) workingBaudMs = nowMs + kSilenceMs;
}

/** A module that was without power is as silent as none, and hears only its own rate. */
void tRadarLink::LookForModuleAgain() {
  const auto since = std::exchange(withoutModuleMs, std::nullopt);
  if (!since || heardMs >= *since) return;
  hasModule = true;
  port.SetBaudRate(kModuleBaud);
}

void tRadarLink::SetScannerBaud(int baud) {
  DbgPrintf("%sRadar Baud = %d", hasModule ? "RIM: " : "", baud);
  hasModule ? SendModuleBaud(baud) : port.SetBaudRate(baud);
}

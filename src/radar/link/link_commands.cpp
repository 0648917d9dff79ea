#include "core/trace.h"
#include "radar/link/radar_link.h"

using namespace scanner;

namespace {

constexpr int High(int word) { return word >> 8; }

/** In 1024ths of a turn. */
int AngleWord(int degrees) { return FoldedDegrees(degrees) * 1024 / 360; }

/** Pixels of the image, with the sign in a bit of its own. */
int OffsetWord(int percent) {
  constexpr int kNegative = 0x1000;
  const int pixels = tScannerImage::kRadius * percent / 100;
  return pixels < 0 ? -pixels | kNegative : pixels;
}

/** 0x00, 0x11 and so on to 0x99. */
int LevelCode(int level) { return std::clamp(level, 0, 9) * 0x11; }

}  // namespace

void tRadarLink::Write(tBytes message) {
  status.bytesSent += message.size();
  port.Send(message);
}

/** Of each number the lowest byte goes. */
void tRadarLink::Send(std::uint8_t command, std::initializer_list<int> data) {
  const bool isSecond =
      command == kGainLevel || command == kSeaClutterLevel || command == kSoftware;
  tByteArray message{isSecond ? kSecondLead : kCommandLead, command};
  for (const int byte : data) message.push_back(static_cast<std::uint8_t>(byte));
  message.push_back(kMessageEnd);
  Write(message);
}

void tRadarLink::SendModuleBaud(int baud) {
  constexpr int kDataBits = 8;
  Send(kModuleRs422, {baud, baud >> 8, baud >> 16, baud >> 24, kDataBits, 0, 0});
}

void tRadarLink::SendQueries() {
  if (hasModule) {
    Send(kModuleVersion, {kOn, kOn, kOn});
    Send(kModuleBuild, {0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF});
  }
  Send(kModel, {0xFF});
  Send(kModel, {0x01});
  Send(kSoftware, {kOn, kOn, kOn, kOn});
}

void tRadarLink::SendConfiguration() {
  SendQueries();
  Send(kImageWidth, {High(kImageSide), kImageSide});
  Send(kImageHeight, {High(kImageSide), kImageSide});
  Send(kImageOn, {kOn});
  SendSettings();
}

void tRadarLink::SendSettings() {
  openRanges = 0;  // answers that are missing until now were lost
  SendRange();
  SendOffset();
  SendLevels();
  SendInstallation();
}

void tRadarLink::SetLevels(const tRadarLevels& to) {
  levels = to;
  SendLevels();
}

void tRadarLink::SendLevels() {
  Send(kGainLevel, {levels.of[kGain]});
  Send(kSeaClutterLevel, {levels.of[kSeaClutter]});
  Send(kRainClutterLevel, {LevelCode(levels.of[kRainClutter])});
  Send(kInterferenceLevel, {LevelCode(levels.of[kInterference])});
  Send(kMainBangLevel, {levels.of[kMainBang]});
  Send(kTriggerDelayLevel, {levels.of[kTriggerDelay]});
}

void tRadarLink::SetRange(const tRadarRange& to) {
  const tRadarRange before = std::exchange(range, to);
  const bool isMoved = to.offsetX != before.offsetX || to.offsetY != before.offsetY;
  if (isMoved) SendOffset();
  // Only a range is sure to be answered, and the answer tells where the new pictures begin.
  if (isMoved || to.nauticalMiles != before.nauticalMiles) SendRange();
}

void tRadarLink::SendRange() {
  constexpr double kMetresPerMile = 1851.9999999943;
  DropImage();
  DbgPrintf("Setting Range: %f", range.nauticalMiles);
  const auto metres = static_cast<int>(range.nauticalMiles * kMetresPerMile);
  ++openRanges;
  Send(static_cast<std::uint8_t>(kRange | metres >> 16), {High(metres), metres});
}

void tRadarLink::SendOffset() {
  const int x = OffsetWord(-range.offsetX), y = OffsetWord(range.offsetY);
  Send(kOffsetX, {High(x), x});
  Send(kOffsetY, {High(y), y});
}

void tRadarLink::SetInstallation(const tRadarInstallation& to) {
  installation = to;
  SendInstallation();
  const int park = FoldedDegrees(to.parkedAt);
  Send(kAntennaPark, {High(park), park});
}

void tRadarLink::SendInstallation() {
  const int alignment = AngleWord(installation.alignment);
  Send(kAlignment, {High(alignment), alignment});
  // The scanner counts from its own mark, the user from the bow.
  const int from = AngleWord(installation.silentFrom - installation.alignment);
  const int to = AngleWord(installation.silentTo - installation.alignment);
  Send(kTransmitOffZone, {High(from), from, High(to), to});
  Send(kEchoExpansion, {installation.echoExpansion ? kOn : kOff});
  const int seconds = installation.trailSeconds;
  seconds < 60 ? Send(kTrailSeconds, {seconds}) : Send(kTrailMinutes, {seconds / 60});
}

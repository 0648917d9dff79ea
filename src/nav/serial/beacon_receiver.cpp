#include "nav/serial/beacon_receiver.h"

#include <algorithm>

#include "core/geo/rounding.h"
#include "core/nmea_checksum.h"
#include "nav/nmea0183/line.h"

namespace {

/** Bits a second by the index that settings and receivers use. */
constexpr int kBitRates[] = {25, 50, 100, 200};

/** Both a question and the first byte of its answer. */
constexpr std::uint8_t kStation = 0xC1;
constexpr std::uint8_t kReception = 0xC5;
constexpr std::uint8_t kFirstBitRate = 0xD4;
constexpr std::uint8_t kSetFrequency = 0xCE;

constexpr bool IsCorrection(std::uint8_t byte) { return byte < 0xC0; }

/** Numbers come in two bytes of six bits. */
int Value(std::uint8_t high, std::uint8_t low) { return (high & 0x3F) << 6 | (low & 0x3F); }

int TenthsOf(float kHz) { return RoundFloatToInt32(kHz * 10); }

}  // namespace

void tBeaconReader::Feed(std::span<const std::uint8_t> bytes, const tTakers& takers) {
  while (!bytes.empty()) {
    const auto end = std::ranges::find_if_not(bytes, IsCorrection);
    const auto run = static_cast<std::size_t>(end - bytes.begin());
    if (run > 0) {
      message.clear();
      takers.corrections(bytes.first(run));
      bytes = bytes.subspan(run);
    } else {
      FeedStatus(bytes.front(), takers);
      bytes = bytes.subspan(1);
    }
  }
}

void tBeaconReader::FeedStatus(std::uint8_t byte, const tTakers& takers) {
  if (message.empty() && byte != kStation && byte != kReception) return;
  message.push_back(byte);
  const bool isStation = message[0] == kStation;
  if (message.size() < (isStation ? 7 : 4)) return;
  const int value = Value(message[1], message[2]);
  const int third = message[3];
  message.clear();
  if (isStation) {
    const int bitRateIndex = third - kFirstBitRate;
    if (bitRateIndex < 0 || bitRateIndex >= std::ssize(kBitRates)) return;
    status.frequencyKHz = static_cast<float>(value) / 10;
    status.bitRateIndex = bitRateIndex;
  } else {
    status.signalStrength = value;
    status.signalToNoise = third & 0x3F;
  }
  takers.status(status, isStation);
}

bool IsTuned(const tBeaconStatus& status, const tBeaconSettings& settings) {
  return status.bitRateIndex == settings.beaconBitRateIndex &&
         TenthsOf(status.frequencyKHz) == TenthsOf(settings.beaconFrequencyKHz);
}

std::string BinaryBeaconCommands(const tBeaconSettings& settings, bool tune) {
  std::string commands;
  const auto add = [&](int byte) { commands += static_cast<char>(byte); };
  add(kStation);
  add(kReception);
  if (!tune) return commands;
  const int tenths = TenthsOf(settings.beaconFrequencyKHz);
  add(kFirstBitRate + settings.beaconBitRateIndex);
  add(kSetFrequency);
  add(0xC0 | (tenths >> 6 & 0x3F));
  add(0xC0 | (tenths & 0x3F));
  return commands;
}

std::string PslibBeaconCommands(const tBeaconSettings& settings, bool tune) {
  std::string commands;
  const auto add = [&](const tNmeaLine& line) {
    std::string sentence = line.Sentence();
    NmeaAppendChecksum(sentence);
    commands += sentence;
  };
  if (settings.beaconAutoTune) {
    add(tNmeaLine("PSLIB").Integer(0).Integer(0));
  } else if (tune) {
    add(tNmeaLine("PSLIB")
            .Decimal(settings.beaconFrequencyKHz, 1, 999)
            .Integer(kBitRates[settings.beaconBitRateIndex]));
  }
  for (const char question : {'J', 'K'}) add(tNmeaLine("PSLIB").Empty(2).Letter(question));
  return commands;
}

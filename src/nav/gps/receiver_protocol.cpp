#include "nav/gps/receiver_protocol.h"

#include "core/geo/angle.h"
#include "core/geo/rounding.h"
#include "nav/gps/position_report.h"

namespace {

constexpr double kFeetPerCentimetre = kFeetPerMetre / 100;
constexpr double kKnotsPerCentimetreASecond = 0.01943844492446589;
/** Positions count in hundred-millionths of a radian. */
constexpr double kPositionUnit = 1e-8;

constexpr std::size_t kSolutionWords = 49;
constexpr std::size_t kSatelliteWords = 45;
constexpr std::size_t kCorrectionWords = 19;
/** Three words for each satellite from here on. */
constexpr std::size_t kFirstSatellite = 9;

bool Bit(std::uint16_t word, int bit) { return (word >> bit & 1) != 0; }

/** Numbers of two words have the lower half first. */
std::uint32_t Long(const tReceiverMessage& message, std::size_t word) {
  return message.words[word] | std::uint32_t{message.words[word + 1]} << 16;
}
std::int32_t SignedLong(const tReceiverMessage& message, std::size_t word) {
  return static_cast<std::int32_t>(Long(message, word));
}
void PutLong(tReceiverMessage& message, std::size_t word, double value) {
  const auto bits = static_cast<std::uint32_t>(TruncateToInt32(value));
  message.words[word] = static_cast<std::uint16_t>(bits);
  message.words[word + 1] = static_cast<std::uint16_t>(bits >> 16);
}

tReceiverMessage Command(int id, std::size_t words) {
  return {.id = static_cast<std::int16_t>(id), .words = std::vector<std::uint16_t>(words)};
}

}  // namespace

std::optional<tReceiverSolution> ReadSolution(const tReceiverMessage& message) {
  if (message.words.size() != kSolutionWords) return std::nullopt;
  const auto& word = message.words;
  const std::uint16_t flags = word[5];

  tReceiverSolution solution;
  solution.isValid = word[4] == 0;
  solution.isEstimate = Bit(flags, 3);
  solution.positionError = Long(message, 34) * 0.01;
  tDateTime& utc = solution.utc;
  utc.day = word[13];
  utc.month = word[14];
  utc.year = word[15];
  utc.hour = word[16];
  utc.minute = word[17];
  utc.second = word[18];

  tGpsFix& fix = solution.fix;
  fix.receiverPresent = fix.nativeSolution = true;
  fix.valid = solution.isValid && !solution.isEstimate;
  fix.is3D = !Bit(flags, 1);
  fix.differential = Bit(flags, 2);
  if (fix.differential) fix.differentialMode = tDifferentialMode::Beacon;
  fix.latitude = SignedLong(message, 21) * kPositionUnit;
  fix.longitude = SignedLong(message, 23) * kPositionUnit;
  // The receiver measures from the ellipsoid, people from the sea.
  const auto geoid = static_cast<std::int16_t>(word[27]);
  fix.altitudeFt = (static_cast<double>(SignedLong(message, 25)) - geoid) * kFeetPerCentimetre;
  fix.speedKnots = Long(message, 28) * kKnotsPerCentimetreASecond;
  fix.course = word[30] * 0.001;
  return solution;
}

bool ReadChannels(const tReceiverMessage& message, tSatelliteStatus& status) {
  if (message.words.size() != kSatelliteWords) return false;
  status.used = 0;
  auto word = message.words.begin() + kFirstSatellite;
  for (tGpsChannel& channel : status.channels) {
    channel = {.measured = Bit(word[0], 2),
               .used = Bit(word[0], 0),
               .differential = Bit(word[0], 3),
               .prn = static_cast<std::int16_t>(word[1]),
               .signal = static_cast<std::int16_t>(word[2])};
    word += 3;
  }
  return true;
}

bool ReadSky(const tReceiverMessage& message, tSatelliteStatus& status) {
  if (message.words.size() != kSatelliteWords) return false;
  const auto dilution = [&](std::size_t word) {
    return static_cast<float>(message.words[word] * 0.01);
  };
  status.dilution = {dilution(3), dilution(4), dilution(5), dilution(6), dilution(7)};
  const int count = message.words[8];
  status.count = count <= kMostSatellites ? count : 0;
  auto word = message.words.begin() + kFirstSatellite;
  for (tGpsSatellite& satellite : status.satellites) {
    const auto angle = [](std::uint16_t word) { return static_cast<std::int16_t>(word) * 0.0001; };
    satellite = {static_cast<std::int16_t>(word[0]), angle(word[1]), angle(word[2])};
    word += 3;
  }
  return true;
}

std::optional<tReceiverCorrections> ReadCorrections(const tReceiverMessage& message) {
  if (message.words.size() != kCorrectionWords) return std::nullopt;
  return tReceiverCorrections{Bit(message.words[3], 0), message.words[4], message.words[5]};
}

tReceiverMessage HintCommand(const tReceiverHint& hint) {
  tReceiverMessage command = Command(1200, 21);
  command.words[1] = hint.isSure ? 28 : 24;
  const tDateTime& utc = hint.utc;
  std::size_t word = 5;
  for (const int part : {utc.day, utc.month, utc.year, utc.hour, utc.minute, utc.second}) {
    command.words[word++] = static_cast<std::uint16_t>(part);
  }
  PutLong(command, 11, hint.position.lat / kPositionUnit);
  PutLong(command, 13, hint.position.lon / kPositionUnit);
  PutLong(command, 15, hint.altitudeFt / kFeetPerCentimetre);
  return command;
}

tReceiverMessage SearchCommand() { return Command(1216, 3); }

tReceiverMessage PinningCommand(bool on) {
  tReceiverMessage command = Command(1221, 9);
  command.words[1] = on ? 0 : 4;
  return command;
}

tReceiverMessage LimitsCommand() {
  tReceiverMessage command = Command(1217, 7);
  PutLong(command, 3, 10000);
  PutLong(command, 5, 15000);
  return command;
}

tReceiverMessage CorrectionsRequest() {
  constexpr std::uint16_t kRequest = 0x6000;
  return {.id = kCorrectionsMessage, .words = {0, 1, 0}, .flags = kRequest};
}

tReceiverMessage CorrectionSourceCommand(bool fromBeacon) {
  constexpr std::uint16_t kLongestSilence = 60;  // seconds
  return {.id = 1214,
          .words = {0, static_cast<std::uint16_t>(fromBeacon ? 2 : 1), kLongestSilence}};
}

#include "radar_log/simulated_scanner.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace {

constexpr int kHalf = 240;
constexpr int kQuarterTurnMs = 625;
constexpr char kYes = 0x11;

/** Of the commands that a unit sends. */
std::size_t DataBytes(unsigned char command) {
  if (command >= 0x20 && command <= 0x30) return 2;
  static const std::map<int, int> kLonger = {{'X', 2},  {'Y', 2}, {'x', 2},  {'y', 2},  {0xAA, 2},
                                             {0xC4, 3}, {'N', 4}, {0x9C, 4}, {0xC1, 7}, {0xC7, 8}};
  return kLonger.contains(command) ? kLonger.at(command) : 1;
}

/** How many pixels of a row the module lets through, counted from the rim of the picture. */
int InsideCircle(int row) {
  constexpr int kFirstRows[] = {16,  27,  35,  41,  47,  52,  56,  60,  64,  67,  71,  74,
                                77,  80,  83,  85,  88,  90,  93,  95,  98,  100, 102, 104,
                                106, 108, 110, 112, 114, 116, 118, 119, 121, 123, 124, 126,
                                128, 129, 131, 132, 134, 135, 137, 138, 140, 141, 142, 144,
                                145, 146, 148, 149, 150, 152, 153, 154, 155, 156, 158, 159};
  // Further in, each length from 160 on stands for so many rows.
  constexpr int kRowsOfLength[] = {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1,  1, 1, 1, 1,
                                   1, 2, 1, 1, 1, 1, 2, 1, 1, 2, 1, 1, 2, 1, 1, 2, 1,  2, 1, 2, 1,
                                   2, 1, 2, 2, 1, 2, 2, 1, 2, 2, 2, 2, 2, 2, 2, 2, 2,  2, 3, 2, 3,
                                   2, 3, 2, 3, 3, 3, 3, 4, 3, 4, 4, 4, 5, 6, 6, 8, 11, 16};
  if (row < std::ssize(kFirstRows)) return kFirstRows[row];
  int length = 160;
  for (row -= std::ssize(kFirstRows); (row -= kRowsOfLength[length - 160]) >= 0;) ++length;
  return length;
}

int SignedOffset(long long word) {
  return word < 0 ? 0 : static_cast<int>(word & 0x1000 ? -(word & 0xFFF) : word);
}

double Degrees(long long word) { return word < 0 ? 0 : (word & 0xFFFF) * 360.0 / 1024; }
double Folded(double degrees) { return degrees - 360 * std::floor(degrees / 360); }

}  // namespace

long long tSimulatedScanner::Control(unsigned char command) const {
  const auto found = controls.find(command);
  return found == controls.end() ? -1 : found->second;
}

void tSimulatedScanner::Say(char lead, unsigned char command, const std::string& data) {
  toSend += std::string{lead, static_cast<char>(command)} + data + '\r';
}

void tSimulatedScanner::Hear(const std::string& bytes) {
  heard += bytes;
  while (heard.size() >= 2) {
    const auto command = static_cast<unsigned char>(heard[1]);
    const std::size_t length = DataBytes(command) + 3;
    const bool hasLead = heard[0] == '&' || heard[0] == '$' || heard[0] == '#';
    if (hasLead && heard.size() < length) return;
    const bool isMessage = hasLead && heard[length - 1] == '\r';
    if (isMessage && heard[0] != '#') {
      const std::string data = heard.substr(2, length - 3);
      command >= 0xC0 ? ObeyAsModule(command, data) : Obey(command, data);
    }
    heard.erase(0, isMessage ? length : 1);
  }
}

void tSimulatedScanner::ObeyAsModule(unsigned char command, const std::string& data) {
  if (command == 0xC2 && state == Off) {
    state = Waking;
    dueMs = nowMs + 300;
  } else if (command == 0xC3) {
    state = Off;
    scannerBaud = 115200;
    isFast = false;
    controls.clear();
  }
  if (!kind.hasModule) return;
  if (command == 0xC1) {
    moduleBaud = 0;
    for (int i = 3; i >= 0; --i) moduleBaud = moduleBaud << 8 | static_cast<unsigned char>(data[i]);
  }
  Say('#', command,
      command == 0xC4   ? "\1\2\3"
      : command == 0xC7 ? std::string("SIM 47\0\0", 8)
                        : data);
}

void tSimulatedScanner::Obey(unsigned char command, const std::string& data) {
  if (state == Off || isDead || (kind.hasModule && moduleBaud != scannerBaud)) return;
  long long value = 0;
  for (const unsigned char byte : data) value = value << 8 | byte;
  if (std::exchange(controls[command], value) != value) loop.clear();

  if (command == 'r') return Say('#', command, {static_cast<char>(kind.model)});
  if (command == 'N') return Say('#', command, "\x21\x40\x39\x30");
  if (command >= 0x20 && command < 0x30) rangeMetres = (command & 0x0F) << 16 | value;
  if (command == 'B' && value == 0x33) nextBaud = 460800;
  if (command == 'C') isFast = scannerBaud == 460800;
  if (command == 't') {
    if (state < Standby) return;
    state = value == kYes ? Transmitting : Standby;
    quadrant = 0;
  }
  Say('#', command, data);
}

void tSimulatedScanner::Work() {
  if (state == Waking) {
    Say('&', 'p', {kYes});
    state = Warming;
    secondsToWarm = kind.warmUpSeconds;
    dueMs = nowMs + 200;
  } else if (state == Warming) {
    // 17 seconds would read as "done".
    if (secondsToWarm != kYes)
      Say('&', 'a', {secondsToWarm ? static_cast<char>(secondsToWarm) : kYes});
    if (secondsToWarm-- == 0) state = Standby;
    dueMs = nowMs + 1000;
  } else if (state == Transmitting && Control('i') == kYes && toSend.empty()) {
    toSend = NextFrame();
    dueMs = nowMs + kQuarterTurnMs;
  }
}

std::string tSimulatedScanner::NextFrame() {
  const int quarter = std::exchange(quadrant, (quadrant + 1) % 4);
  const int turn = framesSent++ / 4;
  if (kind.turnsInLoop == 0) return Frame(quarter);
  std::string& frame = loop[turn % kind.turnsInLoop * 4 + quarter];
  if (frame.empty()) frame = Frame(quarter);
  return frame;
}

std::string tSimulatedScanner::Run(int ms) {
  nowMs += ms;
  if (nextBaud && toSend.empty()) scannerBaud = std::exchange(nextBaud, 0);
  if (!isDead && nowMs >= dueMs) Work();
  const std::string sent = toSend.substr(0, static_cast<std::size_t>(Baud() / 10) * ms / 1000);
  toSend.erase(0, sent.size());
  return sent;
}

/** For a place so many pixels from the boat. */
int tSimulatedScanner::Echo(const tSeaView& view, double right, double up) const {
  const double degrees =
      Folded(std::atan2(right, up) * 180 / std::numbers::pi - Degrees(Control('0')));
  const double silentFrom = Degrees(Control(0x9C) >> 16), silentTo = Degrees(Control(0x9C));
  if (Folded(degrees - silentFrom) < Folded(silentTo - silentFrom)) return 0;

  const auto part = [&](char level) { return std::max(Control(level), 0LL) / 255.0; };
  const double metres = std::hypot(right, up) * rangeMetres / kHalf;
  const double strength =
      std::max(view.Targets(degrees, metres), view.SeaClutter(degrees, metres) * (1 - part('S')));
  return std::min(static_cast<int>(strength * (1 + part('G'))), 3);
}

std::string tSimulatedScanner::Frame(int quarter) const {
  const tSeaView view(sea, Seconds(), (Control('E') == kYes ? 4.0 : 2.0) * rangeMetres / kHalf);
  const int boatX = kHalf - SignedOffset(Control('X')), boatY = kHalf + SignedOffset(Control('Y'));
  const int right = quarter < 2 ? 2 * kHalf - 1 : kHalf - 1;
  const int top = quarter == 1 || quarter == 2 ? kHalf : 0;

  std::string square(kHalf * kHalf / 4, 0);
  for (int i = 0; i < kHalf * kHalf; ++i) {
    const int echo = Echo(view, right - i / kHalf - boatX, boatY - top - i % kHalf);
    square[i / 4] |= static_cast<char>((3 - echo) << 2 * (i % 4));
  }
  const std::string header =
      std::string("{{{{\0\0\0\0\xE0\x01\xE0\x01\2\0\1", 15) + static_cast<char>(quarter);
  if (!kind.hasModule) return header + square + std::string(4, 0) + "}}}}";

  // The module reads each byte from its top and passes on what lies in the circle.
  std::string masked(11330, 0);
  int passed = 0;
  for (int row = 0; row < kHalf; ++row) {
    const int inside = InsideCircle(quarter < 2 ? row : kHalf - 1 - row);
    const int first = row * kHalf + (top == 0 ? kHalf - inside : 0);
    for (int i = first; i < first + inside; ++i, ++passed) {
      masked[passed / 4] |=
          static_cast<char>((square[i / 4] >> (6 - 2 * (i % 4)) & 3) << (6 - 2 * (passed % 4)));
    }
  }
  return header + masked + "}}}}";
}

#pragma once

#include <array>
#include <limits>
#include <vector>

#include "core/geo/mercator.h"
#include "services/sensors/reading.h"

struct tRadarSpoke;
struct tSonarPing;

/** A recording on a card: of pings, or of the radar picture. Its owner writes what it records;
 *  whoever knows more of the boat tells it all recorders, which put it beside that:
 *
 *      for (tLogRecorder* log : LogRecorders()) log->SetDepth(depth);
 *
 *  Recorders enter themselves before the tasks start, and have locks of their own. */
class tLogRecorder {
 public:
  static constexpr int kEndless = std::numeric_limits<int>::max();

  virtual ~tLogRecorder() = default;
  /** Of the selected channel. */
  virtual void WritePing(const tSonarPing&) {}
  virtual void WriteSpoke(const tRadarSpoke&) {}
  virtual void SetDepth(const tReading& /*feet*/) {}
  virtual void SetWaterSpeed(const tReading& /*knots*/) {}
  virtual void SetTemperatures(const std::array<tReading, 3>& /*celsius*/) {}
  virtual void SetPosition(const tMercatorPoint& /*position*/, double /*knots*/, double /*course*/,
                           bool /*is3D*/, double /*feetHigh*/) {}

  /** For how long the card has room, in seconds. */
  virtual int SecondsLeft() { return kEndless; }
  /** What it writes onto the card in this drive. */
  virtual std::int64_t BytesPerSecond(int /*drive*/) { return 0; }
  /** Brings what waits in memory onto the card. */
  virtual void Flush() {}
  virtual void Stop() {}
};

std::vector<tLogRecorder*>& LogRecorders();

/** What all of them write there. */
std::int64_t LoggedBytesPerSecond(int drive);

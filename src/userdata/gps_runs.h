#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "core/byte_array.h"
#include "core/geo/mercator.h"
#include "kernel/mutex.h"

class tViewTransform;

/** A fix of a run, with what the receiver said about it. */
struct tGpsRunPoint {
  tMercatorPoint position;
  std::int32_t time = 0;  // seconds since 2000
  float speed = 0;        // knots
  float course = 0;       // degrees
  bool isStart = false;   // of a run; not stored

  bool operator==(const tGpsRunPoint&) const = default;
  void Fields(auto& record) { record.Int32(position.y, position.x, time).Float(speed, course); }
};

/** GPS runs: what the receiver says, all along a way, to look at on the map and to compare with
 * other runs over it. Each time the unit is on becomes a file "Run1.bin", "Run2.bin"... in the
 * folder "GPSData" of the card in drive A, if that folder has a file "config.bin": in it, as 32
 * bits, the milliseconds from one point to the next (1000 when it is empty). */
class tGpsRunsStore {
 public:
  /** Reads the card's runs, and begins a new one. Whenever there is another card. */
  void Load();
  /** With each valid fix; `now` counts milliseconds. `zone` is how many seconds the unit's clock is
   *  ahead of the fix's time: PCs expect a file's date to be local. */
  void Update(const tGpsRunPoint& fix, std::uint32_t now, std::int32_t zone = 0);
  /** Puts the points since the last minute on the card: before power-off. */
  void Flush();

  /** All points of all runs, the newest run last. */
  std::vector<tGpsRunPoint> GetPoints() const;
  /** The same without a copy; no point is added meanwhile. */
  void ReadPoints(const std::function<void(std::span<const tGpsRunPoint>)>& read) const;
  /** The point that lies nearest to a place of the map, at most `pixels` away in this view. */
  std::optional<tGpsRunPoint> Find(const tViewTransform& view, const tMercatorPoint& place,
                                   int pixels) const;

 private:
  mutable tMutex mutex{tLockRank::Service};  // never held while the card is busy
  std::vector<tGpsRunPoint> points;
  tByteArray unwritten;
  std::string file;  // of the run now; empty: there is none
  int intervalMs = 0;
  std::uint32_t lastStored = 0;
  std::int32_t localTime = 0;  // of the last point
  bool hasStarted = false;
};

tGpsRunsStore& GpsRuns();

#pragma once

#include <optional>

#include "radar/radar_manager.h"
#include "recordings/block_recorder.h"
#include "userdata/settings/recordings.h"

/** Writes every spoke of the scanner into a ".rlg" file, also while a log plays in its place, and a
 *  record for every fix. A depth goes into the next of those only. */
class tRadarLogRecorder : public tBlockRecorder {
 public:
  /** Whatever the scanner's own speed. */
  static constexpr int kSpokesPerSecond = 1000 / tRadarManager::kSweepMs;

  /** After each Save of the settings. */
  void Apply(tRadarLogSettings settings);

  void WriteSpoke(const tRadarSpoke& spoke) override;
  void SetDepth(const tReading& feet) override;
  void SetPosition(const tMercatorPoint& position, double knots, double course, bool is3D,
                   double feetHigh) override;

 private:
  tByteArray Header() override;
  std::int64_t OwnBytesPerSecond() const override { return blockSize * kSpokesPerSecond; }
  void SaveState(bool on, const tString& path) override;

  int blockSize = tRadarLogSettings().blockSize;
  std::optional<tReading> depth;
};

tRadarLogRecorder& RadarLogRecorder();

#pragma once

#include "recordings/block_recorder.h"
#include "sonar/logs/sonar_log_format.h"
#include "userdata/settings/recordings.h"

/** Writes the pings of the selected channel into a ".slg" file. The depth goes into every record,
 *  all other readings into the next one only. */
class tSonarLogRecorder : public tBlockRecorder {
 public:
  using tBlockRecorder::tBlockRecorder;

  /** After each Save of the settings. */
  void Apply(const tSonarLogSettings& settings);

  void WritePing(const tSonarPing& ping) override;
  void SetDepth(const tReading& feet) override;
  void SetWaterSpeed(const tReading& knots) override;
  void SetTemperatures(const std::array<tReading, 3>& celsius) override;
  void SetPosition(const tMercatorPoint& position, double knots, double course, bool is3D,
                   double feetHigh) override;

 private:
  tByteArray Header() override;
  std::int64_t OwnBytesPerSecond() const override;
  void SaveState(bool on, const tString& path) override;

  tSonarLogHeader log;
  std::int64_t beganMs = 0;
  tReading depth;
  tSonarPingHeader pending;
};

tSonarLogRecorder& SonarLogRecorder();

/** From one logged ping to the next, as the sonar runs now. */
int MsPerLoggedPing();

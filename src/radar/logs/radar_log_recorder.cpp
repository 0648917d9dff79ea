#include "radar/logs/radar_log_recorder.h"

#include <mutex>

#include "host/clock.h"
#include "kernel/host/device_model.h"
#include "nav/gps/gps.h"
#include "radar/logs/radar_log_format.h"
#include "radar/radar_manager.h"
#include "ui/shell/software_version.h"

tRadarLogRecorder& RadarLogRecorder() {
  static auto& recorder = *new tRadarLogRecorder;
  return recorder;
}

void tRadarLogRecorder::Apply(tRadarLogSettings settings) {
  std::lock_guard guard(mutex);
  settings.Mend();
  blockSize = settings.blockSize;
  depth.reset();
  Record(settings.on, settings.file);
}

tByteArray tRadarLogRecorder::Header() {
  const tScannerStatus scanner = Radar().Status();
  const std::string version = std::to_string(kSoftwareVersion.major) + "." +
                              std::to_string(kSoftwareVersion.minor) + "." +
                              std::to_string(kSoftwareVersion.revision);
  const tRadarLogHeader header{
      tDateTime(GPS().Local()).ToSeconds(),
      blockSize,
      {std::string(GetProgramBaseName()).c_str(), version.c_str(), kBuildLabel, scanner.model.name,
       scanner.softwareVersion, tString(), scanner.moduleVersion, scanner.moduleBuild}};
  return header.Encode();
}

void tRadarLogRecorder::SaveState(bool on, const tString& path) {
  ChangeRadarSetting(kRadarLogSettings, [&](tRadarLogSettings& settings) {
    settings.on = on;
    settings.file = path;
  });
}

void tRadarLogRecorder::WriteSpoke(const tRadarSpoke& spoke) {
  std::lock_guard guard(mutex);
  if (IsRecording() && !spoke.samples.empty()) Write(EncodeSpoke(spoke, blockSize));
}

void tRadarLogRecorder::SetDepth(const tReading& feet) {
  std::lock_guard guard(mutex);
  depth = feet;
}

void tRadarLogRecorder::SetPosition(const tMercatorPoint& position, double knots, double course,
                                    bool is3D, double feetHigh) {
  std::lock_guard guard(mutex);
  const tRadarNavRecord record{static_cast<std::uint32_t>(host::TheClock().Milliseconds()),
                               {position,
                                true,
                                static_cast<float>(knots),
                                static_cast<float>(course),
                                {static_cast<float>(feetHigh), is3D}},
                               std::exchange(depth, std::nullopt)};
  if (IsRecording()) Write(EncodeNavRecord(record, blockSize));
}

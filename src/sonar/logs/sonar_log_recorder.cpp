#include "sonar/logs/sonar_log_recorder.h"

#include <algorithm>
#include <utility>

#include "host/clock.h"
#include "sonar/sonar_manager.h"

tSonarLogRecorder& SonarLogRecorder() {
  static auto& recorder = *new tSonarLogRecorder;
  return recorder;
}

int MsPerLoggedPing() {
  const int period = std::max(Sonar().GetPingStatus().periodMs, 1);
  return period * (Sonar().IsAlternating() ? 2 : 1) * LoadOfPreset(kSonarRange).PingsPerColumn();
}

void tSonarLogRecorder::Apply(const tSonarLogSettings& settings) {
  std::lock_guard guard(mutex);
  tSonarLogSettings sound = settings;
  sound.Mend();
  log = tSonarLogHeader::For(sound.blockSize);
  pending = {};
  Record(sound.on, sound.file);
}

tByteArray tSonarLogRecorder::Header() {
  beganMs = host::TheClock().Milliseconds();
  return log.Encode();
}

void tSonarLogRecorder::SaveState(bool on, const tString& path) {
  tSonarLogSettings settings = kSonarLogSettings.Load();
  settings.on = on;
  settings.file = path;
  kSonarLogSettings.Save(settings);
}

void tSonarLogRecorder::WritePing(const tSonarPing& ping) {
  std::lock_guard guard(mutex);
  tSonarPingHeader header = std::exchange(pending, {});
  if (!IsRecording() || ping.lowerLimit <= 0 || ping.samples.empty()) return;
  header.span = {ping.upperLimit, ping.lowerLimit};
  header.depth = depth;
  header.is50kHz = LoadOfPreset(kSonarFeatures).shows50kHz;
  if (depth.isValid) {
    const float feetPerSample = header.span.Height() / static_cast<float>(ping.samples.size());
    header.surfaceEnd = ping.upperLimit + feetPerSample * static_cast<float>(ping.surfaceEnd);
    header.bottomTop = ping.upperLimit + feetPerSample * static_cast<float>(ping.bottom);
  }
  header.ms = static_cast<std::uint32_t>(host::TheClock().Milliseconds() - beganMs);
  Write(EncodePing(log, header, ping.samples));
}

void tSonarLogRecorder::SetDepth(const tReading& feet) {
  std::lock_guard guard(mutex);
  depth = feet;
}

void tSonarLogRecorder::SetWaterSpeed(const tReading& knots) {
  std::lock_guard guard(mutex);
  if (knots.isValid) pending.waterKnots = knots.value;
}

void tSonarLogRecorder::SetTemperatures(const std::array<tReading, 3>& celsius) {
  std::lock_guard guard(mutex);
  for (std::size_t i = 0; i < celsius.size(); ++i) {
    if (celsius[i].isValid) pending.celsius[i] = celsius[i].value;
  }
}

void tSonarLogRecorder::SetPosition(const tMercatorPoint& position, double knots, double course,
                                    bool is3D, double feetHigh) {
  std::lock_guard guard(mutex);
  pending.position = position;
  pending.motion = {
      static_cast<float>(knots), static_cast<float>(course), {static_cast<float>(feetHigh), is3D}};
}

std::int64_t tSonarLogRecorder::OwnBytesPerSecond() const {
  return std::int64_t{log.recordSize} * 1000 / MsPerLoggedPing();
}

#include "sonar/sonar_manager.h"

#include <algorithm>
#include <utility>

#include "services/alarms/alarm_id.h"
#include "sonar/page_settings.h"
#include "ui/toolkit/system.h"
#include "userdata/settings/water_sensors.h"

namespace {

/** A host that was held up sends no burst of pings after it. */
constexpr int kLongestStepMs = 100;

/** By size class. */
constexpr tAlarmId kFishAlarms[] = {kSmallFishAlarm, kSmallFishAlarm, kMediumFishAlarm,
                                    kLargeFishAlarm};

void AnnounceFish(const std::vector<tFish>& found) {
  if (found.empty() || !kSonarAlarmSettings.Load().fishOn) return;
  for (const tFish& fish : found) System().RaiseAlarm(kFishAlarms[fish.sizeClass]);
}

/** A transducer with one frequency leaves no choice. True when the features have changed by it. */
bool FitFeaturesToTransducer(tSonarSettings& settings) {
  const auto mode = settings.transducer.mode;
  if (mode == tSonarChannelMode::Both) return false;
  const bool isLow = mode == tSonarChannelMode::Only50kHz;
  return std::exchange(settings.features.shows50kHz, isLow) != isLow;
}

}  // namespace

tSonarManager& Sonar() {
  static auto& sonar = *new tSonarManager;
  return sonar;
}

// ---- readings

tReading tSonarManager::GetDepth() const {
  std::lock_guard guard(mutex);
  return depths[SelectedFrequency(settings.features)];
}

tSonarSight tSonarManager::Look(tFrequency frequency) const {
  return {std::unique_lock(mutex), channels[frequency], settings, revision};
}

bool tSonarManager::Subscribe(tSonarNews what, int key, const tMailAddress& to, int samples) {
  std::lock_guard guard(mutex);
  toldLevels.reset();
  return subscribers.Add(what, key, to, samples);
}

void tSonarManager::Unsubscribe(tSonarNews what, int key, const tMailAddress& to) {
  std::lock_guard guard(mutex);
  subscribers.Remove(what, key, to);
}

void tSonarManager::TellDepth() {
  const tFrequency selected = SelectedFrequency(settings.features);
  subscribers.Tell<tSonarDepthEvent>(tSonarNews::Depth, [&](tSonarDepthEvent& event) {
    event.depth = depths[selected];
    event.otherDepth = depths[OtherThan(selected)];
    event.is200kHz = selected == k200kHz;
  });
}

void tSonarManager::TellGainLevels() {
  tSonarGainLevels levels;
  for (int kind = 0; kind < kDisplayKinds; ++kind) {
    levels.at50kHz[kind] = channels[k50kHz].sensitivities[kind].level;
    levels.at200kHz[kind] = channels[k200kHz].sensitivities[kind].level;
  }
  if (std::exchange(toldLevels, levels) == levels) return;
  subscribers.Tell<tSonarGainLevelsEvent>(tSonarNews::GainLevels,
                                          [&](auto& event) { event.levels = levels; });
}

void tSonarManager::OnTemperatures(const std::array<tReading, 3>& celsius) {
  std::lock_guard guard(mutex);
  subscribers.Tell<tSonarTemperatureEvent>(tSonarNews::Temperature,
                                           [&](auto& event) { event.celsius = celsius; });
}

void tSonarManager::OnSpeed(const tReading& knots, bool isCalibrated) {
  std::lock_guard guard(mutex);
  subscribers.Tell<tSonarSpeedEvent>(tSonarNews::Speed, [&](auto& event) {
    event.knots = knots;
    event.isCalibrated = isCalibrated;
  });
}

void tSonarManager::FallSilent() {
  std::unique_lock guard(mutex);
  if (std::exchange(isSilent, true)) return;
  for (tReading& depth : depths) depth.isValid = false;
  TellDepth();
  guard.unlock();
  OnTemperatures({});
  OnSpeed({});
}

void tSonarManager::OnLogPosition(const tSonarLogPosition& log) {
  std::lock_guard guard(mutex);
  subscribers.Tell<tSonarLogPositionEvent>(tSonarNews::LogPosition,
                                           [&](auto& event) { event.log = log; });
}

// ---- settings

void tSonarManager::ReloadSettings() {
  std::lock_guard guard(mutex);
  const tSonarSettings before = std::exchange(settings, tSonarSettings::Load());
  ++revision;
  const bool isFitted = FitFeaturesToTransducer(settings);
  if (settings.preset != before.preset) ReloadGainLevels();
  if (settings.features.shows50kHz != before.features.shows50kHz) {
    Select(SelectedFrequency(settings.features));
  }
  TakeRange(before.range);
  if (isFitted) kSonarFeatures.Save(settings.features, settings.preset);
}

void tSonarManager::Select(tFrequency frequency) {
  if (std::exchange(current, frequency) != frequency) Current().Restart();
  if (!Alternates()) depths[OtherThan(current)].isValid = false;
}

void tSonarManager::TakeRange(const tSonarRange& before) {
  const tSonarRange& range = settings.range;
  if (range.upperLimit != before.upperLimit || range.lowerLimit != before.lowerLimit) {
    for (tSonarChannel& channel : channels) {
      channel.Restart();
      if (range.upperLimit != 0 || before.upperLimit != 0) channel.history.Clear();
    }
  }
}

void tSonarManager::ReloadGainLevels() {
  std::lock_guard guard(mutex);
  const tSonarSensitivities stored = kSonarSensitivities.Load(settings.preset);
  for (tSonarChannel& channel : channels) channel.sensitivities = stored.of[channel.frequency];
  ++revision;
}

void tSonarManager::KeepGainLevels() {
  std::lock_guard guard(mutex);
  kSonarSensitivities.Save({{channels[k50kHz].sensitivities, channels[k200kHz].sensitivities}},
                           settings.preset);
}

bool tSonarManager::AdjustGain(tDisplayKind kind, tFrequency frequency, int percent) {
  std::lock_guard guard(mutex);
  const bool isWhole = channels[frequency].AdjustGain(kind, percent, settings);
  KeepGainLevels();
  if (kind == kChartDisplay) ++revision;
  TellGainLevels();
  return isWhole;
}

bool tSonarManager::Alternates() const {
  return wantsBoth && settings.transducer.mode == tSonarChannelMode::Both;
}

void tSonarManager::SetAlternate(bool on) {
  std::lock_guard guard(mutex);
  if (std::exchange(wantsBoth, on) != on) Select(SelectedFrequency(settings.features));
}

bool tSonarManager::IsAlternating() const {
  std::lock_guard guard(mutex);
  return Alternates();
}

tSonarChannelMode tSonarManager::GetChannelMode() const {
  std::lock_guard guard(mutex);
  return settings.transducer;
}

void tSonarManager::AddWaypointMark(tFrequency frequency, const tWaypointMark& mark) {
  std::lock_guard guard(mutex);
  channels[frequency].history.AddWaypoint(mark);
}

// ---- the service screens

tSonarTestPing tSonarManager::GetPingStatus() const {
  std::lock_guard guard(mutex);
  const tSonarChannel& channel = channels[current];
  const tPingParameters& ping = channel.ping;
  return {isLive,
          current,
          ping.pulseLength,
          ping.periodMs,
          lowestOutputLevel,
          ping.pulseSecondWord,
          ping.persistence,
          ping.sampleInterval,
          channel.gain.sensitivity};
}

void tSonarManager::SetTestPing(const tSonarTestPing& test) {
  std::lock_guard guard(mutex);
  isLive = test.isLive;
  Select(test.frequency);
  tSonarChannel& channel = Current();
  tPingParameters& ping = channel.ping;
  ping.pulseLength = test.pulseLength;
  ping.periodMs = test.periodMs;
  ping.pulseSecondWord = test.pulseSecondWord;
  ping.persistence = std::max(test.persistence, 0);
  ping.sampleInterval = test.sampleInterval;
  ping.outputLevel = std::min(test.outputLevel, 99);
  lowestOutputLevel = std::min(lowestOutputLevel, ping.outputLevel);
  channel.gain.SetSensitivity(std::clamp(test.sensitivity, 0, 100));
  channel.sensitivities[kChartDisplay].level = channel.gain.sensitivity;
  ++revision;
}

void tSonarManager::SetFixedPingParameters(bool on) {
  std::lock_guard guard(mutex);
  holdsParameters = on;
}

tSonarFixedValues tSonarManager::GetFixedValues() const {
  std::lock_guard guard(mutex);
  return fixed;
}

void tSonarManager::SetFixedValues(const tSonarFixedValues& values) {
  std::lock_guard guard(mutex);
  fixed = {std::clamp(values.pulseColumn, 0, kLongestPulseColumn), values.periodMs};
}

// ---- pings

void tSonarManager::SetPosition(const std::optional<tMercatorPoint>& where) {
  std::lock_guard guard(mutex);
  position = where;
}

void tSonarManager::SetForwards(bool on) {
  std::lock_guard guard(mutex);
  movesForwards = on;
}

void tSonarManager::PrepareNextPing() {
  if (Alternates()) current = OtherThan(current);
  if (holdsParameters) return;
  tSonarChannel& channel = Current();
  channel.ping = ComputePingParameters(
      settings, {.frequency = current,
                 .expectedDepth = channel.bottom.ExpectedDepth(),
                 .pulseColumn = channel.gain.pulseColumn,
                 .isPlayed = true,
                 .alternates = Alternates(),
                 .mayHurry = settings.range.pingSpeed > 0.5F && AreBothFrequenciesShown(),
                 .fixedPeriodMs = fixed.periodMs});
  lowestOutputLevel = std::min(lowestOutputLevel, channel.ping.outputLevel);
}

std::optional<tDepthSpan> tSonarManager::Step(int elapsedMs) {
  std::lock_guard guard(mutex);
  msToPing -= std::min(elapsedMs, kLongestStepMs);
  const bool isDue = msToPing < 1;
  if (isDue) {
    PrepareNextPing();
    const int period = Current().ping.periodMs;
    msToPing = msToPing + period < 0 ? period : msToPing + period;
  }

  Current().Listen(tNoiseWindow{}, settings);  // between played pings there is silence
  if (settings.test.fixedPulseColumn) Current().gain.pulseColumn = fixed.pulseColumn;
  TellGainLevels();
  if (!isDue) return std::nullopt;
  return tDepthSpan{settings.range.upperLimit, settings.range.lowerLimit};
}

void tSonarManager::KeepColumn(const tSonarColumn& column) {
  tColumnHistory& history = Current().history;
  movesForwards ? history.Append(column) : history.Prepend(column);
  subscribers.Tell<tSonarNewColumnEvent>(tSonarNews::NewColumn, [](auto&) {});
}

void tSonarManager::MissPing() {
  std::lock_guard guard(mutex);
  Current().MissPing();
}

void tSonarManager::ProcessPing(const tEchoes& echoes, const std::optional<tKnownOfPing>& known) {
  std::unique_lock guard(mutex);
  isSilent = false;
  if (known) {
    depths.fill(known->depth);
    TellDepth();
  }
  tSonarChannel& channel = Current();
  if (!channel.WantsPing()) return channel.MissPing();

  tProcessedPing ping = channel.Process(echoes, known, settings);
  ping.column.position = position;
  if (!known) {
    depths[current] = ping.column.depth;
    TellDepth();
  }
  const bool isColumn = channel.MakesColumn(settings.range);
  if (isColumn) subscribers.TellPing(ping.unfiltered, ping.column, channel.gain.gainByte, current);
  // A stopped chart stands still. The depth and its alarms go on.
  if (settings.range.sonarOn) {
    if (isColumn) KeepColumn(ping.column);
    for (const tFish& fish : ping.fish) {
      if (movesForwards) channel.history.AddFish(ping.column.DepthAt(fish.top), fish.sizeClass);
    }
  }
  guard.unlock();
  AnnounceFish(ping.fish);
}

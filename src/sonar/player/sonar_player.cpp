#include "sonar/player/sonar_player.h"

#include <algorithm>
#include <cmath>
#include <mutex>
#include <utility>

#include "core/geo/nav_calculator.h"
#include "host/clock.h"
#include "kernel/host/device_model.h"
#include "sonar/sonar_manager.h"
#include "storage/file_type.h"
#include "storage/flash_proxy.h"
#include "storage/volume_type.h"
#include "ui/toolkit/shell.h"

namespace {

constexpr int kLeewayMs = 100;  // the sonar's steps are too coarse for every ping to come in time
constexpr int kMostBehindMs = 1000;
constexpr int kLongestPauseMs = 10'000;

std::int32_t FindBuiltInChart() {
  const tFlashProxy flash;
  for (int drive = 0; drive < flash.GetVolumeCount(); ++drive) {
    if (flash.GetVolumeInfo(drive).type != VolumeTypeBackgroundMap) continue;
    const std::int32_t file = tFileReader::FindFileId(drive, "Demo Sonar Chart.blg");
    if (file != tFileInfo::kNoFile) return file;
  }
  return tFileInfo::kNoFile;
}

}  // namespace

tSonarPlayer& SonarPlayer() {
  static auto& player = *new tSonarPlayer;
  return player;
}

void tSonarPlayer::Restart() {
  log.Close();
  dueMs = 0;
  lastMs.reset();
  forOtherChannel.reset();
  madeUp.reset();
  celsius = {};
  waterKnots = {};
  boat.reset();
  hasChosenSource = false;
  Sonar().SetForwards(playsForward = true);
}

void tSonarPlayer::SetSimulator(const tSonarSimulator& wanted) {
  std::unique_lock guard(mutex);
  const tSonarSimulator before = std::exchange(simulator, wanted);
  bool fails = false;
  const bool missesOwnChart = !wanted.on && madeUp;
  if (wanted.on != before.on || (wanted.on && wanted.file != before.file) || missesOwnChart) {
    Restart();
    // At once: the file keeps its id only as long as it is open.
    fails = wanted.on && wanted.file != tFileInfo::kNoFile && !log.Open(wanted.file);
    isUsersLog = wanted.on && tFlashProxy().GetFileInfoById(wanted.file).fileType == kSonarLogFile;
  }
  guard.unlock();
  if (fails) GiveUp();
}

void tSonarPlayer::GiveUp() {
  tSonarSimulator off = kSonarSimulator.Load();
  off.on = false;
  kSonarSimulator.Save(off);
  Shell().NotifyDisplaySettingsChanged();
}

/** Old logs have only positions, one a second. */
tSonarLogPosition tSonarPlayer::Locate(const tLoggedPing& ping) {
  constexpr float kSteadyKnots = 10;  // below it the steps of a position show in the speed
  tSonarLogPosition now = boat.value_or(tSonarLogPosition());
  now.position = tLatLon(*ping.position);
  now.isValid = true;
  if (ping.motion) {
    const double course = ping.motion->course + (log.GoesBackInTime() ? kPi : 0);
    now.course = static_cast<float>(course - kTwoPi * std::floor(course / kTwoPi));
    now.knots = ping.motion->knots;
    now.altitude = ping.motion->altitude;
  } else if (boat) {
    tNavCalculator way;
    way.position = boat->position;
    way.SetDestination(now.position);
    way.Update();
    const auto knots = static_cast<float>(std::abs(way.distance) * 3600);
    knots < kSteadyKnots ? speed.AddValue(knots) : speed.ResetValue(knots);
    if (knots > 0) now.course = static_cast<float>(way.bearing);
    now.knots = speed.AverageValue();
  } else {
    speed = tRunningAverage();
  }
  boat = now;
  return now;
}

std::optional<tPlayedPing> tSonarPlayer::Play() {
  std::optional<tLoggedPing> ping = madeUp ? madeUp->Next() : log.Next();
  if (!ping) return std::nullopt;
  for (std::size_t i = 0; i < celsius.size(); ++i) {
    if (ping->celsius[i]) celsius[i] = {*ping->celsius[i], true};
  }
  if (ping->waterKnots) waterKnots = {*ping->waterKnots, true};
  if (log.HasJumped()) boat.reset();

  tPlayedPing played{std::move(*ping), celsius, waterKnots, isUsersLog};
  if (madeUp) played.surfaceEnd = played.ping.surfaceEnd;
  if (played.ping.position) played.boat = Locate(played.ping);
  return played;
}

/** Of pings that come faster than the sonar's own, the last. */
std::optional<tPlayedPing> tSonarPlayer::PlayUpTo(std::int64_t nowMs) {
  std::optional<tPlayedPing> played;
  std::optional<tSonarLogPosition> whereabouts;
  dueMs = std::max(dueMs, nowMs - kMostBehindMs);
  do {
    played = Play();
    if (!played) return std::nullopt;
    if (played->boat) whereabouts = played->boat;
    const auto ms = played->ping.ms, before = std::exchange(lastMs, ms);
    const std::int64_t pause = ms && before ? std::abs(std::int64_t{*ms} - *before) : 0;
    const bool goesOn = pause > 0 && pause <= kLongestPauseMs && !log.HasJumped();
    dueMs = goesOn ? dueMs + pause : nowMs;
  } while (dueMs < nowMs - kLeewayMs);
  played->boat = whereabouts;
  return played;
}

bool tSonarPlayer::StandsStill() const {
  std::lock_guard guard(mutex);
  return simulator.on && !LoadOfPreset(kSonarRange).sonarOn;
}

std::optional<tPlayedPing> tSonarPlayer::NextPing(tFrequency channel) {
  std::unique_lock guard(mutex);
  if (!simulator.on && !ModelHasSonar()) return std::nullopt;
  const bool isChosen = simulator.on && simulator.file != tFileInfo::kNoFile;
  if (!simulator.on && !std::exchange(hasChosenSource, true)) log.Open(FindBuiltInChart());
  const std::int64_t nowMs = host::TheClock().Milliseconds();
  if (isUsersLog && dueMs > nowMs + kLeewayMs) {
    return channel == otherChannel ? std::exchange(forOtherChannel, std::nullopt) : std::nullopt;
  }
  if (auto played = isUsersLog ? PlayUpTo(nowMs) : Play()) {
    otherChannel = OtherThan(channel);
    if (isUsersLog) (forOtherChannel = played)->boat.reset();
    return played;
  }

  if (!isChosen) {
    madeUp.emplace(GetProductBrand() != tBrand::Osprane);
    return Play();
  }
  guard.unlock();
  GiveUp();
  return std::nullopt;
}

void tSonarPlayer::SetPlayDirection(bool forwards, int columns) {
  std::lock_guard guard(mutex);
  log.Step(forwards, columns);
  dueMs = 0;
  lastMs.reset();
  boat.reset();
  Sonar().SetForwards(playsForward = !log.IsOpen() || log.IsForward());
}

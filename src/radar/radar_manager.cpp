#include "radar/radar_manager.h"

#include "nav/gps/gps.h"
#include "nav/serial/serial_settings.h"
#include "ui/toolkit/shell.h"

namespace {

void GiveUpPlaying() {
  ChangeRadarSetting(kRadarSimulator, [](tRadarSimulator& simulator) { simulator.on = false; });
  Shell().NotifyDisplaySettingsChanged();
}

void MoveBoat(const tRadarLogPosition& to) {
  GPS().SetSimulatedMotion(tBoatMover::RadarLog, {.position = tLatLon(to.position),
                                                  .valid = to.isValid,
                                                  .course = to.course,
                                                  .speedKnots = to.knots,
                                                  .altitudeFt = to.altitude.value,
                                                  .is3D = to.altitude.isValid});
}

}  // namespace

tRadarManager& Radar() {
  static auto& radar = *new tRadarManager;
  return radar;
}

// ---- the scanner

bool tRadarManager::IsPresent() { return kSerialPortSettings.Load().HasRadar(); }

void tRadarManager::Resume() {
  const tSerialPortSettings ports = kSerialPortSettings.Load();
  const tSerialPortUse& port = ports.port1.radar ? ports.port1 : ports.port2;
  if (!port.radar) return;
  std::lock_guard guard(mutex);
  link.Resume(kBaudTable[port.baudIndex]);
}

tRadarState tRadarManager::GetState() {
  std::lock_guard guard(mutex);
  return link.State();
}

void tRadarManager::PowerOn() {
  std::lock_guard guard(mutex);
  link.RequestPowerOn();
}

void tRadarManager::PowerOff() {
  std::lock_guard guard(mutex);
  link.PowerOff();
}

void tRadarManager::HangUp() {
  std::lock_guard guard(mutex);
  link.HangUp();
}

void tRadarManager::SetTransmitting(bool on) {
  std::lock_guard guard(mutex);
  if (link.State() != (on ? tRadarState::Standby : tRadarState::Transmitting)) return;
  on ? link.StartTransmit() : link.StopTransmit();
}

void tRadarManager::RequestStatus() {
  std::lock_guard guard(mutex);
  link.RefreshStatus();
}

tScannerStatus tRadarManager::Status() {
  std::lock_guard guard(mutex);
  return link.Status();
}

void tRadarManager::Receive(scanner::tBytes bytes) {
  std::lock_guard guard(mutex);
  link.Receive(bytes);
  // Rings and markers would measure by a range that the scanner does not show.
  const float nearest = link.Model().NearestRange(settings.range.nauticalMiles);
  if (nearest == settings.range.nauticalMiles) return;
  errands.Add([nearest] {
    ChangeRadarSetting(kRadarRange, [=](tRadarRange& range) { range.nauticalMiles = nearest; });
    kRadarRange.Commit();
  });
}

// ---- settings

void tRadarManager::Apply(const tRadarLevels& levels) {
  using enum tRadarNews;
  std::lock_guard guard(mutex);
  link.SetLevels(settings.levels = levels);
  subscribers.Publish(Gain, &tRadarGainEvent::level, levels.of[kGain]);
  subscribers.Publish(SeaClutter, &tRadarSeaClutterEvent::level, levels.of[kSeaClutter]);
  subscribers.Publish(RainClutter, &tRadarRainClutterEvent::level, levels.of[kRainClutter]);
  subscribers.Publish(Interference, &tRadarInterferenceEvent::level, levels.of[kInterference]);
}

void tRadarManager::Apply(const tRadarRange& range) {
  std::lock_guard guard(mutex);
  const tRadarRange before = std::exchange(settings.range, range);
  link.SetRange(range);
  if (range.nauticalMiles != before.nauticalMiles) {
    picture.Clear();
    subscribers.Publish(tRadarNews::Range, &tRadarRangeEvent::nauticalMiles, range.nauticalMiles);
  }
  // Old echoes would lie about a boat that is no longer there.
  if (range.offsetX != before.offsetX || range.offsetY != before.offsetY) picture.Clear();
}

void tRadarManager::Apply(const tRadarInstallation& installation) {
  std::lock_guard guard(mutex);
  link.SetInstallation(settings.installation = installation);
}

void tRadarManager::Apply(const tRadarSimulator& wanted) {
  std::unique_lock guard(mutex);
  const tRadarSimulator before = std::exchange(simulator, wanted);
  bool fails = false;
  if (wanted.on != before.on || (wanted.on && wanted.file != before.file)) {
    picture.Clear();
    player.Close();
    fails = wanted.on && !player.Open(wanted.file);
  }
  guard.unlock();
  if (fails) GiveUpPlaying();
}

void tRadarManager::SelectMarker(int index) {
  Keep(settings.selectedMarker, std::clamp(index, 0, kRadarMarkers - 1));
}

// ---- the picture

tRadarSight tRadarManager::Look() {
  std::lock_guard guard(mutex);
  return {settings, link.Status(), simulator.on, picture.Echoes()};
}

bool tRadarManager::IsSweeping() {
  std::lock_guard guard(mutex);
  return simulator.on || link.HasSpokes();
}

void tRadarManager::OnTick(int elapsedMs) {
  std::lock_guard guard(mutex);
  link.Tick(elapsedMs);
  const tRadarSpoke spoke = Sweep();
  simulator.on ? Play() : Show(spoke);
}

/** Whoever records the sea gets all of it, also while a log is shown. */
tRadarSpoke tRadarManager::Sweep() {
  sweepDegrees = (sweepDegrees + 1) % 360;
  const tRadarSpoke spoke{static_cast<float>(sweepDegrees * kRadiansPerDegree),
                          settings.range.nauticalMiles / tScannerImage::kRadius,
                          link.NextSpoke(sweepDegrees)};
  if (!spoke.samples.empty()) {
    subscribers.Publish(tRadarNews::Spoke, &tRadarSpokeEvent::spoke, spoke);
  }
  return spoke;
}

void tRadarManager::Show(const tRadarSpoke& spoke) {
  if (link.TakeWiped()) picture.Clear();
  if (settings.range.IsCentred()) return picture.PaintSpoke(spoke, settings.range);
  // Away from the middle the image shows more than spokes about the boat can reach.
  tScannerImage* image = link.Image();
  if (!image) return picture.Clear();
  if (image->TakeWhole()) picture.PaintImage(image->Pixels());
}

void tRadarManager::Play() {
  const std::optional<tRadarLogRecord> record = player.Next();
  if (!record) return errands.Add(GiveUpPlaying);
  if (const auto* spoke = std::get_if<tRadarSpoke>(&*record)) {
    // At a desk this is the only sea that there is to record.
    const bool hasScanner = link.Status().bytesReceived > 0;
    if (!hasScanner) subscribers.Publish(tRadarNews::Spoke, &tRadarSpokeEvent::spoke, *spoke);
    return picture.PaintSpoke(*spoke, settings.range);
  }
  const tRadarLogPosition boat = std::get<tRadarNavRecord>(*record).boat;
  errands.Add([boat] { MoveBoat(boat); });
  subscribers.Publish(tRadarNews::NavData, &tRadarNavDataEvent::log, boat);
}

// ---- targets and subscribers

std::vector<tRadarTarget> tRadarManager::GetTargets() {
  std::lock_guard guard(mutex);
  return targets.All();
}

void tRadarManager::UpdateTarget(const tRadarTargetLabel& label) {
  std::lock_guard guard(mutex);
  targets.Update(label);
}

void tRadarManager::DeleteTarget(std::int32_t key) {
  std::lock_guard guard(mutex);
  targets.Delete(key);
}

void tRadarManager::AcquireTargets(const tLatLon& boat, const tRadarSpoke& spoke, bool endsSweep) {
  std::lock_guard guard(mutex);
  targets.Acquire(boat, spoke);
  if (endsSweep) targets.EndSweep();
}

void tRadarManager::Subscribe(tRadarNews news, int key, const tMailAddress& to) {
  std::lock_guard guard(mutex);
  subscribers.Of(news).Add(key, to);
}

void tRadarManager::Unsubscribe(tRadarNews news, int key, const tMailAddress& to) {
  std::lock_guard guard(mutex);
  subscribers.Of(news).Remove(key, to);
}

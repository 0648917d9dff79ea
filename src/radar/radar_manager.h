#pragma once

#include <mutex>

#include "kernel/mutex.h"
#include "radar/logs/radar_player.h"
#include "radar/picture/echo_picture.h"
#include "radar/picture/radar_sight.h"
#include "radar/radar_errands.h"
#include "radar/radar_news.h"
#include "radar/target_list.h"
#include "userdata/settings/recordings.h"

/** The unit's radar: its scanner, or the log that plays in its place, the picture that is painted of
 *  them, and the targets. Settings reach it by being saved (radar_settings.h); the log that plays is
 *  kRadarSimulator. Every call is for any task. */
class tRadarManager : public tRadarControl, public tRadarOnMap {
 public:
  /** The sweep takes so long for a degree, and a log for a record. */
  static constexpr int kSweepMs = 5;

  // ---- the scanner
  bool IsPresent() override;
  tRadarState GetState() override;
  void PowerOn() override;
  void PowerOff() override;
  /** When the unit has started. */
  void Resume();
  /** For a port that is about to be taken away: off at once, whether or not it is confirmed. */
  void HangUp();
  /** Only from standby, and back to it. */
  void SetTransmitting(bool on);
  void RequestStatus();
  tScannerStatus Status();

  // ---- the picture
  /** To draw from, without holding the radar up. */
  tRadarSight Look();
  void SelectMarker(int index);

  // ---- targets. The sweep acquires none by itself
  std::vector<tRadarTarget> GetTargets() override;
  void UpdateTarget(const tRadarTargetLabel& label);
  void DeleteTarget(std::int32_t key);
  void AcquireTargets(const tLatLon& boat, const tRadarSpoke& spoke, bool endsSweep);

  /** A third subscriber gets nothing. */
  void Subscribe(tRadarNews news, int key, const tMailAddress& to);
  void Unsubscribe(tRadarNews news, int key, const tMailAddress& to);

  // ---- what the records tell when they are saved
  void Apply(const tRadarLevels& levels);
  void Apply(const tRadarRange& range);
  void Apply(const tRadarInstallation& installation);
  void Apply(const tRadarColourScheme& colours) { Keep(settings.colours, colours); }
  void Apply(const tRadarVrms& vrms) { Keep(settings.vrms, vrms); }
  void Apply(const tRadarEbls& ebls) { Keep(settings.ebls, ebls); }
  void Apply(const tRadarGuardZones& zones) { Keep(settings.guardZones, zones); }
  void Apply(const tRadarParallelIndex& lines) { Keep(settings.parallelIndex, lines); }
  void Apply(const tRadarSimulator& wanted);

 private:
  friend void RadarMain();
  void Receive(scanner::tBytes bytes);
  void OnTick(int elapsedMs);
  /** While it is, the ticks have to come every kSweepMs. */
  bool IsSweeping();

  template <class T>
  void Keep(T& place, const T& value) {
    std::lock_guard guard(mutex);
    place = value;
  }
  tRadarSpoke Sweep();
  void Show(const tRadarSpoke& spoke);
  void Play();

  tMutex mutex{tLockRank::Service};
  tRadarErrands errands;
  tRadarLink link{errands};
  tRadarSettings settings;
  tRadarSimulator simulator;
  tRadarPlayer player;
  tEchoPicture picture;
  int sweepDegrees = 0;
  tTargetList targets;
  tRadarSubscribers subscribers;
};

tRadarManager& Radar();

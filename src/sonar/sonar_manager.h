#pragma once

#include <mutex>

#include "kernel/mutex.h"
#include "sonar/engine/sonar_channel.h"
#include "sonar/sonar_news.h"
#include "userdata/data_ident.h"

/** A look at one channel. The sonar stands still as long as it lives: read and draw, but call no
 *  other service and save no settings. */
struct tSonarSight {
  std::unique_lock<tMutex> lock;
  const tSonarChannel& channel;
  const tSonarSettings& settings;
  /** Changes with all that makes the same echoes look different. */
  int revision;
};

/** How the current channel pings; the service screens read and set it. */
struct tSonarTestPing {
  bool isLive = true;
  tFrequency frequency = k200kHz;
  int pulseLength = 0;
  int periodMs = 0;
  int outputLevel = 0;  // when it is read: the lowest so far
  int pulseSecondWord = 0;
  int persistence = 0;
  int sampleInterval = 20;
  int sensitivity = 100;  // percent
};

/** What the test options hold the ping to. */
struct tSonarFixedValues {
  int pulseColumn = 0;
  int periodMs = 200;
};

/** Makes of pings the columns of the chart, the depth and the fish, and tells its subscribers. All
 *  but the sensitivity is set by saving records (sonar_settings.h):
 *
 *      ChangeOfPreset(kSonarFeatures, [](auto& features) { features.shows50kHz = true; });
 *
 *  Pings come from the Sonar task (sonar_task.h); windows draw them with a tSonarChartView. For any
 *  task. */
class tSonarManager {
 public:
  static constexpr tDeviceIdent kIdent{tDeviceClass::Sonar};

  // ---- readings
  /** Feet below the transducer, of the selected channel. */
  tReading GetDepth() const;
  tSonarSight Look(tFrequency frequency) const;
  /** False when two others are told already. Pings come with so many samples. */
  bool Subscribe(tSonarNews what, int key, const tMailAddress& to, int samples = kPingSamples);
  void Unsubscribe(tSonarNews what, int key, const tMailAddress& to);

  // ---- settings
  /** Takes over the records as they are now. Saving one does it. */
  void ReloadSettings();
  void ReloadGainLevels();
  /** Those of now become the preset's. */
  void KeepGainLevels();
  /** Percent more or less. False when the level went no further than to an end of its range. */
  bool AdjustGain(tDisplayKind kind, tFrequency frequency, int percent);
  /** Both channels ping in turn, where the transducer has both. */
  void SetAlternate(bool on);
  bool IsAlternating() const;
  tSonarChannelMode GetChannelMode() const;
  /** Has the chart of a channel show it. */
  void AddWaypointMark(tFrequency frequency, const tWaypointMark& mark);

  // ---- for the service screens
  tSonarTestPing GetPingStatus() const;
  void SetTestPing(const tSonarTestPing& ping);
  /** While on, pings stay as SetTestPing has set them. */
  void SetFixedPingParameters(bool on);
  tSonarFixedValues GetFixedValues() const;
  void SetFixedValues(const tSonarFixedValues& values);

  // ---- for the source of the pings
  /** Time has passed. Gives the depths to listen to when the next ping is due. */
  std::optional<tDepthSpan> Step(int elapsedMs);
  /** Of a transducer when nothing is known of it: the bottom tracker then gives the depth. */
  void ProcessPing(const tEchoes& echoes, const std::optional<tKnownOfPing>& known);
  /** No echo has come of it. */
  void MissPing();
  void OnTemperatures(const std::array<tReading, 3>& celsius);
  /** `isCalibrated`: as the user read it, and not as the transducer told it. */
  void OnSpeed(const tReading& knots, bool isCalibrated = false);
  /** Until the next ping nothing is known of the water. */
  void FallSilent();
  void OnLogPosition(const tSonarLogPosition& position);
  /** Each column remembers it. Nothing without a fix. */
  void SetPosition(const std::optional<tMercatorPoint>& where);
  /** Which way the chart moves. */
  void SetForwards(bool on);

 private:
  tSonarChannel& Current() { return channels[current]; }
  bool Alternates() const;
  void TakeRange(const tSonarRange& before);
  void Select(tFrequency frequency);
  void PrepareNextPing();
  void KeepColumn(const tSonarColumn& column);
  void TellDepth();
  void TellGainLevels();

  mutable tMutex mutex{tLockRank::Service};
  tSonarSettings settings;
  int revision = 0;
  tPerFrequency<tSonarChannel> channels{tSonarChannel(k50kHz), tSonarChannel(k200kHz)};
  tFrequency current = k200kHz;
  bool wantsBoth = false;
  int msToPing = 0;

  tPerFrequency<tReading> depths;
  bool isSilent = false;
  std::optional<tMercatorPoint> position;
  bool movesForwards = true;
  tSonarSubscribers subscribers;
  std::optional<tSonarGainLevels> toldLevels;

  bool isLive = true;
  bool holdsParameters = false;
  tSonarFixedValues fixed;
  int lowestOutputLevel = 99;
};

tSonarManager& Sonar();

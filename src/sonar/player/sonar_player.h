#pragma once

#include <atomic>

#include "core/geo/running_average.h"
#include "kernel/mutex.h"
#include "services/sensors/sonar_events.h"
#include "sonar/frequency.h"
#include "sonar/player/log_reader.h"
#include "sonar/player/made_up_pings.h"
#include "userdata/settings/recordings.h"

/** One ping with all that goes with it. Temperatures and speed are the last that the log has told.
 */
struct tPlayedPing {
  tLoggedPing ping;
  std::array<tReading, 3> celsius = {};
  tReading waterKnots = {};
  bool isSpeedCalibrated = false;
  std::optional<float> surfaceEnd = {};  // where the sonar need not look for it
  std::optional<tSonarLogPosition> boat = {};
};

/** Stands in for the transducer that a PC has not. With the simulator on it plays the user's log;
 *  with it off, the chart that the unit was built with; and where there is no file, pings that it
 *  makes up. A log that cannot be played switches the simulator off. For any task.
 *
 *  A user's log may hold one of many pings: each comes as long after the one before it as it was
 *  recorded. What has no times comes as often as the sonar pings. */
class tSonarPlayer {
 public:
  /** After each Save of the settings. */
  void SetSimulator(const tSonarSimulator& wanted);
  /** Nothing between the pings of a log, when it fails, and on a unit without a sonar while the
   *  simulator is off. Both channels get each ping of a slow log. */
  std::optional<tPlayedPing> NextPing(tFrequency channel);
  /** The user has stopped the chart of the simulator, and what it plays with it. */
  bool StandsStill() const;

  /** Goes on from the edge of a chart of so many columns. The chart moves the same way. */
  void SetPlayDirection(bool forwards, int columns);
  bool IsPlayingForward() const { return playsForward; }

 private:
  void Restart();
  std::optional<tPlayedPing> Play();
  std::optional<tPlayedPing> PlayUpTo(std::int64_t nowMs);
  tSonarLogPosition Locate(const tLoggedPing& ping);
  void GiveUp();

  /** Held while a card is read, so that nobody who only draws has to wait for that. Taken before
   *  the manager's. */
  mutable tMutex mutex{tLockRank::Service};
  tSonarSimulator simulator;
  std::atomic<bool> playsForward = true;
  bool hasChosenSource = false;
  bool isUsersLog = false;  // which this unit or one like it has recorded
  tSonarLogReader log;
  std::int64_t dueMs = 0;  // when the log's next ping comes
  std::optional<std::uint32_t> lastMs;
  std::optional<tPlayedPing> forOtherChannel;
  tFrequency otherChannel = k50kHz;
  std::optional<tMadeUpPings> madeUp;

  std::array<tReading, 3> celsius;
  tReading waterKnots;
  std::optional<tSonarLogPosition> boat;
  tRunningAverage speed;
};

tSonarPlayer& SonarPlayer();

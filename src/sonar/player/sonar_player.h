#pragma once

#include <atomic>

#include "core/geo/running_average.h"
#include "kernel/mutex.h"
#include "services/sensors/sonar_events.h"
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
 *  makes up. A log that cannot be played switches the simulator off. For any task. */
class tSonarPlayer {
 public:
  /** After each Save of the settings. */
  void SetSimulator(const tSonarSimulator& wanted);
  /** Nothing on a unit without a sonar while the simulator is off, and when a log fails. */
  std::optional<tPlayedPing> NextPing();
  /** The user has stopped the chart of the simulator, and what it plays with it. */
  bool StandsStill() const;

  /** Goes on from the edge of a chart of so many columns. The chart moves the same way. */
  void SetPlayDirection(bool forwards, int columns);
  bool IsPlayingForward() const { return playsForward; }

 private:
  void Restart();
  std::optional<tPlayedPing> Play();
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
  std::optional<tMadeUpPings> madeUp;

  std::array<tReading, 3> celsius;
  tReading waterKnots;
  std::optional<tSonarLogPosition> boat;
  tRunningAverage speed;
};

tSonarPlayer& SonarPlayer();

#pragma once

#include <optional>

#include "services/sensors/reading.h"
#include "userdata/settings/recordings.h"

/** One reading of the water from two sides: what a sensor of the boat measures, and what a PC plays for
 *  want of a transducer. Once there is a boat, the played one is only for who practises with it. */
class tWaterReading {
 public:
  void Play(const tReading& now) { played.Take(now); }
  void ForgetPlayed() { played = {}; }
  void Measure(const tReading& now) { (measured ? *measured : measured.emplace()).Take(now); }

  bool HasSensor() const { return measured.has_value(); }
  /** Without a value until a sensor has told one. */
  tKeptReading Measured() const { return measured.value_or(tKeptReading()); }
  tKeptReading Played() const { return played; }

  /** Who practises sees what is played, but beside a sensor that has told something only where the
   *  recording has taken the boat to its own water. */
  bool IsPlayedShown(const tSonarSimulator& simulator) const {
    return !measured || (simulator.on && (simulator.movesBoat || !measured->hasValue));
  }
  /** What pages say. */
  tKeptReading Shown(const tSonarSimulator& simulator) const {
    return IsPlayedShown(simulator) ? played : *measured;
  }

 private:
  tKeptReading played;
  std::optional<tKeptReading> measured;
};

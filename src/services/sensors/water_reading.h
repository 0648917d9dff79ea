#pragma once

#include <optional>

#include "services/sensors/reading.h"

/** One reading of the water from two sides: what a sensor of the boat measures, and what a PC plays for
 *  want of a transducer. Once there is a sensor, the played one is only for who practises with it. */
class tWaterReading {
 public:
  // Who falls silent leaves his last figure, which blinks.
  void Play(const tReading& now) { Take(played, now); }
  void Measure(const tReading& now) { Take(measured ? *measured : measured.emplace(), now); }
  /** Until one is heard. */
  void ForgetSensor() { measured.reset(); }

  bool HasSensor() const { return measured.has_value(); }
  /** Not valid while the sensor is silent, or without one. */
  tReading Measured() const { return measured.value_or(tReading()); }
  /** What pages say. */
  tReading Shown(bool practises) const { return measured && !practises ? *measured : played; }

 private:
  static void Take(tReading& last, const tReading& now) {
    last = {now.isValid ? now.value : last.value, now.isValid};
  }

  tReading played;
  std::optional<tReading> measured;
};

#pragma once

#include <cstdint>
#include <optional>

#include "nav/gps/gps_fix.h"
#include "userdata/settings/gps_receiver.h"

/** Where a boat was, as recordings and demonstrations tell it. */
struct tSimulatedMotion {
  tLatLon position;
  bool valid = true;
  double course = 0;      // radians
  double speedKnots = 0;  // and feet
  double altitudeFt = 0;
  bool is3D = true;

  /** False for what only a damaged recording can say. */
  bool IsPossible() const;
};

/** A boat that exists only in the unit. It sails on by course and speed, or follows a recording as
 *  long as that tells it something every 5 s. */
class tSimulatedBoat {
 public:
  /** Begins where the settings say; a boat that sails already stays where it is. One that
   *  follows a recording takes their course and speed only if that has no more to tell. */
  void Apply(const tGpsSimulator& settings);
  bool IsSailing() const { return isSailing; }
  /** By course and speed, as the user has it. */
  bool IsManual() const { return isManual; }
  const tLatLon& Place() const { return motion.position; }

  /** False for a motion that is impossible, or not wanted: the boat sails on as it did. */
  bool Follow(const tSimulatedMotion& to, std::int64_t nowMs);
  void Steer(double course) { motion.course = course; }

  /** Sails for a second and tells where it is. */
  tGpsFix Sail(std::int64_t nowMs);

 private:
  void TakeMotion(const tGpsSimulator& settings);
  void Advance();

  bool isSailing = false;
  bool isManual = true;
  tSimulatedMotion motion;
  std::int64_t followsUntilMs = 0;
  /** Applied since the recording's last word. */
  std::optional<tGpsSimulator> putOff;
};

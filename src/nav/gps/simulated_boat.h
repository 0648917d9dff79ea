#pragma once

#include <cstdint>

#include "nav/gps/course_smoother.h"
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
  /** Begins where the settings say; a boat that sails already stays where it is. */
  void Apply(const tGpsSimulator& settings);
  bool IsSailing() const { return isSailing; }
  const tLatLon& Place() const { return motion.position; }
  void PutAt(const tLatLon& place) { motion.position = place; }

  /** Begins with the first motion that is possible. */
  void Follow(const tSimulatedMotion& to, std::int64_t nowMs);

  /** Sails for a second and tells where it is. */
  tGpsFix Sail(std::int64_t nowMs);

  /** Of recordings: the real boat lies as she did while one is looked at. */
  tCourseSmoother course;

 private:
  void Advance();

  bool isSailing = false;
  tSimulatedMotion motion;
  std::int64_t followsUntilMs = 0;
};

#pragma once

#include <vector>

#include "nav/gps/satellites.h"

/** A satellite with all that is known of it. */
struct tShownSatellite {
  int prn = 0;
  double azimuth = 0;
  /** Nothing to see at 0 and below, or when nobody knows. */
  double elevation = 0;
  bool used = false;
  bool corrected = false;
  int signal = 0;

  /** It sends corrections, from high over the equator. */
  bool IsAugmentation() const { return prn >= 120 && prn <= 138; }
  /** 0 to 1. */
  double Strength() const;
};

/** Those in view. Before the receiver knows where they stand, those that it hears. */
std::vector<tShownSatellite> ShownSatellites(const tSatelliteStatus& status);

#pragma once

#include <vector>

/** Metres east and north. */
struct tSpot {
  double east = 0, north = 0;
};

/** A boat that holds its course, or a buoy. */
struct tVessel {
  tSpot start;
  double course = 0;  // degrees
  double knots = 0;
  double metres = 10;  // how large it looks to a radar

  tSpot At(double seconds) const;
};

/** What there is to see from a boat. */
struct tSeascape {
  tVessel own;
  std::vector<tVessel> others = {};
  std::vector<std::vector<tSpot>> islands = {};
  double waves = 0;  // 0 to 1: how much the sea about the boat echoes
};

/** A seascape at one moment. Strengths run from 0, nothing, to 3, the strongest that can be shown. */
class tSeaView {
 public:
  /** `blurMetres`: how far an echo is drawn out along the beam. */
  tSeaView(const tSeascape& sea, double seconds, double blurMetres);

  // Degrees clockwise from the bow, 0 to 360.
  double Targets(double degrees, double metres) const;
  double SeaClutter(double degrees, double metres) const;

 private:
  struct tBlip {
    double metres, length, strength;
  };
  struct tBeam {
    tSpot way;
    double shore = 1e9, behindLand = 1e9;  // metres
    std::vector<tBlip> blips;
  };
  void FindLand(tBeam& beam) const;
  void AddBlips(const tVessel& vessel, double blurMetres);
  double Land(const tBeam& beam, double metres) const;

  const tSeascape& sea;
  const double seconds;
  const tSpot boat;
  std::vector<tBeam> beams;
};

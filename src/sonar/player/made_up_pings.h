#pragma once

#include "core/geo/random.h"
#include "sonar/logs/sonar_log_format.h"

/** A stretch of water that needs no file: a bank, a deep hole, weed and some shoals, over and over.
 */
class tMadeUpPings {
 public:
  static constexpr int kPings = 585;

  /** With a thermocline over the hole, or without. */
  explicit tMadeUpPings(bool hasLayer) : hasLayer(hasLayer) {}
  tLoggedPing Next();

 private:
  /** 0 to just below `limit`. */
  int Chance(int limit) { return static_cast<int>(static_cast<unsigned>(random.Next()) % limit); }
  void DrawSurface();
  void DrawLayer();
  void DrawArch(int first, int last, int strength, bool isSmooth);
  void DrawTargets();
  void DrawBottom(int first);
  void Set(int sample, int echo);

  bool hasLayer;
  int ping = 0;
  tRandom random;
  tByteArray column;
};

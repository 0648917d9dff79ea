#pragma once

#include <vector>

#include "sonar/engine/echoes.h"

struct tFish {
  int top = 0;        // the sample at which it came nearest
  int sizeClass = 0;  // 0 to 3
};

/** Follows the echoes in the open water of one channel from ping to ping. One that has lasted and
 *  was strong enough has been a fish. */
class tFishTracker {
 public:
  /** The water lies from sample `first` to just before `end`. Gives the fish that the beam has
   *  left with this ping. */
  std::vector<tFish> AddPing(const tEchoes& samples, int gainByte, int first, int end);
  /** The samples mean other depths from now on. */
  void Restart() { *this = {}; }

 private:
  struct tBlob {
    int first;
    int end;
    int excess;  // of all its samples over the threshold
    int top = first;
    int pings = 1;
    bool isSeen = true;
  };

  void TakeRun(const tBlob& run, bool isInOpenWater);

  std::vector<tBlob> blobs;
  int threshold = 250;
};

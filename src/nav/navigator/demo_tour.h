#pragma once

#include <cstddef>

/** Reminds the user every few minutes that what he sees is simulated. In a shop it leads
 *  through the unit's pages instead, until somebody presses a key; two minutes after the last one the
 *  demo begins anew. On the EventGenerator task. */
class tDemoTour {
 public:
  void OnSecond(bool isSimulated);
  /** The user knows: he has just begun to simulate. */
  void OnSimulation();
  void OnDemoBegins();

 private:
  void ShowScene();

  int secondsLeft = 4;
  int noticesToScene = 1;
  std::size_t scene = 0;
  bool wasUsed = false;
};

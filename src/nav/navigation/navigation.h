#pragma once

#include <optional>

#include "kernel/mutex.h"
#include "kernel/subscriber_list.h"
#include "nav/navigation/nav_data.h"

/** Works out how each fix lies to the leg under way, and tells whoever subscribed. A simulated boat
 *  is steered along the leg. The navigator sets the legs. For any task. */
class tNavigation {
 public:
  /** With a fix the subscribers hear of it at once. `atOnce` also turns a simulated boat at once
   *  where it would finish its old leg first. */
  void SetLeg(const tLatLon& from, const tLatLon& to, bool atOnce);
  /** The subscribers go on hearing of fixes, with the values of the last leg. */
  void StopLeg();
  /** Whether a simulated boat follows the legs. */
  void SetLegSequencing(bool on);

  /** tNavDataMessage. False when 20 others are told already. */
  bool Subscribe(int key, const tMailAddress& to);
  void Unsubscribe(int key, const tMailAddress& to);

  /** Nothing has been heard for so long that the last fix says nothing any more. */
  void InvalidateFix();

 private:
  friend void StartNavigationServer();
  struct tLeg {
    tLatLon from;
    tLatLon to;
  };

  void OnFix(const tGpsFix& fix);
  void Tell() const;
  void Steer();

  mutable tMutex mutex{tLockRank::Service};
  tSubscriberList subscribers{20};
  tNavCalculator way;  // what is told
  bool isLegActive = false;
  bool hasFix = false;
  /** A valid fix has come lately. Without one the user may say where he is. */
  bool isInSight = false;
  tGpsFix last;

  tNavCalculator helm;  // of the simulated boat
  bool isSteering = false;
  std::optional<tLeg> nextLeg;  // of the helm
};

tNavigation& Navigation();

/** The service's row of the task table. */
void StartNavigationServer();

#pragma once

#include <optional>

#include "n2k/can/message.h"

struct tWaypoint;

/** What the displays of one boat share, as far as the user has it switched on. No lock may be held
 *  that comes after the file system's. */

/** For whoever has just stored a new waypoint. For any task. */
void ShareWaypoint(const tWaypoint& waypoint);
void TakeSharedWaypoints(const tN2kMessage& list);

/** For the NMEA 2000 task. */
class tBacklightSharer {
 public:
  void OnMessage(const tN2kMessage& message);
  /** Tells the others when the user has changed the brightness since the last look. */
  void Look();

 private:
  std::optional<int> brightness;
};

#pragma once

/** Who says where the boat is. One at a time does, and the GPS service knows which (nav/gps/gps.h). */
enum class tBoatMover {
  Receiver,  // whichever is heard, also on a network
  User,      // in the GPS simulator
  // What plays has the boat where it was then.
  SonarLog,
  RadarLog,
  Trail
};

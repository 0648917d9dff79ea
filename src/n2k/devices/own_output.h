#pragma once

#include <optional>

/** What the unit tells the network every second: the way to its destination, for autopilots, and its
 *  sonar's depth and speed. For the NMEA 2000 task, with no lock held. */
class tOwnOutput {
 public:
  void Send();

 private:
  void SendNavigation();

  std::optional<double> lastOffCourse;
};
